#pragma once

#include "engine/scene/routine.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/box_bounds.h"

/// Watches a box before its owner. Loaded, it uses itself on the first opponent that is inside, then it reloads. Its owner
/// calls `Init`, sets the model and loads it with `ReloadNow`.
class AbstractWeaponActionByBounds : public Component {
public:
    void Init(Teams team);
    void ReloadNow();
    virtual float TimeReload() const = 0; ///< seconds

    Event<> onActive, onDeActive; ///< it is loaded; it begins to reload
    Event<IActor&> onUse;

    Weapon weapon; ///< what it is part of
    bool IsInited = false, IsReloaded = false;
    std::vector<ActorType> targetsTypes;

    FIELDS_OF(Component, targetsTypes, _boxBounds, _framesToCheckTargets)

protected:
    /// One that was switched off while it reloaded is loaded when it comes back.
    void OnEnabled() override {
        if (IsInited) ReloadNow();
    }
    void OnStep() override;
    virtual void Use(IActor& target) = 0;

private:
    void Check();
    void StartReload();
    Routine Reload();

    Teams _team{};
    Ref<BoxBounds> _boxBounds;
    int _framesToCheckTargets = 10, _frames = 0;
    RoutineHandle _reloadCor;
};

/// Sets a car on fire.
class Flamer : public AbstractWeaponActionByBounds {
public:
    struct Model {
        float timeAction = 0, timeReload = 0; // seconds
        float damagePerFrame = 0;
        FIELDS(timeAction, timeReload, damagePerFrame)
    };
    void SetModel(const Model& model) { ModelData = model; }
    float TimeReload() const override { return ModelData.timeReload; }
    Model ModelData;
    FIELDS_OF(AbstractWeaponActionByBounds)

protected:
    void Use(IActor& target) override;
};

/// Makes somebody stand still.
class Shocker : public AbstractWeaponActionByBounds {
public:
    struct Model {
        float timeShock = 0, timeReload = 0; // seconds
        float damagePerFrame = 0;
        FIELDS(timeShock, timeReload, damagePerFrame)
    };
    void SetModel(const Model& model) { ModelData = model; }
    float TimeReload() const override { return ModelData.timeReload; }
    /// Hurts it for one frame, wherever it is, and stays loaded.
    void Strike(IActor& target);
    Model ModelData;
    FIELDS_OF(AbstractWeaponActionByBounds, _explotionType, _pointExplotion)

protected:
    void Use(IActor& target) override;

private:
    void Flash(float seconds);
    Pool::GFXs _explotionType = Pool::GFXs::GFX_shockCharges_blue;
    Ref<Transform> _pointExplotion;
};

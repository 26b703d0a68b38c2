#pragma once

#include "engine/scene/routine.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/box_bounds.h"

/// A weapon that acts on the first opponent inside a box in front of its owner, then reloads. The owner calls `Init`, `SetModel` and
/// `ReloadNow`.
class AbstractWeaponActionByBounds : public Component {
public:
    void Init(Teams team);
    void ReloadNow();
    virtual float TimeReload() const = 0; ///< seconds

    Event<> onActive, onDeActive; ///< `onActive`: the weapon is loaded; `onDeActive`: it starts to reload
    Event<IActor&> onUse;

    Weapon weapon; ///< credited with the damage
    bool IsInited = false, IsReloaded = false;
    std::vector<ActorType> targetsTypes;

    FIELDS_OF(Component, targetsTypes, _boxBounds, _framesToCheckTargets)

protected:
    /// Loads the weapon immediately, since disabling it may have interrupted a reload.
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

/// Shocks its target, which then can't drive or bite.
class Shocker : public AbstractWeaponActionByBounds {
public:
    struct Model {
        float timeShock = 0, timeReload = 0; // seconds
        float damagePerFrame = 0;
        FIELDS(timeShock, timeReload, damagePerFrame)
    };
    void SetModel(const Model& model) { ModelData = model; }
    float TimeReload() const override { return ModelData.timeReload; }
    /// Hurts the target once, wherever it is, without using up the charge.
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

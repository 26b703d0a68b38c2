#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/equipment_tables.h"

class Bomb;

/// Holds a bomb in a cup, throws it in an arc and reloads. Its owner calls `ReloadNow` to load the first bomb, `Use` to throw, and
/// `StartReload` after `onThrowing`.
class BombCatapult : public Component, public virtual IReadOnlyTransform {
public:
    struct Model {
        bool setDmgBoss = false, setDmgPlayer = true;
        Pool::Bomb bombType = Pool::Bomb::Enemy_Bomb_01;
        float timeReload = 3;  // seconds
        float angleThrow = 45; // degrees above the ground
        float forceTorquePower = 1;
        Bombs_Config::Upgrade upgrade;
        FIELDS(setDmgBoss, setDmgPlayer, bombType, timeReload, angleThrow, forceTorquePower, upgrade)
    };

    void Init(Teams team, IActor* attacker, const Weapon& weapon = {});
    void SetModel(const Model& model);
    const Model& ModelData() const { return _model; }
    void ReloadNow();
    /// Returns the loaded bomb to its pool.
    void Unload();
    /// Predicts where the target will be when the bomb lands, at most `prediction` units ahead of it.
    Vec3 FindAim(const IActor& target, float prediction) const;
    /// Swings the arm, then throws at where the target is by then.
    void Use(IReadOnlyPosition& target);
    void StartReload();
    bool IsReloaded() const { return _isReloaded; }

    Vec3 Position() const override { return GetTransform().Position(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }

    Event<Bomb&, const IReadOnlyPosition&> onThrowing;

    FIELDS_OF(Component, _bombPlaceHolder, _animator, _model, _clipAttack, _clipReload, _soundThrow)

protected:
    void OnCreated() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    Routine ThrowLater(Ref<IReadOnlyPosition> target);
    void Throw(const IReadOnlyPosition& target);
    Body* Release(Bomb& bomb);
    Routine Reload();

    Ref<Transform> _bombPlaceHolder;
    Ref<Animator> _animator;
    Model _model;
    float _clipAttack = 0.4f, _clipReload = 1; // durations of the animations at normal speed, in seconds
    std::string _soundThrow = "event:/Weapons/Catapult/throw";
    Ref<Bomb> _bomb;
    bool _isReloaded = false;
    RoutineHandle _reloadCor;
    Teams _team{};
    Ref<IActor> _attacker;
    Weapon _weapon; // credited with the damage
};

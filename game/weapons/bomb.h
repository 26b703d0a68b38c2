#pragma once

#include "engine/physics/body.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/pool_v2.h"

class Collider;
class SoundEmitter;

/// Enables or disables all colliders on the object itself, not on its children. Allocates no list, since it is called often.
void SetCollidersEnabled(SceneObject& object, bool enabled);

/// A bomb that stays where it was dropped, and goes off when its fuse runs out or an opponent touches it. To drop one: `PoolV2::Spawn`,
/// `SetDmgPlayer`, `Init`, then `StartDelayToBoom` to light the fuse and `EnableCheckCollision` to arm it. `Boom` sets it off
/// immediately.
class Bomb : public BasePoolElement {
public:
    virtual void Init(Teams team, IActor* attacker, const Weapon& weapon = {});
    virtual void Init(const Bombs_Config::Upgrade& upgrade);
    /// Sets whether the blast affects players' cars. Call this whenever the bomb is taken from its pool: the blast of a new bomb
    /// affects nothing at first, and a reused bomb still has its last setting.
    void SetDmgPlayer(bool value);
    /// Lights the fuse. With a `LifeTime` of 0 there is none, and the bomb waits until it is touched.
    void StartDelayToBoom();
    /// Marks the place of the bomb. Those of invaders and of opponents in the arena have another color.
    void SetBombPlace_Effect(bool isOpponents);
    void EnableCheckCollision() { _active = true; }
    virtual void Boom(bool deactivate);
    virtual void Deactivate();

    Event<> onBoom;

    bool setDmgBoss = true;
    float Dmg = 100, RadiusCheck = 5, LifeTime = 10;

    FIELDS_OF(BasePoolElement, Rigidbody_RB, Art, FuseSound, setDmgBoss, Dmg, _radiusBombBody, RadiusCheck, LifeTime, Explosion_On, Explosion_effect,
              BombPlace_Effect, BombPlace_Connector, Explosion_Radius, Explosion_Force, Explosion_CenterYOffset)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void OnContactEnter(const Contact& contact) override;
    /// Makes the bomb invisible and intangible while its effects go on. The next use restores it.
    void Vanish();

    Teams _team = Teams::Undefined;
    Ref<IActor> _attacker;
    Weapon _weapon;
    Ref<Body> Rigidbody_RB;
    Ref<SceneObject> Art; // hidden by `Vanish`
    Ref<SoundEmitter> FuseSound;

private:
    Routine Fuse(float seconds);
    void SetSolid(bool solid);
    void HideBombPlace();
    const Transform& BombPlace() const { return BombPlace_Connector ? *BombPlace_Connector : GetTransform(); }
    void Explode();
    void Hurt(IActor& victim);

    float _radiusBombBody = 0.1f;
    bool Explosion_On = true;
    Pool::Exp Explosion_effect{};
    Pool::GFXs BombPlace_Effect = Pool::GFXs::gfx_bombPlace_player;
    Ref<Transform> BombPlace_Connector;
    float Explosion_Radius = 5, Explosion_Force = 5000, Explosion_CenterYOffset = -0.5f;
    uint32_t _layerMask = 0;
    Bombs_Config::Upgrade _templateValues; // the template's values, restored for each use
    bool _active = false;
    RoutineHandle _fuse;
    Ref<GFX> _bombPlace;
};

/// The visual effect of an explosion.
class Explotion : public GFX {
public:
    bool magnetizeToPointGround = false; ///< snaps to the ground below
    FIELDS_OF(GFX, magnetizeToPointGround)
};
/// The visual effect of a bullet's impact.
class Projectile : public GFX {
public:
    FIELDS_OF(GFX)
};

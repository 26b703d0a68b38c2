#pragma once

#include "engine/physics/body.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/pool_v2.h"

class Collider;
class SoundEmitter;

/// All that stand on the object itself. Bombs and their scraps come and go too often to list them.
void SetCollidersEnabled(SceneObject& object, bool enabled);

/// Lies where it was dropped and goes off when its time is up or an opponent touches it. Take it, activate it, place it, say
/// whom it may hurt, `Init` it, then light the fuse and arm it; or let it `Boom` at once.
class Bomb : public BasePoolElement {
public:
    virtual void Init(Teams team, IActor* attacker, const Weapon& weapon = {});
    virtual void Init(const Bombs_Config::Upgrade& upgrade);
    /// Whether it reaches cars of the player's class. To be called before each use: it opens the eyes of the blast.
    void SetDmgPlayer(bool value);
    /// One without a fuse waits for whoever touches it.
    void StartDelayToBoom();
    void SetBombPlace_Effect();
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
    /// Gone for everybody, though it still works on; back with the next use.
    void Vanish();

    Teams _team = Teams::Undefined;
    Ref<IActor> _attacker;
    Weapon _weapon;
    Ref<Body> Rigidbody_RB;
    Ref<SceneObject> Art; // of those that vanish before they are done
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
    Bombs_Config::Upgrade _own; // what its template says; each use begins with that
    bool _active = false;
    RoutineHandle _fuse;
    Ref<GFX> _bombPlace;
};

/// A blast as one sees it.
class Explotion : public GFX {
public:
    bool magnetizeToPointGround = false; ///< wants to sit on the ground
    FIELDS_OF(GFX, magnetizeToPointGround)
};
/// Where a bullet hit.
class Projectile : public GFX {
public:
    FIELDS_OF(GFX)
};

#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_enemy.h"
#include "game/weapons/hits.h"

class Car_Civil;
class DestructObject;

/// A cocoon that an enemy spins around a civilian car. Another enemy hatches from it unless the cocoon is broken in time. Breaking the
/// empty shell soon afterward still kills that enemy.
class Cocoon : public ActorComponent, public virtual IBlastable {
public:
    /// Replaces that car with a cocoon.
    static void Spin(Car_Civil& civil);
    void StartTransformToEnemy(Pool::Enemy enemyType);
    void DestroyCocoon();
    void OnBlast(Vec3, Teams) override { DestroyCocoon(); }

    ActorType CurrentActorType() const override { return ActorType::Cocoon; }
    Bounds PhysicGlobalWorldBounds() const override { return mainCollider->GetBounds(); }
    Body* Rigidbody() const override { return nullptr; }
    bool IsDeath() const override { return _isDestroying; }
    float RadiusBody() const override { return 1.5f; }
    float CurrentHP() const override { return 0; }
    float MaxHP() const override { return 0; }
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by = {}) override;

    FIELDS_OF(ActorComponent, mainCollider, destructObjectSystem, artGO, TransformParticle, BarSystem, scrapBottomGO, timeTransforming, timeScaling,
              scaleArtCocoon, _offset)

protected:
    void OnEnabled() override;
    void OnContactEnter(const Contact& contact) override;

private:
    Routine Hatch(Pool::Enemy enemyType);

    Ref<SphereCollider> mainCollider;
    Ref<DestructObject> destructObjectSystem;
    Ref<Transform> artGO;
    Ref<SceneObject> TransformParticle; // effect shown when the enemy hatches
    Ref<::BarSystem> BarSystem;
    Ref<Transform> scrapBottomGO;                   // the remains of the shell
    float timeTransforming = 5, timeScaling = 0.5f; // seconds
    float scaleArtCocoon = 1;
    Vec3 _offset = {0, 0.25f, 0}; // position of the hatched enemy, relative to the cocoon

    Ref<Car_Enemy> _carEnemy;
    bool _isDestroying = false;
};

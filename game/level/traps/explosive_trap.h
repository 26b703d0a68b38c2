#pragma once

#include "game/level/traps/trap.h"
#include "game/weapons/hits.h"

class ParticleEffect;

class DestructObject;

/// A burning piece thrown by an explosion. Sets the cars that touch it on fire.
class Trap_ExplosionStation_Flame : public Trap {
public:
    void Burn(float damage, float damageTime, float lifeTime);
    void OnCarEnter(Car& car, const std::string& param) override;

    Ref<Body> RB;
    FIELDS_OF(Trap, RB, Particles)

private:
    Routine BurnOut(float lifeTime);

    std::vector<Ref<ParticleEffect>> Particles;
    float Damage = 0.1f, DamageTime = 3; // damage per frame; seconds for which a car burns
};

/// Barrels or a gas pump: explode when a car drives into them or something else explodes beside them.
class Trap_ExplosionDamage : public Trap, public virtual IBlastable, public IImmovable {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    void OnBlast(Vec3, Teams) override { Start(ExplodeSoon()); }
    /// Explodes. Further calls have no effect until the trap is taken from the pool again.
    void Destruct();

    float Damage = 100; ///< at the explosion's center
    FIELDS_OF(Trap, Damage, Damage_Flame, Damage_FlameTime, Flames_LifeTime, DestructObjects, Explosion_effect, Explosion_Radius, Explosion_Force,
              Explosion_CenterYOffset, ContainerToDestroy, StickyFlamingScraps, FlamingScraps_Force, MinAngleX, MaxAngleX)

protected:
    void OnEnabled() override;

private:
    Routine ExplodeSoon();
    Routine End();
    void DropScrap(Trap_ExplosionStation_Flame& scrap) const;

    float Damage_Flame = 0.1f;                        // per frame
    float Damage_FlameTime = 5, Flames_LifeTime = 8;  // seconds
    std::vector<Ref<DestructObject>> DestructObjects; // break only when the trap explodes
    Pool::Exp Explosion_effect{};
    float Explosion_Radius = 5, Explosion_Force = 5000, Explosion_CenterYOffset = -0.5f;
    Ref<SceneObject> ContainerToDestroy; // the visible part of the barrels or the pump
    std::vector<Ref<Trap_ExplosionStation_Flame>> StickyFlamingScraps;
    float FlamingScraps_Force = 350;
    float MinAngleX = 0, MaxAngleX = 70; // degrees above the horizon at which burning pieces fly off
    bool _isActive = true;
};

#pragma once

#include "engine/render/particles.h"
#include "engine/sound/sound.h"
#include "game/weapons/gun_controller.h"
#include "game/weapons/rams/rams_system.h"

/// A ram that has to reload after each strike.
class ReloadingRam : public AbstractRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    /// Also completes a running reload.
    void Activate(bool activate) override;

    FIELDS_OF(AbstractRam)

protected:
    bool IsLoaded() const { return _active && !_reload.IsRunning(); }
    /// Sets the animator's flag `shown` during the reload, or only for `shownFor` seconds.
    void StartReload(std::string_view shown, float shownFor = 0);

    float _dmg = 0;
    float _timeReload = 1; // seconds
    float _forcePush = 1000;

private:
    Routine Reload(uint32_t shown, float shownFor);
    RoutineHandle _reload;
    uint32_t _shown = 0;
};

/// A ram that does damage for as long as it touches an opponent.
class GrindingRam : public AbstractRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;
    void Activate(bool activate) override;

    FIELDS_OF(AbstractRam, studioEventEmitterController, Sparks, timeToOFF)

protected:
    void OnTriggerStay(Collider& other) override;
    void OnFrame() override;
    virtual void Grind(IActor& victim);
    /// Returns true for objects that the ram can't damage, but that still cause its sound and sparks.
    virtual bool IsScratching(const SceneObject&) const { return false; }

    float _dmgPerFrame = 0; // per physics step

private:
    void ShowWork(bool works);

    Ref<SoundEmitter> studioEventEmitterController; // sounds different while the ram cuts
    Ref<ParticleEffect> Sparks;
    float timeToOFF = 0.5f; // seconds for which the sound and the sparks continue after the last contact
    float _sinceWork = 1000;
};

class Car_Saw : public GrindingRam {
public:
    FIELDS_OF(GrindingRam)
};
class Ram_Drill : public GrindingRam {
public:
    FIELDS_OF(GrindingRam)

protected:
    bool IsScratching(const SceneObject& object) const override; // true for walls and breakable objects
};

/// Damages opponents while it touches them, and sets them on fire, so that they go on burning.
class Car_Flamer : public GrindingRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;

    FIELDS_OF(GrindingRam, flameType)

protected:
    void OnStep() override;
    void Grind(IActor& victim) override;

private:
    Pool::GFXs flameType = Pool::GFXs::burning_blazingFire_medium;
    float _timeFlame = 0, _timeReload = 0, _untilIgnition = 0; // seconds
};

/// Hurts each opponent that runs into it, once per contact.
class Ram_SnowShowel : public AbstractRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;

    FIELDS_OF(AbstractRam, timeToNextPlayOneShot, refSound_Hit)

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnFrame() override;

private:
    float timeToNextPlayOneShot = 0.5f; // minimum seconds between two hit sounds
    std::string refSound_Hit = "event:/Weapons/Rams/shovel";
    float _dmgPerFrame = 0; // damage per hit
    float _sinceSound = 1000;
};

/// Strikes an opponent and knocks it forward.
class Car_Pusher : public ReloadingRam {
public:
    FIELDS_OF(ReloadingRam)

protected:
    void OnTriggerStay(Collider& other) override;
};

/// Shocks an opponent, which then can't drive or bite.
class Car_Shocker : public ReloadingRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;

    FIELDS_OF(ReloadingRam)

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    float _timeShock = 0; // seconds
};

/// Explodes when any actor touches it, friends included, and stays intact.
class Car_Bomber : public ReloadingRam {
public:
    FIELDS_OF(ReloadingRam, ExpPoint, ExplosionRadius, ExplosionEffect)

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<Transform> ExpPoint;
    float ExplosionRadius = 2;
    Pool::Exp ExplosionEffect{};
};

/// Fires a volley when an opponent or a breakable object enters its line of fire.
class Car_MachinRam : public AbstractRam {
public:
    void Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) override;

    FIELDS_OF(AbstractRam, Gun, freezTimeBeforeShoot, TimeInLineToNext)

protected:
    void OnEnabled() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    /// Whether the collider belongs to a living opponent or a breakable object.
    bool IsTarget(const Collider& other) const;
    Routine Shoot();

    Ref<Gun_Controller> Gun;
    float freezTimeBeforeShoot = 0.1f, TimeInLineToNext = 0.1f; // seconds before a volley, and between its shots
    float ShootingRate_Sec = 1;                                 // seconds between volleys
    int LineBullets = 1;                                        // shots per volley
    std::vector<Ref<Collider>> _targets;                        // opponents and breakable objects that entered the line of fire since the last volley
};

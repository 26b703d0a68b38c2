#pragma once

#include "engine/physics/body.h"
#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "engine/sound/sound.h"
#include "game/actors/car_jaws.h"
#include "game/contracts/cars.h"

class Car;
class OffsetTexture;

/// Turns the wheels of a car's model and runs its treads.
class Car_WheelsArt_Controller : public Component {
public:
    /// Once a step: speed as a share of the top speed.
    void SetRotate(float speed, bool goBack);
    /// Degrees to the right, for the front wheels.
    void SetTargetRotateTurn(float turnAngle) { _targetTurn = turnAngle; }

    float SpeedMultiplier = 7, speedRotateTurn = 180; ///< the second in degrees a second
    FIELDS_OF(Component, SpeedMultiplier, speedRotateTurn)

protected:
    void OnFrame() override;

private:
    void Find();
    std::vector<Ref<Transform>> _wheels;     // parts of the model that are called wheel_...
    std::vector<Ref<OffsetTexture>> _treads; // and tread_...
    float _spin = 0, _turn = 0, _targetTurn = 0;
    bool _isFound = false;
};

/// Tyre marks while a car drifts, and for a while after.
class Car_WheelTrails_v2 : public Component {
public:
    void Init(Car& car, float driftAngle, float driftEndTime, float driftEffectMinSpeed);
    void SetDriftTrail(bool on);
    FIELDS_OF(Component, Trails, Drift)

protected:
    void OnStep() override;

private:
    std::vector<Ref<Trail>> Trails;
    Ref<SoundEmitter> Drift;
    Ref<Car> _car;
    float _driftAngle = 20, _driftEndTime = 30, _driftEffectMinSpeed = 10;
    float _driftCounter = -1;
    int _checkCounter = 0;
    bool _isDrifting = false;
};

/// Fire or lightning that stays with a car.
class Car_OnCar_Effect : public Component {
public:
    void Init(Transform& target);
    void SetOn(bool on);
    void SetEmition(bool on);
    /// Comes on at a place for so many seconds.
    void Flash(Transform& place, float seconds);
    /// Its pieces fly to their end.
    void End();
    void Off();
    FIELDS_OF(Component, On_Obj, Particles)

protected:
    void OnStep() override;
    void OnFrame() override { OnStep(); }

private:
    Routine Fade();
    Routine EndAfter(float seconds);
    Ref<SceneObject> On_Obj;
    std::vector<Ref<ParticleEffect>> Particles;
    Ref<Transform> _target;
};

namespace Contracts::CarSoundEvents {
ENUM(PlayerEvents, Win, Lose, Startup)
ENUM(EnemyEvents, Idle, Dead, Attack, TurboBite)
ENUM(CivilEvents, Idle, Dead)
}

/// What a player's car says, and how it sounds while it drives and eats.
class CarSound : public Component {
public:
    using PlayerEvents = Contracts::CarSoundEvents::PlayerEvents;
    struct EventAndSound {
        PlayerEvents event = PlayerEvents::Lose;
        std::string sound;
        FIELDS(event, sound)
    };
    void PlayOneShotByEvent(PlayerEvents event, Vec3 position) const;
    /// So much of what it eats is gone, 0 to 1. Then it swallows.
    void Eat(float share);
    std::vector<EventAndSound> sounds;
    FIELDS_OF(Component, sounds, Engine)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    void Drive();
    void MoveJaws();

    Ref<SoundEmitter> Engine;
    Ref<Car> _car;
    float _speed = 0, _load = 0;                               // what the engine hears of
    float _eaten = 0, _eatenBefore = 0;                        // 0 to 1, now and at the last closing that was heard
    float _sinceEating = 1, _untilChewing = 0, _untilGulp = 0; // seconds
};

/// A sound that may come again only after a while.
struct RareSound {
    explicit RareSound(float minimum = 3) : minTime(minimum) {}

    std::string sound;
    float minTime, maxTime = 20; // seconds
    FIELDS(sound, minTime, maxTime)

    bool IsAllowed() const { return _wait <= 0; }
    void Play(Vec3 position);
    void Pass(float time) { _wait -= time; }

private:
    float _wait = 0;
};

class CarEnemySound : public Component {
public:
    using EnemyEvents = Contracts::CarSoundEvents::EnemyEvents;
    bool IsCanPlayIdle() const { return idle.IsAllowed(); }
    bool IsCanPlayAttack() const { return attack.IsAllowed(); }
    void PlayOneShotByEvent(EnemyEvents event);

    RareSound idle, attack{5};
    std::string refSound_Dead, refSound_TurboBite;
    FIELDS_OF(Component, idle, attack, refSound_Dead, refSound_TurboBite)

protected:
    void OnFrame() override;
};
class CarCivilSound : public Component {
public:
    using CivilEvents = Contracts::CarSoundEvents::CivilEvents;
    bool IsCanPlayIdle() const { return idle.IsAllowed(); }
    void PlayOneShotByEvent(CivilEvents event);

    RareSound idle;
    std::string refSound_Dead;
    FIELDS_OF(Component, idle, refSound_Dead)

protected:
    void OnFrame() override;
};

/// A part that flies off when a car dies.
class Car_Scrap : public Component {
public:
    void Init();
    void DropScrap(float force, Vec3 position, float radius);
    void DropWithoutForce();
    void ResetLocation();

    float TimeToOff_Sec = 2, Art_SpeedMultiplier = 2;
    FIELDS_OF(Component, TimeToOff_Sec, Art_SpeedMultiplier)

private:
    Routine Shrink();
    Pose _start;
    Vec3 _startScale = Vec3::One();
};

/// A bar over an actor's head that faces the camera.
class BarSystem : public Component {
public:
    void SetValue(float share);
    void Show(bool show) { _isShown = show; }

    float width = 2.2f, height = 0.26f, lift = 2.1f; ///< units, above the actor on the picture
    Color color = Color::Hex(0xFF3B30);
    bool hidesWhenFull = true, hidesWhenEmpty = true;
    bool tellsLosses = false; ///< what was lost stays white for a while; the bar pops up when much goes at once
    FIELDS_OF(Component, width, height, lift, color, hidesWhenFull, hidesWhenEmpty, tellsLosses)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    friend struct BarDrawing;
    float _value = 1;
    bool _isShown = true;
    float _trail = 1, _trailStep = 0, _sinceLoss = 0;
    float _size = 1, _popFrom = 1, _popTo = 1, _sincePop = 10; // seconds
};

/// How a car's body moves: it leans, squats, opens its jaws, bites and looks at its prey. All of it is only shown.
class CarBodyArt : public Component {
public:
    FIELDS_OF(Component, lean, chewing)
    float lean = 10;   ///< degrees out of a turn
    float chewing = 4; ///< bites a second

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    /// Degrees to the right, at most 30, and down.
    void LookAt(float turn, float down);

    Ref<Car> _car;
    CarJaws _jaws;
    ModelJoint _pupilLeft, _pupilRight;
    Ref<Transform> _body;
    Vec3 _size = Vec3::One();
    float _open = 0.35f, _leanNow = 0, _pitchNow = 0, _chew = 0, _lunge = 0, _squash = 0, _height = 0;
    float _lastHp = 0, _sinceFlash = 1;
    Ref<IActor> _prey;
    float _gaze = 0; // seconds until it looks about again
};

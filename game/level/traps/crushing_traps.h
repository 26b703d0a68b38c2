#pragma once

#include "game/level/traps/damage_zones.h"
#include "game/level/traps/trap.h"

class SoundEmitter;

// Speeds are units or degrees per physics step.

/// Two jaws that close along their z axis when a car drives in. A car caught between them jams them: it is held down and squeezed
/// until they open.
class Trap_Press : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    void OnCarStay(Car& car, const std::string& param) override;
    void OnCarExit(Car& car) override;

    FIELDS_OF(Trap, LeftObjTranform, RightObjTranform, CenterPos, Damage, MaxFrameToDamage, SpeedToCenter, SpeedToRet, TimeToPress, TimeToRet,
              ShakeRange, SoundIn_Obj, SoundOut_Obj, aeSound)

protected:
    void OnCreated() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    enum class State { Open, Triggered, Closing, Opening };
    static constexpr float Gap = 0.2f; // half the gap that stays between the closed jaws
    Routine Close();
    bool IsJammed() const { return _state == State::Closing && _sinceLeft <= 2 && _sinceRight <= 2; }
    void Shake();
    void Release();

    Ref<Transform> LeftObjTranform, RightObjTranform, CenterPos;
    float Damage = 10;
    int MaxFrameToDamage = 10; // physics steps between two hits
    float SpeedToCenter = 5, SpeedToRet = 3;
    float TimeToPress = 0.2f, TimeToRet = 3; // seconds
    float ShakeRange = 0.06f;                // units; how far each jammed jaw shakes to either side
    Ref<SceneObject> SoundIn_Obj, SoundOut_Obj, aeSound;

    Vec3 _defPos_Left, _defPos_Right, _max_Left, _max_Right;
    State _state = State::Open;
    int _sinceLeft = 99, _sinceRight = 99; // physics steps since a car last touched the jaw
    int _currentFrame = 0;
    float _shake = 0;       // units by which each jammed jaw has been moved outward
    float _toNextShake = 0; // seconds
    std::vector<Ref<Body>> _held;
};

/// A bear trap: snaps shut, bites once and holds what it caught.
class Trap_Teeths : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;

    FIELDS_OF(Trap, TransformLeftTeeths, TransformRightTeeths, TriggerDamageGO, EulerAnglesHidden, EulerAnglesShowed, SpeedShowing, SpeedHidding,
              TimeToShow, TimeToHide, Damage, SoundIn_Obj, SoundOut_Obj)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    enum class State { Open, Shutting, Shut, Opening };
    struct Held {
        Ref<Car> car;
        Quat rotation;
        float left; // seconds until the trap releases the car
    };
    Routine Snap();
    Routine Bite();
    bool Turn(Vec3 target, float speed);
    bool HoldOn(Held& held) const;

    Ref<Transform> TransformLeftTeeths, TransformRightTeeths; // the right one mirrors the left
    Ref<SceneObject> TriggerDamageGO;                         // trigger volume that damages cars
    Vec3 EulerAnglesHidden, EulerAnglesShowed;
    float SpeedShowing = 8, SpeedHidding = 3;
    float TimeToShow = 0.5f, TimeToHide = 5; // seconds
    float Damage = 30;
    Ref<SceneObject> SoundIn_Obj, SoundOut_Obj;

    State _state = State::Open;
    bool _isArming = false;
    Vec3 _angles;
    float _shutTime = 0;
    std::vector<Held> _held;
};

/// A spike that rises under a car standing on it, then sinks again.
class Trap_Spike : public Trap {
public:
    void OnCarStay(Car& car, const std::string& param) override;

    FIELDS_OF(Trap, TransformSpike, PositionSpikeHide, PositionSpikeShow, Speed, TimeWaitToShowSpike, TimeWaitToHideSpike, SoundIn_Obj, SoundOut_Obj)

protected:
    void OnEnabled() override;
    void OnStep() override;

private:
    enum class State { Hidden, Waiting, Rising, Shown, Sinking };

    Ref<Transform> TransformSpike;
    Vec3 PositionSpikeHide, PositionSpikeShow;
    float Speed = 1;
    float TimeWaitToShowSpike = 1, TimeWaitToHideSpike = 1; // seconds
    Ref<SceneObject> SoundIn_Obj, SoundOut_Obj;
    State _state = State::Hidden;
    float _wait = 0; // seconds until the spike moves
};

/// A blade that runs back and forth along its rail.
class Trap_Saw : public Trap {
public:
    FIELDS_OF(Trap, TransformDynamicObj, PositionStart, PositionEnd, Speed, TimePause)

protected:
    void OnStep() override;

private:
    Ref<Transform> TransformDynamicObj, PositionStart, PositionEnd;
    float Speed = 0.15f;
    float TimePause = 0.2f; // seconds at each end of the rail
    bool _moveToStart = false;
    float _pause = 0;
};

/// Makes the blade howl while it cuts.
class Trap_Saw_Sound : public Component {
public:
    FIELDS_OF(Component, onCollisionDamageSystem, emitter, timeInterpolation)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    Ref<OnCollisionDamage> onCollisionDamageSystem;
    Ref<SoundEmitter> emitter;
    float timeInterpolation = 0.25f; // seconds until full volume
    float _curTime = 0;
    int _framesSinceContact = 99;
};

#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"

class BarSystem;

/// Flies to its heliport and waits there, or fetches the player's car and carries it away.
class CopterForFinish : public Component {
public:
    CLASS_ENUM(CopterState, None, FlyToTargetPos, FlyToPlayer, StayingWait, FlyUp)

    /// Sets out a moment later. The last call counts.
    void StartFlyDownToTarget(Transform& target, bool targetIsPlayer);
    /// Leaves without the car.
    void FlyAway();
    CopterState State() const { return _copterState; }

    FIELDS_OF(Component, FlySpeed, LiftSpeed, CopterChildGO, PointPosMagnetingPlayer, sound)

protected:
    void OnFrame() override;

private:
    Routine SetOut(CopterState state, float seconds);
    /// True when it is there.
    bool MoveTo(Vec3 aim, float speed);
    Routine MagnetPlayerAndAfterTimeFlyUP();

    float FlySpeed = 25, LiftSpeed = 2.5f; // units a second; the second with the car
    Ref<SceneObject> CopterChildGO;
    Ref<Transform> PointPosMagnetingPlayer;
    Ref<SoundEmitter> sound;
    Ref<Transform> _targetTransform;
    Vec3 _skyPos;
    CopterState _copterState{};
    RoutineHandle _next; // state
};

/// The heliport at which some levels end: its lamps come on when the helicopter is called.
class LevelFinishAfterMission : public Component {
public:
    /// That of the level; null when it has none.
    static LevelFinishAfterMission* Find() { return Scenes::FindFirst<LevelFinishAfterMission>(); }

    void Activate();
    /// The player's car stops where it is, and is carried away.
    void StartFlyCopterToPlayer();
    /// Calls the helicopter after a while of play. A bar tells how long it takes.
    void HoldOut() { Start(WaitForCopter()); }
    Event<> onReach; ///< in every step in which the player is there, as the helicopter is
    /// The player sees how many seconds are left to get there. Too late, and the helicopter leaves.
    void WaitForPlayer(float seconds) { _wait = Start(Wait(seconds)); }
    Event<> onLate;

    FIELDS_OF(Component, animatorHeliport, copterForFinish, pointCopterPosAfterActivateFinish, barSystem, secondsToHoldOut)

protected:
    void OnTriggerStay(Collider& other) override;

private:
    Routine WaitForCopter();
    Routine Wait(float seconds);

    Ref<Animator> animatorHeliport;
    Ref<CopterForFinish> copterForFinish;
    Ref<Transform> pointCopterPosAfterActivateFinish;
    Ref<class BarSystem> barSystem;
    float secondsToHoldOut = 25; // before the helicopter comes
    RoutineHandle _wait;
};

/// Goes down when the player's car first drives onto it. The last one calls the helicopter.
class ButtonForMissionGoToFinishAfterButton : public Component {
public:
    bool IsOn() const { return _isButton_ON; }
    /// It can be pressed once more.
    void SetButtonState_OFF();
    Event<> onPress;

    FIELDS_OF(Component, ButtonAnimator, Flash)

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    void SetButtonState_ON();

    Ref<Animator> ButtonAnimator;
    Ref<SceneObject> Flash;
    bool _isButton_ON = false;
};

#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"

class BarSystem;

/// The helicopter at the end of some levels. Flies to its heliport and waits there, or picks up the player's car and carries it away.
class CopterForFinish : public Component {
public:
    CLASS_ENUM(CopterState, None, FlyToTargetPos, FlyToPlayer, StayingWait, FlyUp)

    /// Sends the helicopter to `target` after a short delay. With `targetIsPlayer`, it then picks up the car. A later call replaces an earlier one.
    void StartFlyDownToTarget(Transform& target, bool targetIsPlayer);
    /// Leaves without the car.
    void FlyAway();
    CopterState State() const { return _copterState; }

    FIELDS_OF(Component, FlySpeed, LiftSpeed, CopterChildGO, PointPosMagnetingPlayer, sound)

protected:
    void OnFrame() override;

private:
    Routine SetOut(CopterState state, float seconds);
    /// Returns true once it has arrived.
    bool MoveTo(Vec3 aim, float speed);
    Routine MagnetPlayerAndAfterTimeFlyUP();

    float FlySpeed = 25, LiftSpeed = 2.5f; // units per second; `LiftSpeed` is for flying up
    Ref<SceneObject> CopterChildGO;
    Ref<Transform> PointPosMagnetingPlayer;
    Ref<SoundEmitter> sound;
    Ref<Transform> _targetTransform;
    Vec3 _skyPos;
    CopterState _copterState{};
    RoutineHandle _next; // the pending change of state
};

/// The heliport at which some levels end. Its lamps light up when the helicopter is called.
class LevelFinishAfterMission : public Component {
public:
    /// Returns the level's heliport, or null.
    static LevelFinishAfterMission* Find() { return Scenes::FindFirst<LevelFinishAfterMission>(); }

    void Activate();
    /// Stops the player's car where it is and lets the helicopter carry it away.
    void StartFlyCopterToPlayer();
    /// Calls the helicopter after `secondsToHoldOut` seconds of play. A bar shows the progress.
    void HoldOut() { Start(WaitForCopter()); }
    Event<> onReach; ///< raised each physics step while both the player and the helicopter are at the heliport
    /// Gives the player `seconds` to reach the heliport, and shows the time left. Then the helicopter leaves.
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
    float secondsToHoldOut = 25; // until the helicopter is called
    RoutineHandle _wait;
};

/// A button that the player's car presses by driving onto it. The last one calls the helicopter.
class ButtonForMissionGoToFinishAfterButton : public Component {
public:
    bool IsOn() const { return _isButton_ON; }
    /// Releases the button, so that it can be pressed again.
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

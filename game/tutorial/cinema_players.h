#pragma once

#include "engine/animation/animator.h"

#include <functional>

/// Plays how a car drives, at a pace that can be led to a halt and back. What happens on the way is told by the look.
class Tutorial_StartLevel_AbstractCinemaPlayer : public Component {
public:
    using Action = std::function<void()>;

    void PlayCurAnim() { SetSpeed(_prevSpeed); }
    void PauseCurAnim() { SetSpeed(0); }
    void PlayCurAnimSmooth() { _targetSpeed = _prevSpeed; }
    void PauseCurAnimSmooth() { _targetSpeed = 0; }
    float CurAnimNormalizeTime() const { return _animator->NormalizedTime(); }
    void AnimEvent_End() { Tell(_onEndCinema); }

    FIELDS_OF(Component, _animator, _placeholderCar, _stepChangeSpeedAnimator)
    METHODS_OF(Component, AnimEvent_End)

protected:
    void OnCreated() override;
    void OnStep() override;
    static void Tell(const Action& action) {
        if (action) action();
    }
    /// A copy of the template in place of what was there.
    static void Fill(const Ref<Transform>& placeHolder, const std::string& path);

    Ref<Animator> _animator;
    Action _onEndCinema;

private:
    void SetSpeed(float speed);
    Ref<Transform> _placeholderCar;
    float _stepChangeSpeedAnimator = 0.02f, _prevSpeed = 1, _targetSpeed = 1;
};

/// Trolleys come near, and a bomb is dropped.
class Tutorial_StartLevel_CinemaPlayerBomb : public Tutorial_StartLevel_AbstractCinemaPlayer {
public:
    enum class AnimState { None, TrolleyNearPlayer };

    void Init(Action onEndCinema, Action onTrolleyNearPlayer);
    void ResetAnim();
    void PlayAnimBomb();
    void DisableIsOn();
    void AnimEvent_TrolleyNearPlayer();
    void EventDropBomb() { _state = AnimState::None; }
    AnimState State() const { return _state; }

    FIELDS_OF(Tutorial_StartLevel_AbstractCinemaPlayer, _trolley, _placeHolderTrolley1, _placeHolderTrolley2)
    METHODS_OF(Tutorial_StartLevel_AbstractCinemaPlayer, AnimEvent_TrolleyNearPlayer, EventDropBomb)

private:
    std::string _trolley; // its template
    Ref<Transform> _placeHolderTrolley1, _placeHolderTrolley2;
    Action _onTrolleyNearPlayer;
    AnimState _state = AnimState::None;
};

/// Left, ahead, right.
class Tutorial_StartLevel_CinemaPlayerNavigation : public Tutorial_StartLevel_AbstractCinemaPlayer {
public:
    enum class AnimState { None, NavigationTurnLeft, NavigationForward, NavigationTurnRight };

    void Init(Action onEndCinema, Action onLeft, Action onRight, Action onForward);
    void ResetAnim();
    void PlayAnimNavigation();
    void PlayAnimNavigationTurnRight();
    void AnimEvent_StartLeft();
    void AnimEvent_Forward();
    void AnimEvent_StartRight();
    AnimState State() const { return _state; }

    FIELDS_OF(Tutorial_StartLevel_AbstractCinemaPlayer)
    METHODS_OF(Tutorial_StartLevel_AbstractCinemaPlayer, AnimEvent_StartLeft, AnimEvent_Forward, AnimEvent_StartRight)

private:
    Action _onLeft, _onRight, _onForward;
    AnimState _state = AnimState::None;
};

/// Two invaders ahead, and the turbo.
class Tutorial_StartLevel_CinemaPlayerTurbo : public Tutorial_StartLevel_AbstractCinemaPlayer {
public:
    enum class AnimState { None, WaitForUseTurbo };

    void Init(Action onEndCinema, Action onNeedUseTurbo);
    void ResetAnim();
    void PlayAnimTurbo();
    void DisableIsOn();
    void AnimEvent_TurboUse();
    AnimState State() const { return _state; }

    FIELDS_OF(Tutorial_StartLevel_AbstractCinemaPlayer, _enemy, _placeHolderEnemy1, _placeHolderEnemy2)
    METHODS_OF(Tutorial_StartLevel_AbstractCinemaPlayer, AnimEvent_TurboUse)

private:
    std::string _enemy; // its template
    Ref<Transform> _placeHolderEnemy1, _placeHolderEnemy2;
    Action _onNeedUseTurbo;
    AnimState _state = AnimState::None;
};

#include "game/tutorial/cinema_players.h"

#include "engine/scene/scenes.h"
#include "game/level/abstract_level_controller.h"
#include "game/ui/panel.h"

COMPONENT(Tutorial_StartLevel_CinemaPlayerBomb)
COMPONENT(Tutorial_StartLevel_CinemaPlayerNavigation)
COMPONENT(Tutorial_StartLevel_CinemaPlayerTurbo)

void Tutorial_StartLevel_AbstractCinemaPlayer::OnCreated() {
    if (_placeholderCar) _placeholderCar->DestroyChildren();
    _prevSpeed = _targetSpeed = _animator->Speed();
}
void Tutorial_StartLevel_AbstractCinemaPlayer::OnStep() {
    _animator->SetSpeed(MoveTowards(_animator->Speed(), _targetSpeed, _stepChangeSpeedAnimator));
}
void Tutorial_StartLevel_AbstractCinemaPlayer::SetSpeed(float speed) {
    _targetSpeed = speed;
    _animator->SetSpeed(speed);
}
void Tutorial_StartLevel_AbstractCinemaPlayer::Fill(const Ref<Transform>& placeHolder, const std::string& path) {
    if (!placeHolder) return;
    placeHolder->DestroyChildren();
    Templates::Make(path, placeHolder.Get());
}

void Tutorial_StartLevel_CinemaPlayerBomb::Init(Action onEndCinema, Action onTrolleyNearPlayer) {
    _onEndCinema = std::move(onEndCinema);
    _onTrolleyNearPlayer = std::move(onTrolleyNearPlayer);
}
void Tutorial_StartLevel_CinemaPlayerBomb::ResetAnim() {
    _state = AnimState::None;
    DisableIsOn();
    _animator->Play("yarel_tutorial_01_player_bomb_start");
    PauseCurAnim();
}
void Tutorial_StartLevel_CinemaPlayerBomb::PlayAnimBomb() {
    for (const auto& place : {_placeHolderTrolley1, _placeHolderTrolley2}) Fill(place, _trolley);
    _state = AnimState::None;
    _animator->SetBool(AnimatorParams::IsOn, true);
    PlayCurAnim();
}
void Tutorial_StartLevel_CinemaPlayerBomb::DisableIsOn() { _animator->SetBool(AnimatorParams::IsOn, false); }
void Tutorial_StartLevel_CinemaPlayerBomb::AnimEvent_TrolleyNearPlayer() {
    _state = AnimState::TrolleyNearPlayer;
    Tell(_onTrolleyNearPlayer);
}

void Tutorial_StartLevel_CinemaPlayerNavigation::Init(Action onEndCinema, Action onLeft, Action onRight, Action onForward) {
    _onEndCinema = std::move(onEndCinema);
    _onLeft = std::move(onLeft);
    _onRight = std::move(onRight);
    _onForward = std::move(onForward);
}
void Tutorial_StartLevel_CinemaPlayerNavigation::ResetAnim() {
    _state = AnimState::None;
    _animator->Play("None");
}
void Tutorial_StartLevel_CinemaPlayerNavigation::PlayAnimNavigation() {
    _animator->Play("player_navigation_01");
    PlayCurAnim();
}
void Tutorial_StartLevel_CinemaPlayerNavigation::PlayAnimNavigationTurnRight() { _animator->SetTrigger("trigger_NavigationTurnRight"); }
void Tutorial_StartLevel_CinemaPlayerNavigation::AnimEvent_StartLeft() {
    _state = AnimState::NavigationTurnLeft;
    Tell(_onLeft);
}
void Tutorial_StartLevel_CinemaPlayerNavigation::AnimEvent_Forward() {
    _state = AnimState::NavigationForward;
    PlayCurAnim();
    Tell(_onForward);
}
void Tutorial_StartLevel_CinemaPlayerNavigation::AnimEvent_StartRight() {
    _state = AnimState::NavigationTurnRight;
    Tell(_onRight);
}

void Tutorial_StartLevel_CinemaPlayerTurbo::Init(Action onEndCinema, Action onNeedUseTurbo) {
    _onEndCinema = std::move(onEndCinema);
    _onNeedUseTurbo = std::move(onNeedUseTurbo);
}
void Tutorial_StartLevel_CinemaPlayerTurbo::ResetAnim() {
    _state = AnimState::None;
    _animator->Play("player_turbo_01");
    PauseCurAnim();
}
void Tutorial_StartLevel_CinemaPlayerTurbo::PlayAnimTurbo() {
    for (const auto& place : {_placeHolderEnemy1, _placeHolderEnemy2}) Fill(place, _enemy);
    if (AbstractLevelController::AliensFactory) AbstractLevelController::AliensFactory->ReScanEnemies();
    _state = AnimState::None;
    _animator->SetBool(AnimatorParams::IsOn, true);
    _animator->Play("player_turbo_01");
    PlayCurAnim();
}
void Tutorial_StartLevel_CinemaPlayerTurbo::DisableIsOn() { _animator->SetBool(AnimatorParams::IsOn, false); }
void Tutorial_StartLevel_CinemaPlayerTurbo::AnimEvent_TurboUse() {
    _state = AnimState::WaitForUseTurbo;
    Tell(_onNeedUseTurbo);
}

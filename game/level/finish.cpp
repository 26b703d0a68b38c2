#include "game/level/finish.h"

#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_player.h"
#include "game/contracts/layers.h"
#include "game/level/level_controller.h"

COMPONENT(CopterForFinish)
COMPONENT(LevelFinishAfterMission)
COMPONENT(ButtonForMissionGoToFinishAfterButton)

void CopterForFinish::StartFlyDownToTarget(Transform& target, bool targetIsPlayer) {
    _targetTransform = &target;
    if (targetIsPlayer) _skyPos = target.Position() + Vec3{0, 25, 0};
    _next.Stop();
    _next = Start(SetOut(targetIsPlayer ? CopterState::FlyToPlayer : CopterState::FlyToTargetPos, targetIsPlayer ? 1 : 1.5f));
}
Routine CopterForFinish::SetOut(CopterState state, float seconds) {
    co_await Seconds(seconds);
    _copterState = state;
    CopterChildGO->SetActive(true);
    if (!sound) co_return;
    sound->Play(); // not earlier: winning the level stops all sounds
    sound->SetParameter("active", 1);
}

void CopterForFinish::FlyAway() {
    _next.Stop();
    _skyPos = GetTransform().Position() + Vec3{0, 25, 0};
    _copterState = CopterState::FlyUp;
    if (sound) sound->SetParameter("active", 1);
}

bool CopterForFinish::MoveTo(Vec3 aim, float speed) {
    const Vec3 toAim = aim - GetTransform().Position();
    const float step = speed * Time::Delta();
    if (toAim.Flat().Length() > 1) // while the helicopter flies straight up or down, it keeps its heading
        GetTransform().SetRotation(Slerp(GetTransform().Rotation(), Quat::Look(toAim.Flat().Normalized()), Clamp01(5 * Time::Delta())));
    const bool isThere = toAim.Length() <= step;
    GetTransform().SetPosition(isThere ? aim : GetTransform().Position() + toAim.Normalized() * step);
    return isThere;
}

void CopterForFinish::OnFrame() {
    const bool fetches = _copterState == CopterState::FlyToPlayer;
    if ((fetches || _copterState == CopterState::FlyToTargetPos) && _targetTransform) {
        const float above = fetches ? -PointPosMagnetingPlayer->LocalPosition().y : 0.5f;
        if (!MoveTo(_targetTransform->Position() + Vec3{0, above, 0}, FlySpeed)) return;
        _copterState = CopterState::StayingWait;
        if (fetches) _next = Start(MagnetPlayerAndAfterTimeFlyUP());
        else if (sound) sound->SetParameter("active", 0);
    } else if (_copterState == CopterState::FlyUp && MoveTo(_skyPos, LiftSpeed)) {
        _copterState = CopterState::None;
        CopterChildGO->SetActive(PointPosMagnetingPlayer->ChildCount() > 0); // hides an empty helicopter, or its shadow would stay
        if (sound) sound->Stop();
    }
}

Routine CopterForFinish::MagnetPlayerAndAfterTimeFlyUP() {
    Sound::PlayOnce("event:/Objects/Mission/lift", GetTransform().Position());
    _targetTransform->Object().SetLayer(Layers::NoCollision);
    _targetTransform->SetParent(PointPosMagnetingPlayer.Get());
    _targetTransform->SetLocalPosition({});
    if (auto* camera = Camera::Main()) camera->SetSubject(nullptr); // the helicopter covers the car a little, but needn't show its outline
    co_await Seconds(1.15f);
    _copterState = CopterState::FlyUp;
}

void LevelFinishAfterMission::Activate() {
    Sound::PlayOnce("event:/Objects/Mission/lights", GetTransform().Position());
    animatorHeliport->SetBool("is_ON", true);
    copterForFinish->StartFlyDownToTarget(*pointCopterPosAfterActivateFinish, false);
}

void LevelFinishAfterMission::StartFlyCopterToPlayer() {
    _wait.Stop();
    auto& level = *Level_Controller::Instance();
    Car_Player& car = *level.Player();
    level.HUD()->DisableControls();
    car.SetEndGame();
    car.SetCanGo(false);
    if (Body* body = car.Rigidbody()) body->SetKinematic(true);
    copterForFinish->StartFlyDownToTarget(car.GetTransform(), true);
}

Routine LevelFinishAfterMission::WaitForCopter() {
    while (!Fight::IsGamePlay()) co_await NextFrame();
    constexpr float Flight = 2.7f; // about how many seconds the helicopter needs to get here; for the progress bar
    if (barSystem) barSystem->Show(true);
    for (float held = 0; copterForFinish->State() != CopterForFinish::CopterState::StayingWait; co_await NextFrame()) {
        if (!Fight::IsClockRunning()) continue; // time doesn't count while the player's car is wrecked
        const float before = std::exchange(held, held + Time::Delta());
        if (before < secondsToHoldOut && held >= secondsToHoldOut) Activate();
        if (barSystem) barSystem->SetValue(std::min(held / (secondsToHoldOut + Flight), 1.0f));
    }
    if (barSystem) barSystem->Show(false);
}

Routine LevelFinishAfterMission::Wait(float seconds) {
    constexpr float Near = 14; // the helicopter doesn't leave right in front of a player who is this near
    const auto& level = *Level_Controller::Instance();
    const auto& hud = level.HUD();
    for (float left = seconds;; co_await NextFrame()) {
        if (!Fight::IsClockRunning()) continue; // the player's car is a wreck, which may be pushed away, or the level is over
        left -= Time::Delta();
        if (left <= 0 && Distance(level.Player()->Position(), GetTransform().Position()) >= Near) break;
        hud->ShowTimeToFinish(std::max(1, int(std::ceil(left))));
    }
    hud->ShowTimeToFinish(0);
    hud->ShowTooLate();
    animatorHeliport->SetBool("is_ON", false);
    copterForFinish->FlyAway();
    onLate();
}

/// `OnTriggerStay`, not `OnTriggerEnter`: a car that is already waiting here is picked up, too.
void LevelFinishAfterMission::OnTriggerStay(Collider& other) {
    if (copterForFinish->State() == CopterForFinish::CopterState::StayingWait && Level_Controller::PlayerIn(other)) onReach();
}

void ButtonForMissionGoToFinishAfterButton::OnTriggerEnter(Collider& other) {
    if (!Level_Controller::PlayerIn(other)) return;
    SetButtonState_ON();
    const auto buttons = Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>();
    auto* heliport = LevelFinishAfterMission::Find();
    if (heliport && std::ranges::all_of(buttons, &ButtonForMissionGoToFinishAfterButton::IsOn)) heliport->Activate();
}
void ButtonForMissionGoToFinishAfterButton::SetButtonState_ON() {
    if (std::exchange(_isButton_ON, true)) return;
    Sound::PlayOnce("event:/Objects/Mission/button", GetTransform().Position());
    ButtonAnimator->SetBool("is_ON", true);
    if (Flash) Flash->SetActive(true);
    onPress();
}
void ButtonForMissionGoToFinishAfterButton::SetButtonState_OFF() {
    _isButton_ON = false;
    ButtonAnimator->SetBool("is_ON", false);
}

#include "game/level/mission_shauts.h"

#include "engine/scene/time.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/level/camera_controller.h"
#include "game/level/level_controller.h"

#include <algorithm>

COMPONENT(MissionShauts)

namespace {
/// Whether a bubble at `place` hides one of the player's opponents from the camera, which is at `eye`.
bool HidesOpponent(const Car_Player& player, Vec3 place, Vec3 eye) {
    constexpr float Near = 1.8f; // units between the opponent and the center of the hidden ground
    const Vec3 hidden = place + (place - eye) * (place.y / (eye.y - place.y));
    return std::ranges::any_of(Fight::GetActors(), [&](const IActor* actor) {
        return EntitiesEnurableHandler::IsValid(actor) && actor->Team() != Teams::Undefined &&
               TeamsUtility::IsOpponent(player.Team(), actor->Team()) && Distance(actor->Position().Flat(), hidden.Flat()) < Near;
    });
}
}

void MissionShauts::OnCreated() {
    if (const auto* level = Level_Controller::Instance())
        for (auto* event : {&level->Missions->OnCompleteCurrentMission, &level->Missions->onNextStep}) event->Add(*this, [this] { ReInit(); });
}
void MissionShauts::ReInit() {
    _shautsDelayer.Stop();
    _isShown = false;
    if (Object().IsActive()) _shautsDelayer = Start(ShautsDelayer());
}

Routine MissionShauts::ShautsDelayer() {
    constexpr float Before = 5, Shown = 5, Pause = 15; // seconds: before the bubble appears, while it is shown, and after it
    co_await Frames(3);                                // until the mission exists
    const auto* level = Level_Controller::Instance();
    if (!level || !level->Player()) co_return;
    Show(level->Missions->MainMission().HintIcon());
    _arrow = ArrowToTarget::Instance();
    for (;;) {
        co_await Seconds(Before);
        _isShown = true;
        co_await Seconds(Shown);
        _isShown = false;
        co_await Seconds(Pause);
    }
}

void MissionShauts::Show(const std::string& picture) {
    static constexpr std::string_view Front = "front:"; // a picture with this prefix is a model file, not an icon
    const bool isModel = picture.starts_with(Front);
    Boss->Object().SetActive(isModel);
    if (isModel) Boss->SetFile(picture.substr(Front.size()));
    Picture->text = isModel ? "" : picture;
    Picture->color = Color::Hex(picture == "id-card" ? 0x2F8CFF : 0xFF6A13); // like the card on the road and the one that the panel asks for
    Balloon->order = isModel ? 0 : 9; // drawn over roofs, unless a model has to be in front of it; see `OnLateFrame`
}

float MissionShauts::Aside(Vec3 car, Quat rotation) const {
    constexpr float Usual = 1.1f;
    constexpr float Gap = 1.9f;   // between the centers of the bubble and what it mustn't cover
    constexpr float Below = 1.9f; // anything less far up the screen than this is below the bubble
    if (!_arrow) return Usual;
    // The bubble mustn't cover the arrow or, once that is hidden, the target close ahead.
    const bool isPointing = _arrow->Arrow().CurState != ArrowSmoothShowHide::State::Hided;
    const SceneObject* target = isPointing ? &_arrow->Arrow().Object() : _arrow->Target();
    if (!target) return Usual;
    const Vec3 kept = rotation.Inverse() * (target->GetTransform().Position() - car);
    return kept.z < Below || kept.x > Usual + Gap ? Usual : std::max(Usual, kept.x + Gap);
}

void MissionShauts::OnLateFrame() {
    const auto* level = Level_Controller::Instance();
    const auto* player = level ? level->Player() : nullptr;
    const Camera* camera = player ? level->CameraControllerSystem()->Cam() : nullptr;
    if (!camera) return;
    const Quat rotation = Quat::Euler(0, camera->GetTransform().EulerAngles().y, 0);
    constexpr float Speed = 12; // units per second
    _aside = MoveTowards(_aside, Aside(player->Position(), rotation), Speed * Time::Delta());
    // There is room for a boss's health bar between the player's bars and the bubble.
    const Vec3 place = player->Position() + rotation * Vec3{_aside, 3.7f, 1.75f};
    _isShown = _isShown && !HidesOpponent(*player, place, camera->GetTransform().Position());
    missionShautsAnimator->SetBool("is_ON", _isShown && Fight::IsGamePlay() && !player->IsDeath());
    // A model can't be drawn over roofs. So it is moved toward the camera until it is above them, and gets smaller to look the same.
    const float moved = Boss->Object().ActiveSelf() ? 0.6f : 0;
    GetTransform().SetPose({Lerp(place, camera->GetTransform().Position(), moved), rotation});
    GetTransform().SetLocalScale(Vec3{1, 1, 1} * (1 - moved));
}

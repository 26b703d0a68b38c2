#include "game/level/mission_shauts.h"

#include "game/level/camera_controller.h"
#include "game/level/level_controller.h"

COMPONENT(MissionShauts)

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
    Balloon->order = isModel ? 0 : 9; // drawn over roofs, unless a model has to be in front of it
}

void MissionShauts::OnLateFrame() {
    const auto* level = Level_Controller::Instance();
    const auto* player = level ? level->Player() : nullptr;
    if (!player) return;
    missionShautsAnimator->SetBool("is_ON", _isShown && Fight::IsGamePlay() && !player->IsDeath());
    const Camera* camera = level->CameraControllerSystem()->Cam();
    if (!camera) return;
    const Quat rotation = Quat::Euler(0, camera->GetTransform().EulerAngles().y, 0);
    // There is room for a boss's health bar between the player's bars and the bubble.
    GetTransform().SetPose({player->Position() + rotation * Vec3{1.1f, 3.7f, 1.75f}, rotation});
}

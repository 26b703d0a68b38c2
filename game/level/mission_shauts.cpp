#include "game/level/mission_shauts.h"

#include "game/level/camera_controller.h"
#include "game/level/level_controller.h"

COMPONENT(MissionShauts)

namespace {
using MissionType = Missions_Level::Type;

/// As the table of missions has it, or what the same mission wants next. Empty when nothing is left to do.
std::string FindPicture(const Level_Controller& level) {
    const Missions_Level& missions = *level.Missions;
    auto& config = MissionsConfig::Instance();
    if (missions.GetIndexUnCompleatedMission() < 0)
        return missions.MissionCompletedGoFinish ? config.GetIco(MissionType::SubMission_GoToHelicopter) : "";
    const auto& basket = level.Player()->basket;
    const MissionType type = missions.MainMission().MissionType;
    if (type == MissionType::FindKey && basket) return "id-card";
    if (type == MissionType::HelpFriend && !basket) return "tint";
    return config.GetIco(type, level.LevelInfo ? level.LevelInfo->LevelMission.BossType : Pool::Enemy::none);
}
}

void MissionShauts::OnCreated() {
    if (const auto* level = Level_Controller::Instance(); level && level->Missions)
        for (auto* event : {&level->Missions->OnCompleteCurrentMission, &level->Missions->onNextStep}) event->Add(*this, [this] { ReInit(); });
}
void MissionShauts::ReInit() {
    _shautsDelayer.Stop();
    _isShown = false;
    if (Object().IsActive()) _shautsDelayer = Start(ShautsDelayer());
}

Routine MissionShauts::ShautsDelayer() {
    constexpr float Before = 5, Shown = 5, Pause = 15; // seconds
    co_await Frames(3);                                // what was carried is put down by then
    const auto* level = Level_Controller::Instance();
    if (!level || !level->Missions || !level->Player()) co_return;
    const std::string picture = FindPicture(*level);
    if (picture.empty()) co_return;
    Show(picture);
    for (;;) {
        co_await Seconds(Before);
        _isShown = true;
        co_await Seconds(Shown);
        _isShown = false;
        co_await Seconds(Pause);
    }
}

void MissionShauts::Show(const std::string& picture) {
    static constexpr std::string_view Front = "front:"; // a model
    const bool isModel = picture.starts_with(Front);
    Boss->Object().SetActive(isModel);
    if (isModel) Boss->SetFile(picture.substr(Front.size()));
    Picture->text = isModel ? "" : picture;
}

void MissionShauts::OnLateFrame() {
    const auto* level = Level_Controller::Instance();
    const auto* player = level ? level->Player() : nullptr;
    if (!player || !level->CameraControllerSystem()) return;
    missionShautsAnimator->SetBool("is_ON", _isShown && Fight::IsGamePlay() && !player->IsDeath());
    const Camera* camera = level->CameraControllerSystem()->Cam();
    if (!camera) return;
    const Quat turn = Quat::Euler(0, camera->GetTransform().EulerAngles().y, 0);
    GetTransform().SetPose({player->Position() + turn * Vec3{1.1f, 2.6f, 1.75f}, turn});
}

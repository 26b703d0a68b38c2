#include "game/level/check_points.h"

#include "engine/sound/sound.h"
#include "game/data/config/game_constants.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"

COMPONENT(CheckPoint)
COMPONENT(CheckPointTutorial)
COMPONENT(CheckPointsController)
COMPONENT(CheckPointsTutorialController)

void CheckPoint::CheckCollision(Collider& collider) {
    if (collider.Object().Tag() == GameConstants::TagPlayer && _actionTriggerEnter) _actionTriggerEnter(Index);
}

void CheckPointTutorial::CheckCollision(Collider& collider) {
    if (_isActivated && collider.Object().Tag() == GameConstants::TagPlayer && _actionTriggerEnter) _actionTriggerEnter(Index);
}
void CheckPointTutorial::Activate() {
    _isActivated = true;
    _animator->SetBool("is_ON", false);
}
void CheckPointTutorial::DeActivate() {
    _isActivated = false;
    _animator->SetBool("is_ON", true);
}

void CheckPointsTutorialController::OnFirstFrame() {
    for (auto* gate : Scenes::FindAll<CheckPointTutorial>()) {
        _checkPoints.push_back(gate);
        gate->Init([this, gate](int) { Event_CheckPointPassed(*gate); });
    }
    Reset();
}
void CheckPointsTutorialController::Reset() {
    for (const auto& gate : _checkPoints) gate->Activate();
}
void CheckPointsTutorialController::Event_CheckPointPassed(CheckPointTutorial& gate) {
    Sound::PlayOnce("event:/Objects/Mission/checkpoint", gate.GetTransform().Position());
    gate.DeActivate();
}

void CheckPointsController::OnFirstFrame() { Start(Begin()); }
Routine CheckPointsController::Begin() {
    if (Game::IsArena()) co_return;
    while (!Level_Controller::Instance()) co_await NextFrame();
    co_await NextFrame();
    if (const auto* level = Level_Controller::Instance(); level && level->LevelInfo) Init(int(level->LevelInfo->LevelMission.TargetCount));
}

void CheckPointsController::Init(int countCheckPoint) {
    _maxCountCheckPointsInMissionTarget = countCheckPoint;
    if (std::exchange(_isInited, true)) return;
    for (auto* gate : Scenes::FindAll<CheckPoint>()) {
        _checkPoints.push_back(gate);
        gate->Init([this](int index) { Event_CheckPointPassed(index); });
    }
    ActiveNextCheckPoint();
}
void CheckPointsController::DisableAllCheckPoint() {
    for (const auto& gate : _checkPoints)
        if (gate) gate->Object().SetActive(false);
}
CheckPoint* CheckPointsController::GetCheckPointByIndex(int index) const {
    for (const auto& gate : _checkPoints)
        if (gate && gate->Index == index) return gate.Get();
    return nullptr;
}
SceneObject* CheckPointsController::GetCurrentCheckPointAndActive() {
    CheckPoint* gate = GetCheckPointByIndex(_index);
    if (!gate) return nullptr;
    gate->Object().SetActive(true);
    return &gate->Object();
}
SceneObject* CheckPointsController::ActiveNextCheckPoint() {
    DisableAllCheckPoint();
    ++_index;
    SceneObject* gate = GetCurrentCheckPointAndActive();
    if (gate) onActiveNextCheckPoint(*gate);
    return gate;
}
void CheckPointsController::Event_CheckPointPassed(int indexCheckPoint) {
    if (Fight::IsOver()) return; // the car may still roll through a gate
    if (const CheckPoint* gate = GetCheckPointByIndex(indexCheckPoint))
        Sound::PlayOnce("event:/Objects/Mission/checkpoint", gate->GetTransform().Position());
    if (indexCheckPoint >= _maxCountCheckPointsInMissionTarget) DisableAllCheckPoint();
    else ActiveNextCheckPoint();
    onTriggerCheckPoint(indexCheckPoint);
}

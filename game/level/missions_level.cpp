#include "game/level/missions_level.h"

#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/contracts/hud.h"
#include "game/contracts/missions.h"
#include "game/data/progress/levels.h"
#include "game/level/level_controller.h"

COMPONENT(Missions_Level)

void Missions_Level::Init(int packNum, int levelNum) {
    _missions.clear();
    MissionCompletedGoFinish = false;
    _mainMissionIndex = 0;
    const auto* level = LevelsConfig::Instance().GetLevelInfo(packNum, levelNum);
    if (!level) return;
    for (const auto& stage : level->Stages)
        for (const auto& mission : stage.Missions) timers.push_back(int(mission.TargetCount));
    _missions.push_back(Mission::Make(level->LevelMission));
    Mission::Row box;
    box.MissionType = Type::FindBox_onLevel;
    box.TargetCount = 1;
    if (Progress::levels().IsBoxActivate_onCurrentLevel() && MainMission().MissionType != box.MissionType) _missions.push_back(Mission::Make(box));
    Level_Controller::Instance()->HUD()->InitMissions(_missions);
}

void Missions_Level::SetActiveAllMissions() {
    for (const auto& mission : _missions) mission->IsActive = true;
}
void Missions_Level::Begin(Level_Controller& level) {
    for (const auto& mission : _missions) mission->Begin(level);
}
Mission* Missions_Level::GetMission(Type type) const {
    for (const auto& mission : _missions)
        if (mission->MissionType == type) return mission.get();
    return nullptr;
}

void Missions_Level::Complete(Mission& mission) {
    if (!mission.IsCompleted && mission.Counter >= mission.TargetCount) {
        OnCompleteCurrentMission();
        mission.IsCompleted = true;
        mission.IsActive = false;
        Sound::PlayOnce("event:/UI/mission_done");
    }
}
void Missions_Level::AddMissionCounter(Type type, float count) {
    if (Mission* mission = GetMission(type)) {
        mission->AddCounter(count);
        Complete(*mission);
    }
}

void Missions_Level::OnFrame() { AdvanceClock(Time::Delta()); }

void Missions_Level::AdvanceClock(float seconds) {
    auto& level = *Level_Controller::Instance();
    // The clock stops after the last phase, and when the level is won.
    if (!Fight::IsClockRunning() || level.isTutorialLevel || IsMainCompleted() || _countFadedStar >= std::min(int(timers.size()), 3)) return;
    const float phase = float(timers[size_t(_countFadedStar)]);
    const auto show = [&] { level.HUD()->UpdateStarTime(int(_timerVisual), phase, _countFadedStar); };
    if (_timer <= 0) {
        _timer = _timerCheker = _timerVisual = phase;
        show();
    }
    _timer -= seconds;
    if (_timerCheker - _timer >= _coefForUpdate) {
        _timerCheker = _timer;
        show();
    }
    _timerVisual = _timer + 1;
    if (_timer <= 0 && ++_countFadedStar >= 3) level.FailLevel();
}

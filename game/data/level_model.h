#pragma once

#include "game/data/progress/levels.h"

#include <memory>
#include <vector>

// A level as the briefing and the factories of enemies see it: its table beside what the player has done there. Rows of the
// tables last for the run.

struct MissionModel {
    const LevelsConfig::LevelClass::Stage::Mission* configMission;
    std::shared_ptr<Progress::Levels::LevelClass::Stage::Mission> progressMission;

    bool IsWinned() const { return progressMission->IsWinned(); }
};

class LevelModel;

class StageModel {
public:
    StageModel(const LevelModel& level, int stageIndex);

    bool IsCompleted() const { return mainMission.IsWinned(); }

    MissionModel mainMission{};
    std::vector<MissionModel> additionsMissions;
    int stageIndex;
    const LevelsConfig::LevelClass::Stage* configStage;
    std::shared_ptr<Progress::Levels::LevelClass::Stage> progressStage;
};

class LevelModel {
public:
    /// Throws when there is no such level.
    LevelModel(int pack, int level);

    const LevelsConfig::LevelClass& configLevel;
    const std::shared_ptr<Progress::Levels::LevelClass> progressLevel;
    const std::vector<StageModel>& stages() const { return _stages; }

private:
    std::vector<StageModel> _stages;
};

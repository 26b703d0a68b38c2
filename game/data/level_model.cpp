#include "game/data/level_model.h"

#include "engine/core/text.h"

#include <stdexcept>

namespace {
const LevelsConfig::LevelClass& Need(int pack, int level) {
    if (const auto* found = LevelsConfig::Instance().GetLevelInfo(pack, level)) return *found;
    throw std::out_of_range(Format("There is no level {}_{}", pack, level));
}
}

StageModel::StageModel(const LevelModel& level, int stageIndex)
    : stageIndex(stageIndex), configStage(&level.configLevel.Stages.at(size_t(stageIndex))),
      progressStage(level.progressLevel->stages.at(size_t(stageIndex))) {
    for (size_t i = 0; i < progressStage->missions.size(); ++i) {
        const MissionModel mission{&configStage->Missions.at(i), progressStage->missions[i]};
        if (int(i) == configStage->mainMissionIndex) mainMission = mission;
        else additionsMissions.push_back(mission);
    }
    if (!mainMission.progressMission) throw std::out_of_range("a stage has no main mission");
}

LevelModel::LevelModel(int pack, int level) : configLevel(Need(pack, level)), progressLevel(Progress::levels().GetLevel(pack, level)) {
    if (!progressLevel) throw std::out_of_range(Format("The saved game has no level {}_{}", pack, level));
    for (int i = 0; i < int(progressLevel->stages.size()); ++i) _stages.emplace_back(*this, i);
}

#pragma once

#include "game/contracts/missions.h"
#include "game/data/config/levels.h"

/// Replaces a level's mission until this object is destroyed.
struct GivenMission {
    GivenMission(int pack, int level, const char* kind) {
        LevelsConfig::Instance().GetLevelInfo(pack, level)->LevelMission.MissionType = ParseEnum<Contracts::Missions_Level::Type>(kind).value();
    }
    GivenMission(const GivenMission&) = delete;
    ~GivenMission() { Configs::Reload(); }
};

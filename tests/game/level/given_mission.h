#pragma once

#include "game/contracts/missions.h"
#include "game/data/config/levels.h"

/// Gives a level another mission than its row, until this object is destroyed.
struct GivenMission {
    GivenMission(int pack, int level, const char* kind) {
        LevelsConfig::Instance().GetLevelInfo(pack, level)->LevelMission.MissionType = ParseEnum<Contracts::Missions_Level::Type>(kind).value();
    }
    GivenMission(const GivenMission&) = delete;
    ~GivenMission() { Configs::Reload(); }
};

#include "game/level/missions/mission.h"

#include "engine/core/log.h"
#include "game/contracts/missions.h"
#include "game/level/level_controller.h"

namespace {
auto& Makers() {
    static std::map<Mission::Type, std::shared_ptr<Mission> (*)()> makers;
    return makers;
}
}

void Mission::Register(const char* name, std::shared_ptr<Mission> (*make)()) { Makers()[Type(EnumTableOf(Type{}).Add(name))] = make; }

std::shared_ptr<Mission> Mission::Make(const Row& row) {
    const auto maker = Makers().find(row.MissionType);
    if (maker == Makers().end()) Log::Error("No class in game/level/missions is called {}", EnumName(row.MissionType));
    auto mission = maker == Makers().end() ? std::make_shared<Mission>() : maker->second();
    mission->_row = row;
    mission->MissionType = row.MissionType;
    mission->TargetCount = row.TargetCount;
    return mission;
}

void Mission::Count(float count) {
    if (IsActive) Level_Controller::Instance()->AddMissionCounter(MissionType, count);
}

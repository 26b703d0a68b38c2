#include "game/data/config/recurring.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/contracts/missions.h"
#include "game/data/config/library.h"
#include "game/data/progress/levels.h"

const ConfigLibrary::LibrariItem& ConfigLibrary::GetItemFromTypeAndId(Kind type, int id) const {
    const ListItems& list = type == Kind::Gadget   ? GadgetsCFG
                            : type == Kind::Ram    ? RamsCFG
                            : type == Kind::Turret ? TurretsCFG
                            : type == Kind::Drone  ? DronesCFG
                            : type == Kind::Bomb   ? BombsCFG
                                                   : EnemyCFG;
    const auto* found = FindRow(list.items, [&](const LibrariItem& item) { return item.id == id; });
    return found ? *found : usual;
}

const WeeklyMissionsConfig::Mission& WeeklyMissionsConfig::GetMissionByID(int id) const {
    const Mission* found = FindRow(Missions, [&](const Mission& mission) { return mission.ID == id; });
    return found ? *found : Missions.at(0);
}
int WeeklyMissionsConfig::GetTimeByComplexity(Difficulty complexity) const {
    if (const auto* found = FindRow(TimesToReload, [&](const TimeToReload& row) { return row.Complexity == complexity; })) return found->Hours;
    Log::Error("Error! GetTimeByComplexity {}", EnumName(complexity));
    return 0;
}

const DailyBonusConfig::DailyBonusByDay& DailyBonusConfig::GetBonusByDayNumber(int dayNumber) const {
    return GetBonusDayArrByDayNumber(dayNumber).ListProgressiveDailyBonuses.at(size_t(Progress::levels().GetCurIndextDailyBonusByDay(dayNumber)));
}

int CinemaConfig::Panel::GetRandomRewardIndex() const { return Random::Range(0, int(Rewards.size())); }

#include "game/map/recurring/weekly_missions_manager.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/car_info_model.h"
#include "game/data/level_tally.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/transaction.h"
#include "game/data/progress/weekly.h"
#include "game/services/analytics_manager.h"
#include "game/services/game_center.h"

COMPONENT(WeeklyMissions_Manager)

namespace {
using Manager = WeeklyMissions_Manager;
using EventCategoty = AnalyticsManager::EventCategoty;
using EventAction = AnalyticsManager::EventAction;

void CountWin(const LevelTally& tally) {
    if (!tally.isWon) return;
    const auto& tell = ServiceHooks::Get().onWeeklyAction;
    tell(Manager::Type::WinStages, 1);
    if (tally.KilledEnemies() + tally.killedCivils == 0) tell(Manager::Type::NoKillLevel, 1);
    if (!tally.isUsedBomb) tell(Manager::Type::DontUseBomb, 1);
    if (!tally.isPlayerWasDamaged) tell(Manager::Type::NoDamageLevel, 1);
    tell(Manager::Type::FinishLevelOnTime, tally.seconds);
}

/// Whether the player can complete a mission of this type. Upgrade missions need enough upgrades left on the player's cars.
bool CanBeDone(Manager::Type type, int count) {
    if (type != Manager::Type::Upgrades) return true;
    for (const int id : Progress::cars().GetIdsBuyedCar()) {
        const CarInfoModel car(id);
        count -= car.MaxIndexLevelUpgrade() - car.CurrentIndexLevelUpgrade();
    }
    return count <= 0;
}

const Subscription connected[] = {
    LevelTally::onEnd().AddForever(CountWin),
    ServiceHooks::Get().onWeeklyAction.AddForever([](Manager::Type type, float value) { Manager::Instance().AddMissionAction(type, value); }),
    ServiceHooks::Get().onCheckWeek.AddForever([] {
        Manager::Instance().ReInit();
        Manager::Instance().CheckTime();
    }),
};
}

void WeeklyMissions_Manager::ReInit() {
    for (const auto& car : Progress::cars().List) {
        car->onUpgraded.Remove(*this);
        car->onUpgraded.Add(*this, [this](int) { AddMissionAction(Type::Upgrades, 1); });
    }
}

void WeeklyMissions_Manager::AddMissionAction(Type type, float value) {
    if (value < 0) return; // replaying a level with fewer stars takes nothing back
    Progress::game().AddStatisticsValue(type, value);
    const auto& missions = Progress::weeklyMission().Missions;
    for (size_t i = 0; i < missions.size(); ++i) { // by index: the list may change in this loop, and copying it would be slow
        const auto mission = missions[i];
        if (mission->Type != type || mission->Reload) continue;
        if (type != Type::FinishLevelOnTime) {
            mission->AddCurrent(value);
        } else if (value < float(mission->Target)) {
            mission->Compleate = true;
            AnalyticsManager::LogEvent(EventCategoty::weekly_missions, EventAction::weekly_missions, "win");
            GameCenter::OnCompleteWeeklyMission(1);
        }
    }
}

void WeeklyMissions_Manager::CheckTime() {
    auto& week = Progress::weeklyMission();
    if (week.IsOver()) WeekRewards::TakeAll(); // the points expire with the week, but what they have earned doesn't
    if (week.IsReInit_Week()) week.StartNewWeek();
    for (int* number : {&week.WeekCurrent, &week.WeekMax, &week.MissionMax, &week.MissionCurrent}) *number = std::max(1, *number);
    KeepKnown(
        week.Missions, [](const auto& mission) { return int(mission.Complexity); },
        [](int complexity) { return complexity >= int(Complexity::Easy) && complexity <= int(Complexity::Hard); });
    CheckMissions();
    for (size_t i = 0; i < week.Missions.size(); ++i) {
        const auto& mission = *week.Missions[i];
        if (!mission.Compleate && !CanBeDone(mission.Type, mission.Target - int(mission.Current))) CreateMission(mission.Complexity, int(i), false);
    }
    for (const auto complexity : {Complexity::Easy, Complexity::Medium, Complexity::Hard})
        if (!FindRecord(week.Missions, [=](const auto& mission) { return mission.Complexity == complexity; })) CreateMission(complexity, -1, false);
}

void WeeklyMissions_Manager::CheckMissions() {
    for (const auto& mission : Progress::weeklyMission().Missions)
        if (mission->IsNextDue()) mission->Reload = false;
}

void WeeklyMissions_Manager::CreateMission(Complexity complexity, int indexToReplace, bool noTime) {
    const auto& config = WeeklyMissionsConfig::Instance();
    const auto& row = config.GetMissionByID(GetNewMission_ID(complexity));
    const int hours = noTime ? 0 : config.GetTimeByComplexity(complexity);
    Progress::weeklyMission().AddMission(row.Type, row.Complexity, row.Target, row.ID, hours, indexToReplace);
    Log::Info("{} || {}", row.ID, EnumName(complexity));
}

int WeeklyMissions_Manager::GetNewMission_ID(Complexity complexity) const {
    const auto& config = WeeklyMissionsConfig::Instance();
    const auto& missions = Progress::weeklyMission().Missions;
    for (int tries = 0; tries < 100; ++tries) {
        const int id = Random::Range(0, int(config.Missions.size()));
        const bool isRunning = FindRecord(missions, [id](const auto& mission) { return mission.ID == id; }) != nullptr;
        const auto& row = config.GetMissionByID(id);
        if (!isRunning && row.Complexity == complexity && CanBeDone(row.Type, row.Target)) return id;
    }
    Log::Error("GetNewMission Error! id = -1  complexity {}", EnumName(complexity));
    return 0;
}

bool WeeklyMissions_Manager::CanGetActiveReward(int index) const {
    auto& week = Progress::weeklyMission();
    const auto& line = WeeklyMissionsConfig::Instance().RewardsLine;
    return index >= 0 && index < int(line.size()) && !week.GetRewardByIndex(index)->IsGated &&
           week.PointsCurrent >= line[size_t(index)].PointsToReward;
}
bool WeeklyMissions_Manager::CanGetLast() const {
    auto& week = Progress::weeklyMission();
    const auto& config = WeeklyMissionsConfig::Instance();
    return week.PointsCurrent >= config.WeeklyMission_Points && !week.GetRewardByIndex(int(config.RewardsLine.size()))->IsGated;
}

namespace WeekRewards {
namespace {
/// Logs the player's progress in this week, unless they got further in an earlier week.
void TellProgress(int position) {
    const auto& week = Progress::weeklyMission();
    if (week.MissionCurrent < week.MissionMax || week.WeekCurrent < week.WeekMax) return;
    const std::string label = Format("{}_{}", week.WeekCurrent, position);
    AnalyticsManager::LogEvent(EventCategoty::weekly_missions, EventAction::progression, label);
    AnalyticsManager::LogEventFA("weekly_missions", "weekly_missions", label);
}

Reward Give(const WeeklyMissionsConfig::Reward& row) {
    const Reward reward = Rewards::From(row);
    Rewards::Give(reward);
    return reward;
}

std::vector<Reward> TakeWeeksEnd() {
    const auto& config = WeeklyMissionsConfig::Instance();
    auto& week = Progress::weeklyMission();
    const int line = int(config.RewardsLine.size()), end = line + 1;
    const int before = std::exchange(week.MissionCurrent, end);
    TellProgress(end);
    if (before < line)
        for (int position = line; position >= before; --position) TellProgress(position);

    std::vector<Reward> taken;
    for (int i = 0; i < line; ++i)
        if (!std::exchange(week.GetRewardByIndex(i)->IsGated, true)) taken.push_back(Give(config.RewardsLine[size_t(i)]));
    const int last = int(config.LastRewardsLine.size()) - 1;
    taken.push_back(Give(config.LastRewardsLine.at(size_t(std::clamp(week.WeekEndReward_Index, 0, last)))));
    week.GetRewardByIndex(line)->IsGated = week.WeekEnd_RewardGated = true;
    week.WeekEndReward_Index = std::min(week.WeekEndReward_Index + 1, last);
    week.MissionCurrent = 1;
    Manager::Instance().CheckTime();
    return taken;
}
}

void TakeMission(int index) {
    auto& week = Progress::weeklyMission();
    auto& mission = *week.Missions.at(size_t(index));
    if (!mission.Compleate || mission.RewardTaken) return;
    const Transaction transaction;
    week.PointsCurrent += WeeklyMissionsConfig::Instance().GetMissionByID(mission.ID).RewardPoints;
    mission.RewardTaken = mission.Reload = mission.NeedReInit = true;
    mission.StartTime = GameClock::Now();
    GameCenter::OnCompleteWeeklyMission(1);
    AnalyticsManager::LogEvent(EventCategoty::weekly_missions, EventAction::weekly_missions, "take");
}

std::vector<Reward> Take(int index) {
    const auto& line = WeeklyMissionsConfig::Instance().RewardsLine;
    const Transaction transaction;
    if (index >= int(line.size())) return Manager::Instance().CanGetLast() ? TakeWeeksEnd() : std::vector<Reward>();
    if (!Manager::Instance().CanGetActiveReward(index)) return {};
    auto& week = Progress::weeklyMission();
    if (index > 0) week.MissionCurrent = index + 1;
    TellProgress(week.MissionCurrent);
    if (index == 0) week.MissionCurrent = 1;
    week.MissionMax = std::max(week.MissionMax, week.MissionCurrent);
    week.GetRewardByIndex(index)->IsGated = true;
    return {Give(line[size_t(index)])};
}

void TakeAll() {
    for (int i = 0; i < int(Progress::weeklyMission().Missions.size()); ++i) TakeMission(i);
    if (!IsExistReward()) return;
    for (int i = 0; i <= int(WeeklyMissionsConfig::Instance().RewardsLine.size()); ++i) Take(i);
}

bool IsExistReward() {
    for (int i = 0; i < int(WeeklyMissionsConfig::Instance().RewardsLine.size()); ++i)
        if (Manager::Instance().CanGetActiveReward(i)) return true;
    return Manager::Instance().CanGetLast();
}
}

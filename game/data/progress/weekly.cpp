#include "game/data/progress/weekly.h"

#include "engine/core/math.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/time_left.h"

using Week = Progress::WeeklyMission;
using Cinema = Progress::Cinema;

void Week::Mission::AddCurrent(float add) {
    Current += add;
    if (ToInt(Current) >= Target) Compleate = true;
}
bool Week::Mission::IsNextDue() const { return NeedReInit && StartTime.AddHours(HoursToOpen) < GameClock::Now(); }

std::shared_ptr<Week::Reward> Week::GetRewardByIndex(int index) {
    while (int(Rewards.size()) <= index) Rewards.push_back(std::make_shared<Reward>());
    return Rewards.at(size_t(index));
}

bool Week::IsOver() const { return (GameClock::Now() - TimeStart_Week).Days() >= 7; }
bool Week::IsReInit_Week() {
    if (!IsOver()) return WeekEnd_RewardGated;
    WeekCurrent = MissionCurrent = 1;
    return true;
}
void Week::StartNewWeek() {
    if (IsOver()) Missions.clear();
    Rewards.clear();
    if (const size_t line = WeeklyMissionsConfig::Instance().RewardsLine.size()) GetRewardByIndex(int(line) - 1);
    TimeStart_Week = GameClock::Now();
    WeekEnd_RewardGated = false;
    PointsCurrent = 0;
    ++WeekCurrent;
    MissionCurrent = 1;
    if (WeekMax < WeekCurrent) {
        WeekMax = WeekCurrent;
        MissionMax = 1;
    }
}
void Week::AddMission(Kind type, Difficulty complexity, int target, int id, int hoursToOpen, int replaceIndex) {
    auto mission = std::make_shared<Mission>();
    mission->Type = type;
    mission->Complexity = complexity;
    mission->Target = target;
    mission->ID = id;
    mission->HoursToOpen = hoursToOpen;
    mission->StartTime = GameClock::Now();
    if (replaceIndex == -1) Missions.push_back(std::move(mission));
    else Missions.at(size_t(replaceIndex)) = std::move(mission);
}

bool Cinema::IsLineNeedReload() const {
    const auto& panels = CinemaConfig::Instance().Panels;
    if (GameClock::Now() >= StartTime.AddHours(CinemaConfig::Instance().HoursToResetPanels)) return true;
    if (RewardsIndex.size() != panels.size() || CollectedPanelsCount < 0) return true;
    for (size_t i = 0; i < panels.size(); ++i)
        if (RewardsIndex[i] < 0 || size_t(RewardsIndex[i]) >= panels[i].Rewards.size()) return true;
    return false;
}
void Cinema::CheckProgress() {
    if (!IsLineNeedReload()) return;
    StartTime = GameClock::Now();
    CollectedPanelsCount = 0;
    LastPanel_Time = DateTime::MinValue();
    RewardsIndex.clear();
    for (const auto& panel : CinemaConfig::Instance().Panels) RewardsIndex.push_back(panel.GetRandomRewardIndex());
}
TimeSpan Cinema::TimeLeftToPanel() const {
    const auto& panel = CinemaConfig::Instance().Panels.at(size_t(CollectedPanelsCount));
    return LastPanel_Time.AddMinutes(panel.MinutesToUnlock) - GameClock::Now();
}
bool Cinema::IsPaneTimeEnd() const { return !IsLastRewardCollected() && IsTimeUp(TimeLeftToPanel()); }

void Cinema::UnlockedCinematicByType(CinematicNameType type) {
    if (const auto cinematic = GetCinematicByType(type)) cinematic->isUnlocked = true;
}
void Cinema::CheckUnlockCinematicsByProgress() {
    using enum CinematicNameType;
    const auto unlock = [this](bool isSeen, std::initializer_list<CinematicNameType> types) {
        for (const auto type : types)
            if (isSeen) UnlockedCinematicByType(type);
    };
    const auto owns = [](::Cars car) { return cars().IsBuyedCarFromId(int(car)); };
    unlock(game().Tutorial_StartLevel_Compleate, {ALIEN_INVASION});
    unlock(game().Tutorial_Cocoon_Cinematic_Compleate, {CIVILS_TRANSFORMATION});
    unlock(game().Tutorial_Players_CinematicShowed, {CARS_KIDNAPPING});
    unlock(owns(::Cars::GATOR), {BOSS_1_INTRO, BOSS_1_DEFEAT, GATOR_RESCUE});
    unlock(game().Tutorial_RocketDestroy_Cinematic_Compleate, {ROCKET_DESTRUCTION});
    unlock(owns(::Cars::BUS), {BOSS_2_INTRO});
    unlock(owns(::Cars::BERSERKER), {BOSS_3_INTRO});
}

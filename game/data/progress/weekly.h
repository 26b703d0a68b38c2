#pragma once

#include "game/data/config/recurring.h"
#include "game/data/progress/progress.h"

/// The missions of this week, and what its points have paid so far.
class Progress::WeeklyMission : public Tracked {
public:
    using Kind = Contracts::WeeklyMissions_Manager::Type;
    using Difficulty = Contracts::WeeklyMissions_Manager::Complexity;

    struct Mission : Tracked {
        void AddCurrent(float add);
        /// It was taken, and the next one waits in its place. That begins when the player looks in.
        bool IsNextDue() const;

        int ID = 0, HoursToOpen = 0;
        DateTime StartTime;
        bool Reload = false, NeedReInit = false;
        Kind Type{};
        Difficulty Complexity{};
        float Current = 0;
        int Target = 0;
        bool Compleate = false, RewardTaken = false;
        FIELDS(ID, HoursToOpen, StartTime, Reload, NeedReInit, Type, Complexity, Current, Target, Compleate, RewardTaken)
    };
    struct Reward : Tracked {
        bool IsGated = false;
        FIELDS(IsGated)
    };

    /// Records are added up to that position.
    std::shared_ptr<Reward> GetRewardByIndex(int index);
    /// Seven days have passed. What it had to give is gone when the next one starts.
    bool IsOver() const;
    bool IsReInit_Week();
    void StartNewWeek();
    void AddMission(Kind type, Difficulty complexity, int target, int id, int hoursToOpen, int replaceIndex = -1);

    std::vector<std::shared_ptr<Mission>> Missions;
    std::vector<std::shared_ptr<Reward>> Rewards; ///< the line's, then the one of the week's end
    DateTime TimeStart_Week;
    int PointsCurrent = 0, WeekCurrent = 1, MissionCurrent = 1, WeekMax = 1, MissionMax = 1;
    bool WeekEnd_RewardGated = false;
    int WeekEndReward_Index = 0;
    FIELDS(Missions, Rewards, TimeStart_Week, PointsCurrent, WeekCurrent, MissionCurrent, WeekMax, MissionMax, WeekEnd_RewardGated,
           WeekEndReward_Index)
};

/// The cinema's line of rewards, and the scenes that were seen.
class Progress::Cinema : public Tracked {
public:
    using CinematicNameType = CinemaConfig::CinematicNameType;
    struct Cinematic : Tracked {
        CinematicNameType cinematicNameType{};
        bool isUnlocked = false, isShowedUnlocking = false;
        FIELDS(cinematicNameType, isUnlocked, isShowedUnlocking)
    };

    /// The line is over, or it doesn't fit the tables any more.
    bool IsLineNeedReload() const;
    /// Begins a new line when one is needed.
    void CheckProgress();
    bool IsLastRewardCollected() const { return CollectedPanelsCount >= int(CinemaConfig::Instance().Panels.size()); }
    /// The next panel is open.
    bool IsPaneTimeEnd() const;
    /// Until the next panel opens.
    TimeSpan TimeLeftToPanel() const;
    std::shared_ptr<Cinematic> GetCinematicByType(CinematicNameType type) const {
        return FindRecord(cinematics, [&](const Cinematic& cinematic) { return cinematic.cinematicNameType == type; });
    }
    void UnlockedCinematicByType(CinematicNameType type);
    void CheckUnlockCinematicsByProgress();

    DateTime StartTime, LastPanel_Time;
    int CollectedPanelsCount = 0;
    std::vector<int> RewardsIndex;
    std::vector<std::shared_ptr<Cinematic>> cinematics;
    FIELDS(StartTime, LastPanel_Time, CollectedPanelsCount, RewardsIndex, cinematics)
};

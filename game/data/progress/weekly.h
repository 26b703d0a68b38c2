#pragma once

#include "game/data/config/recurring.h"
#include "game/data/progress/progress.h"

/// This week's missions and points, and which rewards were taken.
class Progress::WeeklyMission : public Tracked {
public:
    using Kind = Contracts::WeeklyMissions_Manager::Type;
    using Difficulty = Contracts::WeeklyMissions_Manager::Complexity;

    struct Mission : Tracked {
        void AddCurrent(float add);
        /// Whether this mission is finished and it's time to replace it with the next one. The next mission starts when the player
        /// opens the missions.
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

    /// Returns the record at `index`, after adding any that are missing up to there.
    std::shared_ptr<Reward> GetRewardByIndex(int index);
    /// Whether seven days have passed.
    bool IsOver() const;
    bool IsReInit_Week();
    void StartNewWeek();
    void AddMission(Kind type, Difficulty complexity, int target, int id, int hoursToOpen, int replaceIndex = -1);

    std::vector<std::shared_ptr<Mission>> Missions;
    std::vector<std::shared_ptr<Reward>> Rewards; ///< the rewards for points, then the one at the week's end
    DateTime TimeStart_Week;
    int PointsCurrent = 0, WeekCurrent = 1, MissionCurrent = 1, WeekMax = 1, MissionMax = 1;
    bool WeekEnd_RewardGated = false;
    int WeekEndReward_Index = 0;
    FIELDS(Missions, Rewards, TimeStart_Week, PointsCurrent, WeekCurrent, MissionCurrent, WeekMax, MissionMax, WeekEnd_RewardGated,
           WeekEndReward_Index)
};

/// The cinema's reward track, and the cut scenes that the player has seen.
class Progress::Cinema : public Tracked {
public:
    using CinematicNameType = CinemaConfig::CinematicNameType;
    struct Cinematic : Tracked {
        CinematicNameType cinematicNameType{};
        bool isUnlocked = false, isShowedUnlocking = false;
        FIELDS(cinematicNameType, isUnlocked, isShowedUnlocking)
    };

    /// Whether the reward track has expired or doesn't match the tables.
    bool IsLineNeedReload() const;
    /// Starts a new reward track when necessary.
    void CheckProgress();
    bool IsLastRewardCollected() const { return CollectedPanelsCount >= int(CinemaConfig::Instance().Panels.size()); }
    /// Whether the next reward can be taken.
    bool IsPaneTimeEnd() const;
    /// Time until the next reward can be taken.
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

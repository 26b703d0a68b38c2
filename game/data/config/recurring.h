#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"

/// The weekly missions and their rewards.
class WeeklyMissionsConfig : public NamedConfig<WeeklyMissionsConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "WeeklyMissions_Config";
    using Kind = Contracts::WeeklyMissions_Manager::Type;
    using Difficulty = Contracts::WeeklyMissions_Manager::Complexity;

    struct Mission {
        std::string Description = "Mission Description"; // text key
        int ID = 0;
        Kind Type{};
        Difficulty Complexity{};
        int Target = 0, RewardPoints = 0;
        FIELDS(Description, ID, Type, Complexity, Target, RewardPoints)
    };
    struct Reward {
        int PointsToReward = 0;
        Contracts::WeeklyMissions_Manager::Reward Type{};
        int RewardID = 0, RewardCount = 0;
        FIELDS(PointsToReward, Type, RewardID, RewardCount)
    };
    struct TimeToReload {
        Difficulty Complexity{};
        int Hours = 1;
        FIELDS(Complexity, Hours)
    };
    /// Returns the first mission for an unknown id.
    const Mission& GetMissionByID(int id) const;
    int GetTimeByComplexity(Difficulty complexity) const;

    int WeeklyMission_Points = 0; ///< needed for the reward at the week's end
    std::vector<Reward> RewardsLine, LastRewardsLine;
    std::vector<Mission> Missions;
    std::vector<TimeToReload> TimesToReload;
    FIELDS(WeeklyMission_Points, RewardsLine, LastRewardsLine, Missions, TimesToReload)
};

/// The daily bonus: a list of rewards for each day. Whenever the days start over, each day moves on to the next reward in its list.
class DailyBonusConfig : public NamedConfig<DailyBonusConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "DailyBonus_Config";

    struct DailyBonusByDayArr {
        struct DailyBonusByDay {
            CLASS_ENUM(Type, Ruby, Alloy, Chems, Electronics, Energycell, GiftBox_Golden = 10, GiftBox_Silver, GiftBox_Basic, GiftBox_Platinum,
                       GiftBox_Big, GiftBox_Rocket, GiftBox_Bronze, Key_Golden = 20, Key_Silver, Car = 30, Drone, Bomb, Gadget, Ram, Turret,
                       TicketUpgrade_Car = 40)
            Type BonusType{};
            int Count = 0, Id = 0, tier = 0;
            EquipmentType equipmentType{};
            std::string Ico;
            FIELDS(BonusType, Count, Id, tier, equipmentType, Ico)
        };
        std::vector<DailyBonusByDay> ListProgressiveDailyBonuses = {{}};
        FIELDS(ListProgressiveDailyBonuses)
    };
    using DailyBonusByDay = DailyBonusByDayArr::DailyBonusByDay;

    /// Days are numbered from 1.
    const DailyBonusByDayArr& GetBonusDayArrByDayNumber(int dayNumber) const { return DailyBonusesList.at(size_t(dayNumber - 1)); }
    const DailyBonusByDay& GetBonusByDayNumber(int dayNumber) const;

    std::vector<DailyBonusByDayArr> DailyBonusesList;
    FIELDS(DailyBonusesList)
};

/// The cinema's reward track, and the cut scenes that can be replayed.
class CinemaConfig : public NamedConfig<CinemaConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Cinema_Config";
    CLASS_ENUM(CinematicNameType, none = -1, ALIEN_INVASION, CIVILS_TRANSFORMATION, CARS_KIDNAPPING, BOSS_1_INTRO, BOSS_1_DEFEAT, GATOR_RESCUE,
               ROCKET_DESTRUCTION, BOSS_2_INTRO, BOSS_3_INTRO)

    struct Panel {
        struct Reward {
            DailyBonusConfig::DailyBonusByDay::Type Type{};
            int RewardCount = 0, RewardID = -1;
            FIELDS(Type, RewardCount, RewardID)
        };
        int GetRandomRewardIndex() const;

        int MinutesToUnlock = 5;
        std::vector<Reward> Rewards;
        FIELDS(MinutesToUnlock, Rewards)
    };
    struct Cinematic {
        CinematicNameType type = CinematicNameType::none;
        std::string caption, sceneName, ico;
        FIELDS(type, caption, sceneName, ico)
    };
    Cinematic* GetCinematicByType(CinematicNameType type) {
        return FindRow(cinematics, [&](const Cinematic& row) { return row.type == type; });
    }

    int HoursToResetPanels = 6;
    std::vector<Panel> Panels;
    std::vector<Cinematic> cinematics;
    FIELDS(HoursToResetPanels, Panels, cinematics)
};

#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/progress/progress.h"

#include <algorithm>
#include <climits>
#include <cstdint>

struct Prices;
struct PricesForMerge;

/// Progress of one day of the daily bonus: the reward taken last, and the one that comes next.
struct Progress::DailyBonusArr : Tracked {
    int DayNumber = 0; ///< from 1
    int LastIndexCollectedBonus = -1, CurrentIndexBonus = 0;
    FIELDS(DayNumber, LastIndexCollectedBonus, CurrentIndexBonus)
};

/// The player's resources, keys, statistics and other general progress.
class Progress::Game : public Tracked {
public:
    static constexpr int STARTED_LEVEL_TIME_PICKLOCKING = -1;
    using GiftBox_Type = Contracts::GiftBoxesConfig::GiftBox_Type;
    using WeeklyAction = Contracts::WeeklyMissions_Manager::Type;

    /// How likely each kind of reward is for this player. A kind becomes rarer for a while after a large reward.
    struct WeightedProbability {
        CLASS_ENUM(TypeWeight, none = -1, Alloy, Chems, Electronics, Energycell, GoldenKeys, SilverKeys, Revive)
        struct Data : Tracked {
            /// Always between 0 and 1, whatever was saved.
            float GetDynamicWeightedProbability() const { return _dynamicWeightedProbability > 0 ? std::min(_dynamicWeightedProbability, 1.0f) : 0; }
            void SetDynamicWeightedProbability(float value) {
                _dynamicWeightedProbability = value;
                _dynamicWeightedProbability = GetDynamicWeightedProbability();
            }
            void SetDynamicByStatic() { SetDynamicWeightedProbability(staticWeightedProbability); }

            TypeWeight type{};
            float staticWeightedProbability = 0, localStaticWeightedProbability = 0, LocalDynamicWeightedProbability = 0;
            float _dynamicWeightedProbability = 0;

            using FieldsBase = void;
            void VisitFields(FieldVisitor& visitor);
        };

        std::shared_ptr<Data> GetDataByType(TypeWeight type) const {
            return FindRecord(weightedProbabilitiesDatas, [&](const Data& data) { return data.type == type; });
        }
        void ReInitStaticWeights();
        void SetDynamicByStatic();
        /// Makes one kind of reward less likely by `deltaWeight`, and the others in the list more likely, so that all probabilities
        /// still add up to 1.
        void DecrementWeightedProbabilityByType(TypeWeight type, float deltaWeight, const std::vector<TypeWeight>& typeWeightsToNeedReCalc);

        std::vector<std::shared_ptr<Data>> weightedProbabilitiesDatas;
        FIELDS(weightedProbabilitiesDatas)
    };
    /// A notification that the device still has to show.
    struct Notifi : Tracked {
        int id = 0;
        std::optional<std::string> idChanel, Title, Text;
        DateTime FireTime;
        FIELDS(id, idChanel, Title, Text, FireTime)
    };
    struct Stat : Tracked {
        WeeklyAction Type{};
        float Value = 0;
        FIELDS(Type, Value)
    };
    struct RocketPart : Tracked {
        int ID = 0;
        bool IsFound = false, IsInstalled = false, IsAnimateOnMap = false;
        FIELDS(ID, IsFound, IsInstalled, IsAnimateOnMap)
    };

    int GetResourceByType(ResourcesType type) const { return const_cast<Game*>(this)->At(type); }
    void SetResourceByType(ResourcesType type, int value) { At(type) = value; }
    void IncreaseResourceByType(ResourcesType type, int value) { At(type) = int(std::min<int64_t>(int64_t(At(type)) + value, INT_MAX)); }
    void SubstractResources(const Prices& prices);
    void SubstractResources(const PricesForMerge& prices);
    bool IsEnough(const Prices& prices) const;
    bool IsEnough(const PricesForMerge& prices) const;
    int GetKeysCountByType(Keys type) const { return const_cast<Game*>(this)->At(type); }
    void SetKeysCountByType(Keys type, int count) { At(type) = count; }

    int AllStars() const;
    static int AllStarsFunc(const Levels& levels);
    bool IsUnlockedCinemaOnMap() const;
    bool IsRocketRestored() const;
    /// Whether a found rocket part is waiting to be installed.
    bool IsNotInstalletPresent() const;
    std::shared_ptr<RocketPart> GetRocketPart(int id) const {
        return FindRecord(RocketParts, [&](const RocketPart& part) { return part.ID == id; });
    }
    std::shared_ptr<DailyBonusArr> GetProgressDailyBonusArrByDayNumber(int dayNumber) const {
        return FindRecord(DailyBonusArrs_Indexes, [&](const DailyBonusArr& day) { return day.DayNumber == dayNumber; });
    }
    /// Ends the VIP status when its time is up.
    void VIP_Check();
    DateTime VIP_End() const;
    void AddStatisticsValue(WeeklyAction type, float value);
    /// Schedules a notification in place of any earlier one on that channel. It also appears while the game isn't running. Returns the
    /// id that cancels it, or -1 when no time is left to wait.
    int RenewNotification(int channel, const std::string& textKey, TimeSpan wait);
    /// Adjusts the whole saved game to the configuration tables, and repairs errors of older versions.
    static void ModifyProgressByConfigs();

    int countFailLevels = 0;
    bool isSkippedTutorial = false, Tutorial_StartLevel_Compleate = false, Tutorial_Cocoon_Cinematic_Compleate = false,
         Tutorial_RocketDestroy_Cinematic_Compleate = false;
    int Tutorial_StateID = 1;
    bool Tutorial_CardsUpgrades_Compleate = false, Tutorial_Players_CinematicShowed = false, Tutorial_Players_CinematicAtMapShowed = false;
    int currentDeficitSuplusId = -1;
    WeightedProbability weightedProbability;
    int CurrentCarId = 0, ControllsNum = 1, ReviveCount = 0;
    int Currency = 0, Alloy = 0, Chems = 0, Electronics = 0, Energycell = 0; ///< `Currency` means rubies
    int countOpened_GoldenBoxes = 0, Results_MultiplierStandartShows = 0;
    DateTime dateTimeEndToShowRateUs;
    bool isClickedRateUs = false;
    int RateUs_Shows = 0, BossKilled = 0, CivilsKilled = 0, EnemiesKilled = 0, ResourcesCollected = 0, RubiesCollected = 0;
    int LastSubmitedCivilsKilled = 0, LastSubmitedEnemiesKilled = 0, LastSubmitedResourcesCollected = 0, LastSubmitedRubiesCollected = 0;
    bool VIP_Active = false;
    DateTime VIP_BuyTime;
    bool isReceivedRewardForRestoredRocket = false;
    int GoldenKeys = 0, SilverKeys = 0;
    bool IsForgingSilverKey = false, IsForgedSilverKey = false;
    DateTime Time_EndForgeKey;
    int ForgeKeySubtractTime = 0;
    std::vector<GiftBox_Type> GiftBoxes; ///< boxes of older versions; start-up moves them to `IdentifiedGiftBoxesManeger`
    bool IsPickLockingCurrentGiftBox = false, IsPickLockingCurrentGiftBoxByVIP = false;
    DateTime Time_EndPickLockGiftBox;
    int PickLockSubtractTime = 0;
    int LevelTimePickLockingGiftBox = STARTED_LEVEL_TIME_PICKLOCKING; ///< last used index in `LevelsTimePickLocking`
    int CountUnboxedGiftBoxes = 0;
    DateTime TimeLastCollected_DailyBonus;
    int DaysCollected_DailyBonus = -1, IndexDailyBonusCycle = 0;
    std::vector<std::shared_ptr<DailyBonusArr>> DailyBonusArrs_Indexes;
    bool UseDateTimeServer = true;
    int IdNotifiBox = -1;
    std::vector<std::shared_ptr<Notifi>> LocalNotifications;
    std::vector<std::shared_ptr<Stat>> Statistics;
    std::vector<std::shared_ptr<RocketPart>> RocketParts;
    bool isSubscribed_YouTube = false, isSubscribed_FaceBook = false, isSubscribed_Instagram = false;

    FIELDS(countFailLevels, isSkippedTutorial, Tutorial_StartLevel_Compleate, Tutorial_Cocoon_Cinematic_Compleate,
           Tutorial_RocketDestroy_Cinematic_Compleate, Tutorial_StateID, Tutorial_CardsUpgrades_Compleate, Tutorial_Players_CinematicShowed,
           Tutorial_Players_CinematicAtMapShowed, currentDeficitSuplusId, weightedProbability, CurrentCarId, ControllsNum, ReviveCount, Currency,
           Alloy, Chems, Electronics, Energycell, countOpened_GoldenBoxes, Results_MultiplierStandartShows, dateTimeEndToShowRateUs, isClickedRateUs,
           RateUs_Shows, BossKilled, CivilsKilled, EnemiesKilled, ResourcesCollected, RubiesCollected, LastSubmitedCivilsKilled,
           LastSubmitedEnemiesKilled, LastSubmitedResourcesCollected, LastSubmitedRubiesCollected, VIP_Active, VIP_BuyTime,
           isReceivedRewardForRestoredRocket, GoldenKeys, SilverKeys, IsForgingSilverKey, IsForgedSilverKey, Time_EndForgeKey, ForgeKeySubtractTime,
           GiftBoxes, IsPickLockingCurrentGiftBox, IsPickLockingCurrentGiftBoxByVIP, Time_EndPickLockGiftBox, PickLockSubtractTime,
           LevelTimePickLockingGiftBox, CountUnboxedGiftBoxes, TimeLastCollected_DailyBonus, DaysCollected_DailyBonus, IndexDailyBonusCycle,
           DailyBonusArrs_Indexes, UseDateTimeServer, IdNotifiBox, LocalNotifications, Statistics, RocketParts, isSubscribed_YouTube,
           isSubscribed_FaceBook, isSubscribed_Instagram)

private:
    int& At(ResourcesType type);
    int& At(Keys type);
};

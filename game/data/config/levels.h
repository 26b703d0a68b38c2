#pragma once

#include "engine/core/math.h"
#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"
#include "game/foundation/multy_enums.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

/// The campaign: packs of levels, with each level's requirements, enemies and rewards.
class LevelsConfig : public NamedConfig<LevelsConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Levels_Config";
    CLASS_ENUM(Cards, Card)

    /// Identifies a level. Pack 0, level 0 is the tutorial, or means "no level" where a level is optional.
    struct PackAndLevel {
        int Pack = 0, Level = 0;
        bool LockedCommingSoon = false;
        bool operator==(const PackAndLevel&) const = default;
    };

    struct LevelsPack {
        struct LevelClass {
            CLASS_ENUM(Types, Level, Arena)

            struct LevelToOpen {
                int Pack = 0, Level = 0;
                FIELDS(Pack, Level)
            };

            struct Stage {
                struct Mission {
                    struct Reward {
                        int quantity = 0, tier = 0, id = 0;
                        bool operator==(const Reward&) const = default;
                        FIELDS(quantity, tier, id)
                    };
                    using Rewards = MultyEnums::ListMultyEnums<Reward>;

                    /// Copies the first reward of that type into `reward`. When there is none, clears `reward` and returns false.
                    static bool TryGet(const SerializedEnum& enumType, const Rewards& rewards, Reward& reward);
                    template<NamedEnum T> static bool TryGet(T value, const Rewards& rewards, Reward& reward) {
                        return TryGet(SerializedEnum::GenerateBy(value), rewards, reward);
                    }

                    Mission();

                    Contracts::Missions_Level::Type MissionType; ///< `FinishInTime` by default
                    float TargetCount = 0;                       ///< number to reach; seconds for `FinishInTime`
                    bool NeedArrowForMissionButtonToButton = false;
                    float TimeToArrow = 90;                  // seconds until an arrow points to the remaining buttons
                    float TimerForMissionButtonToFinish = 0; ///< seconds to reach the helicopter after the last button; 0: not needed
                    Pool::Enemy BossType{};
                    Rewards uniqueWinRewards, unUniqueWinRewards; ///< for the first win, and for each later one
                    FIELDS(MissionType, TargetCount, NeedArrowForMissionButtonToButton, TimeToArrow, TimerForMissionButtonToFinish, BossType,
                           uniqueWinRewards, unUniqueWinRewards)
                };

                const Mission& MainMission() const { return GetMission(mainMissionIndex); }
                const Mission& GetMission(int index) const { return Missions.at(size_t(index)); }

                std::vector<Mission> Missions = {{}};
                int mainMissionIndex = 0;
                int MaxEnemyOnStage = 2;
                FIELDS(Missions, mainMissionIndex, MaxEnemyOnStage)
            };

            struct Resource {
                /// Index of the matching weight type (`AbstractReward::Weight`), or -1.
                int TypeWeight() const;
                float Percent() const;

                Contracts::ResourcesCollectibles_Controller::Type ResourceType{};
                int percent = 0;
                FIELDS(ResourceType, percent)
            };

            struct Wave {
                struct Enemy {
                    Pool::Enemy Type{};
                    int Percent = 0;
                    bool IsHaveGun = false;
                    FIELDS(Type, Percent, IsHaveGun)
                };
                int SecToStartWave = 5;
                float SecToNextCar_inWave = 1;
                int EnemyCount = 1;
                int PointIndex = 0; ///< number of the portal, from 1; 0: any, -1: the nearest
                std::vector<Enemy> Enemies;
                FIELDS(SecToStartWave, SecToNextCar_inWave, EnemyCount, PointIndex, Enemies)
            };

            struct Train {
                struct Wagon {
                    int Type = 0; ///< a wagon type of `TrainWagonsConfig`
                    int Health = 100;
                    FIELDS(Type, Health)
                };
                struct Drop {
                    Contracts::TrainDrop_Controller::Type Type{};
                    int Percent = 0;
                    bool Required = false;
                    float Health = 0, Damage = 0;
                    bool operator==(const Drop&) const = default;
                    FIELDS(Type, Percent, Required, Health, Damage)
                };
                bool CanMove = true;
                std::vector<Drop> Drops;
                std::vector<Wagon> Wagons;
                FIELDS(CanMove, Drops, Wagons)
            };

            /// A cut scene: the name of its template in `cinematics`, and the position of its scenery.
            struct Cutscene {
                std::string name;
                Vec3 position;
            };

            bool IsBossLevel() const { return LevelMission.BossType != Pool::Enemy{}; }

            int RocketPartID = -1;
            bool isExistSecretPlace = false;
            int Level = 0;   ///< number within its pack
            int LevelId = 0; ///< unique in the whole campaign
            bool IsLocked_ComingSoon = false;
            std::vector<LevelToOpen> LevelsToOpen;
            int StarsToOpen = 0;
            int BlockLevelID = -1;
            int GoldKeyToUnlockLevel = 0, SilverKeyToUnlockLevel = 0;
            int MaxEnemyOnLevel = 7;
            Stage::Mission LevelMission;
            std::vector<Stage> Stages;
            std::vector<Wave> Waves;
            float EnemiesEndurance = 1, PlayerDamageFactor = 1;                  ///< factors: enemies' hit points, damage that the player takes
            float ObjectsPercent = 10, CivilsPercent = 50, EnemiesPercent = 100; ///< how often each drops resources when destroyed
            std::vector<Resource> ResourcesList;
            Types type{};
            Train TrainConfig;
            std::optional<Cutscene> Begin; ///< played at each start of the level, unless its class says that the player has seen it
            Vec3 BossPlace;                ///< position of the boss's cut scenes
            FIELDS(RocketPartID, isExistSecretPlace, Level, LevelId, IsLocked_ComingSoon, LevelsToOpen, StarsToOpen, BlockLevelID,
                   GoldKeyToUnlockLevel, SilverKeyToUnlockLevel, MaxEnemyOnLevel, LevelMission, Stages, Waves, ObjectsPercent, CivilsPercent,
                   EnemiesPercent, ResourcesList, type, TrainConfig)
        };

        bool IsExistLevel(int level) const;
        bool IsExistLevelId(int levelId) const;

        std::string Name;
        int Pack = 0;
        std::vector<std::string> LocationSprites;
        std::vector<LevelClass> Levels;
        FIELDS(Name, Pack, LocationSprites, Levels)
    };
    using LevelClass = LevelsPack::LevelClass;

    // Look-ups. If nothing is found they return null or an empty value.
    LevelsPack* GetPack(int pack);
    LevelClass* GetLevel(LevelsPack& pack, int level);
    LevelClass* GetLevelInfo(int packNum, int levelNum);
    LevelClass* GetLevelInfoByPackAndLevelId(int packNum, int levelId);
    std::vector<PackAndLevel> GetPackLevelsWhichOpenedPackLevel(int pack, int level) const;
    PackAndLevel GetPackLevelsByRocketPartID(int id) const;
    PackAndLevel GetPackAndLevelByBlockedId(int blockerId) const;
    const std::vector<std::string>& GetListBackGroundSpriteByPack(int pack);

    /// A boss's cut scene that the cinema can replay, in the environment of the boss's level.
    struct Replay {
        PackAndLevel level;
        std::string film;
    };

    /// Fills the packs with the levels in `assets/levels`.
    void Finish();
    /// Returns false when any row can't be read.
    bool ReadRows(const std::string& levels, const std::string& waves);

    /// The rewards for a star, won for the first time or later: the level's rubies times `firstRuby` or `laterRuby`, and `firstLoot`
    /// or `laterLoot` of each kind of loot in the level's row. `stage` is the index of the level's stage that earns the star.
    struct StarPay {
        int star = 1, stage = 0;
        float firstRuby = 0, laterRuby = 0;
        int firstLoot = 0, laterLoot = 0;
        FIELDS(star, stage, firstRuby, laterRuby, firstLoot, laterLoot)
    };
    /// Defaults for every level of the campaign.
    struct EveryLevel {
        float ObjectsPercent = 10, CivilsPercent = 50, EnemiesPercent = 100;
        std::vector<LevelClass::Resource> ResourcesList;
        FIELDS(ObjectsPercent, CivilsPercent, EnemiesPercent, ResourcesList)
    };

    int LooseGame_RewardPercent = 20;
    int GiftBoxCount_MastActivateOnMap = 1, BoxOnMap_StarsToStart = 3, BoxOnMap_LifeTime_Hour = 2, BoxOnMap_ToNext_Hour = 4,
        BoxOnMap_Percent_Gold = 30, BoxOnMap_Percent_Silver = 70;
    EveryLevel everyLevel;
    std::vector<StarPay> stars;
    std::vector<LevelsPack> Packs;
    std::map<std::string, Replay, std::less<>> Replays; ///< keyed by the name of the replay's scene
    FIELDS(LooseGame_RewardPercent, GiftBoxCount_MastActivateOnMap, BoxOnMap_StarsToStart, BoxOnMap_LifeTime_Hour, BoxOnMap_ToNext_Hour,
           BoxOnMap_Percent_Gold, BoxOnMap_Percent_Silver, everyLevel, stars, Packs)
};

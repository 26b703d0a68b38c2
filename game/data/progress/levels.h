#pragma once

#include "game/data/config/levels.h"
#include "game/data/progress/progress.h"

/// Campaign progress: levels, stars, road blocks, and the gift box on the map. Screens identify a level by its number in the pack;
/// saved levels store the id from the tables.
class Progress::Levels : public Tracked {
public:
    struct PackClass : Tracked {
        struct LevelClass : Tracked {
            struct Stage : Tracked {
                struct Mission : Tracked {
                    bool IsWinned() const { return countWin > 0; }
                    int countWin = 0;
                    FIELDS(countWin)
                };
                std::vector<std::shared_ptr<Mission>> missions;
                FIELDS(missions)
            };

            /// Returns the number of the pack that contains this level, or -1.
            int GetPack() const;
            int GetStageToPlay() const;
            /// Records a win with `countStarAdd` stars.
            void SetCompleteCurrentStage(int countStarAdd, bool& isCompletedAllStages, bool& isAddedStar);

            int Level = 0; ///< the level's `LevelId` in `LevelsConfig`
            bool Locked = true, InUnLockedByCheat = false, Complate = false, LevelNextAnim = false, IsUnlockedByKey = false, IsKilledBoss = false,
                 IsKilledBossCinematic = false, IsSecretComplete = false;
            int StageCurrent = 0, StageMax = 0;
            bool StageNextAnim = false;
            int StarsCurrent = 0, SecondsInWhichLevelCompleted = 0;
            bool IsProgressAnimated = true, IsAnimatedLastStage = false, isShowedPanelNextLevel = false;
            std::vector<std::shared_ptr<Stage>> stages;
            FIELDS(Level, Locked, InUnLockedByCheat, Complate, LevelNextAnim, IsUnlockedByKey, IsKilledBoss, IsKilledBossCinematic, IsSecretComplete,
                   StageCurrent, StageMax, StageNextAnim, StarsCurrent, SecondsInWhichLevelCompleted, IsProgressAnimated, IsAnimatedLastStage,
                   isShowedPanelNextLevel, stages)
        };
        int Pack = 0;
        std::vector<std::shared_ptr<LevelClass>> Levels;
        FIELDS(Pack, Levels)
    };
    using LevelClass = PackClass::LevelClass;
    using GiftBox_Type = Contracts::GiftBoxesConfig::GiftBox_Type;

    struct LockedBlock : Tracked {
        int ID = 0;
        bool IsUnlocked = false;
        FIELDS(ID, IsUnlocked)
    };
    struct UFOInMap : Tracked {
        int ID = 0;
        bool isAnimaited = false;
        FIELDS(ID, isAnimaited)
    };
    struct PackLevelPair {
        std::shared_ptr<PackClass> pack;
        std::shared_ptr<LevelClass> level;
    };

    std::shared_ptr<PackClass> GetPack(int packNum) const {
        return FindRecord(Packs, [&](const PackClass& pack) { return pack.Pack == packNum; });
    }
    std::shared_ptr<LevelClass> GetLevel(int packNum, int levelNum) const;
    std::shared_ptr<LevelClass> GetCurrentLevel() const { return GetLevel(LastLoad_Pack, LastLoad_Level); }
    static bool IsTutorialLevel(int pack, int levelId) { return pack == 0 && levelId == 0; }
    std::vector<PackLevelPair> PackLevelPairsEnurable() const;
    std::vector<std::shared_ptr<LevelClass>> LevelsEnurable() const;
    std::shared_ptr<LockedBlock> GetLockedBlockByID(int id) const {
        return FindRecord(LockedBlocks, [&](const LockedBlock& block) { return block.ID == id; });
    }
    std::shared_ptr<UFOInMap> GetUFOInMapByID(int id);

    // The functions below each check one condition for a level to be open; `IsUnlockedLevel` combines them. A level without
    // configuration is locked.
    static bool GetLevelState_IsLockedComingSoon(int pack, int level);
    bool GetLevelState_CompleteLevel(int pack, int level) const;
    static bool GetLevelState_Stars(int pack, int level);
    bool GetLevelState_Keys(int pack, int level) const;
    bool GetLevelState_StackOnRoad(int pack, int level) const;
    bool IsUnlockedLevel(int pack, int level) const;

    /// Puts a new gift box on the map when one is due. Returns whether there is a box on the map.
    bool TryGenerateGiftBoxOnLevel();
    bool IsBoxActivate_onCurrentLevel() const { return BoxOnLevel_Active && BoxOnLevel_Pack == LastLoad_Pack && BoxOnLevel_Level == LastLoad_Level; }

    // The functions below manage the daily bonus. Its progress is stored in the `Game` section.
    static void CheckDailyConf();
    static void ChangeToNextRewards_OnRestartDailyBonus();
    static int GetCurIndextDailyBonusByDay(int dayNumber);

    std::vector<std::shared_ptr<PackClass>> Packs;
    std::vector<std::shared_ptr<LockedBlock>> LockedBlocks;
    std::vector<std::shared_ptr<UFOInMap>> UFOsInMap;
    int LastLoad_Pack = 0, LastLoad_Level = 0;
    int BoxOnLevel_Pack = 0, BoxOnLevel_Level = 0, BoxOnLevel_Pack_Last = 0, BoxOnLevel_Level_Last = 0;
    GiftBox_Type BoxOnLevel_Type{};
    bool BoxOnLevel_Active = false, BoxOnLevel_AnimationNeedShow = false;
    DateTime BoxOnLevel_StartTime;
    FIELDS(Packs, LockedBlocks, UFOsInMap, LastLoad_Pack, LastLoad_Level, BoxOnLevel_Pack, BoxOnLevel_Level, BoxOnLevel_Pack_Last,
           BoxOnLevel_Level_Last, BoxOnLevel_Type, BoxOnLevel_Active, BoxOnLevel_AnimationNeedShow, BoxOnLevel_StartTime)

private:
    LevelsConfig::PackAndLevel GetRandomCompleatedLevel();
    void GenerateBoxOnLevel(int pack, int level);
};

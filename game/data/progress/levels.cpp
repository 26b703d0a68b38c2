#include "game/data/progress/levels.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/recurring.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/custom_extensions.h"

using Levels = Progress::Levels;
using SavedLevel = Levels::LevelClass;

int SavedLevel::GetPack() const {
    for (const auto& [pack, level] : levels().PackLevelPairsEnurable())
        if (level.get() == this) return pack->Pack;
    return -1;
}
int SavedLevel::GetStageToPlay() const { return Random::Range(0, int(stages.size())); }

void SavedLevel::SetCompleteCurrentStage(int countStarAdd, bool& isCompletedAllStages, bool& isAddedStar) {
    isCompletedAllStages = isAddedStar = false;
    const int pack = GetPack();
    const auto* config = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(pack, Level);
    if (!config) return;
    const int countStages = int(config->Stages.size());
    countStarAdd = std::min(countStarAdd, countStages);
    for (const auto& next : config->LevelsToOpen)
        if (const auto opened = levels().GetLevel(next.Pack, next.Level)) opened->Locked = false;

    if (!Complate) {
        ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::StarsCollect, float(countStarAdd - StarsCurrent));
        StarsCurrent = std::max(StarsCurrent, countStarAdd);
        if (IsTutorialLevel(pack, Level)) {
            StarsCurrent = 0;
        } else {
            isAddedStar = true;
            const int stars = game().AllStars();
            if (stars % 5 == 0) ServiceHooks::Get().onStars(stars);
        }
    }
    StageCurrent = std::max(StageCurrent, countStarAdd);
    if (!Complate) {
        StageNextAnim = true;
        IsProgressAnimated = false;
    }
    if (StageCurrent != countStages) return;
    if (!Complate) Complate = LevelNextAnim = isCompletedAllStages = true;
    StageMax = StageCurrent;
    StageCurrent = 0;
}

std::shared_ptr<SavedLevel> Levels::GetLevel(int packNum, int levelNum) const {
    const auto pack = GetPack(packNum);
    if (!pack || pack->Levels.empty()) return nullptr;
    const auto* config = LevelsConfig::Instance().GetLevelInfo(packNum, levelNum);
    return config ? FindRecord(pack->Levels, [&](const LevelClass& level) { return level.Level == config->LevelId; }) : nullptr;
}

std::vector<Levels::PackLevelPair> Levels::PackLevelPairsEnurable() const {
    std::vector<PackLevelPair> pairs;
    for (const auto& pack : Packs)
        for (const auto& level : pack->Levels) pairs.push_back({pack, level});
    return pairs;
}
std::vector<std::shared_ptr<SavedLevel>> Levels::LevelsEnurable() const {
    std::vector<std::shared_ptr<LevelClass>> all;
    for (auto& pair : PackLevelPairsEnurable()) all.push_back(std::move(pair.level));
    return all;
}

std::shared_ptr<Levels::UFOInMap> Levels::GetUFOInMapByID(int id) {
    if (auto found = FindRecord(UFOsInMap, [&](const UFOInMap& ufo) { return ufo.ID == id; })) return found;
    UFOsInMap.push_back(std::make_shared<UFOInMap>());
    UFOsInMap.back()->ID = id;
    return UFOsInMap.back();
}

bool Levels::GetLevelState_IsLockedComingSoon(int pack, int level) {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    return !config || config->IsLocked_ComingSoon;
}
bool Levels::GetLevelState_CompleteLevel(int pack, int level) const {
    const auto openers = LevelsConfig::Instance().GetPackLevelsWhichOpenedPackLevel(pack, level);
    return openers.empty() || std::ranges::any_of(openers, [&](const auto& each) {
               const auto opener = GetLevel(each.Pack, each.Level);
               return opener && (opener->Complate || opener->StageCurrent > 0);
           });
}
bool Levels::GetLevelState_Stars(int pack, int level) {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    return config && (config->StarsToOpen <= 0 || game().AllStars() >= config->StarsToOpen);
}
bool Levels::GetLevelState_Keys(int pack, int level) const {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    if (!config) return false;
    if (config->GoldKeyToUnlockLevel <= 0 && config->SilverKeyToUnlockLevel <= 0) return true;
    const auto saved = GetLevel(pack, level);
    return saved && saved->IsUnlockedByKey;
}
bool Levels::GetLevelState_StackOnRoad(int pack, int level) const {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    if (!config) return false;
    const auto block = GetLockedBlockByID(config->BlockLevelID);
    return !block || block->IsUnlocked;
}
bool Levels::IsUnlockedLevel(int pack, int level) const {
    const auto saved = GetLevel(pack, level);
    if (saved && (saved->Complate || saved->InUnLockedByCheat)) return true;
    return !GetLevelState_IsLockedComingSoon(pack, level) && GetLevelState_CompleteLevel(pack, level) && GetLevelState_Stars(pack, level) &&
           GetLevelState_Keys(pack, level) && GetLevelState_StackOnRoad(pack, level);
}

bool Levels::TryGenerateGiftBoxOnLevel() {
    const auto& config = LevelsConfig::Instance();
    if (game().AllStars() < config.BoxOnMap_StarsToStart) return BoxOnLevel_Active;
    if (BoxOnLevel_Pack >= 1) {
        const int hours = int((GameClock::Now() - BoxOnLevel_StartTime).TotalHours());
        if (hours < config.BoxOnMap_LifeTime_Hour && BoxOnLevel_Active) return true;
        BoxOnLevel_Active = false;
        const bool isPoor = int(identifiedGiftBoxesManager().giftBoxes.size()) < config.GiftBoxCount_MastActivateOnMap;
        if (hours < (isPoor ? 0 : config.BoxOnMap_LifeTime_Hour + config.BoxOnMap_ToNext_Hour)) return false;
        BoxOnLevel_Pack = 0;
    }
    const auto level = GetRandomCompleatedLevel();
    if (level.Pack == 0 && level.Level == 0) Log::Info("FAIL!!!! Create new box On Level! {}_{}", level.Pack, level.Level);
    else GenerateBoxOnLevel(level.Pack, level.Level);
    return BoxOnLevel_Active;
}

LevelsConfig::PackAndLevel Levels::GetRandomCompleatedLevel() {
    using Place = LevelsConfig::PackAndLevel;
    std::vector<Place> candidates;
    for (int number = 1; number < int(Packs.size()); ++number) {
        const auto pack = GetPack(number);
        auto* packConfig = LevelsConfig::Instance().GetPack(number);
        if (!pack || !packConfig) continue;
        for (const auto& level : pack->Levels) {
            const auto* config = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(number, level->Level);
            const bool isCurrent = config && number == LastLoad_Pack && config->Level == LastLoad_Level;
            if (config && level->Complate && !level->IsKilledBoss && !isCurrent) candidates.push_back({number, config->Level, false});
        }
    }
    const auto last = std::ranges::find(candidates, Place{BoxOnLevel_Pack_Last, BoxOnLevel_Level_Last, false});
    if (last != candidates.end()) candidates.erase(last);
    if (candidates.empty()) return {};
    const Place chosen = CustomExtensions::Random(candidates);
    BoxOnLevel_Pack_Last = chosen.Pack;
    BoxOnLevel_Level_Last = chosen.Level;
    return chosen;
}

void Levels::GenerateBoxOnLevel(int pack, int level) {
    const auto& config = LevelsConfig::Instance();
    BoxOnLevel_Pack = pack;
    BoxOnLevel_Level = level;
    const int drawn = Random::Range(0, config.BoxOnMap_Percent_Silver + config.BoxOnMap_Percent_Gold);
    BoxOnLevel_Type = drawn <= config.BoxOnMap_Percent_Silver ? GiftBox_Type::Silver : GiftBox_Type::Golden;
    BoxOnLevel_StartTime = GameClock::Now();
    BoxOnLevel_Active = true;
    Log::Info("Create new box On Level! {} || BoxOnLevel_Type {}", level, EnumName(BoxOnLevel_Type));
}

void Levels::CheckDailyConf() {
    for (int day = 1; day <= int(DailyBonusConfig::Instance().DailyBonusesList.size()); ++day) {
        if (game().GetProgressDailyBonusArrByDayNumber(day)) continue;
        auto& days = game().DailyBonusArrs_Indexes;
        days.push_back(std::make_shared<DailyBonusArr>());
        days.back()->DayNumber = day;
    }
}
void Levels::ChangeToNextRewards_OnRestartDailyBonus() {
    CheckDailyConf();
    const auto& config = DailyBonusConfig::Instance();
    for (const auto& day : game().DailyBonusArrs_Indexes) {
        if (day->LastIndexCollectedBonus < day->CurrentIndexBonus || day->DayNumber > int(config.DailyBonusesList.size())) continue;
        const int last = int(config.GetBonusDayArrByDayNumber(day->DayNumber).ListProgressiveDailyBonuses.size()) - 1;
        day->CurrentIndexBonus = std::min(day->LastIndexCollectedBonus + 1, last);
    }
}
int Levels::GetCurIndextDailyBonusByDay(int dayNumber) {
    const auto day = game().GetProgressDailyBonusArrByDayNumber(dayNumber);
    return day ? day->CurrentIndexBonus : 0;
}

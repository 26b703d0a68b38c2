#include "game/data/config/levels.h"

#include "engine/core/log.h"
#include "game/contracts/missions.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/foundation/custom_extensions.h"

using Level = LevelsConfig::LevelClass;

ENUM_TYPE(LevelsConfig::Cards, "LevelsConfig+Cards")

Level::Stage::Mission::Mission() : MissionType(Contracts::Missions_Level::Type::FinishInTime) {}
bool Level::Stage::Mission::TryGet(const SerializedEnum& enumType, const Rewards& rewards, Reward& reward) {
    for (const auto& entry : rewards.Items())
        if (entry.Current == enumType) {
            reward = entry.value;
            return true;
        }
    reward = {};
    return false;
}

int Level::Resource::TypeWeight() const {
    const int type = int(ResourceType);
    return type >= 2 && type <= 5 ? type - 2 : -1;
}
float Level::Resource::Percent() const {
    return float(percent) * EventsDeficitSurplusConfig::Instance().GetCurrentEventsDeficitSurplus().GetKoefByTypeWeight(
                                Progress::Game::WeightedProbability::TypeWeight(TypeWeight()));
}

bool LevelsConfig::LevelsPack::IsExistLevel(int level) const {
    return FindRow(Levels, [&](const LevelClass& each) { return each.Level == level; }) != nullptr;
}
bool LevelsConfig::LevelsPack::IsExistLevelId(int levelId) const {
    return FindRow(Levels, [&](const LevelClass& each) { return each.LevelId == levelId; }) != nullptr;
}

LevelsConfig::LevelsPack* LevelsConfig::GetPack(int pack) {
    LevelsPack* found = FindRow(Packs, [&](const LevelsPack& each) { return each.Pack == pack; });
    if (!found) Log::Error("ERROR! GetPack | NOT FOUND {}", pack);
    return found;
}
Level* LevelsConfig::GetLevel(LevelsPack& pack, int level) {
    LevelClass* found = FindRow(pack.Levels, [&](const LevelClass& each) { return each.Level == level; });
    if (!found) Log::Error("ERROR! GetLevel | NOT FOUND {}_{}", pack.Pack, level);
    return found;
}
Level* LevelsConfig::GetLevelInfo(int packNum, int levelNum) {
    LevelsPack* pack = GetPack(packNum);
    return pack ? GetLevel(*pack, levelNum) : nullptr;
}
Level* LevelsConfig::GetLevelInfoByPackAndLevelId(int packNum, int levelId) {
    LevelsPack* pack = GetPack(packNum);
    if (!pack) return nullptr;
    LevelClass* found = FindRow(pack->Levels, [&](const LevelClass& each) { return each.LevelId == levelId; });
    if (!found) Log::Error("ERROR! GetLevel | NOT FOUND {} and levelId {}", packNum, levelId);
    return found;
}

std::vector<LevelsConfig::PackAndLevel> LevelsConfig::GetPackLevelsWhichOpenedPackLevel(int pack, int level) const {
    std::vector<PackAndLevel> openers;
    for (const LevelsPack& each : Packs)
        for (const LevelClass& opener : each.Levels)
            if (std::ranges::any_of(opener.LevelsToOpen, [&](const auto& opened) { return opened.Pack == pack && opened.Level == level; }))
                openers.push_back({each.Pack, opener.Level, false});
    return openers;
}

namespace {
template<class Test> LevelsConfig::PackAndLevel FirstLevel(const LevelsConfig& config, Test&& test) {
    for (const auto& pack : config.Packs)
        for (const Level& level : pack.Levels)
            if (test(level)) return {pack.Pack, level.Level, level.IsLocked_ComingSoon};
    return {};
}
}

LevelsConfig::PackAndLevel LevelsConfig::GetPackLevelsByRocketPartID(int id) const {
    PackAndLevel found = FirstLevel(*this, [&](const LevelClass& level) { return level.RocketPartID == id; });
    if (found == PackAndLevel{}) Log::Error("ERROR! GetLevel by Rocket part id | NOT FOUND {}", id);
    found.LockedCommingSoon = false;
    return found;
}
LevelsConfig::PackAndLevel LevelsConfig::GetPackAndLevelByBlockedId(int blockerId) const {
    const PackAndLevel found = FirstLevel(*this, [&](const LevelClass& level) { return level.BlockLevelID == blockerId; });
    if (found == PackAndLevel{}) Log::Error("ERROR! GetPackAndLevelByBlockedId | NOT FOUND | ID = {}", blockerId);
    return found;
}

const std::vector<std::string>& LevelsConfig::GetListBackGroundSpriteByPack(int pack) {
    static const std::vector<std::string> none;
    const LevelsPack* found = GetPack(pack);
    return found ? found->LocationSprites : none;
}

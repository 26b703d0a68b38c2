#include "game/contracts/outside.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/trade.h"
#include "game/data/rewards.h"
#include "game/level/level_controller.h"
#include "game/services/analytics_manager.h"
#include "game/services/game_center.h"
#include "game/shell/game.h"

// What a level gives, and how it gets into the saved game.

namespace {
/// What came into a list since the last time.
template<class T> std::span<const T> New(const std::vector<T>& list, size_t& paid) {
    return std::span(list).subspan(std::exchange(paid, list.size()));
}
int New(int count, int& paid) { return count - std::exchange(paid, count); }

void FindRocketPart(int id) {
    auto& game = Progress::game();
    const auto part = id == -1 ? nullptr : game.GetRocketPart(id);
    if (!part || std::exchange(part->IsFound, true)) return;
    const auto count = std::ranges::count_if(game.RocketParts, [](const auto& each) { return each->IsFound; });
    AnalyticsManager::LogEvent("rocket_parts", "collected", std::to_string(count));
}
void GiveBox(Contracts::GiftBoxesConfig::GiftBox_Type type) { Rewards::Give({.box = type}); }
void GiveCards(int car, int count) { Rewards::Give({.type = Reward::Type::Card_UPG_Car, .count = count, .id = car}); }
void GiveItem(AbstractEquipment::EquipmentType type, int id, int tier) {
    Rewards::Give({.type = Reward::Type::Equipment, .id = id, .equipment = type, .tier = tier});
}
}

void Level_Controller::PayWin() {
    if (!_currentProgressLevel) return;
    const Trade trade;
    auto& saved = *_currentProgressLevel;
    const int stars = Missions->getCountStarIHaveIsNow(), seconds = int(_currentTimePlaying);
    const int starsBefore = saved.StarsCurrent;
    bool isCompletedAllStages = false, isAddedStar = false;
    saved.SetCompleteCurrentStage(stars, isCompletedAllStages, isAddedStar);
    if (const int won = saved.StarsCurrent - starsBefore; won > 0) Trade::Tell([won] { GameCenter::OnAddStars(won); });
    if (!isTutorialLevel) PayStars(stars);
    IsNewRecord = saved.SecondsInWhichLevelCompleted == 0 || seconds < saved.SecondsInWhichLevelCompleted;
    if (IsNewRecord) saved.SecondsInWhichLevelCompleted = seconds;
    PayOut();
}

void Level_Controller::PayStars(int stars) {
    for (int i = 0; i < stars && i < int(_currentProgressLevel->stages.size()); ++i) {
        const auto& missions = _currentProgressLevel->stages[size_t(i)]->missions;
        if (missions.empty()) continue;
        const bool isFirst = ++missions.front()->countWin == 1;
        if (isFirst)
            if (auto* onMap = Game::GetLevel(Pack, Level); onMap && i < int(onMap->stars.size())) onMap->stars[size_t(i)].isNeedAnimAtMap = true;
        const int stage = int(LevelInfo->Stages.size()) - 1 - i; // the first star pays the last stage
        if (stage < 0) continue;
        const auto& mission = LevelInfo->Stages[size_t(stage)].Missions.front();
        allRewards.push_back(isFirst ? mission.uniqueWinRewards : mission.unUniqueWinRewards);
    }
}

void Level_Controller::PayLoss() {
    if (LevelInfo && CurrentStageIndex < int(LevelInfo->Stages.size()))
        for (const auto& [kind, value] : LevelInfo->Stages[size_t(CurrentStageIndex)].Missions.front().unUniqueWinRewards.Items())
            if (kind.Is<ResourcesType>() && kind.As<ResourcesType>() == ResourcesType::Ruby)
                dictResourceTypeValue[ResourcesType::Ruby] += value.quantity * LevelsConfig::Instance().LooseGame_RewardPercent / 100;
    PayOut();
}

void Level_Controller::PayOut() {
    if (isTutorialLevel) return; // nobody is paid for learning
    const Trade trade;
    auto& game = Progress::game();
    int total = 0;
    for (const auto& [type, count] : dictResourceTypeValue) {
        const int found = New(count, _paid.resources[type]);
        game.IncreaseResourceByType(type, found);
        (type == ResourcesType::Ruby ? game.RubiesCollected : game.ResourcesCollected) += found;
        total += found;
    }
    game.GoldenKeys += New(GoldKey, _paid.goldKeys);
    game.SilverKeys += New(SilverKey, _paid.silverKeys);
    if (BoxOnLevel_Collect && !std::exchange(_paid.isBoxOfMap, true)) {
        Progress::levels().BoxOnLevel_Active = false;
        Progress::levels().BoxOnLevel_AnimationNeedShow = true;
    }
    FindRocketPart(RocketPartOnLevel_Collect_ID);
    for (const auto type : New(giftBoxesRewards, _paid.boxes)) GiveBox(type);
    for (const auto& cards : New(rewardCards, _paid.cards)) GiveCards(cards.idCar, cards.count);
    for (const auto& item : New(rewardEquipment, _paid.equipment)) GiveItem(item.type, item.idEquipment, item.idTier);
    for (const auto& star : New(allRewards, _paid.stars))
        for (const auto& [kind, value] : star.Items()) {
            if (kind.Is<Contracts::GiftBoxesConfig::GiftBox_Type>()) GiveBox(kind.As<Contracts::GiftBoxesConfig::GiftBox_Type>());
            else if (kind.Is<ResourcesType>()) {
                game.IncreaseResourceByType(kind.As<ResourcesType>(), value.quantity);
                total += value.quantity;
            } else if (kind.Is<AbstractEquipment::EquipmentType>()) GiveItem(kind.As<AbstractEquipment::EquipmentType>(), value.id, value.tier);
            else if (kind.Is<LevelsConfig::Cards>()) GiveCards(value.id, value.quantity);
        }
    if (total > 0) Trade::Tell([total] { GameCenter::OnResourcesCollect(total); });
}

void Level_Controller::PayExtra(int rubies) {
    Progress::game().Currency += rubies;
    Keep();
}
void Level_Controller::Keep() {
    Progress::Save();
    Outside::Get().onSaveElsewhere();
}

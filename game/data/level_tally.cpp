#include "game/data/level_tally.h"

#include "game/contracts/service_hooks.h"
#include "game/data/config/cars.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/transaction.h"
#include "game/data/rewards.h"

#include <numeric>

namespace {
void FindRocketPart(int id) {
    auto& game = Progress::game();
    const auto part = id == -1 ? nullptr : game.GetRocketPart(id);
    if (!part || std::exchange(part->IsFound, true)) return;
    const auto count = std::ranges::count_if(game.RocketParts, [](const auto& each) { return each->IsFound; });
    Transaction::AfterCommit([count] { LevelTally::onRocketPart()(int(count)); });
}
void GiveBox(Contracts::GiftBoxesConfig::GiftBox_Type type) { Rewards::Give({.box = type}); }
void GiveCards(int car, int count) { Rewards::Give({.type = Reward::Type::Card_UPG_Car, .count = count, .id = car}); }
void GiveItem(EquipmentType type, int id, int tier) { Rewards::Give({.type = Reward::Type::Equipment, .id = id, .equipment = type, .tier = tier}); }
}

Event<const LevelTally&>& LevelTally::onEnd() {
    static Event<const LevelTally&> event;
    return event;
}
Event<int>& LevelTally::onRocketPart() {
    static Event<int> event;
    return event;
}

int LevelTally::KilledEnemies() const {
    return std::accumulate(killedEnemies.begin(), killedEnemies.end(), 0, [](int sum, const auto& each) { return sum + each.second; });
}

void LevelTally::End(bool win, int stars) {
    const Transaction transaction;
    auto& game = Progress::game();
    const auto saved = Progress::levels().GetLevel(Pack, Level);
    isWon = win;
    if (saved && SecretPlaceOpen) saved->IsSecretComplete = true;
    if (saved && isWon) Win(stars);
    if (!isWon) Lose();
    if (Progress::Levels::IsTutorialLevel(Pack, Level)) game.Tutorial_StartLevel_Compleate = true;
    game.CivilsKilled += killedCivils;
    game.EnemiesKilled += KilledEnemies();
    if (const auto car = Progress::cars().GetCurrentCar()) ++car->countPlayLevels;
    PremiumShopGoods::CheckCountPlayLevelsEventCurrentCar(); // usually called on returning to the map, but a player may replay the level immediately
    PayOut();
    Transaction::AfterCommit(*this, [this] { onEnd()(*this); });
}

void LevelTally::Win(int stars) {
    auto& saved = *Progress::levels().GetLevel(Pack, Level);
    const auto& row = *LevelsConfig::Instance().GetLevelInfo(Pack, Level);
    const int before = saved.StarsCurrent;
    bool isCompletedAllStages = false, isAddedStar = false;
    saved.SetCompleteCurrentStage(stars, isCompletedAllStages, isAddedStar);
    addedStars = saved.StarsCurrent - before;
    const int time = int(seconds);
    IsNewRecord = saved.SecondsInWhichLevelCompleted == 0 || time < saved.SecondsInWhichLevelCompleted;
    if (IsNewRecord) saved.SecondsInWhichLevelCompleted = time;
    if (Progress::Levels::IsTutorialLevel(Pack, Level)) return;
    const size_t count = std::min({size_t(stars), saved.stages.size(), row.Stages.size()});
    for (size_t i = 0; i < count; ++i) {
        const auto& missions = saved.stages[i]->missions;
        if (missions.empty()) continue;
        const bool isFirst = ++missions.front()->countWin == 1;
        if (isFirst) newStars.push_back(i);
        const auto& mission = row.Stages[row.Stages.size() - 1 - i].Missions.front(); // the first star belongs to the last stage
        allRewards.push_back(isFirst ? mission.uniqueWinRewards : mission.unUniqueWinRewards);
    }
    IsNewBoss = row.IsBossLevel() && !std::exchange(saved.IsKilledBoss, true);
    if (IsNewBoss) FreeCarOfBoss();
}

void LevelTally::FreeCarOfBoss() {
    ++Progress::game().BossKilled;
    const auto* car = CarsData::Instance().GetCarUnlockedByKillBoss(Pack, Level);
    if (!car) return;
    CarIdUnlockedByCompleteStageWithBoss = car->ID;
    IsOpenGarage = !Progress::cars().IsBuyedCarFromId(car->ID);
    ::Rewards::Give({.type = Reward::Type::Car, .id = car->ID});
}

void LevelTally::Lose() {
    ++Progress::game().countFailLevels;
    const auto* row = LevelsConfig::Instance().GetLevelInfo(Pack, Level);
    if (!row || CurrentStageIndex >= int(row->Stages.size())) return;
    for (const auto& [kind, value] : row->Stages[size_t(CurrentStageIndex)].Missions.front().unUniqueWinRewards.Items())
        if (kind.Is<ResourcesType>() && kind.As<ResourcesType>() == ResourcesType::Ruby)
            dictResourceTypeValue[ResourcesType::Ruby] += value.quantity * LevelsConfig::Instance().LooseGame_RewardPercent / 100;
}

void LevelTally::PayOut() {
    if (Progress::Levels::IsTutorialLevel(Pack, Level)) return; // the tutorial gives no rewards
    const Sums all{.resources = dictResourceTypeValue,
                   .goldKeys = GoldKey,
                   .silverKeys = SilverKey,
                   .rocketPart = RocketPartOnLevel_Collect_ID,
                   .boxes = giftBoxesRewards.size(),
                   .cards = rewardCards.size(),
                   .equipment = rewardEquipment.size(),
                   .stars = allRewards.size(),
                   .isBoxOfMap = BoxOnLevel_Collect};
    if (all == _paid) return; // nothing new to give, so no need to save the game
    Sums paid = std::exchange(_paid, all);
    const Transaction transaction;
    auto& game = Progress::game();
    int total = 0;
    for (const auto& [type, count] : dictResourceTypeValue) {
        const int found = count - paid.resources[type];
        game.IncreaseResourceByType(type, found);
        (type == ResourcesType::Ruby ? game.RubiesCollected : game.ResourcesCollected) += found;
        total += found;
    }
    game.GoldenKeys += GoldKey - paid.goldKeys;
    game.SilverKeys += SilverKey - paid.silverKeys;
    if (BoxOnLevel_Collect && !paid.isBoxOfMap) {
        Progress::levels().BoxOnLevel_Active = false;
        Progress::levels().BoxOnLevel_AnimationNeedShow = true;
    }
    FindRocketPart(RocketPartOnLevel_Collect_ID);
    for (const auto type : std::span(giftBoxesRewards).subspan(paid.boxes)) GiveBox(type);
    for (const auto& cards : std::span(rewardCards).subspan(paid.cards)) GiveCards(cards.idCar, cards.count);
    for (const auto& item : std::span(rewardEquipment).subspan(paid.equipment)) GiveItem(item.type, item.idEquipment, item.idTier);
    for (const auto& star : std::span(allRewards).subspan(paid.stars))
        for (const auto& [kind, value] : star.Items()) {
            if (kind.Is<Contracts::GiftBoxesConfig::GiftBox_Type>()) GiveBox(kind.As<Contracts::GiftBoxesConfig::GiftBox_Type>());
            else if (kind.Is<ResourcesType>()) {
                game.IncreaseResourceByType(kind.As<ResourcesType>(), value.quantity);
                total += value.quantity;
            } else if (kind.Is<EquipmentType>()) GiveItem(kind.As<EquipmentType>(), value.id, value.tier);
            else if (kind.Is<LevelsConfig::Cards>()) GiveCards(value.id, value.quantity);
        }
    if (total > 0) Transaction::AfterCommit([total] { ServiceHooks::Get().onResourcesCollected(total); });
}

void LevelTally::PayExtra(int rubies) {
    Progress::game().Currency += rubies;
    SaveNow();
}
void LevelTally::SaveNow() {
    Progress::Save();
    ServiceHooks::Get().onCloudSaveNeeded();
}

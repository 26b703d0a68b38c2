#include "game/data/progress/reconcile.h"

#include "engine/core/random.h"
#include "game/contracts/game_states.h"
#include "game/contracts/missions.h"
#include "game/data/config/block_levels.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"
#include "game/foundation/custom_extensions.h"

namespace {
template<class T> void Resize(std::vector<std::shared_ptr<T>>& records, size_t count) {
    while (records.size() < count) records.push_back(std::make_shared<T>());
    records.resize(count);
}

void BringLevels() {
    auto& config = LevelsConfig::Instance();
    Progress::Levels& levels = Progress::levels();
    KeepKnown(
        levels.Packs, [](const auto& pack) { return pack.Pack; },
        [&](int id) { return FindRow(config.Packs, [&](const auto& pack) { return pack.Pack == id; }) != nullptr; });
    for (const auto& pack : config.Packs) {
        auto saved = levels.GetPack(pack.Pack);
        if (!saved) {
            levels.Packs.push_back(saved = std::make_shared<Progress::Levels::PackClass>());
            saved->Pack = pack.Pack;
        }
        KeepKnown(
            saved->Levels, [](const auto& level) { return level.Level; }, [&](int id) { return pack.IsExistLevelId(id); });
        for (const auto& level : pack.Levels) {
            if (levels.GetLevel(pack.Pack, level.Level)) continue;
            saved->Levels.push_back(std::make_shared<Progress::Levels::LevelClass>());
            saved->Levels.back()->Level = level.LevelId;
        }
    }

    for (const auto& [pack, level] : levels.PackLevelPairsEnurable()) {
        const auto* row = config.GetLevelInfoByPackAndLevelId(pack->Pack, level->Level);
        if (!row) continue;
        Resize(level->stages, row->Stages.size());
        for (size_t i = 0; i < level->stages.size(); ++i) Resize(level->stages[i]->missions, row->Stages[i].Missions.size());
        if (level->Complate) level->LevelNextAnim = false;
        const int stages = int(level->stages.size());
        for (int* count : {&level->StarsCurrent, &level->StageCurrent, &level->StageMax}) *count = std::clamp(*count, 0, stages);
    }
    const auto* last = FindRow(config.Packs, [&](const auto& pack) { return pack.Pack == levels.LastLoad_Pack; });
    if (!last || !last->IsExistLevel(levels.LastLoad_Level)) levels.LastLoad_Pack = levels.LastLoad_Level = 1;
}

void BringLibrary() {
    Progress::LibraryProgress& library = Progress::libraryProgressManager();
    library.CheackItemsEnemy();
    for (const auto type : {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Gadget, EquipmentType::Ram, EquipmentType::Turret}) {
        library.CheackItemsEquipment(type);
        for (const auto& item : library.ItemsOf(type)) item->countKillsOrHaveItem = int(Progress::equipments().GetElemsBy(type, item->id).size());
    }
}

void BringCars() {
    for (const auto& row : CarsData::Instance().Cars) {
        const auto car = Progress::cars().ReturnCar(row.ID);
        const auto bring = [&](EquipmentType type, int count) {
            auto& slots = car->GetSlotsBy(type);
            Resize(slots, size_t(std::max(0, count)));
            int id = 0;
            for (const auto& slot : slots) {
                slot->slotID = id++;
                const auto item = Progress::equipments().GetElemBy(slot->progressElemID);
                if (!item || item->type != type) slot->UnEquip();
            }
        };
        bring(EquipmentType::Drone, row.DronesSlotsNum);
        bring(EquipmentType::Gadget, row.GadgetsSlotsNum);
        bring(EquipmentType::Ram, row.RamsSlotsNum);
        bring(EquipmentType::Turret, row.TurretsSlotsNum);
        bring(EquipmentType::Bomb, 1);
    }
}

void GiveFirstThings() {
    Progress::Levels& levels = Progress::levels();
    for (const auto& block : BlockLevels::Instance().LevelsBlockers) {
        if (levels.GetLockedBlockByID(block.ID)) continue;
        levels.LockedBlocks.push_back(std::make_shared<Progress::Levels::LockedBlock>());
        levels.LockedBlocks.back()->ID = block.ID;
    }
    if (const auto first = levels.GetLevel(1, 1)) first->Locked = false;

    const auto car = Progress::cars().ReturnCar(0);
    if (!car) return;
    const bool hadCar = std::exchange(car->Buyed, true);
    auto bomb = Progress::equipments().GetElemBy(EquipmentType::Bomb, 1);
    if (bomb && hadCar) return;
    if (!bomb) {
        bomb = Progress::equipments().Add(EquipmentType::Bomb, 1);
        bomb->isNew = false;
    }
    car->bombsSlots.at(0)->Equip(bomb->progressElemID);
}

void BringRecurring() {
    Progress::WeeklyMission& week = Progress::weeklyMission();
    week.WeekEndReward_Index = std::clamp(week.WeekEndReward_Index, 0, std::max(0, int(WeeklyMissionsConfig::Instance().LastRewardsLine.size()) - 1));
    Progress::Levels::CheckDailyConf();
    auto& parts = Progress::game().RocketParts;
    const auto& config = RocketPartsConfig::Instance().Parts;
    KeepKnown(
        parts, [](const auto& part) { return part.ID; },
        [&](int id) { return std::ranges::find(config, id, &RocketPartsConfig::Part::ID) != config.end(); });
    for (const auto& part : config) {
        if (Progress::game().GetRocketPart(part.ID)) continue;
        parts.push_back(std::make_shared<Progress::Game::RocketPart>());
        parts.back()->ID = part.ID;
    }
    // No level contains the first rocket part: it's what is left of the rocket that was destroyed in the story.
    const auto first = Progress::game().GetRocketPart(1);
    if (first && Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate) first->IsFound = true;
}

/// Removes invalid items and fills the list up to `count` from `rows`. If `areSingle` is set, no row is added that the list already
/// contains, even if the list then stays shorter than `count`.
void BringShelf(Progress::PremiumShop::CommonItems& items, int count, int countRows, std::vector<int> rows, bool areSingle) {
    std::erase_if(items, [&](const auto& item) { return item->ID < 0 || item->ID >= countRows; });
    items.resize(std::min(items.size(), size_t(std::max(0, count))));
    const auto isThere = [&](int row) { return std::ranges::any_of(items, [row](const auto& item) { return item->ID == row; }); };
    if (areSingle) std::erase_if(rows, isThere);
    while (int(items.size()) < count && !rows.empty()) {
        items.push_back(std::make_shared<Progress::PremiumShop::CommonItem>());
        items.back()->ID = CustomExtensions::Random(rows);
        if (areSingle) std::erase(rows, items.back()->ID);
    }
}
void BringShop() {
    const auto& config = PremiumShopConfig::Instance();
    std::vector<int> resources;
    for (int i = 0; i < int(config.ResourcesCommon.size()); ++i) resources.push_back(i);
    Progress::PremiumShop& shop = Progress::premShop();
    BringShelf(shop.Resources_CommonItems, config.countResourcesInShop, int(resources.size()), resources, false);
    BringShelf(shop.Cards_CommonItems, config.countCardsInShop, int(config.CardsCommon.size()),
               PremiumShopConfig::FilterCanDropCards(config.CardsCommon), true);
    PremiumShopGoods::ReloadPremiumCardsItems_v2();
}

void BringWeights() {
    using Weights = Progress::Game::WeightedProbability;
    Weights& weights = Progress::game().weightedProbability;
    bool isNew = false;
    for (const auto type : EnumValues<Weights::TypeWeight>()) {
        if (type == Weights::TypeWeight::none || weights.GetDataByType(type)) continue;
        weights.weightedProbabilitiesDatas.push_back(std::make_shared<Weights::Data>());
        weights.weightedProbabilitiesDatas.back()->type = type;
        isNew = true;
    }
    weights.ReInitStaticWeights();
    if (isNew) weights.SetDynamicByStatic();
}

void BringCinema() {
    const auto& panels = CinemaConfig::Instance().Panels;
    Progress::Cinema& cinema = Progress::cinema();
    cinema.RewardsIndex.resize(panels.size());
    for (size_t i = 0; i < panels.size(); ++i)
        if (cinema.RewardsIndex[i] < 0 || cinema.RewardsIndex[i] >= int(panels[i].Rewards.size())) cinema.RewardsIndex[i] = 0;
    cinema.CollectedPanelsCount = std::clamp(cinema.CollectedPanelsCount, 0, int(panels.size()));
}

void BringBoxSlots() {
    auto& config = SlotsForUnlockingBoxesConfig::Instance();
    Progress::SlotsBoxUnlockingManager& manager = Progress::slotsBoxUnlockingManager();
    KeepKnown(
        manager.slots, [](const auto& slot) { return slot.progressId; }, [&](int id) { return config.FindById(id) != nullptr; });
    for (const auto& row : config.slots) {
        if (!manager.IsExist(row.id)) manager.Add(row.id);
        if (row.isDefaultUnlocked) manager.FindById(row.id)->isUnlocked = true;
    }
    for (const auto& slot : manager.slots)
        if (slot->IsExistBox() && !Progress::identifiedGiftBoxesManager().FindById(slot->containsBoxId)) slot->ExtractBox();
}

void BringTutorial() {
    const auto& config = TutorialConfig::Instance();
    auto& patterns = Progress::tutorial().patterns;
    for (const auto& pattern : config.Patterns()) {
        if (Progress::tutorial().IsExist(pattern.type)) continue;
        patterns.push_back(std::make_shared<Progress::Tutorial::Pattern>());
        patterns.back()->type = pattern.type;
    }
    std::erase_if(patterns, [&](const auto& pattern) { return !config.IsExist(pattern->type); });
}
}

void Progress::Game::ModifyProgressByConfigs() {
    FixFutureDates();
    ClampValues();
    BringLevels();
    BringLibrary(); // must come before `GiveFirstThings`, which gives the player a bomb and counts it in the library
    BringCars();
    GiveFirstThings();
    BringRecurring();
    BringShop();
    BringWeights();
    BringCinema();
    BringBoxSlots();
    BringTutorial();
    arena().ModifyByConfig();
    user().ModifyByConfig();
}

bool IsReceivedCarInWeeklyMission(int carId) {
    const auto& line = WeeklyMissionsConfig::Instance().LastRewardsLine;
    const auto found = std::ranges::find_if(
        line, [&](const auto& reward) { return reward.Type == Contracts::WeeklyMissions_Manager::Reward::Car && reward.RewardID == carId; });
    return found != line.end() && found - line.begin() < Progress::weeklyMission().WeekEndReward_Index;
}

void CheckValidBuyedCar_Bug() {
    using Unlock = CarsData::CarUnlockType;
    for (const auto& row : CarsData::Instance().Cars) {
        const auto car = Progress::cars().GetCarInfo(row.ID);
        if (row.ComingSoon) {
            car->Buyed = false;
            continue;
        }
        // Takes a car back only if it can be unlocked in just one way. Otherwise the player may have won it in another way.
        const bool isOnlyWay = row.unlocks.size() == 1;
        const auto grant = [&](bool isEarned) { car->Buyed = isEarned || (car->Buyed && !isOnlyWay); };
        for (const Unlock unlock : row.UnlockTypes()) {
            if (unlock == Unlock::ByDailyBonus) {
                const auto day = Progress::game().GetProgressDailyBonusArrByDayNumber(7);
                if (day && day->LastIndexCollectedBonus == -1) grant(false);
            } else if (unlock == Unlock::ByWeekly) {
                // `WeekEndReward_Index` stops at the last reward, which then repeats every week. So if the last reward is this car,
                // the index can't tell whether the player has won it.
                const auto& line = WeeklyMissionsConfig::Instance().LastRewardsLine;
                const bool isLast =
                    !line.empty() && line.back().Type == Contracts::WeeklyMissions_Manager::Reward::Car && line.back().RewardID == row.ID;
                if (!isLast) grant(IsReceivedCarInWeeklyMission(row.ID));
            } else if (unlock == Unlock::ByMap) {
                if (const auto level = Progress::levels().GetLevel(row.CarLockedOn_PackIndex, row.CarLockedOn_LevelIndex)) grant(level->IsKilledBoss);
            }
        }
    }
    if (!Progress::cars().IsBuyedCarFromId(Progress::game().CurrentCarId)) Progress::game().CurrentCarId = 0;
}

void CheckValidProgress_CarsUpgrades() {
    using Type = CarsUpgrades::Type;
    for (const auto& row : CarsData::Instance().Cars) {
        const auto car = Progress::cars().GetCarInfo(row.ID);
        const auto* ladder = CarsUpgrades::Instance().GetCarUpgrades(row.ID);
        if (!ladder) continue;
        const auto count = [&](Type type) { return ladder->GetCountUpgradesBy(car->ActiveLevel_Upgrade, type); };
        car->HP_Level = count(Type::HP);
        car->DamageEat_Level = count(Type::DamageEat);
        car->Speed_Level = count(Type::Speed);
        car->Turbo_Level = count(Type::Turbo);
        car->Turn_Level = count(Type::Turn);
        car->Stabilize_Level = count(Type::Stabilize);
        const auto open = [](Progress::Cars::Slots& slots, int opened) {
            for (size_t i = 0; i < slots.size(); ++i) slots[i]->isUnlocked = int(i) < opened;
        };
        open(car->gadgetsSlots, count(Type::GadgetSlotUnlock));
        open(car->dronesSlots, count(Type::DronSlotUnlock));
        open(car->turretsSlots, count(Type::TurretSlotUnlock));
        open(car->ramsSlots, count(Type::RamSlotUnlock));
        open(car->bombsSlots, 1);
    }
}

void CheckValidProgress_CinematicsCount() {
    Progress::Cinema& cinema = Progress::cinema();
    for (const auto type : EnumValues<CinemaConfig::CinematicNameType>()) {
        if (cinema.GetCinematicByType(type)) continue;
        cinema.cinematics.push_back(std::make_shared<Progress::Cinema::Cinematic>());
        cinema.cinematics.back()->cinematicNameType = type;
    }
}

void CheckValidProgressOffers() { Progress::premShop().TryRemoveProgressSpecOfferIfTimeUp(); }

namespace {
void ConvertFromOldGiftBoxesToNew() {
    for (const auto type : std::exchange(Progress::game().GiftBoxes, {}))
        if (GiftBoxesConfig::Instance().GetGiftBoxByType(type)) Progress::identifiedGiftBoxesManager().Add(type);
}

void ConvertFromOldInventoryToNew() {
    const auto convert = [](auto& list, auto&& typeOf) {
        for (const auto& old : list)
            if (std::exchange(old->Buyed, false) && EquipmentsManager::GetAbstractEquipmentBy(typeOf(*old), old->ID))
                Progress::equipments().TryAddUnique(typeOf(*old), old->ID);
        list.clear();
    };
    convert(Progress::gadgets().List, [](const Progress::Gadgets::Gadget& old) {
        return old.Section == 0 ? EquipmentType::Ram : old.Section == 1 ? EquipmentType::Turret : EquipmentType::Gadget;
    });
    convert(Progress::bombs().List, [](const auto&) { return EquipmentType::Bomb; });
    convert(Progress::drones().List, [](const auto&) { return EquipmentType::Drone; });
}

/// Derives completion, stars and won missions from the completed stages.
void AdaptLevels() {
    Progress::Levels& levels = Progress::levels();
    if (const auto tutorial = levels.GetLevel(0, 0); tutorial && Progress::game().Tutorial_StartLevel_Compleate) {
        tutorial->Complate = true;
        tutorial->StageCurrent = 1;
    }
    for (const auto& [pack, level] : levels.PackLevelPairsEnurable()) {
        const auto* config = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(pack->Pack, level->Level);
        if (!config) continue;
        const int count = int(config->Stages.size());
        if (level->StageCurrent >= count) {
            level->Complate = true;
            level->StageCurrent = 0;
            level->StageMax = count - 1;
        }
        const int done = level->Complate ? count : level->StageCurrent;
        level->StarsCurrent = Progress::Levels::IsTutorialLevel(pack->Pack, level->Level) ? 0 : done;
        if (done > 0) level->IsUnlockedByKey = true; // the player has already been in this level, so it needs no key
        for (int i = 0; i < std::min(done, int(level->stages.size())); ++i) {
            auto& wins = level->stages[size_t(i)]->missions.at(size_t(config->Stages[size_t(i)].mainMissionIndex))->countWin;
            wins = std::max(wins, AdaptProgressToNewVersion::MIN_COUNT_WIN_MAIN_MISSION_TO_GET_STAR);
        }
        for (const auto& each : LevelsConfig::Instance().GetPackLevelsWhichOpenedPackLevel(pack->Pack, config->Level)) {
            const auto opener = levels.GetLevel(each.Pack, each.Level);
            if (opener && (opener->StageCurrent > 0 || opener->Complate)) level->Locked = false;
        }
    }
}
}

void AdaptProgressToNewVersion::Do() {
    ConvertFromOldGiftBoxesToNew();
    ConvertFromOldInventoryToNew();
    AdaptLevels();
}

namespace {
bool HasBox() { return !Progress::identifiedGiftBoxesManager().giftBoxes.empty(); }
}
void ModifierProgressForTutorial::Modify() {
    const auto boxes = Progress::tutorial().FindBy(Pattern::Garage_Boxes);
    if (!boxes || boxes->isComplete) return;
    // The lesson about gift boxes needs the box from the first level. If the player has no box left, they have already opened that
    // one, so the lesson is complete.
    const auto first = Progress::levels().GetLevel(1, 1);
    if (first && first->StarsCurrent > 0 && !HasBox()) return boxes->Complete();
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots)
        if (slot->IsExistBox()) slot->ExtractBox();
    Progress::game().LevelTimePickLockingGiftBox = Progress::Game::STARTED_LEVEL_TIME_PICKLOCKING;
}
bool ModifierProgressForTutorial::IsCompleted(Pattern type) {
    const auto pattern = Progress::tutorial().FindBy(type);
    return !pattern || pattern->isComplete;
}
bool ModifierProgressForTutorial::TryGetSceneForTutorial(Contracts::Game::Scenes& scene) {
    const bool isAtMap = !IsCompleted(Pattern::Map_StartLevel_A1);
    scene = isAtMap ? Contracts::Game::Scenes::Map : Contracts::Game::Scenes::Garage;
    return isAtMap || (!IsCompleted(Pattern::Garage_Boxes) && HasBox());
}

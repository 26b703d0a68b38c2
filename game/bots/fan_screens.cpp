#include "game/bots/fan.h"

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "game/data/car_info_model.h"
#include "game/data/config/equipment.h"
#include "game/data/config/level_name.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/garage/equipment_info.h"
#include "game/garage/equipment_inventory.h"
#include "game/garage/equipment_slots.h"
#include "game/garage/garage_controller.h"
#include "game/garage/markers.h"
#include "game/level/level_controller.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "game/shop/shop_tiles.h"

#include <algorithm>
#include <cmath>

using Item = Progress::Equipments::Item;

// What the player does on each screen

bool Fan::DoHere(State state) {
    switch (state) {
    case State::Map: return OnMap();
    case State::Briffing: return OnBriefing();
    case State::NoBombsEquiped: return PressAny({"Yes"});
    case State::None:
    case State::Level:
    case State::Results: return OnResults();
    case State::DailyBonus: return PressAny({"Day*"}, 60);
    case State::WeeklyMissions: return PressAny({"TakeReward_Btn", "Track/Reward*"}, 60) || PressForAd({"Skip_Btn"}, 600);
    case State::Cinema: return PressForAd({"TakeReward_Btn"}) || Explore({"BtnFilms"}) || _hand.PressNew("FilmList/*");
    case State::Library: return PressAny({"Take"}, 1) || _hand.PressMarked("Entry", 30);
    case State::TestRoom: return PressAny({"Start"}, 5);
    case State::LaunchPad: return PressAny({"InstallBut", "Yes"}, 5) || _hand.PressNew("Blocks/*") || _hand.PressNew("Tabs/*");
    case State::PremiumShop: return InShop();
    case State::ArenaLobby:
    case State::SearchOpponent:
    case State::LeagueEnded: return InArena();
    case State::Garage:
    case State::Cars:
    case State::CarsSlots:
    case State::Merge:
    case State::SlotsBoxUnlocking:
    case State::PickingBoxModal:
    case State::UnlockingBoxModal:
    case State::UpgradeCarModal: return InGarage();
    case State::Settings: return _hand.PressNew("Ways/*") || _hand.PressNew("Fineness/*") || _hand.PressNew("Steering/*");
    case State::PlayerSettings: return PressAny({"Ok"}) || _hand.PressNew("Avatars/*") || _hand.PressNew("Frames/*");
    default: return PressAny({"Yes", "Take*"}, 5);
    }
}

// Map, briefing and results

bool Fan::OnMap() {
    _resultsSince = 0;
    for (const char* button : {"BtnDailyBonus", "BtnWeeklyMissions", "BtnLibrary", "BtnLaunchPad", "BtnGarage"})
        if (_hand.PressMarked(button, 120)) return true;
    if (!_hasSeenMissions && _hand.Press("BtnWeeklyMissions")) return _hasSeenMissions = true; // opening the screen brings new missions
    if (_videos > 0 && _hand.PressMarked("BtnCinema", 120)) return true;
    if (_hand.PressMarked("BtnPremiumShop", 600) || _hand.Press("SpecOffer/Offer", 600)) return true;
    if (Explore({"BtnSetting", "BtnCenteringToCar", "BoxesReminders", "VIP_obj", "BtnSave"})) return true;
    if (_matches > 0 && Random::Value() < 0.4f && _hand.Press("BtnArena", 60)) return true;
    return ChooseLevel() && _hand.TapLevel(_pack, _level);
}

bool Fan::ChooseLevel() {
    const auto& levels = Progress::levels();
    if (levels.BoxOnLevel_Active) { // the map shows a gift box at one of the levels
        std::tie(_pack, _level) = std::pair(levels.BoxOnLevel_Pack, levels.BoxOnLevel_Level);
        return true;
    }
    constexpr float Clearly = 0.3f; // gain in strength that justifies another try at a lost level
    if (Power() > _beatenWith + Clearly) _losses = 0;
    std::vector<std::pair<int, int>> toImprove, won;
    for (const auto& each : Map_Controller::Instance()->Planet->Levels()) {
        const auto saved = levels.GetLevel(each->Pack, each->Level);
        if (saved && saved->StarsCurrent > 0) {
            won.emplace_back(each->Pack, each->Level);
            if (saved->StarsCurrent < 3) toImprove.push_back(won.back());
            continue;
        }
        if ((_losses < 2 && !_isShutOut) || won.empty()) { // a level lost twice has to wait for a stronger car or the next session
            std::tie(_pack, _level) = std::pair(each->Pack, each->Level);
            return true;
        }
        break;
    }
    const auto& from = toImprove.empty() ? won : toImprove;
    if (from.empty()) return false;
    std::tie(_pack, _level) = from[size_t(Random::Range(0, int(from.size())))];
    return true;
}

bool Fan::OnBriefing() {
    if (_hand.CanPress("Locked/ButtonRepair") || _hand.CanPress("Locked/Stars_GoTo") || _hand.CanPress("Locked/Keys_Use")) {
        if (PressAny({"RoadOffer/Buy", "ButtonRepair", "Keys_Use", "Stars_GoTo"}, 30)) return true;
        _isShutOut = true; // makes `ChooseLevel` pick an older level
        return false;
    }
    return PressAny({"BtnStart"}, 3);
}

bool Fan::OnResults() {
    constexpr double Reading = 7; // seconds for reading the results
    if (_hand.CanPress("Ways/Map") || _hand.CanPress("Ways/Garage")) {
        if (_resultsSince < 0) {
            _resultsSince = Time::RealNow();
            _walletThen = _wallet;
        }
        if (Time::RealNow() < _resultsSince + Reading) return true;
        CheckResults();
        _walletBefore.clear();
        _isPaying = false;
    }
    if (PressForAd({"WatchMore", "Wrecked/Watch"}) || PressAny({"Wrecked/Booster", "GiveUp"}, 3)) return true;
    if (!_hand.CanPress("Map") && !_hand.CanPress("Again") && !_hand.CanPress("Garage")) return PressAny({"Take*", "Lobby", "Resume"}, 3);
    const auto level = Progress::levels().GetCurrentLevel();
    NoteFight();
    if (_hand.PressMarked("Garage")) return true;
    if (level && level->StarsCurrent == 0 && _losses < 2 && _hand.Press("Again")) return true;
    return PressAny({"Map", "Garage", "Again"});
}

void Fan::NoteFight() {
    const auto& levels = Progress::levels();
    const auto* level = Level_Controller::Instance();
    if (!level) return; // this was an arena match
    const bool isWon = level->Missions->MainMission().IsCompleted;
    const std::string name = LevelName::Of(levels.LastLoad_Pack, levels.LastLoad_Level);
    const auto saved = levels.GetLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    _isShutOut = false;
    if (isWon && name == _beatenIn) _losses = 0;
    if (!isWon && saved && saved->StarsCurrent == 0) {
        ++_losses;
        _beatenIn = name;
        _beatenWith = Power();
    }
    _notebook(isWon ? "won" : "lost", name);
}

// Garage: boxes, cars and equipment

bool Fan::InGarage() {
    const auto doHere = [this] {
        switch (_state) {
        case State::SlotsBoxUnlocking:
        case State::PickingBoxModal:
        case State::UnlockingBoxModal: return AtBoxes();
        case State::Cars:
        case State::UpgradeCarModal: return AtCars();
        case State::CarsSlots: return AtEquipment();
        default: return AtMerge();
        }
    };
    if (doHere()) return true;
    for (const char* button : {"BtnBoxes", "BtnCars", "BtnEquipment", "BtnDailyBonus", "BtnWeeklyMissions"})
        if (_hand.PressMarked(button, 60)) return true;
    return PressAny({"BtnLevels"}, 1);
}

bool Fan::AtBoxes() {
    if (_state == State::PickingBoxModal) return PressAny({"PickBoxModal/BoxItem"}, 1);
    if (_state == State::UnlockingBoxModal) return PressAny({"ByVIP", "ByKey"}, 5) || PressForAd({"ByVideo"}, 5);
    if (PressAny({"BoxSlot/Open"}, 3) || (!Progress::GetNotUnlockingBoxes().empty() && PressAny({"BoxSlot/Add"}, 3))) return true;
    return PressAny({"Running"}, Progress::game().VIP_Active ? 5 : 300) || PressAny({"BoxSlot/Buy"}, 3600);
}

namespace {
/// A car's strength by the stats that the player sees, measured in upgrade levels of the first car: see docs/balance.md.
float Strength(int car, int step) {
    const CarStatsModel stats = CarsData::Instance().GetCarStatsModelBy(car, step);
    return 4 * std::log(stats.hp / 100) + 2.6f * std::log(stats.damageEat / 0.6f) + 1.8f * std::log(stats.speed / 100) +
           2.3f * std::log(1.65f / stats.turbo);
}
}

/// Returns the player's best car: the one that will be strongest when fully upgraded. Among equally strong cars, the one with more
/// upgrades is better. A weaker car is returned only if it's at least `Far` upgrades ahead.
int Fan::BestCar() const {
    const auto step = [](int id) { return CarInfoModel(id).CurrentIndexLevelUpgrade(); };
    const auto whole = [](int id) { return Strength(id, CarInfoModel(id).MaxIndexLevelUpgrade()); };
    constexpr float Alike = 0.6f; // cars whose strengths differ by less are equally good
    constexpr int Far = 6;        // a weaker car is better if it has this many more upgrades
    const std::vector<int> own = Progress::cars().GetIdsBuyedCar();
    if (own.empty()) return Progress::game().CurrentCarId;
    const int known = std::ranges::max(own, {}, step);
    const float strongest = whole(std::ranges::max(own, {}, whole));
    int best = known;
    for (const int id : own)
        if (whole(id) > strongest - Alike && (whole(best) <= strongest - Alike || step(id) > step(best))) best = id;
    return step(known) - step(best) >= Far ? known : best;
}

/// Returns the car to upgrade next, or -1 if all are fully upgraded. The first of these that exists:
/// - the best car, if the player can pay for its upgrade;
/// - a car for which there are enough upgrade cards;
/// - the best car, to save up for it;
/// - the most upgraded of the others.
int Fan::CarToUpgrade() const {
    const int best = BestCar();
    if (CarInfoModel(best).IsCanUpgrade()) return best;
    int next = CarInfoModel(best).IsMaxUpgraded() ? -1 : best;
    for (const int id : Progress::cars().GetIdsBuyedCar()) {
        const CarInfoModel car(id);
        if (car.IsMaxUpgraded()) continue;
        if (car.IsCanUpgradeByCards()) return id;
        if (next < 0 || (next != best && car.CurrentIndexLevelUpgrade() > CarInfoModel(next).CurrentIndexLevelUpgrade())) next = id;
    }
    return next;
}

bool Fan::AtCars() {
    const auto* garage = Garage_Controller::Instance();
    const auto* shown = garage->UI->CarsManager->GetCurrentSelectedElement();
    if (_state == State::UpgradeCarModal) {
        if (!shown || shown->CarId != CarToUpgrade()) return false;
        return PressAny({"BtnUpgrade"}, CarInfoModel(shown->CarId).IsCanUpgrade() ? 1.5 : 300); // opens the shop if funds are too low
    }
    const int best = BestCar();
    if (best != Progress::game().CurrentCarId) return shown && shown->CarId == best ? PressAny({"BtnSelect"}, 2) : ShowCar(best);
    if (PressAny({"BtnGetCar"}, 60)) return true;
    const int next = CarToUpgrade();
    if (next < 0) return false;
    if (!shown || shown->CarId != next) return ShowCar(next);
    return PressAny({"BtnUpgradeCar"}, CarInfoModel(next).IsCanUpgrade() ? 3 : 300);
}
bool Fan::ShowCar(int id) {
    UIGarageCarItem* tile = Garage_Controller::Instance()->UI->CarsManager->FindUIElemByCarId(id);
    return tile && _hand.Press(tile->Object(), 2);
}

namespace {
/// Returns an item's value by its rarity and tier, which are visible on its tile.
float Worth(const Item& item) {
    using Rarity = AbstractEquipment::Rarity;
    const auto* row = item->Config();
    if (!row) return 0;
    if (row->rarity == Rarity::Legendary) return 1.3f;
    const float first = row->rarity == Rarity::Common ? 0.6f : row->rarity == Rarity::Arena ? 0.8f : 0.9f;
    return first * (0.5f + 0.5f * float(item->tier));
}
float WorthIn(const ItemEquipmentSlot& slot) {
    const Item item = slot.Saved().IsBusy() ? Progress::equipments().GetElemBy(slot.Saved().progressElemID) : nullptr;
    return item ? Worth(item) : 0;
}
const char* FilterOf(EquipmentType type) {
    switch (type) {
    case EquipmentType::Turret: return "BtnTurrets";
    case EquipmentType::Ram: return "BtnRams";
    case EquipmentType::Gadget: return "BtnGadgets";
    case EquipmentType::Bomb: return "BtnBombs";
    default: return "BtnDrones";
    }
}
UIItemEquipment* TileOf(const Item& item) {
    const auto tiles = Scenes::FindAll<UIItemEquipment>();
    const auto found = std::ranges::find_if(tiles, [&](const UIItemEquipment* tile) { return tile->EquipmentData() == item; });
    return found == tiles.end() ? nullptr : *found;
}
bool IsShown(const Item& item) {
    const auto* info = Scenes::FindFirst<EquipmentInfoUI>();
    return info && info->IsShowedEquipmentInfoBy(item);
}
}

float Fan::Power() const {
    const auto car = Progress::cars().GetCurrentCar();
    if (!car) return 0;
    float all = Strength(Progress::game().CurrentCarId, car->ActiveLevel_Upgrade);
    for (const Item& item : Progress::equipments().GetAllElems())
        if (car->IsEquipped(*item)) all += Worth(item);
    return all;
}

Item Fan::BetterItem() const {
    const auto car = Progress::cars().GetCurrentCar();
    if (!car) return nullptr;
    for (const EquipmentType type : {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Turret, EquipmentType::Gadget, EquipmentType::Ram}) {
        float least = 99;
        std::vector<Item> carried;
        for (const auto& slot : car->GetSlotsBy(type)) {
            if (!slot->isUnlocked) continue;
            const Item equipped = slot->IsBusy() ? Progress::equipments().GetElemBy(slot->progressElemID) : nullptr;
            least = std::min(least, equipped ? Worth(equipped) : 0);
            if (equipped) carried.push_back(equipped);
        }
        Item best;
        for (const Item& item : Progress::equipments().GetElemsBy(type)) {
            if (car->IsEquipped(*item) || Worth(item) <= std::max(least + 0.1f, best ? Worth(best) : 0)) continue;
            const auto twin = std::ranges::find(carried, item->configElemID, [](const Item& each) { return each->configElemID; });
            if (twin == carried.end() || Worth(item) > Worth(*twin)) best = item; // a car can't carry duplicates
        }
        if (best) return best;
    }
    return nullptr;
}

bool Fan::AtEquipment() {
    if (!MarkerSystem::GetUniqueEquipmentsCanMerge().empty() && _hand.Press("BtnMerge", 60)) return true;
    ItemEquipmentSlot* worst = nullptr; // slot with the least valuable item, which gets replaced
    for (ItemEquipmentSlot* slot : Scenes::FindAll<ItemEquipmentSlot>())
        if (slot->Current() == ItemEquipmentSlot::State::WaitForSwap && (!worst || WorthIn(*slot) < WorthIn(*worst))) worst = slot;
    if (worst) return _hand.Press(worst->Object());
    if (TryOutSomethingNew()) return true;
    const Item item = BetterItem();
    return item && (IsShown(item) ? PressAny({"Equip"}, 1) : ShowItem(item));
}
bool Fan::ShowItem(const Item& item) {
    UIItemEquipment* tile = TileOf(item);
    return tile ? _hand.Press(tile->Object(), 1) : PressAny({FilterOf(item->type)}, 1);
}

/// Tries out each kind of item once, in the test room.
bool Fan::TryOutSomethingNew() {
    const auto kindOf = [](const Item& item) { return Format("{} {}", EnumName(item->type), item->configElemID); };
    const auto& own = Progress::equipments().GetAllElems();
    const auto found = std::ranges::find_if(own, [&](const Item& item) { return !_tried.contains(kindOf(item)); });
    if (found == own.end()) return false;
    const Item item = *found;
    if (!IsShown(item)) return ShowItem(item);
    if (!_hand.Press("TryOut")) return false;
    _tried.insert(kindOf(item));
    _notebook("tried", kindOf(item));
    return true;
}

bool Fan::AtMerge() {
    if (PressAny({"Merge/Take", "TopTier/Yes"}) || PressAny({"MergeNow"}, 1)) return true;
    const auto can = MarkerSystem::GetUniqueEquipmentsCanMerge();
    const auto fits = [&](const Item& item) {
        return std::ranges::any_of(
            can, [&](const Item& each) { return each->type == item->type && each->configElemID == item->configElemID && each->tier == item->tier; });
    };
    for (UIItemEquipment* tile : Scenes::FindAll<UIItemEquipment>())
        if (tile->CurrentState() == UIItemEquipment::State::Passive && tile->EquipmentData() && fits(tile->EquipmentData()))
            return _hand.Press(tile->Object(), 0.5);
    if (!can.empty()) return PressAny({FilterOf(can.front()->type)}, 1);
    return PressAny({"BtnInventory"}, 2);
}

// Shop and arena

bool Fan::InShop() {
    if (PressAny({"But_Free", "Cars/Buy", "Equipments/Buy", "GiftCard/Buy", "Keys/Buy", "Packs/Buy", "Rubies/Buy", "GroupOffers/Buy"}, 300))
        return true;
    if (PressForAd({"But"}, 300)) return true;
    if (BuyWhatLacks()) return true;
    for (const char* tab : {"TabOffers", "TabCars", "TabCards", "TabGoods", "TabRubies"})
        if (_hand.Press(tab, 300)) return true;
    return false;
}

/// Buys upgrade cards, and the resources that the next upgrade still needs.
bool Fan::BuyWhatLacks() {
    constexpr int Kept = 60; // rubies to keep
    const int car = CarToUpgrade();
    if (car < 0) return false;
    const auto& shop = Progress::premShop();
    auto& table = PremiumShopConfig::Instance();
    const int rubies = Progress::game().Currency - Kept;
    const auto press = [this](const char* shelf, size_t index) {
        const SceneObject* goods = Scenes::FindObject(shelf);
        const auto tiles = goods ? goods->GetAllInChildren<Map_PremiumShop_Common_Item>() : std::vector<Map_PremiumShop_Common_Item*>();
        return index < tiles.size() && _hand.Press(*tiles[index]->Object().Find("Buy"), 30);
    };
    for (size_t i = 0; i < shop.Cards_CommonItems.size(); ++i) {
        const auto& row = table.GetCard_Common(shop.Cards_CommonItems[i]->ID);
        if (!shop.Cards_CommonItems[i]->Buyed && Progress::cars().IsBuyedCarFromId(row.CarId) && !CarInfoModel(row.CarId).IsMaxUpgraded() &&
            rubies >= 2 * row.Price && press("PricedCards", i))
            return true;
    }
    const Prices price = CarInfoModel(car).NeedResourcesToUpgrade();
    for (size_t i = 0; i < shop.Resources_CommonItems.size(); ++i) {
        const auto& row = table.GetResource_Common(shop.Resources_CommonItems[i]->ID);
        const bool lacks = Progress::game().GetResourceByType(row.Type) < price.GetResourceByType(row.Type);
        if (!shop.Resources_CommonItems[i]->Buyed && lacks && rubies >= row.Price && press("Priced", i)) return true;
    }
    return false;
}

bool Fan::InArena() {
    if (PressAny({"TakeLeague", "TakeUp", "Go", "Ok", "Take1"}, 1)) return true;
    if (_state == State::SearchOpponent) return true;
    if (Explore({"LeagueBriefing/Info", "PanelUser"})) return true;
    if (_matches > 0 && _hand.Press("Fight", 5)) {
        --_matches;
        return true;
    }
    return PressForAd({"BtnVideo"});
}

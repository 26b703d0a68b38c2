#include "game/debug/fan.h"

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/ui/controls.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/contracts/owners.h"
#include "game/data/car_info_model.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/garage/equipment_info.h"
#include "game/garage/equipment_inventory.h"
#include "game/garage/equipment_slots.h"
#include "game/garage/garage_controller.h"
#include "game/garage/markers.h"
#include "game/level/level_controller.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "game/tutorial/tutorial_ui.h"

#include <algorithm>
#include <cmath>

using Item = Progress::Equipments::Item;
using EquipmentType = AbstractEquipment::EquipmentType;

const FanHabits* Fan::Known(std::string_view name) {
    static const FanHabits All[] = {
        {.name = "child", .sittings = {16}, .minutes = 10, .look = 1.2f, .videos = 2, .matches = 1},
        {.name = "regular", .sittings = {8, 19}, .minutes = 15, .look = 0.9f, .videos = 3, .matches = 3},
        {.name = "keen", .sittings = {8, 13, 18, 21}, .minutes = 30, .look = 0.6f, .videos = 4, .matches = 6, .watchesFilms = false},
    };
    const auto found = std::ranges::find(All, name, &FanHabits::name);
    return found == std::end(All) ? nullptr : &*found;
}

Fan::Fan(const FanHabits& habits, Notebook notebook) : _habits(habits), _notebook(std::move(notebook)) {
    _hand.onPress = [this](const std::string& button) {
        _notebook("press", EnumName(_state) + " " + button);
        _lastButton = button;
    };
    BeginSitting();
}

void Fan::BeginSitting() {
    _videos = _habits.videos;
    _matches = _habits.matches;
    _idle = _losses = 0;
}

bool Fan::IsResting() const { return !Fight::IsGamePlay() && !IsActiveTutorial() && (_state == State::Map || _state == State::Garage); }

void Fan::Act() {
    if (_hand.Move()) return;
    if (Car* car = Fight::IsGamePlay() ? Driver::FindCar() : nullptr) {
        _driver.Drive(*car);
        _idle = 0;
        return;
    }
    _driver.LetGo();
    _untilLook -= Time::RealDelta();
    if (_untilLook > 0) return;
    _untilLook = _habits.look;
    _hand.Look();
    if (Game::isInited) NoteWallet();
    NoteState(Game::CurrentState());
    if (Answer() || (IsActiveTutorial() ? FollowLesson() : DoHere(_state))) {
        _idle = 0;
        _untilLeave = 1.5f;
        _isToldStuck = false;
        return;
    }
    _idle += _habits.look;
    if (_idle > 60 && !std::exchange(_isToldStuck, true))
        _notebook("stuck", Format("{} {}: {}", Scenes::Active().Name(), EnumName(_state), _hand.Describe()));
    _untilLeave -= _habits.look;
    if (_untilLeave <= 0 && !IsActiveTutorial() && !_hand.Free().empty() && !_hand.IsFree("CinematicSkip_But")) Leave();
}

std::vector<int> Fan::Wallet() {
    const auto& game = Progress::game();
    return {game.Currency, game.Alloy, game.Chems, game.Electronics, game.Energycell, game.GoldenKeys, game.SilverKeys, game.ReviveCount};
}
void Fan::NoteWallet() {
    const auto before = std::exchange(_wallet, Wallet());
    if (before == _wallet || before.empty()) return;
    std::string changes;
    for (size_t i = 0; i < _wallet.size(); ++i) changes += Format("{} ", _wallet[i] - before[i]);
    _notebook("wallet", changes + EnumName(_state) + " " + _lastButton);
}

void Fan::NoteState(State state) {
    if (std::exchange(_state, state) != state) _notebook("screen", Format("{} {}", Scenes::Active().Name(), EnumName(state)));
}

bool Fan::PressAny(std::initializer_list<const char*> buttons, double pause) {
    return std::ranges::any_of(buttons, [&](const char* button) { return _hand.Press(button, pause); });
}
bool Fan::PressForFilm(std::initializer_list<const char*> buttons, double pause) {
    if (PressAny({"TakeReward_VIP_Btn", "But_VIP", "SkipVIP_Btn", "ByVIP", "BtnVip", "TakeMore", "Wrecked/Free"}, pause)) return true; // without one
    if (_videos <= 0 || !PressAny(buttons, pause)) return false;
    --_videos;
    return true;
}

/// What comes up by itself, on any screen.
bool Fan::Answer() {
    if (_hand.IsFree("CinematicSkip_But")) return !_habits.watchesFilms && _hand.Press("CinematicSkip_But", 5);
    return PressAny({"LearnLeft", "LearnBomb", "LearnTurbo", "Next", "BtnTake", "TapZone_Btn", "Notice/Yes", "NewContent/Yes", "RateUs/Yes",
                     "btnDownloadAll", "ChosenControls", "PanelExit/No", "pnlNewSpecOffer/Buy", "pnlNewSpecOffer/BtnReject",
                     "pnlNewSpecOffer/BtnClose"});
}

bool Fan::FollowLesson() {
    for (SceneObject* button : _hand.Free())
        if (button->Name() != "SkipTutorial" && _hand.Press(*button)) return true;
    return Map_Controller::Instance() && _state == State::Map && _hand.TapLevel(1, 1);
}

void Fan::Leave() {
    _untilLeave = 1.5f;
    _notebook("leave", EnumName(_state) + ": " + _hand.Describe());
    if (PressAny({"Close", "BtnBack", "BtnExit", "BtnLevels"}, 2)) return;
    Input::PressKey("Escape");
    Input::ReleaseKey("Escape");
}

bool Fan::DoHere(State state) {
    switch (state) {
    case State::Map: return OnMap();
    case State::Briffing: return OnBriefing();
    case State::NoBombsEquiped: return PressAny({"Yes"});
    case State::None:
    case State::Level:
    case State::Results: return OnResults();
    case State::DailyBonus: return PressAny({"Day*"}, 60);
    case State::WeeklyMissions: return PressAny({"TakeReward_Btn", "Track/Reward*"}, 60) || PressForFilm({"Skip_Btn"}, 600);
    case State::Cinema: return PressForFilm({"TakeReward_Btn"});
    case State::Library: return PressAny({"Take"}, 1) || _hand.PressMarked("Entry", 30);
    case State::LaunchPad: return PressAny({"InstallBut", "Yes"}, 5);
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
    default: return PressAny({"Yes", "Take", "Take1", "Take2", "Take3"}, 5);
    }
}

// The map

bool Fan::OnMap() {
    for (const char* button : {"BtnDailyBonus", "BtnWeeklyMissions", "BtnLibrary", "BtnLaunchPad", "BtnGarage"})
        if (_hand.PressMarked(button, 120)) return true;
    if (_videos > 0 && _hand.PressMarked("BtnCinema", 120)) return true;
    if (_hand.PressMarked("BtnPremiumShop", 600) || _hand.Press("SpecOffer/Offer", 600)) return true;
    if (_matches > 0 && Random::Value() < 0.4f && _hand.Press("BtnArena", 60)) return true;
    return ChooseLevel() && _hand.TapLevel(_pack, _level);
}

bool Fan::ChooseLevel() {
    const auto& saved = Progress::levels();
    if (saved.BoxOnLevel_Active) { // it is seen from afar
        std::tie(_pack, _level) = std::pair(saved.BoxOnLevel_Pack, saved.BoxOnLevel_Level);
        return true;
    }
    std::vector<std::pair<int, int>> toImprove, won;
    for (const auto& each : Map_Controller::Instance()->Planet->Levels()) {
        const auto saved = Progress::levels().GetLevel(each->Pack, each->Level);
        if (saved && saved->StarsCurrent > 0) {
            won.emplace_back(each->Pack, each->Level);
            if (saved->StarsCurrent < 3) toImprove.push_back(won.back());
            continue;
        }
        if (_losses < 2 || won.empty()) {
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
    if (_hand.IsFree("Locked/ButtonRepair") || _hand.IsFree("Locked/Stars_GoTo") || _hand.IsFree("Locked/Keys_Use")) {
        if (PressAny({"RoadOffer/Buy", "ButtonRepair", "Keys_Use", "Stars_GoTo"}, 30)) return true;
        _losses = 2; // then an old level
        return false;
    }
    return PressAny({"BtnStart"}, 3);
}

bool Fan::OnResults() {
    if (PressForFilm({"WatchMore"}) || PressAny({"Booster", "GiveUp"}, 3)) return true;
    if (!_hand.IsFree("Map") && !_hand.IsFree("Again") && !_hand.IsFree("Garage")) return PressAny({"Take*", "Lobby", "Resume"}, 3);
    const auto level = Progress::levels().GetCurrentLevel();
    NoteFight();
    if (_hand.PressMarked("Garage")) return true;
    if (level && level->StarsCurrent == 0 && _losses < 2 && _hand.Press("Again")) return true;
    return PressAny({"Map", "Garage", "Again"});
}

void Fan::NoteFight() {
    const auto& levels = Progress::levels();
    const auto* level = Level_Controller::Instance();
    if (!level || !level->Missions) return; // a match
    const bool isWon = level->Missions->MainMission().IsCompleted;
    _losses = isWon ? 0 : _losses + 1;
    _notebook(isWon ? "won" : "lost", Format("{}_{}", levels.LastLoad_Pack, levels.LastLoad_Level));
}

// The garage

bool Fan::InGarage() {
    if (_state == State::SlotsBoxUnlocking || _state == State::PickingBoxModal || _state == State::UnlockingBoxModal ? AtBoxes()
        : _state == State::Cars || _state == State::UpgradeCarModal                                                  ? AtCars()
        : _state == State::CarsSlots                                                                                 ? AtEquipment()
                                                                                                                     : AtMerge())
        return true;
    for (const char* button : {"BtnBoxes", "BtnCars", "BtnEquipment", "BtnDailyBonus", "BtnWeeklyMissions"})
        if (_hand.PressMarked(button, 60)) return true;
    return PressAny({"BtnLevels"}, 1);
}

bool Fan::AtBoxes() {
    if (_state == State::PickingBoxModal) return PressAny({"PickBoxModal/BoxItem"}, 1);
    if (_state == State::UnlockingBoxModal) return PressAny({"ByKey"}, 5) || PressForFilm({"ByVideo"}, 5);
    if (PressAny({"BoxSlot/Open"}, 3) || (!Progress::GetNotUnlockingBoxes().empty() && PressAny({"BoxSlot/Add"}, 3))) return true;
    return PressAny({"Running"}, 300) || PressAny({"BoxSlot/Buy"}, 3600);
}

namespace {
/// As its bars show it, in upgrade steps of the first car: docs/balance.md.
float Strength(int car, int step) {
    const CarStatsModel stats = CarsData::Instance().GetCarStatsModelBy(car, step);
    return 4 * std::log(stats.hp / 100) + 2.6f * std::log(stats.damageEat / 0.6f) + 1.8f * std::log(stats.speed / 100) +
           2.3f * std::log(1.65f / stats.turbo);
}
}

int Fan::BestCar() const {
    const auto& cars = Progress::cars();
    const auto own = Progress::cars().GetCurrentCar();
    if (!own) return Progress::game().CurrentCarId;
    const CarInfoModel now(own->ID);
    int best = own->ID;
    float most = now.IsMaxUpgraded() ? Strength(own->ID, now.CurrentIndexLevelUpgrade()) : Strength(own->ID, now.MaxIndexLevelUpgrade()) + 0.6f;
    for (const int id : cars.GetIdsBuyedCar()) {
        const CarInfoModel other(id);
        const int behind = now.CurrentIndexLevelUpgrade() - other.CurrentIndexLevelUpgrade();
        if (id == own->ID || (!now.IsMaxUpgraded() && behind >= 6)) continue; // too much is sunk in the old one
        const float value = Strength(id, now.IsMaxUpgraded() ? other.CurrentIndexLevelUpgrade() : other.MaxIndexLevelUpgrade());
        if (value > most) most = value, best = id;
    }
    return best;
}

bool Fan::AtCars() {
    const auto* garage = Garage_Controller::Instance();
    const auto* shown = garage->UI->CarsManager->GetCurrentSelectedElement();
    if (_state == State::UpgradeCarModal) {
        const bool canPay = shown && CarInfoModel(shown->CarId).IsCanUpgrade();
        return PressAny({"BtnUpgrade"}, canPay ? 1.5 : 900); // who can't is led to the shop
    }
    const int best = BestCar();
    if (best != Progress::game().CurrentCarId) return shown && shown->CarId == best ? PressAny({"BtnSelect"}, 2) : ShowCar(best);
    if (PressAny({"BtnGetCar"}, 60)) return true;
    int next = best; // a finished car leaves the rest to the others
    if (CarInfoModel(best).IsMaxUpgraded())
        for (const int id : Progress::cars().GetIdsBuyedCar())
            if (CarInfoModel(id).IsCanUpgrade()) next = id;
    if (CarInfoModel(next).IsMaxUpgraded()) return false;
    if (!shown || shown->CarId != next) return ShowCar(next);
    return PressAny({"BtnUpgradeCar"}, CarInfoModel(next).IsCanUpgrade() ? 3 : 900);
}
bool Fan::ShowCar(int id) {
    UIGarageCarItem* tile = Garage_Controller::Instance()->UI->CarsManager->FindUIElemByCarId(id);
    return tile && _hand.Press(tile->Object(), 2);
}

namespace {
/// By rarity and tier, as its tile shows them.
float Worth(const Item& item) {
    using Rarity = AbstractEquipment::Rarity;
    const auto* row = item->Config();
    if (!row) return 0;
    if (row->rarity == Rarity::Legendary) return 1.3f;
    const float first = row->rarity == Rarity::Common ? 0.6f : row->rarity == Rarity::Arena ? 0.8f : 0.9f;
    return first * (0.5f + 0.5f * float(item->tier));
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
}

Item Fan::BetterItem() const {
    const auto car = Progress::cars().GetCurrentCar();
    if (!car) return nullptr;
    for (const EquipmentType type : {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Turret, EquipmentType::Gadget, EquipmentType::Ram}) {
        float least = 99;
        std::vector<int> carried;
        for (const auto& slot : car->GetSlotsBy(type)) {
            if (!slot->isUnlocked) continue;
            const Item there = slot->IsBusy() ? Progress::equipments().GetElemBy(slot->progressElemID) : nullptr;
            least = std::min(least, there ? Worth(there) : 0);
            if (there) carried.push_back(there->configElemID);
        }
        Item best;
        for (const Item& item : Progress::equipments().GetElemsBy(type)) {
            if (car->IsEquipped(*item) || Worth(item) <= std::max(least + 0.1f, best ? Worth(best) : 0)) continue;
            if (std::ranges::find(carried, item->configElemID) == carried.end() || carried.size() == 1) best = item;
        }
        if (best) return best;
    }
    return nullptr;
}

bool Fan::AtEquipment() {
    if (!MarkerSystem::GetUniqueEquipmentsCanMerge().empty() && _hand.Press("BtnMerge", 60)) return true;
    const auto slots = Scenes::FindAll<ItemEquipmentSlot>();
    const auto waiting = std::ranges::find(slots, ItemEquipmentSlot::State::WaitForSwap, &ItemEquipmentSlot::Current);
    if (waiting != slots.end()) return _hand.Press((*waiting)->Object());
    const Item item = BetterItem();
    if (!item) return false;
    const auto* info = Scenes::FindFirst<EquipmentInfoUI>();
    if (info && info->IsShowedEquipmentInfoBy(item)) return PressAny({"Equip"}, 1);
    if (UIItemEquipment* tile = TileOf(item)) return _hand.Press(tile->Object(), 1);
    return PressAny({FilterOf(item->type)}, 1);
}

bool Fan::AtMerge() {
    if (PressAny({"Merge/Take", "TopTier/Yes"}) || PressAny({"MergeNow"}, 1)) return true;
    const auto can = MarkerSystem::GetUniqueEquipmentsCanMerge();
    const auto tiles = Scenes::FindAll<UIItemEquipment>();
    for (UIItemEquipment* tile : tiles)
        if (tile->CurrentState() == UIItemEquipment::State::Passive && tile->EquipmentData() && std::ranges::any_of(can, [&](const Item& item) {
                return item->type == tile->EquipmentData()->type && item->configElemID == tile->EquipmentData()->configElemID &&
                       item->tier == tile->EquipmentData()->tier;
            }))
            return _hand.Press(tile->Object(), 0.5);
    if (!can.empty()) return PressAny({FilterOf(can.front()->type)}, 1);
    return PressAny({"BtnInventory"}, 2);
}

// What costs, or costs nothing

bool Fan::InShop() {
    if (PressAny({"But_Free", "Cars/Buy", "Equipments/Buy", "GiftCard/Buy", "Keys/Buy", "Packs/Buy", "Rubies/Buy", "GroupOffers/Buy"}, 300))
        return true;
    if (PressForFilm({"But"}, 300)) return true;
    const int rubies = Progress::game().Currency;
    const auto car = Progress::cars().GetCurrentCar();
    if (car && !CarInfoModel(car->ID).IsMaxUpgraded()) {
        if (rubies > 1000 && PressAny({"PricedCards/Buy"}, 300)) return true;
        if (rubies > 200 && !CarInfoModel(car->ID).IsCanUpgrade() && PressAny({"Priced/Buy"}, 300)) return true;
    }
    for (const char* tab : {"TabOffers", "TabCars", "TabCards", "TabGoods", "TabRubies"})
        if (_hand.Press(tab, 300)) return true;
    return false;
}

bool Fan::InArena() {
    if (PressAny({"TakeLeague", "TakeUp", "Go", "Ok", "Take1"}, 1)) return true;
    if (_state == State::SearchOpponent) return true;
    if (_matches > 0 && _hand.Press("Fight", 5)) {
        --_matches;
        return true;
    }
    return PressForFilm({"BtnVideo"});
}

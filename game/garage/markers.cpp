#include "game/garage/markers.h"

#include "engine/scene/frame.h"
#include "game/data/car_info_model.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/library.h"
#include "game/data/progress/weekly.h"
#include "game/hud/hud_results.h"
#include "game/level/level_controller.h"
#include "game/map/map_controller.h"
#include "game/map/recurring/daily_calendar.h"
#include "game/map/recurring/weekly_missions_manager.h"
#include "game/shell/game.h"

#include <map>

COMPONENT(GarageUIMarkersController)
COMPONENT(Map_UI_MarkersController)
COMPONENT(LevelResultMarkerController)

using Items = MarkerSystem::Items;
using Badge = MarkerSystem::GarageMarkers;

MarkerSystem::Found& MarkerSystem::Last() {
    static Found last;
    static const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { Last() = {}; });
    (void)resets;
    return last;
}

// Finding out which buttons need a badge

namespace {
constexpr std::pair<Badge, EquipmentType> Filters[] = {{Badge::ButtonFilterEquipmentTurrets, EquipmentType::Turret},
                                                       {Badge::ButtonFilterEquipmentRams, EquipmentType::Ram},
                                                       {Badge::ButtonFilterEquipmentGadgets, EquipmentType::Gadget},
                                                       {Badge::ButtonFilterEquipmentBombs, EquipmentType::Bomb},
                                                       {Badge::ButtonFilterEquipmentDrones, EquipmentType::Drone}};

bool Has(const Items& items, EquipmentType kind) {
    return std::ranges::any_of(items, [kind](const auto& item) { return item->type == kind; });
}
}

Items MarkerSystem::GetEquipmentsCanEquip() {
    const auto car = Progress::cars().GetCurrentCar();
    std::set<EquipmentType> open;
    for (const auto& [kind, slot] : car->GetAllSlots())
        if (slot->isUnlocked && !slot->IsBusy()) open.insert(kind);
    Items items = open.empty() ? Items() : Progress::equipments().GetAllElems();
    std::erase_if(items, [&](const auto& item) {
        return !open.contains(item->type) || car->IsEquipped(*item) || GarageTransactions::HasSameGadget(*car, *item);
    });
    return items;
}

bool MarkerSystem::CheckMarkerSlotsForBoxes() {
    const bool isBoxWaiting = !Progress::GetNotUnlockingBoxes().empty();
    return std::ranges::any_of(Progress::slotsBoxUnlockingManager().Offered(),
                               [&](const auto& slot) { return slot->isUnlocked && (slot->IsExistBox() ? slot->isUnlockedBox : isBoxWaiting); });
}

Items MarkerSystem::GetUniqueEquipmentsCanMerge() {
    std::map<std::tuple<EquipmentType, int, int>, Items> groups;
    for (const auto& item : Progress::equipments().GetAllElems()) groups[{item->type, item->configElemID, item->tier}].push_back(item);
    std::set<Progress::Equipments::Item> found;
    for (const auto& [key, group] : groups) {
        const auto* price = group.size() < 3 ? nullptr : GarageTransactions::PriceOfMerge(*group.front());
        if (price && Progress::game().IsEnough(*price)) found.insert(group.begin(), group.end());
    }
    Items items = found.empty() ? Items() : Progress::equipments().GetAllElems(); // keeps the order of the inventory
    std::erase_if(items, [&](const auto& item) { return !found.contains(item); });
    return items;
}

bool MarkerSystem::IsExistMarkerDailyBonus() { return DailyCalendar::IsCurrentDayCanGet() || DailyCalendar::IsMissedReward(); }
bool MarkerSystem::IsExistMarkerWeeklyMission() {
    const auto& week = Progress::weeklyMission();
    const auto isWaiting = [](const auto& mission) { return (mission->Compleate && !mission->RewardTaken) || mission->IsNextDue(); };
    return week.IsOver() || WeekRewards::IsExistReward() || std::ranges::any_of(week.Missions, isWaiting);
}

const MarkerSystem::Found& MarkerSystem::CheckGarageMarkers() {
    Found found = {.state = Last().state, .canMerge = GetUniqueEquipmentsCanMerge(), .newItems = Progress::equipments().GetAllElems()};
    std::erase_if(found.newItems, [](const auto& item) { return !item->isNew; });
    for (const int id : Progress::cars().GetIdsBuyedCar())
        if (CarInfoModel(id).IsCanUpgrade()) found.carsCanUpgrade.push_back(id);
    const Items fitting = GetEquipmentsCanEquip();

    const auto light = [&](Badge badge, bool state) {
        if (state) found.garage.insert(badge);
    };
    light(Badge::ButtonDailyBonus, IsExistMarkerDailyBonus());
    light(Badge::ButtonWeeklyMissions, IsExistMarkerWeeklyMission());
    light(Badge::MainCategoriesCars, CarInfoModel(Progress::game().CurrentCarId).IsCanUpgrade());
    light(Badge::MainCategoriesSlotsBoxUnlocking, CheckMarkerSlotsForBoxes());
    light(Badge::MainCategoriesEquipmentInventory, !fitting.empty() || !found.canMerge.empty());
    light(Badge::InventoryCategoriesEquipToCar, !fitting.empty());
    light(Badge::InventoryCategoriesMerge, !found.canMerge.empty());
    light(Badge::ButtonMerge, !found.canMerge.empty());
    for (const auto& [badge, kind] : Filters) {
        if (found.state != State::None) light(badge, Has(found.state == State::Merge ? found.canMerge : fitting, kind));
        if (found.state != State::Merge && Has(found.newItems, kind)) found.isNew.insert(badge);
    }
    if (!found.newItems.empty()) found.isNew.insert({Badge::MainCategoriesEquipmentInventory, Badge::InventoryCategoriesEquipToCar});
    return Last() = std::move(found);
}

bool MarkerSystem::IsExistGarageMarker() {
    const auto& lit = CheckGarageMarkers().garage;
    // Leaves out the daily bonus and the weekly missions, which have buttons of their own on the map.
    return !lit.empty() && *lit.begin() < Badge::ButtonDailyBonus;
}

bool MarkerSystem::IsExistMarker(int carId) { return std::ranges::count(Last().carsCanUpgrade, carId) > 0; }
bool MarkerSystem::IsExistMarker(const Progress::Equipments::Item& item) { return IsMerging() && std::ranges::count(Last().canMerge, item) > 0; }
bool MarkerSystem::IsExistNewMarker(const Progress::Equipments::Item& item) { return !IsMerging() && std::ranges::count(Last().newItems, item) > 0; }

// Showing the badges

namespace {
template<class Key> void Show(const InspectorDictionary<Key, Ref<CustomButton>>& buttons, const std::set<Key>& lit) {
    for (const auto& [key, button] : buttons._keyValuePairs) button->SetStateMarker(lit.contains(key));
}
}

Routine MarkerSystem::Watch() {
    for (;;) {
        co_await Seconds(1);
        ReInit();
    }
}

void GarageUIMarkersController::ReInit() {
    const Found& found = CheckGarageMarkers();
    std::set<GarageMarkers> lit = found.garage, isNew = found.isNew;
    lit.erase(found.state == State::Merge ? Badge::InventoryCategoriesMerge : Badge::InventoryCategoriesEquipToCar); // no badge on the open tab
    // Badges take precedence over NEW, so that a player who follows the badge on the map's garage button finds another one here.
    for (const auto badge : lit) isNew.erase(badge);
    Show(dictTypeButton, lit);
    for (const auto& [key, button] : dictTypeButton._keyValuePairs)
        if (button->NewMarker()) button->NewMarker()->SetStateMarker(isNew.contains(key));
}

std::set<MarkerSystem::MapMarkers> Map_UI_MarkersController::CheckMapMarkers() {
    std::set<MapMarkers> lit;
    const auto light = [&](MapMarkers marker, bool state) {
        if (state) lit.insert(marker);
    };
    light(MapMarkers::Garage, IsExistGarageMarker());
    using Place = Map_PlaceMarker::Place;
    light(MapMarkers::Cinema, Map_PlaceMarker::IsOpen(Place::Cinema) && Map_PlaceMarker::IsAnythingWaiting(Place::Cinema));
    light(MapMarkers::LaunchPad, Map_PlaceMarker::IsAnythingWaiting(Place::Rocket));
    light(MapMarkers::WeeklyMissions, IsExistMarkerWeeklyMission());
    light(MapMarkers::DailyBonus, IsExistMarkerDailyBonus());
    light(MapMarkers::Library, Map_PlaceMarker::IsAnythingWaiting(Place::Library));
    light(MapMarkers::Arena, Map_PlaceMarker::IsAnythingWaiting(Place::Arena));
    return lit;
}
void Map_UI_MarkersController::ReInit() {
    Show(dictTypeButton, CheckMapMarkers());
    auto& planet = *Map_Controller::Instance()->Planet;
    planet.RefreshMarkersOfPlaces();
    planet.RefreshAllArrowInBlocks();
}

void LevelResultMarkerController::OnCreated() {
    GetInParents<HUD_Results>()->onTakedRewardFromRewardedAd.Add(*this, &LevelResultMarkerController::ReInit);
}
void LevelResultMarkerController::ReInit() {
    const auto* level = Level_Controller::Instance(); // null in an arena match
    const bool isCarWon = level && level->Tally.CarIdUnlockedByCompleteStageWithBoss != -1;
    _btnGarageMarker->SetStateMarker(IsExistGarageMarker() || isCarWon);
}

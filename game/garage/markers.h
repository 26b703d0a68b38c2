#pragma once

#include "game/contracts/markers.h"
#include "game/data/progress/equipments.h"
#include "game/ui/custom_button.h"

#include <set>

/// Finds out which buttons need a badge, because there is something new or something to do. Each subclass shows the badges of one
/// screen: the garage, the map or the results.
class MarkerSystem : public Component, public IMarkerSystem {
public:
    using Items = Progress::Equipments::Items;

    /// The equipment screen that the player opened last. Decides what the badges on the inventory's filters mean.
    CLASS_ENUM(State, None, Equipments, Merge)
    CLASS_ENUM(GarageMarkers, MainCategoriesCars, MainCategoriesSlotsBoxUnlocking, MainCategoriesPlay = 3, MainCategoriesEquipmentInventory = 12,
               ButtonMerge, InventoryCategoriesEquipToCar = 20, InventoryCategoriesMerge, ButtonFilterEquipmentTurrets = 200,
               ButtonFilterEquipmentRams, ButtonFilterEquipmentGadgets, ButtonFilterEquipmentBombs, ButtonFilterEquipmentDrones,
               ButtonDailyBonus = 300, ButtonWeeklyMissions)
    CLASS_ENUM(MapMarkers, Garage, Cinema, LaunchPad, WeeklyMissions, DailyBonus, Library, Arena)

    // The functions below check the saved game at each call.
    /// Whether something can be done in the garage. New items alone don't count.
    static bool IsExistGarageMarker();
    /// Whether a gift box can be opened, or put into a free slot.
    static bool CheckMarkerSlotsForBoxes();
    /// Items that can be merged: the player has three or more, and can pay for the next tier.
    static Items GetUniqueEquipmentsCanMerge();
    /// Items that fit into a free slot of the player's car.
    static Items GetEquipmentsCanEquip();

    /// Whether the player last opened the merge screen, not the car's slots.
    static bool IsMerging() { return Last().state == State::Merge; }
    // The functions below return what the last check has found.
    static bool IsExistMarker(int carId);
    static bool IsExistMarker(const Progress::Equipments::Item& item);
    static bool IsExistNewMarker(const Progress::Equipments::Item& item);

    FIELDS_OF(Component)

protected:
    struct Found {
        State state = State::None;
        std::set<GarageMarkers> garage, isNew; ///< badges and NEW flags to show
        std::vector<int> carsCanUpgrade;
        Items canMerge, newItems;
    };
    /// The result of the last check. Outlives scenes.
    static Found& Last();
    static const Found& CheckGarageMarkers();
    static bool IsExistMarkerWeeklyMission();
    static bool IsExistMarkerDailyBonus();
    /// Checks again every second, as some badges depend only on the time.
    Routine Watch();
};

/// The garage's badges and NEW flags.
class GarageUIMarkersController : public MarkerSystem {
public:
    void ReInit() override;
    void OnStateMerge() { Last().state = State::Merge; }
    void OnStateSlotsEquipments() { Last().state = State::Equipments; }
    FIELDS_OF(MarkerSystem, dictTypeButton)

protected:
    void OnCreated() override { GarageMarkerSystem() = this; }
    void OnFirstFrame() override { Start(Watch()); }

private:
    InspectorDictionary<GarageMarkers, Ref<CustomButton>> dictTypeButton;
};

class Map_UI_MarkersController : public MarkerSystem {
public:
    void ReInit() override;
    FIELDS_OF(MarkerSystem, dictTypeButton)

protected:
    void OnCreated() override { MapMarkerSystem() = this; }
    void OnFirstFrame() override { Start(Watch()); }

private:
    static std::set<MapMarkers> CheckMapMarkers();
    InspectorDictionary<MapMarkers, Ref<CustomButton>> dictTypeButton;
};

/// The badge on the garage button after a level. Sits on the results screen, and updates whenever that is shown.
class LevelResultMarkerController : public MarkerSystem {
public:
    void ReInit() override;
    FIELDS_OF(MarkerSystem, _btnGarageMarker)

protected:
    void OnCreated() override;
    void OnEnabled() override { ReInit(); }

private:
    Ref<IMarkerController> _btnGarageMarker;
};

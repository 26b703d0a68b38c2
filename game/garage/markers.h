#pragma once

#include "game/contracts/markers.h"
#include "game/data/progress/equipments.h"
#include "game/ui/custom_button.h"

#include <set>

/// What waits for the player, on any screen. One reckoning of the saved game gives all of it; the components below show it on the
/// buttons that their scenes name.
class MarkerSystem : public Component, public IMarkerSystem {
public:
    using Items = Progress::Equipments::Items;

    /// The screen of the equipment that was shown last. The badges of the inventory's filters tell what can be done there.
    CLASS_ENUM(State, None, Equipments, Merge)
    CLASS_ENUM(GarageMarkers, MainCategoriesCars, MainCategoriesSlotsBoxUnlocking, MainCategoriesPlay = 3, MainCategoriesEquipmentInventory = 12,
               ButtonMerge, InventoryCategoriesEquipToCar = 20, InventoryCategoriesMerge, ButtonFilterEquipmentTurrets = 200,
               ButtonFilterEquipmentRams, ButtonFilterEquipmentGadgets, ButtonFilterEquipmentBombs, ButtonFilterEquipmentDrones,
               ButtonDailyBonus = 300, ButtonWeeklyMissions)
    CLASS_ENUM(MapMarkers, Garage, Cinema, LaunchPad, WeeklyMissions, DailyBonus, Library, Arena)

    // Reckoned anew by each call
    /// Something can be done in the garage. New items alone don't count.
    static bool IsExistGarageMarker();
    /// A gift box can be opened, or one could be put into a free slot.
    static bool CheckMarkerSlotsForBoxes();
    /// Every item of which there are three or more, below the top tier, while the next tier can be paid.
    static Items GetUniqueEquipmentsCanMerge();
    /// What could go into a free place of the player's car.
    static Items GetEquipmentsCanEquip();

    /// The screen of the equipment that was shown last is the one that merges.
    static bool IsMerging() { return Last().state == State::Merge; }
    // As they were when a screen last asked for its markers
    static bool IsExistMarker(int carId);
    static bool IsExistMarker(const Progress::Equipments::Item& item);
    static bool IsExistNewMarker(const Progress::Equipments::Item& item);

    FIELDS_OF(Component)

protected:
    struct Found {
        State state = State::None;
        std::set<GarageMarkers> garage, isNew; ///< lit ones
        std::vector<int> carsCanUpgrade;
        Items canMerge, newItems;
    };
    /// The last reckoning; it outlives scenes.
    static Found& Last();
    static const Found& CheckGarageMarkers();
    static bool IsExistMarkerWeeklyMission();
    static bool IsExistMarkerDailyBonus();
    /// Some wait for the clock alone.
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

/// The map's.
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

/// The one on the garage's button after a level. It stands on the sheet of the results and looks anew whenever that is shown.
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

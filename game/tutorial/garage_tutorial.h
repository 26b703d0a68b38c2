#pragma once

#include "game/garage/equipment_section.h"
#include "game/tutorial/scene_tutorial.h"

/// Teaches each part of the garage when the player first gets there.
class GarageTutorial : public AbstractSceneTutorial {
public:
    FIELDS_OF(AbstractSceneTutorial, _equipmentsInventory, _equipmentsFunctionalCategories)

protected:
    void OnFirstFrame() override;

private:
    using Items = Progress::Equipments::Items;

    void CarsManager_onClickCarItem(int carId);
    void GarageCategories_onChanged(IGarageCategories::Category category);
    void EquipmentsFunctionalCategories_onChanging(EquipmentsTab tab);

    /// Filters the inventory by the type of the first item, then starts the lesson. Does nothing without items.
    void BeginWith(const Items& items, PatternType type, float delay, const char* eventName);
    Routine Begin(UIEquipmentsInventory::FilterType filter, PatternType type, float delay, const char* eventName);
    Routine TeachUpgrade(int carId);
    void TryRun(PatternType type, const char* eventName);

    Ref<UIEquipmentsInventory> _equipmentsInventory;
    Ref<EquipmentsFunctionalCategories> _equipmentsFunctionalCategories;
};

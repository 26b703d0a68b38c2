#pragma once

#include "engine/ui/widget.h"
#include "game/contracts/enum_forwards.h"
#include "game/foundation/inspector_map.h"
#include "game/ui/ierarchy_items.h"

/// One stat of a car or an item, `templates/ui/value`: the number, its gain, and a bar of both. If the bar reaches the end of its track,
/// no other car or item can reach a higher value.
class UIStat : public Component {
public:
    struct Model {
        float value = 0, expected = 0; ///< now, and after the upgrade
        float top = 0;                 ///< maximum for this car or item
        float best = 0;                ///< maximum of all cars or items
        int decimals = 0;
    };
    void ReInit(const Model& model);
    /// Rounds half to even.
    static std::string Round(float value, int decimals);

    FIELDS_OF(Component, Number, Gain, Bar)

private:
    Ref<Text> Number, Gain;
    Ref<::Bar> Bar;
};

/// The four stats of a car, each with its row.
class UICarStatsVizualizer : public Component {
public:
    /// The car, with its upgrade level now and after the next upgrade. Level 0 is a car without upgrades.
    struct Model {
        int carId = 0, currentIndexLevelUpgrade = 0, nextIndexLevelUpgrade = 0;
    };
    void ReInit(const Model& model);
    /// Returns the value as displayed: higher is better, in numbers that are easy to compare.
    static float ConvertByType(float value, CarStats stat);

    FIELDS_OF(Component, _dictStatsByType)

private:
    InspectorDictionary<CarStats, Ref<UIStat>> _dictStatsByType;
};

/// Shows those stats of an item that its configuration lists in `visualizedStats`. The rows are as wide as the widget.
class UIEquipmentsStatsVizualizer : public Component {
public:
    struct Model {
        EquipmentType equipmentType{};
        int configId = 0, currentTier = 1, expectedTier = 1;
    };
    void ReInit(const Model& model);

    FIELDS_OF(Component, _stats)

protected:
    void OnCreated() override;

private:
    IerarchyItems<UIStat> _stats;
};

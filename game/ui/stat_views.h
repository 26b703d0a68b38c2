#pragma once

#include "engine/ui/widget.h"
#include "game/contracts/kinds.h"
#include "game/foundation/inspector_map.h"
#include "game/ui/ierarchy_items.h"

/// One value of a car or an item, `templates/ui/value`: the number, what it will gain, and a bar of both. As much of the row is
/// track as its best is worth against the best of all.
class UIStat : public Component {
public:
    struct Model {
        float value = 0, expected = 0; ///< as they are shown, now and then
        float gain = 0;
        float top = 0;  ///< of this car or item
        float best = 0; ///< of all
        int decimals = 0;
    };
    void ReInit(const Model& model);
    /// Halves go to the even neighbour.
    static std::string Round(float value, int decimals);

    FIELDS_OF(Component, Number, Gain, Bar)

private:
    Ref<Text> Number, Gain;
    Ref<::Bar> Bar;
};

/// The four values of a car: `CarStats` by their rows.
class UICarStatsVizualizer : public Component {
public:
    /// A car without upgrades has the index 0.
    struct Model {
        int carId = 0, currentIndexLevelUpgrade = 0, nextIndexLevelUpgrade = 0;
    };
    void ReInit(const Model& model);
    /// As the player reads it: more is better, in numbers that he can compare.
    static float ConvertByType(float value, CarStats stat);

    FIELDS_OF(Component, _dictStatsByType)

private:
    InspectorDictionary<CarStats, Ref<UIStat>> _dictStatsByType;
};

/// The values of an item, as many as its table names. The rows are as wide as the widget.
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

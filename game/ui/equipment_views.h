#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"
#include "game/data/progress/equipments.h"

/// An item to be shown or merged.
struct EquipmentModel {
    EquipmentModel(EquipmentType type, int id, int tier) : Type(type), Id(id), Tier(tier), VisualizeTier(tier) {}
    explicit EquipmentModel(const Progress::Equipments::EquipmentData& item)
        : Type(item.type), Id(item.configElemID), Tier(item.tier), VisualizeTier(item.VisualizeTier()) {}

    bool operator==(const EquipmentModel& other) const { return Type == other.Type && Id == other.Id && Tier == other.Tier; }

    EquipmentType Type{};
    int Id = 0, Tier = 1;
    int VisualizeTier = 1; ///< ignored when comparing
};

/// The tile of an item, from `templates/ui/item`. Shows the item's icon and kind, and its tier by color and by a row of teeth. The
/// animator's flags show its state, such as equipped or new; `looks/item.json` lists them.
class ItemTile : public Component {
public:
    void Insert(const EquipmentModel& model);
    Animator& GetAnimator() const { return *Get<Animator>(); }
    FIELDS_OF(Component, Picture, Kind, Teeth, Corner, SignLit)

private:
    Ref<Image> Picture, Kind, SignLit;
    Ref<::Teeth> Teeth;
    Ref<Box> Corner;
};

/// Colors the outline and the glow around an item by its tier.
class ChangerColorByTier : public Component {
public:
    void ReInit(int tierLevel);
    FIELDS_OF(Component, _imgsOutline, _imgsGlow)

private:
    std::vector<Ref<Box>> _imgsOutline, _imgsGlow;
};

/// A reward, `templates/ui/reward`: an icon, or the tile of an item.
class RewardTile : public Component {
public:
    void Insert(const EquipmentModel& model);
    FIELDS_OF(Component, Item)

private:
    Ref<ItemTile> Item;
};

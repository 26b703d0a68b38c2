#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/visuals.h"
#include "game/data/progress/equipments.h"

/// An item to be shown or merged.
struct EquipmentModel {
    using EquipmentType = AbstractEquipment::EquipmentType;

    EquipmentModel(EquipmentType type, int id, int tier) : Type(type), Id(id), Tier(tier), VisualizeTier(tier) {}
    explicit EquipmentModel(const Progress::Equipments::EquipmentData& item)
        : Type(item.type), Id(item.configElemID), Tier(item.tier), VisualizeTier(item.VisualizeTier()) {}

    bool operator==(const EquipmentModel& other) const { return Type == other.Type && Id == other.Id && Tier == other.Tier; }

    EquipmentType Type{};
    int Id = 0, Tier = 1;
    int VisualizeTier = 1; ///< doesn't count when two are compared
};

/// The tile of an item, `templates/ui/item`: its picture and kind, and the colours and teeth of the tier that it is shown in.
/// Everywhere an item is a tile, it is this one. Its look has switches for what else can be said of an item: is_ACTIVE (chosen),
/// is_EQUIPED, is_NEW, is_MARKED, is_INMERGE and is_INMERGE_ACTIVE.
class ItemTile : public Component {
public:
    void Insert(const EquipmentModel& model);
    Animator& Look() const { return *Get<Animator>(); }
    FIELDS_OF(Component, Picture, Kind, Teeth, Corner, SignLit)

private:
    Ref<Image> Picture, Kind, SignLit;
    Ref<::Teeth> Teeth;
    Ref<Box> Corner;
};

/// Gives frames the colours of a tier.
class ChangerColorByTier : public Component {
public:
    void ReInit(int tierLevel);
    FIELDS_OF(Component, _imgsOutline, _imgsGlow)

private:
    std::vector<Ref<Box>> _imgsOutline, _imgsGlow;
};

/// The picture of an item before the light of its tier.
class EquipmentElemUI : public Component {
public:
    /// A tier that doesn't exist is refused, and the view stays as it is.
    void Insert(const EquipmentModel& model);
    void SetImage(Image& image) { _ico = &image; }
    FIELDS_OF(Component, _ico, _line, _alphaColor)

private:
    Ref<Image> _ico;
    Ref<Box> _line;                   ///< may be absent; then only the picture changes
    Color _alphaColor = {0, 0, 0, 0}; ///< of the first tier
};

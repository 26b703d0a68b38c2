#include "game/ui/equipment_views.h"

#include "engine/ui/visuals.h"
#include "game/data/config/equipment.h"
#include "game/data/config/tiers.h"
#include "game/ui/pictures.h"

COMPONENT(ItemTile)
COMPONENT(ChangerColorByTier)
COMPONENT(RewardTile)

void ItemTile::Insert(const EquipmentModel& model) {
    const auto* row = EquipmentsManager::GetAbstractEquipmentBy(model.Type, model.Id);
    if (!row) return;
    const std::string tier = std::to_string(std::clamp(model.VisualizeTier, TiersConfig::MIN_TIER, TiersConfig::Instance().MaxTier()));
    const std::string& kind = EquipmentsManager::GetEquipmentIco(model.Type);
    const bool isModel = row->Ico.starts_with("model:");
    Picture->size = isModel ? Vec2{154, 154} : Vec2{84, 84};
    Pictures::Show(*Picture, row->Ico.empty() ? kind : row->Ico);
    Kind->SetPicture("icon:" + kind);
    Get<Box>()->style = "tier" + tier;
    Corner->style = "edge" + tier;
    Teeth->count = ParseInt(tier).value_or(1);
    SignLit->color = Style::Get("edge" + tier).fill;
}

void ChangerColorByTier::ReInit(int tierLevel) {
    const auto& tier = TiersConfig::Instance().GetTierByLevel(tierLevel);
    for (const auto& box : _imgsOutline) box->edgeColor = tier.colorOutline;
    for (const auto& box : _imgsGlow) box->fill = tier.colorGlow;
}

void RewardTile::Insert(const EquipmentModel& model) {
    Item->Object().SetActive(true);
    Item->Insert(model);
}

#include "game/ui/equipment_views.h"

#include "game/data/config/small.h"
#include "game/ui/pictures.h"

COMPONENT(ChangerColorByTier)
COMPONENT(EquipmentElemUI)

void ChangerColorByTier::ReInit(int tierLevel) {
    const auto& tier = TiersConfig::Instance().GetTierByLevel(tierLevel);
    for (const auto& box : _imgsOutline) box->edgeColor = tier.colorOutline;
    for (const auto& box : _imgsGlow) box->fill = tier.colorGlow;
}

void EquipmentElemUI::Insert(const EquipmentModel& model) {
    const auto& tier = TiersConfig::Instance().GetTierByLevel(model.VisualizeTier);
    if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(model.Type, model.Id); row && _ico) Pictures::Show(*_ico, row->Ico);
    if (!_line) return;
    const bool isPlain = model.VisualizeTier == TiersConfig::MIN_TIER;
    _line->edgeColor = isPlain ? _alphaColor : tier.colorLineShaderMask;
    _line->fill = isPlain ? _alphaColor : tier.colorGlowShaderMask;
}

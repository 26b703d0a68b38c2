#include "game/garage/equipment_stands.h"

#include "engine/scene/time.h"
#include "game/data/config/equipment.h"
#include "game/garage/display_models.h"

#include <algorithm>

COMPONENT(EquipmentStands)

void EquipmentStands::ReInit(const EquipmentSlots& slots) {
    std::vector<EquipmentData> carried;
    for (const auto& slot : slots)
        if (slot->IsBusy() && carried.size() < _places.size()) carried.push_back(slot->EquipmentData);
    if (carried == _shown) return;
    _shown = std::move(carried);
    for (const auto& stand : _places) stand->DestroyChildren();
    for (size_t i = 0; i < _shown.size(); ++i) {
        const auto& row = *EquipmentsManager::GetAbstractEquipmentBy(_shown[i].type, _shown[i].id);
        if (SceneObject* art = DisplayModels::Make(row.pathOnlyArt, *_places[i])) DisplayModels::MoveToCenter(*art);
    }
    _grown = 0;
    OnFrame();
}

void EquipmentStands::OnFrame() {
    constexpr float TimeToGrow = 0.3f; // seconds
    if (_grown >= 1) return;
    _grown = std::min(1.0f, _grown + Time::Delta() / TimeToGrow);
    for (const auto& stand : _places) stand->SetLocalScale(Vec3::One() * std::max(0.01f, _grown));
}

#include "game/garage/equipment_drones.h"

#include "engine/render/model.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/data/config/equipment_tables.h"
#include "game/garage/display_models.h"

#include <algorithm>

COMPONENT(CircleFlyingDronesManager)

void CircleFlyingDronesManager::ReInit(const EquipmentSlots& slots) {
    _placeHolder->DestroyChildren();
    for (const auto& slot : slots)
        if (slot->IsBusy()) DisplayModels::Make(DronsConfig::Instance().GetDron_ID(slot->EquipmentData.id)->pathOnlyArt, *_placeHolder);
    // The last drone, often a new one, starts in front of the car, where no panel covers it.
    constexpr float InFront = 275; // degrees
    _angle = InFront + 360.0f / float(std::max(_placeHolder->ChildCount(), 1));
    OnFrame();
}

void CircleFlyingDronesManager::OnFrame() {
    _angle = std::fmod(_angle + _speed * Time::Delta(), 360.0f);
    const int count = _placeHolder->ChildCount();
    for (int i = 0; i < count; ++i) {
        const Quat rotation = Quat::Euler(0, _angle + 360.0f / float(count) * float(i), 0);
        _placeHolder->Child(i).SetLocalPosition(rotation * Vec3{_radius, 0, 0});
        _placeHolder->Child(i).SetLocalRotation(rotation * Quat::Euler(0, 180, 0)); // each drone faces its direction of flight
    }
}

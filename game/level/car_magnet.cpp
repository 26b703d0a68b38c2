#include "game/level/car_magnet.h"

#include "engine/scene/time.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"
#include "game/data/config/equipment_tables.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"

COMPONENT(Car_Magnet)

void Car_Magnet::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Gadgets_Config::Upgrade_Magnet>(upgrade);
    _distance = values.Distance;
    _speed = values.Speed;
    Car_Gadget::Init(upgrade, equipmentable);
}

void Car_Magnet::OnStep() {
    const auto* car = dynamic_cast<const IReadOnlyPosition*>(_equipmentable);
    const bool isPulling = _active && car && Fight::IsGamePlay();
    if (!isPulling) _transformsToMagnetMove.clear();
    else if (++_currentFrame > MaxFrameToCheck) Scan(car->Position());
    else std::erase_if(_transformsToMagnetMove, [&](const auto& pickup) { return !pickup || !Move(*pickup, car->Position()); });
    if (objSoundMagnet) objSoundMagnet->SetActive(!_transformsToMagnetMove.empty());
}
void Car_Magnet::Scan(Vec3 point) {
    _currentFrame = 0;
    _transformsToMagnetMove.clear();
    const auto* level = Level_Controller::Instance();
    const auto add = [&](const auto& pickups, auto&& rests) {
        for (const auto& pickup : pickups)
            if (pickup && pickup->Object().IsActive() && rests(pickup->Object()) && Distance(pickup->GetTransform().Position(), point) < _distance &&
                std::ranges::find(_transformsToMagnetMove, &pickup->GetTransform(), &Ref<Transform>::Get) == _transformsToMagnetMove.end())
                _transformsToMagnetMove.push_back(&pickup->GetTransform());
    };
    if (!level) return;
    add(level->Resources()->GetResourceCollectible(), [](const SceneObject& pickup) { return pickup.Layer() == Layers::CollectibleObject; });
    add(level->Collectibles()->GetCollectiblesForCarMagnet(), [](const SceneObject&) { return true; });
}
bool Car_Magnet::Move(Transform& pickup, Vec3 point) const {
    const Vec3 position = pickup.Position();
    const float distance = Distance(position, point);
    if (distance > _distance || distance < 0.01f) return false;
    pickup.SetPosition(MoveTowards(position, point, (_distance - distance) * Time::Delta() * _speed));
    return true;
}

#include "game/weapons/drones/dron.h"

#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/contracts/fight.h"

INTERFACE(Dron)

void Dron::Init(const DronsConfig::Dron::Upgrade&, const IReadOnlyTransform& defaultDronePoint) {
    _defaultDronePoint = &defaultDronePoint;
    BackToDronePoint();
}
void Dron::SetTarget(IActor*, float) { _isGoToDefPos = false; }
void Dron::BackToDronePoint() {
    _isGoToDefPos = true;
    _targetToMove = _defaultDronePoint;
}
void Dron::BackToDronePoint(const IReadOnlyTransform& point) {
    _isGoToDefPos = true;
    _targetToMove = &point;
}

Dron* DronsFactory::Create(Teams team, const IReadOnlyTransform& defaultDronPoint, int id, const DronsConfig::Dron::Upgrade& upgrade) {
    const auto* row = DronsConfig::Instance().GetDron_ID(id);
    SceneObject* object = row ? Templates::Make(row->Path) : nullptr;
    auto* dron = object ? object->Get<Dron>() : nullptr;
    if (!dron) {
        Log::Error("There is no drone {}", id);
        return nullptr;
    }
    dron->SetPosition(defaultDronPoint.Position());
    dron->SetForward(defaultDronPoint.Forward());
    dron->SetTeam(team);
    dron->Init(upgrade, defaultDronPoint);
    Fight::AddActor(*dron);
    Fight::onNewActor()(*dron);
    return dron;
}
Dron* DronsFactory::Create(Teams team, const IReadOnlyTransform& defaultDronPoint, int id, int tier) {
    const auto* row = DronsConfig::Instance().GetDron_ID(id);
    if (row && tier >= 1 && tier <= row->GetMaxTier()) return Create(team, defaultDronPoint, id, row->GetUpgradeByTier(tier));
    Log::Error("There is no drone {} of tier {}", id, tier);
    return nullptr;
}

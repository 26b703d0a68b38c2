#include "game/weapons/box_weapons.h"

#include "game/actors/car.h"
#include "game/actors/on_car_effect.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"

COMPONENT(Flamer)
COMPONENT(Shocker)

void AbstractWeaponActionByBounds::Init(Teams team) {
    _team = team;
    _frames = 0;
    if (!weapon.owner) weapon.owner = GetInParents<IActor>(); // the weapon is built into an enemy's car
    IsInited = true;
}

void AbstractWeaponActionByBounds::OnStep() {
    if (!IsReloaded || !IsInited || ++_frames < _framesToCheckTargets) return;
    _frames = 0;
    if (Fight::IsGamePlay()) Check();
}

void AbstractWeaponActionByBounds::Check() {
    using namespace EntitiesEnurableHandler;
    const auto opponents = FilterByActorTypes(FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_team)), targetsTypes);
    for (IActor* target : FilterByIntersectsPhysicts(opponents, _boxBounds->GlobalWorldBounds())) {
        Use(*target);
        onUse(*target);
        return StartReload();
    }
}

void AbstractWeaponActionByBounds::StartReload() {
    _reloadCor.Stop();
    _reloadCor = Start(Reload());
}
Routine AbstractWeaponActionByBounds::Reload() {
    IsReloaded = false;
    onDeActive();
    co_await Seconds(TimeReload());
    ReloadNow();
}
void AbstractWeaponActionByBounds::ReloadNow() {
    _reloadCor.Stop();
    IsReloaded = true;
    onActive();
}

void Flamer::Use(IActor& target) {
    if (auto* burning = dynamic_cast<IFlamable*>(&target))
        burning->Flame(ModelData.timeAction, ModelData.damagePerFrame, Pool::GFXs::burning_blazingFire_medium, weapon);
}

void Shocker::Use(IActor& target) {
    if (auto* car = dynamic_cast<Car*>(&target)) car->ShockEnemy(ModelData.timeShock, ModelData.damagePerFrame, weapon);
    else if (auto* shockable = dynamic_cast<IShockable*>(&target)) shockable->Shock(ModelData.timeShock, ModelData.damagePerFrame, weapon);
    Flash(1);
}
void Shocker::Strike(IActor& target) {
    Flash(0.2f);
    target.TakeDamage(nullptr, Contracts::Car::DamageType::Flame, ModelData.damagePerFrame, weapon);
}
void Shocker::Flash(float seconds) {
    auto* effect = PoolV2::Get<GFX>(_explotionType);
    if (!effect) return;
    effect->Object().SetActive(true);
    if (auto* lightning = effect->Get<Car_OnCar_Effect>()) lightning->Flash(_pointExplotion ? *_pointExplotion : GetTransform(), seconds);
}

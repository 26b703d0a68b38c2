#include "game/weapons/box_weapons.h"

#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"
#include "game/shell/game.h"

COMPONENT(Flamer)
COMPONENT(Shocker)

void AbstractWeaponActionByBounds::Init(Teams team) {
    _team = team;
    _frames = 0;
    if (Game::CurrentState() == Game::GameState::TestRoom)
        for (const ActorType type : {ActorType::Static, ActorType::TestRoomBox})
            if (std::ranges::find(targetsTypes, type) == targetsTypes.end()) targetsTypes.push_back(type);
    IsInited = true;
}

void AbstractWeaponActionByBounds::OnStep() {
    if (!IsReloaded || !IsInited || ++_frames < _framesToCheckTargets) return;
    _frames = 0;
    if (Game::CurrentState() == Game::GameState::Level) Check();
}

void AbstractWeaponActionByBounds::Check() {
    const std::vector<Car*> targets = CheckValidTargets();
    if (targets.empty()) return;
    Use(*targets.front());
    StartReload();
}

std::vector<Car*> AbstractWeaponActionByBounds::CheckValidTargets() const {
    using namespace EntitiesEnurableHandler;
    std::vector<Car*> cars;
    if (!IsInited) {
        Log::Error("AbstractWeaponActionByBounds[{}] - CheckBaseValid can not be used because system not Inited!", Object().Name());
        return cars;
    }
    const auto opponents = FilterByActorTypes(FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_team)), targetsTypes);
    for (IActor* actor : FilterByIntersectsPhysicts(opponents, _boxBounds->GlobalWorldBounds()))
        if (auto* car = dynamic_cast<Car*>(actor)) cars.push_back(car);
    return cars;
}

void AbstractWeaponActionByBounds::SetTargetTestRoom(IActor& target) {
    Use(target);
    StartReload();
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

OnKill AbstractWeaponActionByBounds::KillCallback() {
    return [self = Ref<AbstractWeaponActionByBounds>(this)](IActor& victim) {
        auto* car = dynamic_cast<Car*>(&victim);
        if (self && car) self->onKill(*car);
    };
}

void Flamer::Use(Car& target) {
    target.Flame(ModelData.timeAction, ModelData.damagePerFrame, Pool::GFXs::burning_blazingFire_medium, KillCallback());
    onUse(target);
}

void Shocker::Use(Car& target) {
    target.ShockEnemy(ModelData.timeShock, ModelData.damagePerFrame, KillCallback());
    onUse(target);
    auto* effect = PoolV2::Get<GFX>(_explotionType);
    if (!effect) return;
    effect->Object().SetActive(true);
    if (auto* lightning = effect->Get<Car_OnCar_Effect>()) lightning->Flash(_pointExplotion ? *_pointExplotion : GetTransform(), 1);
}
void Shocker::Use(IActor& target) {
    target.TakeDamage(nullptr, Contracts::Car::DamageType::Flame, ModelData.damagePerFrame, KillCallback());
    onUseActor(target);
}

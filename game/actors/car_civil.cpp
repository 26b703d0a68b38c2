#include "game/actors/car_civil.h"

#include "engine/physics/collider.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_sounds.h"
#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"

COMPONENT(Car_Civil)

void Car_Civil::OnCreated() {
    Car::OnCreated();
    auto drive = std::make_shared<DriveCivilAI>();
    drive->SetWalkRadius(_radiusWalk);
    drive->SetCountRangeFrameToDelayCanGo(_minCountFrameToSearchTarget, _maxCountFrameToSearchTarget);
    SetDriveController(std::move(drive));
}
void Car_Civil::OnEnabled() {
    Car::OnEnabled();
    UpdateHpBar();
    SetLayers(Layers::Enemy);
}
void Car_Civil::SetLayers(int layer) {
    for (Collider* collider : Object().GetAllInChildren<Collider>()) collider->Object().SetLayer(layer);
}
void Car_Civil::UpdateHpBar() {
    if (hpBarSystem && !IsDeath() && HP_StartPoints > 0) hpBarSystem->SetValue(HP_CurrentPoints / HP_StartPoints);
}
bool Car_Civil::GetDmgByType(const Hit& hit) {
    const bool isTaken = Car::GetDmgByType(hit);
    UpdateHpBar();
    return isTaken;
}
void Car_Civil::OnStep() {
    if (!IsActive() || IsDeath() || shocked || !Fight::IsGamePlay()) return;
    Car::OnStep();
    if (carCivilSoundSystem && carCivilSoundSystem->IsCanPlayIdle()) carCivilSoundSystem->PlayOneShotByEvent(CarCivilSound::CivilEvents::Idle);
}
void Car_Civil::KillCompletely() {
    if (IsDeath()) return;
    Car::KillCompletely();
    if (carCivilSoundSystem) carCivilSoundSystem->PlayOneShotByEvent(CarCivilSound::CivilEvents::Dead);
    if (hpBarSystem) hpBarSystem->Show(false);
    SetLayers(Layers::EnemyDeath);
    if (Object().IsActive()) Start(Leave());
}
Routine Car_Civil::Leave() {
    co_await Seconds(DeathDelay_Sec);
    Object().SetActive(false);
}

#include "game/garage/car_platform.h"

#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_sounds.h"
#include "game/actors/car_triggers.h"
#include "game/actors/car_wheels.h"
#include "game/data/config/game_constants.h"
#include "game/garage/display_models.h"
#include "game/garage/garage_controller.h"
#include "game/weapons/equipment_art.h"
#include "game/weapons/gun_controller.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(RigidBodyRotator)
COMPONENT(Garage_CarPlatform)

void RigidBodyRotator::OnFrame() {
    const float delta = Time::Delta();
    if (delta <= 0) return;
    const float pushed = std::exchange(_pushed, 0);
    if (!Input::Touches().empty()) _spin += (pushed / delta - _spin) * std::min(1.0f, delta * 20); // a resting finger stops the spin
    else _spin = std::abs(_spin) < 4 ? 0 : _spin * std::exp(-5 * delta);
    const float angle = Input::Touches().empty() ? _spin * delta : pushed;
    if (angle != 0) GetTransform().SetLocalRotation(GetTransform().LocalRotation() * Quat::Euler(0, angle, 0));
}

namespace {
template<class... Parts> void Strip(SceneObject& car) {
    const auto destroy = [](const auto& parts) {
        for (Component* part : parts) part->Destroy();
    };
    (destroy(car.GetAllInChildren<Parts>()), ...);
}
}

Car_Player* Garage_CarPlatform::CarCreate(int carId, Transform& carPlace) {
    const auto* row = CarsData::Instance().GetCarData(carId);
    if (!row) return nullptr;
    // Components don't start below an inactive object, so those that a displayed car doesn't need can be removed first.
    SceneObject& stand = SceneObject::Create("Car", &carPlace);
    stand.SetActive(false);
    SceneObject* made = Templates::Make(row->Patch, &stand.GetTransform());
    auto* car = made ? made->Get<Car_Player>() : nullptr;
    if (!car) {
        stand.Destroy();
        return nullptr;
    }
    car->isOnDisplay = true;
    made->GetTransform().SetLocalPosition({});
    for (Model* model : made->GetAllInChildren<Model>()) model->SetDetail(ModelDetail::Fine);
    Strip<Collider, Body, CarSound, SoundEmitter, BarSystem, GroundMark>(*made);
    if (car->Trails_V2) car->Trails_V2->Object().Destroy();
    if (car->OnGroundTrigger) car->OnGroundTrigger->Object().Destroy();
    stand.SetActive(true);
    car->Init();
    return car;
}

void Garage_CarPlatform::OnCreated() {
    for (const auto& car : CarsData::Instance().Cars) DisplayModels::Prepare(car.Patch);
}

namespace {
/// Returns the car's main gun, or null if the car isn't built around one.
Gun_Controller* MainGunOf(const Car_Player& car) {
    return car.ConstructGunPlatform ? car.ConstructGunPlatform->GetInChildren<Gun_Controller>() : nullptr;
}
/// Plays only the effects of a shot.
void Fire(Gun_Controller& gun) {
    if (auto* art = gun.Get<EquipmentArt>()) art->Kick();
    if (SceneObject* flash = gun.Object().Find("MuzzleFlash")) flash->Get<ParticleEffect>()->Play();
    else if (SceneObject* made = Templates::Make("effects/muzzle", &gun.GetTransform())) made->GetTransform().SetPosition(gun.Muzzle().Position());
}

/// Makes the displayed car bite or fire its main gun from time to time.
Routine Bite(Ref<Car_Player> car) {
    const Ref<SceneObject> press = car->Object().Find("wheel_press"); // the Compactor doesn't bite: the wheel of its press turns
    for (int angle = 0; press; angle = (angle + 10) % 360) {
        press->GetTransform().SetLocalRotation(Quat::Euler(float(angle), 0, 0));
        co_await NextFrame();
    }
    for (;;) {
        co_await Seconds(Random::Range(3.0f, 5.0f));
        auto* gun = MainGunOf(*car);
        if (gun) Fire(*gun);
        car->EatAnimator->SetBool(GameConstants::AnimatorParam_IsAttack, !gun);
        co_await Seconds(1);
        car->EatAnimator->SetBool(GameConstants::AnimatorParam_IsAttack, false);
    }
}
}

void Garage_CarPlatform::CarCreate(int carId) {
    const auto saved = Progress::cars().GetCarInfo(carId);
    if (_carPlayer) _carPlayer->Object().Parent()->Destroy();
    _currentCarID = carId;
    _carPlayer = CarCreate(carId, *CarPlace);
    if (!_carPlayer || !saved) return;
    Garage_Controller::Instance()->ReInitAllEquipments(ProgressPlayerModel(Teams::Team_1, *saved, Progress::equipments()));
    LockedCarAnimator->SetBool(AnimatorParams::IsOn, !saved->Buyed);
    _light = saved->Buyed ? 1 : Dark;
    _carPlayer->Start(Bite(_carPlayer));
    onCreatedCar(carId);
}

void Garage_CarPlatform::OnFrame() {
    if (!_carPlayer) return;
    _light = MoveTowards(_light, LockedCarAnimator->GetBool(AnimatorParams::IsOn) ? Dark : 1, Time::Delta() * 2);
    for (Model* model : _carPlayer->Object().GetAllInChildren<Model>()) {
        if (model->Material().tint.r == _light) continue;
        MeshMaterial material = model->Material();
        material.tint = {_light, _light, _light, 1};
        model->SetMaterial(material);
    }
}

bool Garage_CarPlatform::TryChangeCar(int newCarID) {
    if (newCarID == _currentCarID) return false;
    _changing.Stop(); // a new request replaces the previous one
    if (_currentCarID == UNDEFINE_CAR_ID) CarCreate(newCarID);
    else _changing = Start(ChangeCar(newCarID));
    return true;
}

Routine Garage_CarPlatform::ChangeCar(int newCarID) {
    ShowAnimator->SetBool("is_AWAY", true);
    Sound::PlayOnce("event:/UI/turntable");
    _currentCarID = newCarID;
    co_await Seconds(TimeToTurn);
    CarCreate(newCarID);
    ShowAnimator->SetBool("is_AWAY", false);
}

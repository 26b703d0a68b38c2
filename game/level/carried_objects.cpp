#include "game/level/carried_objects.h"

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/foundation/smooth_way_points.h"
#include "game/level/camera_controller.h"
#include "game/level/collectibles.h"
#include "game/level/factories.h"
#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/equipment_art.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(Canister)
COMPONENT(CardKeyObject)
COMPONENT(FriendCopter_ForMissionGas_HelpFriend)
COMPONENT(FinishHeliportControlPanel)

namespace {
/// Takes the carried object from the car; null if it isn't a `T`.
template<class T> T* TakeFrom(Car_Player& car) {
    T* brought = car.basket ? car.basket->Get<T>() : nullptr;
    if (brought) car.basket = nullptr;
    return brought;
}
/// Hides the ring and the light on the ground that led the player to an object.
void HideMarks(const SceneObject& object) {
    for (auto* mark : object.GetAllInChildren<GroundMark>()) mark->Object().SetActive(false);
}
void NotifyNextStep() {
    if (const auto* level = Level_Controller::Instance()) level->Missions->onNextStep();
}
}

void CarriedObject::OnTriggerEnter(Collider& other) {
    Car_Player* car = Level_Controller::PlayerIn(other);
    if (!car || _isTaken || car->basket) return;
    _isTaken = true;
    car->basket = &Object();
    if (!sound.empty()) Sound::PlayOnce(sound);
    if (auto* body = Get<Body>()) body->Destroy();
    for (auto* art : Object().GetAllInChildren<PickUpArt>()) art->Rest();
    for (auto* collider : Object().GetAllInChildren<Collider>()) collider->SetEnabled(false);
    HideMarks(Object());
    _flight = Start(FlyToRoof(car));
    NotifyNextStep();
}

void CarriedObject::FlyTo(const Transform& target, const Pose& from, float fraction) {
    const Vec3 to = target.Position(), control = (from.position + to) * 0.5f + Vec3{0, 2.5f, 0};
    GetTransform().SetPose({Bezier::GetPoint(from.position, control, to, fraction), Slerp(from.rotation, target.Rotation(), fraction)});
}

Routine CarriedObject::FlyToRoof(Ref<Car_Player> car) {
    const Pose from = GetTransform().GetPose();
    const Ref<Transform> roof =
        car->TopGunPlatform && car->TopGunPlatform->pointForCanister ? car->TopGunPlatform->pointForCanister : &car->GetTransform();
    if (car->TopGunPlatform) car->TopGunPlatform->ShowBasket();
    co_await Seconds(0.2f); // while the basket opens
    for (float time = 0; time < 0.75f && roof; co_await NextFrame()) {
        time += Time::Delta();
        const float fraction = Clamp01(time / 0.75f);
        FlyTo(*roof, from, fraction);
        GetTransform().SetLocalScale(Vec3::One() * Lerp(1.0f, sizeOnRoof, fraction));
    }
    if (roof) GetTransform().SetParent(roof.Get());
}

void CarriedObject::BringTo(Transform& target, std::function<void()> onArrived) {
    _flight.Stop();
    _flight = Start(Leap(&target, std::move(onArrived)));
}

Routine CarriedObject::Leap(Ref<Transform> target, std::function<void()> onArrived) {
    constexpr float Slowest = 0.1f, // lowest time scale
        Step = 0.02f,               // change of the time scale per frame
        Nearer = 15;                // degrees by which the field of view gets narrower
    auto& level = *Level_Controller::Instance();
    const Ref<Car_Player> car = level.Player();
    const Ref<Camera> camera = level.CameraControllerSystem()->Cam();
    const float view = level.CameraControllerSystem()->DefaultFOV();
    const auto setPace = [&](float pace) {
        _leap.Set({.stopsClock = true, .timeScale = pace});
        camera->SetFieldOfView(view - Nearer * (1 - pace) / (1 - Slowest));
    };
    _isLeaping = true;
    car->isCanTakeDmg = false;
    GetTransform().SetParent(nullptr);
    const Pose from = GetTransform().GetPose();
    for (float pace = 1; pace > Slowest; co_await NextFrame())
        if (Time::Delta() > 0) setPace(pace = std::max(Slowest, pace - Step)); // waits while the game is paused
    for (float time = 0; time < 0.15f && target; co_await NextFrame()) {
        time += Time::Delta();
        FlyTo(*target, from, Clamp01(time / 0.15f));
    }
    for (float pace = Slowest; pace < 1; co_await NextFrame())
        if (Time::Delta() > 0) setPace(pace = std::min(1.0f, pace + Step));
    EndLeap();
    if (car && car->TopGunPlatform) car->TopGunPlatform->HideBasket();
    // Slows the enemies down for a moment, to give the player a head start.
    const auto hunters = AbstractLevelController::AliensFactory;
    hunters->DoDecelerationByPerc(0.25f);
    GameFuncs::Instance().DoActionAfterTime(0.5f, [] { Fight::SetDecelerating(false, 0); });
    onArrived();
}

/// Restores normal time, however the leap ends.
void CarriedObject::EndLeap() {
    if (!std::exchange(_isLeaping, false)) return;
    _leap.Release();
    if (auto* level = Level_Controller::Instance(); level && level->Player()) level->Player()->isCanTakeDmg = true;
}

Routine CardKeyObject::Drop() {
    NotifyNextStep();
    Body& body = *Get<Body>();
    body.AddForce({Random::Value() * 5, 5, Random::Value() * 5}, ForceMode::Impulse);
    co_await Seconds(1.25f);
    body.SetKinematic(true);
    Vec3 ground; // nearest drivable point, as the enemy may have died off the road or below it
    if (Navigation::NearestPoint(GetTransform().Position().Flat(), 100, ground)) GetTransform().SetPose({ground, Quat()});
    Object().SetLayer(Layers::CollectibleObject);
}

void FriendCopter_ForMissionGas_HelpFriend::OnFirstFrame() {
    if (barSystem) barSystem->SetValue(0);
}

void FriendCopter_ForMissionGas_HelpFriend::OnTriggerStay(Collider& other) {
    Car_Player* car = Level_Controller::PlayerIn(other);
    if (!car || _currentFuel >= _maxFuel) return;
    auto* canister = TakeFrom<Canister>(*car);
    if (!canister) return;
    canister->BringTo(GetTransform(), [self = Ref<FriendCopter_ForMissionGas_HelpFriend>(this), spent = Ref<SceneObject>(&canister->Object())] {
        spent->Destroy();
        if (self) self->Refuel();
    });
}

void FriendCopter_ForMissionGas_HelpFriend::Refuel() {
    Sound::PlayOnce("event:/Objects/Mission/refuel", GetTransform().Position());
    ++_currentFuel;
    if (barSystem) barSystem->SetValue(_currentFuel / _maxFuel);
    if (_currentFuel >= _maxFuel) {
        if (barSystem) barSystem->Show(false);
        HideMarks(Object());
        for (auto* canister : Scenes::FindAll<Canister>()) canister->Object().SetActive(false);
        if (art) art->Object().Get<EquipmentArt>()->SetEnabled(true);
        _climb = 0.5f;
    }
    onRefuel();
    NotifyNextStep();
}

void FriendCopter_ForMissionGas_HelpFriend::OnFrame() {
    if (_climb <= 0 || !art) return;
    _climb += 6 * Time::Delta();
    art->Translate(Vec3{0, 1, 0.4f} * (_climb * Time::Delta()));
}

/// `OnTriggerStay`, not `OnTriggerEnter`: a car that is already waiting here may get the key later.
void FinishHeliportControlPanel::OnTriggerStay(Collider& other) {
    Car_Player* car = Level_Controller::PlayerIn(other);
    auto* key = car && pointCardKey ? TakeFrom<CardKeyObject>(*car) : nullptr;
    if (!key) return;
    shauts->SetBool("is_WAIT", false);
    HideMarks(Object());
    key->BringTo(*pointCardKey, [self = Ref<FinishHeliportControlPanel>(this)] {
        if (self) self->Start(self->Finish());
    });
}

Routine FinishHeliportControlPanel::Finish() {
    auto& level = *Level_Controller::Instance();
    const Fight::Hold carried({.stopsPlay = true});
    Sound::PlayOnce("event:/Objects/Mission/panel", GetTransform().Position());
    onUnlock();
    level.Player()->SetEndGame();
    co_await Seconds(0.8f);
    if (auto* heliport = LevelFinishAfterMission::Find()) heliport->StartFlyCopterToPlayer();
    co_await Seconds(8);
    onFinish();
}

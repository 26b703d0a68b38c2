#include "game/level/carried_objects.h"

#include "engine/navigation/navigation.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car_presentation.h"
#include "game/foundation/vector_helper.h"
#include "game/level/arrow_to_target.h"
#include "game/level/camera_controller.h"
#include "game/level/level_controller.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(Canister)
COMPONENT(CardKeyObject)
COMPONENT(FriendCopter_ForMissionGas_HelpFriend)
COMPONENT(FinishHeliportControlPanel)

using MissionType = Missions_Level::Type;

namespace {
/// The player's car, when it is what came in during play.
Car_Player* PlayerIn(const Collider& other) {
    auto* level = Level_Controller::Instance();
    if (!level || !Fight::IsGamePlay() || !level->Player() || other.Object().Id() != level->Player()->Object().Id()) return nullptr;
    return level->Player()->IsDeath() ? nullptr : level->Player();
}
/// What it brings of that kind, which is no longer its own then.
template<class T> T* TakeFrom(Car_Player& car) {
    T* brought = car.basket ? car.basket->Get<T>() : nullptr;
    if (brought) car.basket = nullptr;
    return brought;
}
void TurnArrow() {
    if (auto* arrow = ArrowToTarget::Instance()) arrow->ReInit();
}
}

void CarriedObject::OnTriggerEnter(Collider& other) {
    Car_Player* car = PlayerIn(other);
    if (!car || _isTaken || car->basket) return;
    _isTaken = true;
    car->basket = &Object();
    if (!sound.empty()) Sound::PlayOnce(sound);
    for (auto* collider : Object().GetAllInChildren<Collider>()) collider->SetEnabled(false);
    for (auto* mark : Object().GetAllInChildren<GroundMark>()) mark->Object().SetActive(false);
    _flight = Start(FlyToRoof(car));
    TurnArrow();
}

void CarriedObject::FlyTo(const Transform& place, const Pose& from, float share) {
    const Vec3 to = place.Position(), middle = (from.position + to) * 0.5f + Vec3{0, 2.5f, 0};
    GetTransform().SetPose({Bezier::GetPoint(from.position, middle, to, share), Slerp(from.rotation, place.Rotation(), share)});
}

Routine CarriedObject::FlyToRoof(Ref<Car_Player> car) {
    const Pose from = GetTransform().GetPose();
    const Ref<Transform> roof =
        car->TopGunPlatform && car->TopGunPlatform->pointForCanister ? car->TopGunPlatform->pointForCanister : &car->GetTransform();
    if (car->TopGunPlatform) car->TopGunPlatform->ShowBasket();
    for (float time = 0; time < 0.75f && roof; co_await NextFrame()) {
        time += Time::Delta();
        FlyTo(*roof, from, Clamp01(time / 0.75f));
    }
    if (roof) GetTransform().SetParent(roof.Get());
}

void CarriedObject::BringTo(Transform& place, std::function<void()> onArrived) {
    _flight.Stop();
    _flight = Start(Leap(&place, std::move(onArrived)));
}

Routine CarriedObject::Leap(Ref<Transform> place, std::function<void()> onArrived) {
    constexpr float Slowest = 0.1f, Step = 0.02f, Nearer = 15; // degrees of the camera's view
    auto& level = *Level_Controller::Instance();
    const Ref<Car_Player> car = level.Player();
    const Ref<Camera> camera = level.CameraControllerSystem() ? level.CameraControllerSystem()->Cam() : nullptr;
    const float view = camera ? camera->FieldOfView() : 0;
    const auto setPace = [&](float pace) {
        _leap.Set({.freezeTime = true, .pace = pace});
        if (camera) camera->SetFieldOfView(view - Nearer * (1 - pace) / (1 - Slowest));
    };
    _isLeaping = true;
    car->isCanTakeDmg = false;
    GetTransform().SetParent(nullptr);
    const Pose from = GetTransform().GetPose();
    for (float pace = 1; pace > Slowest; co_await NextFrame())
        if (Time::Delta() > 0) setPace(pace = std::max(Slowest, pace - Step)); // it waits while the player pauses
    for (float time = 0; time < 0.15f && place; co_await NextFrame()) {
        time += Time::Delta();
        FlyTo(*place, from, Clamp01(time / 0.15f));
    }
    for (float pace = Slowest; pace < 1; co_await NextFrame())
        if (Time::Delta() > 0) setPace(pace = std::min(1.0f, pace + Step));
    EndLeap();
    if (car && car->TopGunPlatform) car->TopGunPlatform->HideBasket();
    // A head start before the hunters
    const auto hunters = AbstractLevelController::AliensFactory;
    hunters->DoDecelerationByPerc(0.25f);
    GameFuncs::Instance().DoActionAfterTime(0.5f, [] { Fight::SetDecelerating(false, 0); });
    onArrived();
}

/// Whatever ends it, time goes on.
void CarriedObject::EndLeap() {
    if (!std::exchange(_isLeaping, false)) return;
    _leap.Release();
    if (auto* level = Level_Controller::Instance(); level && level->Player()) level->Player()->isCanTakeDmg = true;
}

void CardKeyObject::OnFirstFrame() {
    Vec3 place; // its owner may have died where nobody can drive
    if (Navigation::NearestPoint(GetTransform().Position(), 12, place)) GetTransform().SetPosition(place);
    TurnArrow();
}

void FriendCopter_ForMissionGas_HelpFriend::OnFirstFrame() {
    if (barSystem) barSystem->SetValue(0);
}

void FriendCopter_ForMissionGas_HelpFriend::OnTriggerEnter(Collider& other) {
    Car_Player* car = PlayerIn(other);
    if (!car || !Level_Controller::Instance()->IsMissionActive(MissionType::HelpFriend)) return;
    auto* canister = TakeFrom<Canister>(*car);
    if (!canister) return;
    canister->BringTo(GetTransform(), [self = Ref<FriendCopter_ForMissionGas_HelpFriend>(this), spent = Ref<SceneObject>(&canister->Object())] {
        spent->Destroy();
        if (self) self->Refuel();
    });
}

void FriendCopter_ForMissionGas_HelpFriend::Refuel() {
    auto& level = *Level_Controller::Instance();
    Sound::PlayOnce("event:/Objects/Mission/refuel", GetTransform().Position());
    const auto* mission = level.Missions->GetMission(MissionType::HelpFriend);
    const float fuel = mission->Counter + 1;
    if (barSystem) barSystem->SetValue(fuel / mission->TargetCount);
    if (fuel >= mission->TargetCount) {
        if (barSystem) barSystem->Show(false);
        for (auto* canister : Scenes::FindAll<Canister>()) canister->Object().SetActive(false);
        _climb = 0.5f;
    }
    level.AddMissionCounter(MissionType::HelpFriend, 1);
    TurnArrow();
}

void FriendCopter_ForMissionGas_HelpFriend::OnFrame() {
    if (_climb <= 0 || !art) return;
    _climb += 6 * Time::Delta();
    art->Translate(Vec3{0, 1, 0.4f} * (_climb * Time::Delta()));
}

void FinishHeliportControlPanel::OnTriggerEnter(Collider& other) {
    Car_Player* car = PlayerIn(other);
    if (!car || !Level_Controller::Instance()->IsMissionActive(MissionType::FindKey)) return;
    auto* key = TakeFrom<CardKeyObject>(*car);
    if (!key || !pointCardKey) return;
    key->BringTo(*pointCardKey, [self = Ref<FinishHeliportControlPanel>(this)] {
        if (self) self->Start(self->Finish());
    });
}

Routine FinishHeliportControlPanel::Finish() {
    auto& level = *Level_Controller::Instance();
    const Ref<Car_Player> car = level.Player();
    const Fight::Hold carried({.play = true});
    car->SetEndGame();
    car->SetCanGo(false);
    if (Body* body = car->Rigidbody()) body->SetKinematic(true);
    if (auto* camera = level.CameraControllerSystem()) camera->SetEnabled(false);
    if (copter) {
        // Down to the car within 3 seconds, and away with it.
        copter->Object().SetActive(true);
        const Vec3 hook = car->Position() + Vec3{0, 1.2f, 0}, sky = hook + Vec3{-14, 22, -10};
        for (float time = 0; time < 3; co_await NextFrame()) {
            time += Time::Delta();
            const float left = 1 - Clamp01(time / 3);
            copter->SetPosition(hook + (sky - hook) * (left * left));
        }
        co_await Seconds(0.6f);
        car->GetTransform().SetParent(copter.Get());
        for (float time = 0; time < 3; co_await NextFrame()) {
            time += Time::Delta();
            copter->SetPosition(hook + Vec3{6, 25, 6} * (time * time / 9));
        }
    }
    level.AddMissionCounter(MissionType::FindKey, 1);
}

#include "game/level/abstract_level_controller.h"

#include "engine/render/atmosphere.h"
#include "engine/scene/frame.h"
#include "game/ai/drives.h"
#include "game/level/booms_handler.h"
#include "game/level/camera_controller.h"
#include "game/level/level_controller.h"

INTERFACE(IActorsHandleable)
static const bool resets = (Frame::On(Frame::Stage::Reset, AbstractLevelController::Reset), true);

Event<BoomsHandler::Data>& BoomsHandler::onBoom() {
    static Event<Data> event;
    return event;
}

Place* AbstractLevelController::CentralLight() {
    Atmosphere* light = nullptr;
    for (auto* each : Scenes::FindAll<Atmosphere>()) light = each;
    return light ? &light->GetPlace() : nullptr;
}
float AbstractLevelController::GetLightStart() {
    const Place* light = CentralLight();
    return light ? light->scenery.sunStrength : 1;
}
void AbstractLevelController::LightCheng(float intensity) {
    if (Place* light = CentralLight()) light->scenery.sunStrength = intensity;
}
void AbstractLevelController::SetDecelerating(bool on, float deltaSpeed) {
    if (AliensFactory) AliensFactory->SetDecelerating(on, deltaSpeed);
    if (CivilFactory) CivilFactory->SetDecelerating(on, deltaSpeed);
}
void AbstractLevelController::SetFreezeTime(bool freeze) {
    if (auto* level = Level_Controller::Instance()) level->FreezeTime = freeze;
}
Car* AbstractLevelController::TryGetCarByInstanceID(int instanceID, bool isCheckEnemy, bool isCheckCivil, bool isCheckPlayer) {
    Car* car = nullptr;
    if (isCheckEnemy && AliensFactory) car = AliensFactory->TryGetByInstanceID(instanceID);
    if (!car && isCheckCivil && CivilFactory) car = CivilFactory->TryGetByInstanceID(instanceID);
    if (!car && isCheckPlayer && PlayersFactory) car = PlayersFactory->TryGetByInstanceID(instanceID);
    return car;
}
void AbstractLevelController::Reset() {
    IsGamePlay = false;
    FuncGetActors = nullptr;
    AliensFactory = nullptr;
    CivilFactory = nullptr;
    PlayersFactory = nullptr;
    handlersOnAddResource.clear();
    ArenaDamageCoefficient = 1;
}

void AbstractLevelController::OnCreated() {
    BoomsHandler::onBoom().Add(*this, [this](const BoomsHandler::Data& boom) {
        if (_cameraControllerSystem) _cameraControllerSystem->ShakeCamera(boom.power, boom.power * BOOM_POWER_DURING_COEF);
    });
    Init();
}
void AbstractLevelController::OnDestroyed() {
    IsGamePlay = false;
    if (_keyboardCarController) _keyboardCarController->Stop();
}

void AbstractLevelController::Init() {
    const Ref<AbstractLevelController> self = this;
    FuncGetActors = [self] { return self ? self->GetActors() : ActorList(); };
    AliensFactory = std::make_shared<::AliensFactory>();
    CivilFactory = std::make_shared<::CivilFactory>(FuncGetActors);
    PlayersFactory = std::make_shared<::PlayersFactory>();
    AliensFactory->onCreated.Add(*this, [this](Car_Enemy& enemy) { OnCreatedAlien(enemy); });
    CivilFactory->onCreated.Add(*this, [this](Car_Civil& civil) { OnCreatedCivil(civil); });
    PlayersFactory->onCreated.Add(*this, [this](Car_Player& player) { OnCreatedPlayer(player); });
    for (auto* thing : Scenes::FindAll<IActorsHandleable>(Scenes::Which::All)) thing->Init(FuncGetActors);
}

ActorList AbstractLevelController::GetActors() const {
    ActorList actors;
    const auto add = [&](const auto& factory) {
        if (factory)
            for (auto* car : factory->GetAll()) car->ListActors(actors);
    };
    add(AliensFactory);
    add(CivilFactory);
    add(PlayersFactory);
    for (const auto& actor : _otherActors)
        if (actor) actors.push_back(actor.Get());
    return actors;
}

void AbstractLevelController::ApplyControllsToPlayer(bool isTutorialLevel, Car_Player& player, IControlsOwner& hud) {
    player.SetDriveController(std::make_shared<DriveHUDController>(hud));
    if (!isTutorialLevel) player.RunDrive();
}

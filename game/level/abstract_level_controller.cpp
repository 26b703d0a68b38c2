#include "game/level/abstract_level_controller.h"

#include "engine/input/input.h"
#include "engine/scene/frame.h"
#include "game/ai/drives.h"
#include "game/level/camera_controller.h"
#include "game/level/factories.h"

static const bool resets = Frame::AddCallback(Frame::Stage::Reset, AbstractLevelController::Reset);

void AbstractLevelController::Reset() {
    AliensFactory = nullptr;
    CivilFactory = nullptr;
    PlayersFactory = nullptr;
}

void AbstractLevelController::OnCreated() {
    BoomsHandler::onBoom().Add(*this, [this](const BoomsHandler::Data& boom) {
        if (_cameraControllerSystem) _cameraControllerSystem->ShakeCamera(boom.power, boom.power * BOOM_POWER_DURING_COEF);
    });
    Init();
}
void AbstractLevelController::EndPlay() {
    AbstractFight::EndPlay();
    Input::SetMultiTouch(false); // menus react to one finger at a time
}
void AbstractLevelController::EndFight() {
    EndPlay();
    for (IActor* actor : GetActors())
        if (auto* car = dynamic_cast<Car*>(actor)) car->SetEndGame();
    onEndGame();
}

void AbstractLevelController::Init() {
    _running = this;
    OpenFight();
    AliensFactory = std::make_shared<::AliensFactory>();
    CivilFactory = std::make_shared<::CivilFactory>();
    PlayersFactory = std::make_shared<::PlayersFactory>();
    AliensFactory->onCreated.Add(*this, [this](Car_Enemy& enemy) { OnCreatedAlien(enemy); });
    CivilFactory->onCreated.Add(*this, [this](Car_Civil& civil) { OnCreatedCivil(civil); });
    PlayersFactory->onCreated.Add(*this, [this](Car_Player& player) { OnCreatedPlayer(player); });
}

void AbstractLevelController::OnCreatedCivil(Car_Civil& civil) { Fight::onNewActor()(civil); }
void AbstractLevelController::OnCreatedAlien(Car_Enemy& enemy) { Fight::onNewActor()(enemy); }
void AbstractLevelController::OnCreatedPlayer(Car_Player& player) { Fight::onNewActor()(player); }

ActorList AbstractLevelController::GetActors() const {
    ActorList actors;
    actors.reserve(64);
    const auto add = [&](const auto& factory) {
        if (factory)
            for (auto* car : factory->GetAll()) car->ListActors(actors);
    };
    add(AliensFactory);
    add(CivilFactory);
    add(PlayersFactory);
    return actors;
}
Car_Enemy* AbstractLevelController::CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation) {
    return AliensFactory->CreateEnemyByType(type, position, rotation);
}

void AbstractLevelController::Connect(Car_Player& player, IHUD_Facade& screen, bool isTutorialLevel) {
    using Types = Contracts::CollectibleObject::Types;
    const Ref<IHUD_Facade> hud = &screen;
    player.SetDriveController(std::make_shared<DriveHUDController>(hud->Controls()));
    if (!isTutorialLevel) player.RunDrive();
    player.onCollect.Add(*this, [hud](Types type, int count) { hud->AddPickingCollectibleToShowList(type, count); });
    player.OnAddMedkitHp.Add(*this, [hud](float amount) { hud->AddPickingCollectibleToShowList(Types::HP, int(amount)); });
    player.GUI_SetListeners([hud](float turbo) { hud->ChengTurbo(turbo); }, [hud](int bombs) { hud->ChengBombCounter(bombs); });
    auto* bombs = player.BombSystem();
    if (!bombs) return;
    bombs->onCantDropBomb_NoBombs.Add(*this, [hud] { hud->Show_NoBombs(); });
    bombs->onSpawnBomb.Add(*this, [hud, bombs](Bomb&) { hud->ChangeBombsFill(bombs->TimeToNextBomb()); });
}

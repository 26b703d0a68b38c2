#include "game/actors/wagons.h"

#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/contracts/missions.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/bomb.h"
#include "game/weapons/bomb_catapult.h"
#include "game/weapons/gun_rotate_platform.h"
#include "game/weapons/hits.h"

INTERFACE(AbstractWagon)
COMPONENT(AlienWagonBombGenerator)
COMPONENT(AlienWagonCatapult)
COMPONENT(AlienWagonWithBlasters)
COMPONENT(CivilWagonDrop)

Ref<ITrainDrop>& TrainDrop() {
    static Ref<ITrainDrop> owner;
    return owner;
}

void AbstractWagon::HideArt() {
    for (const auto& art : {_artGO, _cargoGO})
        if (art) art->SetActive(false);
}
void AbstractWagon::DropScraps() {
    if (_scrapsManager) _scrapsManager->Drop();
    for (const char* sound : {"event:/Objects/ActorHits/scraps", "event:/Actors/Civil/wagon_break"}) Sound::PlayOnce(sound, Position());
    if (auto* smoke = Templates::Make("effects/wagon_smoke")) smoke->GetTransform().SetPosition(Position());
}
void AbstractWagon::Kill() {
    Actor::Kill();
    HideArt();
    if (_collider) _collider->SetEnabled(false); // the invisible wreck is still pulled along, but nothing may collide with it
    DropScraps();
}

void AlienWagon::Run() {
    Actor::Run();
    _delayerCor.Stop();
    _delayerCor = Start(DelayerCor());
}
void AlienWagon::Stop() {
    Actor::Stop();
    _delayerCor.Stop();
}
void AlienWagon::Kill() {
    AbstractWagon::Kill();
    Stop();
}
Routine AlienWagon::DelayerCor() { co_await NextFrame(); }

Routine AlienWagonBombGenerator::DelayerCor() {
    for (;;) {
        co_await Seconds(_timeToGenerateBomb);
        if (Fight::IsGamePlay()) DropBomb();
    }
}
void AlienWagonBombGenerator::DropBomb() {
    auto* bomb = PoolV2::Spawn<Bomb>(_bombType, {(_bombPointSpawn ? *_bombPointSpawn : GetTransform()).Position()});
    if (!bomb) return;
    bomb->SetDmgPlayer(true);
    bomb->Init(Team(), this);
    bomb->Init(_data);
    bomb->EnableCheckCollision();
    bomb->StartDelayToBoom();
}

void AlienWagonCatapult::Init() {
    AlienWagon::Init();
    _bombCatapult->Init(Team(), this);
    _bombCatapult->onThrowing.Remove(*this);
    _bombCatapult->onThrowing.Add(*this, [this](Bomb&, const IReadOnlyPosition&) { _bombCatapult->StartReload(); });
}

Routine AlienWagonCatapult::DelayerCor() {
    _bombCatapult->ReloadNow();
    for (;; co_await NextFrame()) {
        if (!Fight::IsGamePlay() || !_bombCatapult->IsReloaded() || !IsInited) continue;
        const IActor* target = FindTarget();
        if (!target) continue;
        const float angle = VectorHelper::GetAngleByAxisXZ(*_bombCatapult, target->Position());
        if (angle < _model.minAngleToThrow || angle > _model.maxAngleToThrow) {
            TurnTo(target->Position());
            continue;
        }
        _aim.SetPosition(_bombCatapult->FindAim(*target, _model.predictionValue));
        _bombCatapult->Use(_aim);
    }
}
IActor* AlienWagonCatapult::FindTarget() const {
    using namespace EntitiesEnurableHandler;
    for (IActor* actor : FilterByDist(FilterByActorTypes(FilterByValid(Fight::GetActors()), _targetsType), Position(), _model.maxDistanceToThrow))
        return actor;
    return nullptr;
}
void AlienWagonCatapult::TurnTo(Vec3 target) {
    Transform& catapult = _bombCatapult->GetTransform();
    const Quat wanted = Quat::Look((target - catapult.Position()).Flat());
    catapult.SetRotation(Slerp(catapult.Rotation(), wanted, _model.speedCatapultRotation * Time::Delta()));
}

namespace {
/// Initializes the platform one frame later, when its guns exist.
void Arm(Gun_RotatePlatform& platform, Teams team) {
    GameFuncs::Instance().DoActionAfterOneFrame([platform = Ref<Gun_RotatePlatform>(&platform), team] {
        if (platform) platform->Init(team);
    });
}
}

void AlienWagonWithBlasters::Init() {
    AlienWagon::Init();
    for (const auto& platform : _gunsRotatePlatforms) Arm(*platform, Team());
}
Routine AlienWagonWithBlasters::ShowGuns() {
    co_await NextFrame();
    for (const auto& platform : _gunsRotatePlatforms) platform->Show();
}

void CivilWagonDrop::ShowTurrets(float newWagonMaxHp, float turretDamage) {
    if (_cargo) _cargo->SetActive(true);
    for (const auto& platform : gunsRotatePlatforms) {
        if (turretDamage > 0) platform->SetDamage(turretDamage);
        Arm(*platform, Team());
        platform->Show();
    }
    if (newWagonMaxHp > 0) hp.SetMax(newWagonMaxHp);
    hp.SetCurrent(hp.Max());
}

void CivilWagonDrop::Stop() {
    if (isModifyToTurret && _cargo) _cargo->SetActive(false);
    AbstractWagon::Stop();
}

void CivilWagonDrop::Kill() {
    ExpForce();
    if (isModifyToTurret) {
        PoolV2::Show(Pool::Exp::exp2, {Position(), Quat()});
    } else if (TrainDrop() && TrainDrop()->SpawnDropByWagon(*this) == ITrainDrop::Type::Alien_turret_01) {
        _currentActorType = ActorType::AlienWagon;
        HideArt();
        DropScraps();
        isModifyToTurret = true;
        return;
    }
    AbstractWagon::Kill();
    Stop();
}

void CivilWagonDrop::ExpForce() { Blast{Position() + Vec3::Up(), Explosion_Radius, Explosion_Force, Explosion_Radius}.GoOff(); }

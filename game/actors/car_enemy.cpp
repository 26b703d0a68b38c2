#include "game/actors/car_enemy.h"

#include "engine/scene/time.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_sounds.h"
#include "game/actors/car_triggers.h"
#include "game/ai/drive_take_turns.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/contracts/layers.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"
#include "game/shell/game.h"
#include "game/weapons/bomb.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(Car_Enemy)

void Car_Enemy::Init(bool isHaveGun) {
    if (TopGunPlatform) {
        TopGunPlatform->Object().SetActive(isHaveGun);
        TopGunPlatform->SetEnemyIsHaveGun(isHaveGun);
    }
    Init();
    if (_hpOnAwake < 0) _hpOnAwake = HP_StartPoints;
    HP_StartPoints = HP_CurrentPoints = _hpOnAwake * endurance;
    UpdateHpBar();
}

void Car_Enemy::OnEnabled() {
    if (_hpOnAwake < 0) _hpOnAwake = HP_StartPoints;
    Car::OnEnabled();
    HP_CurrentPoints = HP_StartPoints;
    if (barSystem) barSystem->Show(true);
    ShowAttack(false);
    UpdateHpBar();
    if (!IsMinion()) return;
    StopCountDown();
    if (Fight::IsGamePlay()) _countDown = Start(CountDown());
}
void Car_Enemy::OnFirstFrame() {
    Car::OnFirstFrame();
    _defSpeedAcceleration = SpeedAcseleration;
}
void Car_Enemy::OnDisabled() {
    if (Body_RB) Body_RB->SetKinematic(false); // the object that held the car may have been destroyed with the level, without releasing it
    Car::OnDisabled();
    TargetToMove = nullptr;
    SetUnUse();
}

void Car_Enemy::UpdateHpBar() {
    if (barSystem && !IsDeath() && HP_StartPoints > 0) barSystem->SetValue(HP_CurrentPoints / HP_StartPoints);
}
float Car_Enemy::DamageTo(const IActor& victim, float damage) const {
    const ActorType kind = _currentActorType == ActorType::Enemy ? victim.CurrentActorType() : ActorType::None;
    return kind == ActorType::Civil ? EatDmgCivilPerFrame : kind == ActorType::Enemy ? EatDmgEnemyPerFrame : damage;
}
bool Car_Enemy::GetDmgByType(const Hit& hit) {
    if (!Object().IsActive()) return false;
    const bool isTaken = Car::GetDmgByType(hit);
    UpdateHpBar();
    if (isTaken && hit.type == DamageType::Eat && hit.attacker && _currentActorType == ActorType::Enemy) Recoil(*hit.attacker);
    return isTaken;
}
/// Jerks the bitten car away from its attacker, to show that it was hit. The push is horizontal: a car in the air can't drive, and would
/// stop attacking.
void Car_Enemy::Recoil(const IActor& eater) {
    constexpr float Speed = 3.5f, Pause = 0.6f; // units per second; seconds between recoils, since jaws do damage in every physics step
    if (!Body_RB || Time::Now() < _recoilsAgain) return;
    _recoilsAgain = Time::Now() + Pause;
    Body_RB->SetVelocity(Body_RB->Velocity() + (Position() - eater.Position()).Flat().Normalized() * Speed);
}

void Car_Enemy::OnStep() {
    if (IsDeath() || !IsActive() || Game::CurrentState() == Game::GameState::TestRoom) return;
    if (!Fight::IsGamePlay() || shocked) {
        Stop();
        return;
    }
    Car::OnStep();
    const float distance = DistToTarget();
    if (distance > 0)
        SpeedAcseleration = _defSpeedAcceleration * (distance < distanceToTargetForChangeAcceleration ? multiplieAccelerationNearTarget : 1);
    if (!carEnemySoundSystem) return;
    if (carEnemySoundSystem->IsCanPlayIdle()) carEnemySoundSystem->PlayOneShotByEvent(CarEnemySound::EnemyEvents::Idle);
    if (distance < minDistToPlayerToPlaySoundAttack && carEnemySoundSystem->IsCanPlayAttack())
        carEnemySoundSystem->PlayOneShotByEvent(CarEnemySound::EnemyEvents::Attack);
}

Routine Car_Enemy::CountDown() {
    if (studioEventEmitter_TimerToBoom) studioEventEmitter_TimerToBoom->Play();
    for (float t = 0; t < timeToBoom; t += Time::Delta()) {
        if (studioEventEmitter_TimerToBoom) {
            studioEventEmitter_TimerToBoom->SetParameter("enemy_timer", 100 - t * 100 / timeToBoom);
            studioEventEmitter_TimerToBoom->SetParameter("fuse", timeToBoom - t);
        }
        co_await NextFrame();
    }
    // The minion survives its own blast, so the sound of its fuse has to stop here.
    if (studioEventEmitter_TimerToBoom) studioEventEmitter_TimerToBoom->Stop();
    Boom();
}
void Car_Enemy::StopCountDown() {
    _countDown.Stop();
    if (studioEventEmitter_TimerToBoom) studioEventEmitter_TimerToBoom->Stop();
}

void Car_Enemy::Boom() {
    auto* bomb = PoolV2::Spawn<Bomb>(BombTypeBoom, {Position()});
    if (!bomb) return;
    bomb->SetDmgPlayer(true);
    bomb->setDmgBoss = false;
    bomb->Init(Team(), this);
    bomb->Boom(true);
}

void Car_Enemy::OnContactEnter(const Contact& contact) {
    if (!IsMinion() || IsDeath()) return;
    const auto actors = Fight::GetActors();
    const IActor* touched = EntitiesEnurableHandler::FindByInstanceId(actors, contact.other.Id());
    if (!touched) return;
    const ActorType type = touched->CurrentActorType();
    if (type == ActorType::Civil || type == ActorType::Wagon || type == ActorType::Player) KillCompletely();
}

void Car_Enemy::KillCompletely() {
    StopCountDown();
    if (IsDeath()) return;
    if (Drop_CardKey_AfterDead)
        if (SceneObject* key = Templates::Make(GameConstants::Instance().PathToPrefab_missionObjective_collectible_card_RED))
            key->GetTransform().SetPosition(PointDropResourcesOrSelf().Position());
    Car::KillCompletely();
    Object().SetLayer(Layers::EnemyDeath); // so that the wreck doesn't block other cars
    if (barSystem) barSystem->Show(false);
    if (carEnemySoundSystem) carEnemySoundSystem->PlayOneShotByEvent(CarEnemySound::EnemyEvents::Dead);
    if (IsMinion()) Boom();
    if (Object().IsActive()) Start(Leave());
}
Routine Car_Enemy::Leave() {
    co_await Seconds(DeathDelay_Sec);
    Object().SetActive(false);
}

void Car_Enemy::SetEndGame() {
    Car::SetEndGame();
    ShowAttack(false);
    if (IsMinion()) StopCountDown();
}

void Car_Enemy::ShowAttack(bool attacks) {
    if (Threat) Threat->SetActive(attacks);
    if (attacks && EatTrigger) EatTrigger->SetAnim(true);
}
void Car_Enemy::JumpBack() {
    if (Body_RB) Body_RB->SetVelocity(Forward().Flat() * -11 + Vec3{0, 2.5f, 0});
}

std::shared_ptr<AbstractDrive> Car_Enemy::MakeDrive() {
    switch (DriveTypeEnum()) {
    case AbstractDrive::Type::followTargetAI: return std::make_shared<DriveFollowTargetAI>(TargetsTypes());
    case AbstractDrive::Type::aroundRadiusFollowTargetAI: return std::make_shared<DriveAroundRadiusFollowTargetAI>(TargetsTypes(), 5.0f);
    case AbstractDrive::Type::takeTurnsAI: return std::make_shared<DriveTakeTurnsAI>(TargetsTypes());
    case AbstractDrive::Type::escapingAI: return std::make_shared<DriveEscapingAI>(15.0f);
    default: return std::make_shared<DriveDontDoAnyThink>();
    }
}

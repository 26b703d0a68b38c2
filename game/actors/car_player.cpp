#include "game/actors/car_player.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/scene/time.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_sounds.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/player_models.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/weapons/drones/drons_system.h"

COMPONENT(Car_Player)

using Weekly = Contracts::WeeklyMissions_Manager::Type;

void Car_Player::GUI_SetListeners(std::function<void(float)> turbo, std::function<void(int)> bomb) {
    OnTurboCheng = std::move(turbo);
    OnBombCheng = std::move(bomb);
}

void Car_Player::Init() {
    _systems.clear();
    for (auto* system : Object().GetAllInChildren<AbstractEquipmentSystem>()) {
        system->Init(*this, this);
        _systems.push_back(system);
        if (auto* bombs = dynamic_cast<BombEquipmentSystem*>(system)) _bombsEquipmentSystem = bombs;
    }
    Car::Init();
    AddBomb(10); // also refreshes the health bar
    ShowMounts(true);
    if (TurboBite) TurboBite->Init(*this);
}

void Car_Player::ReInitEquipments(const IPlayerModel& playerModel) {
    for (const auto type : {EquipmentType::Ram, EquipmentType::Gadget, EquipmentType::Turret, EquipmentType::Drone, EquipmentType::Bomb})
        for (const auto& system : _systems)
            if (system && system->Type() == type) system->Apply(playerModel.GetSlotsBy(type), playerModel.Team());
    ActiveAllEquipments();
}
void Car_Player::ActiveAllEquipments() {
    for (const auto& system : _systems)
        if (system) system->Activate(true);
}
void Car_Player::ShowMounts(bool shown) {
    if (Mounts) Mounts->SetBool(GameConstants::AnimatorParam_IsOn, shown);
}
void Car_Player::SetSoundListener(Transform& listener) {
    if (!SoundListener_Connector) return;
    listener.SetParent(SoundListener_Connector.Get());
    listener.SetLocalPosition({});
    listener.SetLocalRotation({});
}

void Car_Player::OnFirstFrame() {
    Car::OnFirstFrame();
    for (const auto& effect : turboEffects)
        if (effect) effect->SetActive(false);
}

void Car_Player::OnFrame() {
    if (!IsActive()) return;
    if (_counterCollisionSound > 0) --_counterCollisionSound;
    _sinceHurt += Time::Delta();
    if (IsDrivenByPlayer() && Fight::IsGamePlay()) HearHunters();
    Car::OnFrame();
}

/// Plays a growl when an enemy comes close from behind, where the player hardly sees it.
void Car_Player::HearHunters() {
    constexpr float Close = 7, Pause = 2; // distance in units; seconds between growls
    _sinceGrowl += Time::Delta();
    if (_sinceGrowl < Pause) return;
    using namespace EntitiesEnurableHandler;
    const Vec3 position = Position(), forward = Forward();
    const auto isBehind = [&](const IActor* each) {
        const Vec3 offset = position - each->Position();
        return Dot(offset, forward) > 0 && Dot(offset, each->Forward()) > 0;
    };
    const auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(Team()));
    const auto fighters = FilterByActorTypes(opponents, ActorsTypesUtility::GetActorTypesBy(true, false, true));
    const Ref<IActor> hunter = Nearest(Filter(FilterByDist(fighters, position, Close), isBehind), position);
    if (std::exchange(_hunter, hunter) == hunter || !hunter) return;
    _sinceGrowl = 0;
    Sound::PlayOnce("event:/Actors/Enemies/growl", hunter->Position());
}

void Car_Player::OnContactEnter(const Contact& contact) {
    const std::string& tag = contact.other.Tag();
    if (!Fight::IsGamePlay() || _counterCollisionSound > 0) return;
    if (tag != GameConstants::TagEnemy && tag != GameConstants::TagCivil && tag != "SaticObject") {
        // Apart from other cars, only a wall that is hit at speed makes a sound: grazing a wall is silent.
        const bool isWall = !contact.otherCollider.AttachedBody() && std::abs(contact.normal.y) < 0.5f;
        if (!isWall || Dot(contact.relativeVelocity, contact.normal) < 5) return;
    }
    _counterCollisionSound = 15;
    constexpr float Hard = 8; // speed of a hard bump, in units per second
    // The bump sounds soft while the car eats, so that the bite stands out. For opponents' cars it's always soft.
    const bool isEating = EatAnimator && EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack);
    const float soft = isEating || !IsDrivenByPlayer() ? 1 : 1 - Dot(contact.relativeVelocity, contact.normal) / Hard;
    Sound::PlayOnce("event:/Objects/ActorHits/player_hit_01", Position(), "soft", soft);
}

void Car_Player::OnGroundCollison(bool ground) {
    Car::OnGroundCollison(ground);
    if (ground && _flight > 20) Sound::PlayOnce("event:/Actors/Player/Mechanics/land", Position());
    _flight = ground || IsDeath() ? 0 : _flight + 1;
    if (_flight > 30 && IsDrivenByPlayer()) ServiceHooks::Get().onWeeklyAction(Weekly::FlyOnCar, Time::Step());
}

bool Car_Player::OnTurnOn() {
    const bool lay = Car::OnTurnOn();
    if (lay) Sound::PlayOnce("event:/Actors/Player/Mechanics/flip", Position());
    return lay;
}

void Car_Player::EatAction(IActor& actor) {
    const bool wasDead = actor.IsDeath();
    Car::EatAction(actor);
    if (carSound && !wasDead) carSound->Eat(actor.IsDeath() ? 1 : 1 - actor.CurrentHP() / actor.MaxHP());
}

int Car_Player::CurrentBombCount() const { return _bombsEquipmentSystem ? _bombsEquipmentSystem->CurrentBombCount : 0; }
void Car_Player::AddBomb(int quantity) {
    if (_bombsEquipmentSystem) _bombsEquipmentSystem->AddBomb(quantity);
    ReInitGUI();
}
bool Car_Player::TryUseBomb() {
    if (IsDeath() || !_bombsEquipmentSystem || !_bombsEquipmentSystem->TryUseBomb()) return false;
    ReInitGUI();
    return true;
}
void Car_Player::AddMedkitHp(float points) {
    OnAddMedkitHp(points);
    HP_CurrentPoints = std::min(HP_StartPoints, HP_CurrentPoints + points);
    ReInitGUI();
}

void Car_Player::CollectObject(Contracts::CollectibleObject::Types type, float count) {
    using Kind = Contracts::CollectibleObject::Types;
    switch (type) {
    case Kind::HP:
        HP_CurrentPoints = std::min(HP_StartPoints, HP_CurrentPoints + count);
        ReInitGUI();
        break;
    case Kind::Turbo: TurboAdd(count, false); break;
    case Kind::Bomb:
        if (_bombsEquipmentSystem && _bombsEquipmentSystem->IsEquippedBomb) AddBomb(int(count));
        else count = 0; // this car has no bombs equipped
        break;
    case Kind::none: break;
    default:
        for (const auto& system : _systems)
            if (system) count = float(system->Multiply(int(count)));
        onCollect(type, int(count));
        return;
    }
    if (type != Kind::none && IsDrivenByPlayer()) ServiceHooks::Get().onWeeklyAction(Weekly::BoostersCollect, 1);
    if (count > 0) onCollect(type, int(count));
}

void Car_Player::TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by) {
    Car::TakeDamage(attacker, type, damage * damageFactor, by);
}
bool Car_Player::GetDmgByType(const Hit& hit) {
    if (!isCanTakeDmg) return false;
    Hit left = hit;
    for (const auto& system : _systems)
        if (system) left.damage = system->AbsorbDamage(left.damage);
    const bool isTaken = Car::GetDmgByType(left);
    if (isTaken && IsDrivenByPlayer() && _sinceHurt > 0.25f) { // limits the sound, since jaws do damage in every physics step
        _sinceHurt = 0;
        Sound::PlayOnce("event:/Actors/Player/Mechanics/hurt", Position(), "left", HP_CurrentPoints / HP_StartPoints);
    }
    ShowHp();
    return isTaken;
}

void Car_Player::ShowHp() {
    if (bar) bar->SetValue(HP_StartPoints > 0 ? HP_CurrentPoints / HP_StartPoints : 0);
}
void Car_Player::ReInitGUI() {
    ShowHp();
    if (OnTurboCheng) OnTurboCheng(Turbo_CurrentPercent);
    if (OnBombCheng) OnBombCheng(CurrentBombCount());
    if (turboBar) turboBar->SetValue(Turbo_CurrentPercent / 100);
}
void Car_Player::SetOpponent() {
    if (bar) {
        bar->color = BarSystem().color;
        bar->room.y = 1; // for the driver's name
    }
    if (turboBar) turboBar->Show(false);
    if (TurboBite) TurboBite->DisableDimming();
    if (_bombsEquipmentSystem) _bombsEquipmentSystem->isOpponents = true;
}
void Car_Player::SetHP_TutboBars_Enabled(bool shown) {
    for (const auto& each : {bar, turboBar})
        if (each) each->Show(shown);
}

void Car_Player::KillCompletely() {
    if (carSound && !IsDeath()) carSound->PlayOneShotByEvent(CarSound::PlayerEvents::Lose, Position());
    Car::KillCompletely();
    for (const auto& system : _systems)
        if (system) system->Activate(false);
    ShowMounts(false);
    if (auto* drones = System<DronsEquipmentSystem>()) drones->Show(false);
    HP_CurrentPoints = 0;
    ShowHp();
    if (turboBar) turboBar->SetValue(0); // an empty bar is hidden
    SetCanGo(false);
    if (TurboBite) TurboBite->BiteEnemy();
    if (_turboInWork) StopTurbo(); // the car died with the turbo on, for example in water
    if (Body_RB) {
        Body_RB->SetVelocity({});
        Body_RB->SetKinematic(true);
    }
    if (_physicCollider) _physicCollider->SetEnabled(false);
    onDeathPVP(*this);
    onActorDeath();
}

void Car_Player::Revive() {
    Car::Revive();
    ShowMounts(true);
    if (auto* drones = System<DronsEquipmentSystem>()) drones->Show(true);
    onActorRevive();
    for (const auto& system : _systems)
        if (system) system->Activate(true);
    if (_bombsEquipmentSystem) {
        _bombsEquipmentSystem->canBomb = true;
        if (const int missing = 10 - CurrentBombCount(); missing > 0) AddBomb(missing);
    }
    Turbo_CurrentPercent = 100;
    ReInitGUI();
}

void Car_Player::SetEndGame() {
    Car::SetEndGame();
    for (const auto& system : _systems)
        if (system) system->Activate(false);
    SetHP_TutboBars_Enabled(false);
    StopTurbo();
    Start(StayOnWheels());
}

#include "engine/physics/collider.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car.h"
#include "game/actors/car_scrap.h"
#include "game/actors/car_triggers.h"
#include "game/actors/on_car_effect.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/pool_v2.h"
#include "game/shell/game.h"

// How cars take damage, die and are revived.

void Car::TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by) {
    if (!Fight::IsGamePlay() || IsImmortal || _protection.use_count() > 1 || _isDeath) return;
    const Ref<Car> self = this;
    const auto* car = dynamic_cast<const Car*>(attacker);
    const Hit hit{attacker, type, car ? car->DamageTo(*this, damage) : damage, by};
    if (GetDmgByType(hit)) _onTakeDamage(attacker, type, damage);
    if (_isDeath && self) Fight::onKill()({*this, hit});
}

bool Car::GetDmgByType(const Hit& hit) {
    if (std::ranges::find(immunityDamageType, hit.type) != immunityDamageType.end()) return false;
    const ActorType attacker = hit.attacker ? hit.attacker->CurrentActorType() : ActorType::None, own = _currentActorType;
    if (own == ActorType::Boss && (attacker == ActorType::Enemy || attacker == ActorType::Minion)) return false;
    if (own == ActorType::Minion && (attacker == ActorType::Enemy || attacker == ActorType::Boss)) return false;
    HP_CurrentPoints = std::max(0.0f, HP_CurrentPoints - hit.damage);
    PlayBiteScraps(true);
    if (HP_CurrentPoints <= 0) {
        _lastDamageTypeToDeath = hit.type;
        Kill();
    }
    return true;
}

void Car::PlayBiteScraps(bool play) {
    if (!BiteScrapsParticleSystem) return;
    if (!play) {
        BiteScrapsParticleSystem->Stop();
        _biteScrapsTime = -1;
    } else if (_biteScrapsTime < 0 && Game::CurrentState() == Game::GameState::Level) {
        BiteScrapsParticleSystem->Play();
        _biteScrapsTime = 0;
    }
}

void Car::EatAction(IActor& actor) {
    if (TurboBite && TurboBite->IsBiting()) TurboBite->BiteEnemy();
    if (!actor.IsDeath()) actor.TakeDamage(this, DamageType::Eat, EatDmgPerFrame, {this});
}

void Car::Kill() {
    _canGo = turnLeft = turnRight = false;
    if (Body_RB) Body_RB->SetVelocity(Body_RB->Velocity() * 0.4f);
    KillCompletely();
}

void Car::KillCompletely() {
    const bool wasAlive = !std::exchange(_isDeath, true);
    if (EatTrigger) EatTrigger->Activate(false);
    ActivateGuns(false);
    PlayBiteScraps(false);
    EndEffect(_shokerEffect);
    StopFlame();
    if (Scraps_Container && wasAlive) Start(FallApart());
    _onDead(*this); // fires again for a dead car if the ad for its revival failed, so that the player gets another offer
}

Routine Car::FallApart() {
    const Vec3 below = Position() - Vec3{0, 3, 0};
    for (const auto& art : Scraps_ListOff) art->SetActive(false);
    Scraps_Container->SetActive(true);
    Sound::PlayOnce("event:/Objects/ActorHits/scraps", Position());
    PoolV2::Show(Explosion_effect, {Position(), Quat()});
    co_await NextFrame();
    using D = DamageType;
    const D by = _lastDamageTypeToDeath;
    const bool isThrown = _currentActorType == ActorType::Player || by == D::Eat || by == D::Bomb || by == D::Bullet || by == D::EatTuboBite;
    for (Car_Scrap* scrap : Scraps()) isThrown ? scrap->DropScrap(Scraps_Force, below, Scraps_Radius) : scrap->DropWithoutForce();
}

void Car::PutTogether() {
    if (!Scraps_Container) return;
    for (const auto& art : Scraps_ListOff) art->SetActive(true);
    Scraps_Container->SetActive(false);
    for (Car_Scrap* scrap : Scraps()) scrap->ResetLocation();
}

void Car::Revive() {
    _isDeath = false;
    _canGo = true;
    _shock.Stop();
    EndEffect(_shokerEffect);
    shocked = false;
    if (EatTrigger) EatTrigger->Activate(true);
    if (Body_RB) Body_RB->SetKinematic(false);
    if (_physicCollider) _physicCollider->SetEnabled(true);
    Object().SetActive(true);
    HP_CurrentPoints = HP_StartPoints;
    GetTransform().SetEulerAngles({0, GetTransform().EulerAngles().y, 0});
    turnLeft = turnRight = false;
    StopFlame();
    PutTogether();
    _onRevived(*this);
}

void Car::EndEffect(Ref<Car_OnCar_Effect>& effect) {
    if (effect) effect->End();
    effect = nullptr;
}

void Car::Flame(float time, float dmg, Pool::GFXs flame, const Weapon& by) {
    if (!_flameEffect && FlameConnector && Object().IsActive() && Fight::IsGamePlay()) _burning = Start(Burn(time, dmg, flame, by));
}
Routine Car::Burn(float time, float dmg, Pool::GFXs flame, Weapon by) {
    if (auto* effect = PoolV2::Get<GFX>(flame)) {
        _flameEffect = effect->Get<Car_OnCar_Effect>();
        effect->Object().SetActive(true);
        if (_flameEffect) _flameEffect->Init(*FlameConnector);
        co_await NextFrame();
        if (_flameEffect) _flameEffect->SetOn(true);
    }
    while (time > 0 && !_isDeath) {
        if (Fight::IsGamePlay()) {
            TakeDamage(nullptr, DamageType::Flame, dmg, by);
            time -= Time::Delta();
        }
        co_await NextFrame();
    }
    EndEffect(_flameEffect);
}
void Car::StopFlame() {
    _burning.Stop();
    EndEffect(_flameEffect);
}

void Car::Shock(float sec, float dmg, const Weapon& by) {
    if (!shocked && Object().IsActive()) _shock = Start(BeShocked(sec * ShokerPercent / 100, dmg * ShokerPercent / 100, by));
}
void Car::ShockEnemy(float sec, float dmg, const Weapon& by) {
    if (!TurboBite || !TurboBite->IsBiting()) Shock(sec, dmg, by);
}
Routine Car::BeShocked(float sec, float dmg, Weapon by) {
    shocked = true;
    if (EatTrigger) EatTrigger->Activate(false);
    if (auto* effect = PoolV2::Get<GFX>(Pool::GFXs::GFX_shockCharges_blue)) {
        _shokerEffect = effect->Get<Car_OnCar_Effect>();
        effect->Object().SetActive(true);
        if (_shokerEffect) _shokerEffect->Init(GetTransform());
        co_await NextFrame();
        if (_shokerEffect) _shokerEffect->SetOn(true);
    }
    if (dmg <= 0) co_await Seconds(sec);
    else
        for (; sec > 0 && !_isDeath; sec -= Time::Delta()) {
            TakeDamage(nullptr, DamageType::Eat, dmg, by);
            co_await NextFrame();
        }
    EndShokerEffect();
}
void Car::EndShokerEffect() {
    EndEffect(_shokerEffect);
    shocked = false;
    if (EatTrigger && !_isDeath && IsActive()) EatTrigger->Activate(true);
}

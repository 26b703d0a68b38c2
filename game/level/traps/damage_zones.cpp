#include "game/level/traps/damage_zones.h"

#include "engine/core/log.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/revive_system.h"
#include "game/contracts/fight.h"
#include "game/shell/game.h"
#include "game/weapons/bomb.h"

COMPONENT(OnCollisionDamage)
COMPONENT(Trap_OnTriggerDamage)
COMPONENT(TrapPoison)
COMPONENT(PuddleAtEnd)
COMPONENT(DeadTrigger)

void OnCollisionDamage::Hit(const Collider& other) const {
    Car* car = FindCar(other, DamagePlayer, DamageEnemy, DamageCivil);
    if (car && car->IsActive() && !car->IsDeath()) car->TakeDamage(nullptr, Car::DamageType::Collision, Damage);
}
void OnCollisionDamage::Hit(const Contact& contact) const {
    const Ref<Body> body = contact.otherCollider.AttachedBody();
    Hit(contact.otherCollider);
    constexpr float Car = 15; // mass; bodies lighter than this are pushed less, or loot would fly out of the level
    if (AddForce && body) body->AddForce(((-contact.normal).Flat() * ForcePower + Vec3::Up() * YForce) * std::min(1.0f, body->Mass() / Car));
}
bool OnCollisionDamage::IsTimeToHit() {
    const bool isNow = _currentFrame == 0;
    _currentFrame = _currentFrame > MaxFrameToDamage ? 0 : _currentFrame + 1;
    return isNow;
}
void OnCollisionDamage::OnContactEnter(const Contact& contact) {
    if (UseOnCollisionEnter) Hit(contact);
}
void OnCollisionDamage::OnContactStay(const Contact& contact) {
    if (!UseOnCollisionStay) return;
    onCollisionStay();
    if (IsTimeToHit()) Hit(contact);
}
void OnCollisionDamage::OnTriggerEnter(Collider& other) {
    if (UseOnTriggerEnter) Hit(other);
}
void OnCollisionDamage::OnTriggerStay(Collider& other) {
    if (UseOnTriggerStay && IsTimeToHit()) Hit(other);
}

void Trap_OnTriggerDamage::OnTriggerStay(Collider& other) {
    if (auto* actor = other.Object().Get<IActor>()) actor->TakeDamage(nullptr, Contracts::Car::DamageType::Water, DmgPerFrame);
}

void TrapPoison::Init() { Start(DryUp()); }
Routine TrapPoison::DryUp() {
    co_await Seconds(_timeToScaler);
    for (float left = _timeScaler; left > 0; left -= Time::Delta()) {
        GetTransform().SetLocalScale(Vec3::One() * (left / _timeScaler));
        co_await NextFrame();
    }
    Object().SetActive(false);
}
void TrapPoison::OnDisabled() {
    Trap::OnDisabled();
    GetTransform().SetLocalScale(Vec3::One()); // the puddle may have been deactivated while it was shrinking
}
void TrapPoison::OnCarStay(Car& car, const std::string&) { car.TakeDamage(nullptr, _damageType, _damage); }

void PuddleAtEnd::OnCreated() {
    if (auto* bomb = Get<Bomb>()) bomb->onBoom.Add(*this, [this] { Spill(); });
    if (auto* actor = Get<IActor>()) actor->onDead().Add(*this, [this](IActor&) { Spill(); });
}
void PuddleAtEnd::Spill() const {
    Vec3 ground;
    if (!Navigation::NearestPoint(GetTransform().Position(), 2, ground)) return;
    if (auto* puddle = PoolV2::Spawn<TrapPoison>(trap, {ground})) puddle->Init();
}

void DeadTrigger::OnCreated() {
    const auto* collider = Get<Collider>();
    if (!collider) Log::Error("Error! In GameObject: {} - cant find Collider", Name());
    else if (!collider->IsTrigger()) Log::Error("Error! In GameObject: {} - Collider is not Trigger", Name());
    if (PointPosPlayerAfterRevive) _revivePoint = std::make_unique<TransformWrapper>(*PointPosPlayerAfterRevive);
}
void DeadTrigger::OnTriggerEnter(Collider& other) {
    Car* car = FindCar(other, true, true, true);
    if (!car || car->IsDeath()) return;
    if (car->CurrentActorType() == ActorType::Player && !Fight::IsGamePlay()) return; // no drowning after the win
    if (const Ref<ReviveSystem> system = RevivesUtility::Find(other.Object().Id())) {
        if (system->IsWaitForRevive()) return;
        // Sets the respawn point for one revival only: the next death may happen anywhere.
        const auto before = system->GetRevivePoint();
        system->SetRevivePoint(_revivePoint.get());
        system->onRevived.Add(*this, [this, system, before](IReviveble&) {
            system->SetRevivePoint(before);
            system->onRevived.Remove(*this);
        });
    }
    Sound::PlayOnce("event:/Objects/Traps/splash", car->Position());
    const Ref<Car> drowned = car;
    car->Kill();
    if (drowned) Fight::onKill()({*drowned, {nullptr, Car::DamageType::Water}});
}

#include "game/level/traps/moving_traps.h"

#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/level/destructibles/destruct_object.h"

COMPONENT(TrapMagnet)
COMPONENT(Trap_Trampoline)
COMPONENT(Trap_Turbo_SpringBoard)
COMPONENT(Trap_Geyser)
COMPONENT(Trap_Fire_Geyser)
COMPONENT(Trap_BuildingDestroyer)
COMPONENT(Trap_DropDown)

Routine TrapMagnet::Work() {
    do {
        _isMagnet = true;
        if (Pulse) Pulse->SetActive(true);
        co_await Seconds(TimeMagneting);
        _isMagnet = false;
        if (Pulse) Pulse->SetActive(false);
        co_await Seconds(TimeReloading);
    } while (!Fight::IsOver());
}
void TrapMagnet::OnCarStay(Car& car, const std::string&) {
    Body* body = car.Rigidbody();
    const Vec3 toMagnet = (MagnetPoint ? *MagnetPoint : GetTransform()).Position() - car.Position();
    if (_isMagnet && body && Fight::IsGamePlay()) body->AddForce(toMagnet * MagnetPower);
}

void Trap_Trampoline::OnCarEnter(Car& car, const std::string&) {
    constexpr float Slow = 4; // units per second; slower cars are pushed forward, too, or they would keep landing on the trampoline
    if (Body* body = car.Rigidbody()) {
        const Vec3 ahead = body->Velocity().Flat().Length() < Slow ? car.Forward().Flat() / 2 : Vec3();
        body->AddForce((Vec3::Up() + ahead) * ForcePower, ForceMode::Acceleration);
    }
    Sound::PlayOnce(refSound, GetTransform().Position());
}
void Trap_Turbo_SpringBoard::OnCarEnter(Car& car, const std::string&) {
    if (!Fight::IsGamePlay()) return; // or guards that stand on a springboard would be thrown off before the start
    if (Body* body = car.Rigidbody()) body->AddForce(car.Forward() * ForcePower, ForceMode::Acceleration);
    Sound::PlayOnce(refSound, GetTransform().Position());
}

// Geysers

Routine EruptingTrap::Work() {
    do {
        if (TriggerGO) TriggerGO->SetActive(true);
        if (ParticleSystemGeyser) ParticleSystemGeyser->Play();
        co_await Seconds(TimeTurnOnGayser);
        if (TriggerGO) TriggerGO->SetActive(false);
        if (ParticleSystemGeyser) ParticleSystemGeyser->Stop();
        if (_warning) _warning->Play();
        co_await Seconds(TimeTurnOffGayser);
    } while (!Fight::IsOver());
}
void Trap_Geyser::OnCarEnter(Car& car, const std::string&) {
    Body* body = car.Rigidbody();
    if (car.IsDeath() || !body) return;
    body->SetVelocity(body->Velocity() / 3);
    body->AddForce(Vec3::Up() * ForcePower, ForceMode::Acceleration);
    car.TakeDamage(nullptr, Car::DamageType::Undefine, Damage);
}
void Trap_Fire_Geyser::OnCarEnter(Car& car, const std::string&) { car.Flame(flameDuring, flameDamagePerFrame, flameType); }

// Wrecking ball

void Trap_BuildingDestroyer::OnStep() {
    // The ball swings fast in the middle and slowly at the ends, as if it were heavy.
    constexpr float Runup = 0.4f, // fraction of a swing in which the ball speeds up
        SlowestStep = 0.1f;       // degrees per physics step
    const float angle = DynamicTranform->LocalEulerAngles().z;
    const float ahead = std::abs(std::remainder(angle - RotateMaxAngle.z * _direction, 360.0f) / (2 * RotateMaxAngle.z));
    const bool isRunup = ahead > 1 - Runup;
    const float step = Speed * (isRunup ? (1 - ahead) * (1 - Runup) / Runup : ahead);
    if (!isRunup && step < SlowestStep) _direction = -_direction;
    else DynamicTranform->SetLocalEulerAngles({0, 0, angle + std::max(step, SlowestStep) * _direction});
}
void Trap_BuildingDestroyer::OnCarEnter(Car& car, const std::string&) {
    const Ref<Car> hit = &car;
    car.TakeDamage(nullptr, Car::DamageType::Collision, Damage);
    if (!hit || !hit->Rigidbody()) return;
    Body& body = *hit->Rigidbody();
    body.SetVelocity({});
    body.AddForce(SphereTransform->Right() * (ForcePower * _direction) + Vec3::Up() * YForce, ForceMode::Acceleration);
    body.AddTorque(RotateRB * (ForceRotate * _direction), ForceMode::Impulse);
    hit->LoseBalance(3.5f, 2.5f);
    Sound::PlayOnce(refSound_Kick, GetTransform().Position());
}

// Falling load

void Trap_DropDown::OnCreated() { Hold(true); }
void Trap_DropDown::Hold(bool hold) {
    for (const auto& body : RigidbodyDynamics)
        if (body) body->SetKinematic(hold);
    for (const auto& component : objectsOnCollisions)
        if (component) component->SetEnabled(!hold);
    for (const auto& component : objectsMoveToDestroy)
        if (component) component->SetEnabled(!hold);
}
void Trap_DropDown::OnCarEnter(Car&, const std::string&) {
    if (std::exchange(_isExecuted, true)) return;
    Hold(false);
    Sound::PlayOnce(refSound, GetTransform().Position());
}

#include "game/weapons/drones/dron.h"

#include "engine/core/log.h"
#include "engine/physics/contact.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"
#include "game/foundation/entities_enurable_handler.h"

INTERFACE(Dron)

namespace {
constexpr float Near = 2.5f;       // units; this close to its destination, a drone has little thrust, proportional to the distance
constexpr float NearThrust = 0.1f; // fraction of full thrust at the distance `Near`
constexpr float Arrived = 0.25f, Aligned = 0.15f;
constexpr float NearHome = 3.5f; // units; closer than this to its car, a returning drone turns half as fast
constexpr float Lost = 25;
constexpr float SmoothTurnNear = 4, WidestTurn = 100, SmallestTurn = 0.11f;
}

void Dron::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    _speedAcseleration = upgrade.SpeedAcseleration;
    _rotateSpeed = upgrade.RotateSpeed;
    _maxSpeed = upgrade.MaxSpeed;
    _useSmoothRot = upgrade.UseSmoothRot;
    _radiusFindTarget = upgrade.RadiusCheckTarget;
    _defaultDronePoint = &defaultDronePoint;
    BackToDronePoint();
}

// Targets

IActor* Dron::Hunt() {
    if (!EntitiesEnurableHandler::IsValid(_target)) SetTarget(FindTarget());
    return _target.Get();
}
IActor* Dron::FindTarget() const {
    using namespace EntitiesEnurableHandler;
    if (!Fight::IsGamePlay()) return nullptr;
    const auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_team));
    return Nearest(FilterByDist(Filter(opponents, [this](const IActor* actor) { return IsPrey(*actor); }), Position(), _radiusFindTarget),
                   Position());
}
bool Dron::IsPrey(const IActor& opponent) const {
    const ActorType type = opponent.CurrentActorType();
    return type != ActorType::Civil && type != ActorType::Wagon && type != ActorType::Dron;
}

// Flight

void Dron::OnStep() {
    if (_defaultDronePoint && Rigidbody_RB && !ReturnFromAfar()) Fly(TargetPosition() - Position());
}
Vec3 Dron::TargetPosition() const { return _target ? _target->Position() : _defaultDronePoint->Position(); }

bool Dron::ReturnFromAfar() {
    if (Distance(Position(), _defaultDronePoint->Position()) < Lost) return false;
    SetPosition(_defaultDronePoint->Position());
    Rigidbody_RB->SetVelocity({});
    BackToDronePoint();
    return true;
}

void Dron::Fly(Vec3 offset) {
    const float distance = offset.Length();
    const Quat rotation = Quat::Look(offset);
    if (distance > Arrived) {
        const bool isNear = distance < Near;
        if (!isNear) _stabilize = 1;
        if (_useSmoothRot) _stabilize = distance < SmoothTurnNear ? std::max(SmallestTurn, 1 - Angle(Rotation(), rotation) / WidestTurn) : 1;
        if (Rigidbody_RB->Velocity().SqrLength() < _maxSpeed)
            Rigidbody_RB->AddForce(Forward() * (_speedAcseleration * (isNear ? distance / Near * NearThrust : 1)), ForceMode::Acceleration);
    }
    if (distance > Aligned) TurnTowards(rotation, _rotateSpeed * _stabilize * (!_target && distance <= NearHome ? 0.5f : 1));
}

void Dron::FollowDronePoint() {
    if (!_defaultDronePoint) return;
    SetPosition(Lerp(Position(), _defaultDronePoint->Position(), _speedAcseleration * Time::Step()));
}

void Dron::TurnTowards(const Quat& rotation, float degrees) {
    Quat turned = VectorHelper::RotateTowards(Rotation(), rotation, degrees);
    turned.x = std::clamp(turned.x, -ClampXZ, ClampXZ);
    turned.z = std::clamp(turned.z, -ClampXZ, ClampXZ);
    SetRotation(turned.Normalized());
}

/// Lets a drone that was pushed below the ground pass back up through it.
void Dron::OnContactEnter(const Contact& contact) {
    const bool isBelow = contact.other.Layer() == Layers::Ground && contact.other.GetTransform().Position().y - 0.1f > Position().y;
    if (isBelow && _collider && _collider->IsEnabled()) Start(PassGround());
}
Routine Dron::PassGround() {
    _collider->SetEnabled(false);
    co_await Seconds(2);
    _collider->SetEnabled(true);
}
Routine Dron::Shrink() {
    constexpr float Duration = 0.2f;
    for (float left = Duration; left > 0; left -= Time::Delta()) {
        GetTransform().SetLocalScale(Vec3::One() * (left / Duration));
        co_await NextFrame();
    }
    Object().Destroy();
}

Dron* DronsFactory::Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id,
                           const DronsConfig::Upgrade& upgrade) {
    const auto* row = DronsConfig::Instance().GetDron_ID(id);
    SceneObject* object = row ? Templates::Make(row->Path) : nullptr;
    auto* dron = object ? object->Get<Dron>() : nullptr;
    if (!dron) {
        Log::Error("There is no drone {}", id);
        return nullptr;
    }
    dron->SetPosition(defaultDronPoint.Position());
    dron->SetForward(defaultDronPoint.Forward());
    dron->SetTeam(team);
    dron->weapon = weapon;
    dron->Init(upgrade, defaultDronPoint);
    Fight::AddActor(*dron);
    Fight::onNewActor()(*dron);
    return dron;
}
Dron* DronsFactory::Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id, int tier) {
    const auto* row = DronsConfig::Instance().GetDron_ID(id);
    if (row && tier >= 1 && tier <= row->GetMaxTier()) return Create(team, weapon, defaultDronPoint, id, row->GetUpgradeByTier(tier));
    Log::Error("There is no drone {} of tier {}", id, tier);
    return nullptr;
}

#include "game/level/destructibles/destruct_object.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car_player.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/pool_v2.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"
#include "game/shell/game.h"
#include "game/weapons/bomb.h"

COMPONENT(DestructObject)
COMPONENT(ObjectOnCollision)
COMPONENT(ObjectMoveToDestroy)

namespace {
void CountObstacle() { ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::DestroyObstacles, 1); }
/// After `delay` seconds, lets cars drive through the object, shrinks it and then destroys it.
Routine Leave(Ref<SceneObject> object, Ref<Transform> art, float delay, float speed) {
    co_await Seconds(delay);
    object->SetLayer(Layers::NoCollision);
    const Vec3 scale = art ? art->LocalScale() : Vec3();
    for (float left = 1; left > 0 && art; left -= Time::Delta() * speed) {
        art->SetLocalScale(scale * left);
        co_await NextFrame();
    }
    object->Destroy();
}
Vec3 AnyWayUp() { return {Random::Range(-1.0f, 1.0f), Random::Value(), Random::Range(-1.0f, 1.0f)}; }
}

void DestructObject::OnFirstFrame() {
    if (Parts.empty()) Log::Error("In GameObject: {} not contanints a parts", Name());
    if (IsDestructOnEnable) Destruct();
}
void DestructObject::Destruct() {
    if (IsFreezedDestruct || std::exchange(_isDestructed, true)) return;
    if (auto* pushed = Get<ObjectMoveToDestroy>()) pushed->Destruct();
    const Vec3 position = GetTransform().Position();
    onDestruct();
    CountObstacle();
    if (auto* level = Level_Controller::Instance()) {
        ++level->Tally.destructedObjs;
        level->Resources()->ResourcesTry(position);
    }
    Sound::PlayOnce(refSound, position);
    for (const auto& part : Parts) {
        if (!part || &part->Object() == &Object()) continue;
        part->GetTransform().SetParent(nullptr);
        part->Object().SetActive(true);
        part->DestructObjectCall();
    }
    if (TimeToDestroyGOAfterDestruct < 0.01f) Object().Destroy();
    else Start(Leave(&Object(), nullptr, TimeToDestroyGOAfterDestruct, 1));
}

// Objects that can be knocked over

void ObjectOnCollision::OnContactEnter(const Contact& contact) { Hit(contact.otherCollider.Object(), contact.relativeVelocity); }
void ObjectOnCollision::OnTriggerEnter(Collider& other) { Hit(other.Object(), other.AttachedBody() ? other.AttachedBody()->Velocity() : Vec3()); }

void ObjectOnCollision::Hit(const SceneObject& by, Vec3 velocity) {
    if (!_isStarted || _isLeaving) return;
    const auto* actor = by.Get<IActor>();
    if (actor && actor->IsActive() && !actor->IsDeath()) HP -= Collision_GetDmgInOneSpeed * velocity.SqrLength();
    else if (by.Tag() == GameConstants::TagCanister) HP = 0;
    else return;
    onChangeHP(HP);
    if (HP > 0 || !_isAlive) return;
    const Vec3 push = (by.GetTransform().Forward() + Vec3::Up() * 0.4f) * ForcePush;
    GetDamage_FromBomb();
    if (!RB) return;
    RB->AddForce(push);
    RB->AddTorque(AnyWayUp() * 9, ForceMode::VelocityChange);
}
bool ObjectOnCollision::OnGnawed(float damage) {
    if (!_isAlive || _isLeaving) return false;
    onChangeHP(HP -= damage);
    if (HP <= 0) GetDamage_FromBomb();
    return true;
}
void ObjectOnCollision::GetDamage_FromBomb() {
    Fall();
    if (!std::exchange(_isAlive, false)) return;
    if (auto* breakable = Get<DestructObject>()) breakable->Destruct();
    else Sound::PlayOnce(refSound, GetTransform().Position());
}
void ObjectOnCollision::DestructObjectCall() {
    Fall();
    if (!RB) return;
    RB->AddForce(AnyWayUp() * (ForcePush / 70), ForceMode::Impulse);
    RB->AddTorque(AnyWayUp() * 7, ForceMode::Impulse);
}
void ObjectOnCollision::Fall() {
    if (std::exchange(_isLeaving, true)) return;
    if (TimeToOff_Sec > 0) Start(Leave(&Object(), Art, TimeToOff_Sec, 2));
    if (RB && RB->IsKinematic()) RB->SetKinematic(false);
}

// Objects that can be pushed away

void ObjectMoveToDestroy::OnStep() {
    _lastPose = GetTransform().GetPose();
    --_stepsUntilFixed;
    if (!_isDeath && Distance(GetTransform().Position(), _startPosition) > DistanceToDestroy) Destruct();
}
void ObjectMoveToDestroy::OnFrame() {
    if (_place) _place->SetPose({_startPosition, Quat()}); // not in `OnStep`, or the mark would tremble while the object is being pushed
}
/// Holds a mission's object in place when an invader or a civilian drives into it, so that they don't complete the mission. For a second
/// after the player's car has touched the object, everyone can push it: otherwise a crowd could block it.
void ObjectMoveToDestroy::Resist(const Contact& contact) {
    constexpr int Pushed = 50;
    const auto* actor = contact.other.Get<IActor>();
    Body* own = Get<Body>();
    const Body* car = contact.otherCollider.AttachedBody();
    if (!MissionON || _isDeath || !actor || !own || !car || car->IsKinematic()) return; // trains push everything aside
    if (actor->CurrentActorType() == ActorType::Player) _stepsUntilFixed = Pushed;
    if (_stepsUntilFixed > 0) return;
    GetTransform().SetPose(_lastPose);
    own->SetVelocity({});
    own->SetAngularVelocity({});
}
void ObjectMoveToDestroy::Destruct() {
    if (std::exchange(_isDeath, true)) return;
    if (_place) _place->Object().SetActive(false);
    onDestruct();
    CountObstacle();
    Sound::PlayOnce(refSound, GetTransform().Position());
    if (TimeToOff_Sec > 0 && Art) Start(Leave(&Object(), Art, TimeToOff_Sec, Art_SpeedMultiplier));
    if (BombTypeBoom != Pool::Bomb::none) Explode();
    if (auto* breakable = Get<DestructObject>()) breakable->Destruct();
}
void ObjectMoveToDestroy::Explode() {
    auto* bomb = PoolV2::Spawn<Bomb>(BombTypeBoom, {GetTransform().Position()});
    if (!bomb) return;
    bomb->SetDmgPlayer(false);
    const auto* level = Level_Controller::Instance();
    bomb->Init(level && level->Player() ? level->Player()->Team() : Teams::Undefined, nullptr);
    bomb->Boom(true);
}

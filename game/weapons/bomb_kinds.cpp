#include "game/weapons/bomb_kinds.h"

#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"
#include "game/weapons/bullet.h"
#include "game/weapons/hits.h"

COMPONENT(Frag_Bomb)
COMPONENT(Cluster_Bomb)
COMPONENT(StickyFlamingScrap)
COMPONENT(Flame_Bomb)
COMPONENT(Spider_Bomb)
COMPONENT(Bomb_Rocket)
COMPONENT(BlackWhole_Bomb)
COMPONENT(Bomb_FromCar)
COMPONENT(AutoSpawnerBomb)

namespace {
/// Returns a random direction that points upward.
Vec3 WayOut(float radius, float height) { return Vec3{Random::Range(-radius, radius), height, Random::Range(-radius, radius)}.Normalized(); }
Quat Upwards(float minAngle, float maxAngle, float heading) { return Quat::Euler(-Random::Range(minAngle, maxAngle), heading, 0); }
}

void ThrowingBomb::Boom(bool) {
    Bomb::Boom(false);
    Vanish();
    Start(ThrowAll());
}
Routine ThrowingBomb::ThrowAll() {
    co_await Start(Throw());
    Deactivate();
}

void Frag_Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Bomb::Init(upgrade);
    CountBullets = upgrade.countBulletClusterBomb;
    _scrapDamage = upgrade.scrapDamage;
}
Routine Frag_Bomb::Throw() {
    Sound::PlayOnce("event:/Weapons/Bombs/frag", GetTransform().Position());
    for (int i = 0; i < CountBullets; ++i) {
        if (i > 0 && i % 3 == 0) co_await NextFrame();
        const Quat rotation = Upwards(MinAngleX, MaxAngleX, 360 * float(i) / float(CountBullets));
        auto* bullet = PoolV2::Spawn<Bullet>(BulletType, {GetTransform().Position() + _offsetSpawn, rotation});
        if (!bullet) co_return;
        bullet->Init(_team, nullptr, _scrapDamage, _weapon);
        bullet->BulletFromCar = dynamic_cast<Car*>(_attacker.Get());
    }
}

void Cluster_Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Bomb::Init(upgrade);
    CountSrapsBombs = upgrade.countScrapsClusterBomb;
    _scrapDamage = upgrade.scrapDamage;
}
Routine Cluster_Bomb::Throw() {
    Sound::PlayOnce("event:/Weapons/Bombs/cluster", GetTransform().Position());
    for (int i = 0; i < CountSrapsBombs; ++i) {
        auto* bomb = PoolV2::Spawn<Bomb>(BombScrpsDropAfterBoom, {GetTransform().Position() + Vec3{0, 0.3f, 0}});
        if (!bomb) co_return;
        bomb->SetDmgPlayer(true);
        bomb->Init(_team, _attacker.Get(), _weapon);
        bomb->Dmg = _scrapDamage;
        bomb->StartDelayToBoom();
        bomb->EnableCheckCollision();
        if (auto* body = bomb->Get<Body>()) body->AddForce(WayOut(RadiusDropObjects, HeightDropObjects) * ExplosionForce, ForceMode::Impulse);
        co_await NextFrame();
    }
}

void StickyFlamingScrap::ReInit(Teams team, const Weapon& weapon) {
    _team = team;
    _weapon = weapon;
    _active = true;
    _collisionCar = nullptr;
    _currentTime = 0;
    SetFree(true);
}
void StickyFlamingScrap::SetFree(bool free) {
    RB->SetKinematic(!free);
    SetCollidersEnabled(Object(), free);
}
void StickyFlamingScrap::OnTriggerEnter(Collider& other) {
    IActor* victim = _active && !_collisionCar ? FindVictim(other, _team) : nullptr;
    if (!victim) return;
    _collisionCar = victim;
    SetFree(false);
    const Quat back = victim->Rotation().Inverse();
    _grip = {back * (GetTransform().Position() - victim->Position()), back * GetTransform().Rotation()};
}
void StickyFlamingScrap::OnStep() {
    if (!RB->IsKinematic()) return;
    if (!EntitiesEnurableHandler::IsValid(_collisionCar)) { // the scrap falls off a wreck, and burns no one after that
        _active = false;
        return SetFree(true);
    }
    GetTransform().SetPose({_collisionCar->Position() + _collisionCar->Rotation() * _grip.position, _collisionCar->Rotation() * _grip.rotation});
    if (!_active || !Fight::IsGamePlay() || (_currentTime += Time::Delta()) <= TimeToDamage) return;
    _currentTime = 0;
    const bool isTest = Game::CurrentState() == Game::GameState::TestRoom;
    _collisionCar->TakeDamage(nullptr, Contracts::Car::DamageType::Flame, Damage * (isTest ? 10 : 1), _weapon);
}

void Flame_Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Bomb::Init(upgrade);
    _scrapDamage = upgrade.scrapDamage;
    _scrapReloadSecondToDamage = upgrade.scrapReloadSecondToDamage;
    LifeTimeFlamingScrap = upgrade.scrapLifeTime;
    MakeScraps(upgrade.countScrapsFlameBomb);
}
void Flame_Bomb::MakeScraps(int count) {
    std::erase_if(_scraps, [](const auto& scrap) { return !scrap; });
    for (; int(_scraps.size()) > count; _scraps.pop_back()) _scraps.back()->Object().Destroy();
    while (int(_scraps.size()) < count) {
        SceneObject* object = Templates::Make(Scrap, &GetTransform());
        auto* scrap = object ? object->Get<StickyFlamingScrap>() : nullptr;
        if (!scrap) return;
        _scraps.push_back(scrap);
    }
}

void Flame_Bomb::Boom(bool) {
    Bomb::Boom(false);
    Vanish();
    for (const auto& scrap : _scraps)
        if (scrap) Throw(*scrap);
    Start(BurnOut());
}
void Flame_Bomb::Throw(StickyFlamingScrap& scrap) {
    Transform& transform = scrap.GetTransform();
    transform.SetLocalScale(Vec3::One());
    transform.SetPose({GetTransform().Position() + Vec3{0, 0.35f, 0}, Upwards(MinAngleX, MaxAngleX, Random::Range(0.0f, 360.0f))});
    scrap.Damage = _scrapDamage;
    scrap.TimeToDamage = _scrapReloadSecondToDamage;
    scrap.Object().SetActive(true);
    scrap.ReInit(_team, _weapon.NotForWeek());
    scrap.RB->AddForce(transform.Forward() * ExplosionForce, ForceMode::Impulse);
}
Routine Flame_Bomb::BurnOut() {
    co_await Seconds(LifeTimeFlamingScrap);
    for (const auto& scrap : _scraps)
        if (scrap) scrap->Deactive();
    for (float size = 1; size > 0; size -= Time::Delta() * Art_SpeedMultiplier) {
        for (const auto& scrap : _scraps)
            if (scrap) scrap->GetTransform().SetLocalScale(Vec3::One() * size);
        co_await NextFrame();
    }
    Deactivate();
}
void Flame_Bomb::OnDisabled() {
    Bomb::OnDisabled();
    for (const auto& scrap : _scraps)
        if (scrap) scrap->Object().SetActive(false);
}

void Spider_Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Bomb::Init(upgrade);
    MovementSpeed = upgrade.movementSpeed;
    RotationSpeed = upgrade.rotationSpeed;
    RadiusCheckTarget = upgrade.radiusCheckTarget;
    FrameToFindTarget = upgrade.frameToFindTarget;
}
void Spider_Bomb::OnEnabled() {
    Bomb::OnEnabled();
    _step = 0;
    _target = nullptr;
}
void Spider_Bomb::FindTarget() {
    using namespace EntitiesEnurableHandler;
    const auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_team));
    const Vec3 position = GetTransform().Position();
    _target = Nearest(
        FilterByDist(FilterByActorTypes(opponents, ActorsTypesUtility::GetActorTypesBy(true, false, true)), position, RadiusCheckTarget), position);
}
void Spider_Bomb::OnStep() {
    if (++_step > FrameToFindTarget) {
        _step = 0;
        FindTarget();
    }
    if (SpiderAnimator) SpiderAnimator->SetBool(NameId("is_MOVE"), bool(_target));
    if (Steps) Steps->SetActive(bool(_target));
    if (!_target) return;
    Transform& transform = GetTransform();
    const float angle = SignedAngle(transform.Forward().Flat(), (_target->Position() - transform.Position()).Flat(), Vec3::Up());
    const float turn = RotationSpeed * Time::Delta();
    transform.SetRotation(Quat::AngleAxis(std::clamp(angle, -turn, turn), Vec3::Up()) * transform.Rotation());
    transform.Translate(transform.Forward() * (MovementSpeed * Time::Delta()));
}
void Spider_Bomb::OnContactEnter(const Contact& contact) {
    Bomb::OnContactEnter(contact);
    const Ref<SceneObject> other = &contact.other;
    if (other->Layer() == Layers::HollowObjs || other->Layer() == Layers::DestObjs)
        for (auto* blastable : other->GetAll<IBlastable>()) {
            blastable->OnBlast(other->GetTransform().Position(), _team);
            if (!other) return;
        }
    if (Game::CurrentState() == Game::GameState::TestRoom && other->Get<IActor>()) Boom(true);
}

void Bomb_Rocket::Init(Teams team, IActor* attacker, const Weapon& weapon) {
    Bomb::Init(team, attacker, weapon);
    _flight = 0;
    if (attacker) { // there is no attacker in the test room
        constexpr Vec3 FromNose = {0, 0.5f, 1.9f};
        GetTransform().SetPose({attacker->Position() + attacker->Rotation() * FromNose, Quat::Look(attacker->Forward().Flat().Normalized())});
        if (const Body* car = attacker->Rigidbody()) Rigidbody_RB->SetVelocity(car->Velocity().Flat());
    }
    FindTarget();
}
void Bomb_Rocket::FindTarget() {
    using namespace EntitiesEnurableHandler;
    const Vec3 position = GetTransform().Position(), ahead = GetTransform().Forward();
    const auto opponents =
        FilterByDist(FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_team)), position, RadiusCheckTarget);
    if (!_attacker) {
        Target = Nearest(opponents, position);
        return;
    }
    const auto isAhead = [&](const IActor* each) { return Angle(ahead, (each->Position() - position).Flat()) < AngleCheckTarget; };
    Target = Nearest(Filter(FilterByActorTypes(opponents, ActorsTypesUtility::GetActorTypesBy(true, false, true)), isAhead), position);
}
void Bomb_Rocket::OnStep() {
    Transform& transform = GetTransform();
    Rigidbody_RB->AddForce(transform.Forward() * SpeedAcseleration, ForceMode::Acceleration);
    if ((_flight += Time::Delta()) < TimeToRotate || !EntitiesEnurableHandler::IsValid(Target)) return;
    constexpr Vec3 Middle = {0, 0.4f, 0}; // center of a car, relative to its position
    const Quat wanted = Quat::Look(Target->Position() + Middle - transform.Position());
    transform.SetRotation(VectorHelper::RotateTowards(transform.Rotation(), wanted, RotateSpeed));
}
void Bomb_Rocket::OnContactEnter(const Contact& contact) {
    if (contact.other.Layer() == Layers::Ground || (_attacker && contact.other.Id() == _attacker->GetGameObjectInstanceID())) return;
    const Vec3 position = GetTransform().Position();
    PoolV2::Show(ProjectileImpact, {position, Quat::Look(-GetTransform().Forward())});
    if (IActor* victim = FindVictim(contact.otherCollider, _team))
        victim->TakeDamage(_attacker.Get(), Contracts::Car::DamageType::Bomb, Dmg, _weapon);
    Boom(true);
}

void BlackWhole_Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Bomb::Init(upgrade);
    RadiusMagnetToBlackWhole = upgrade.radiusMagnet;
    dmgPerFrameInBlackWhole = upgrade.dmgPerFrame;
}
void BlackWhole_Bomb::OnEnabled() {
    Bomb::OnEnabled();
    _isPulling = false;
    if (BlackWholeSphereGO) BlackWholeSphereGO->SetActive(false);
    Start(Expire());
}
void BlackWhole_Bomb::Boom(bool) {
    Bomb::Boom(false);
    Vanish();
    _isPulling = true;
    if (BlackWholeSphereGO) {
        RayHit ground;
        const bool isOnGround =
            Physics::Raycast(GetTransform().Position() + Vec3{0, 0.5f, 0}, {0, -1, 0}, 1.5f, ground, Physics::Mask(Layers::Ground), false);
        // The bomb has rolled: without this, the hole could open below the ground.
        BlackWholeSphereGO->GetTransform().SetRotation(Quat::FromTo(Vec3::Up(), isOnGround ? ground.normal : Vec3::Up()));
        BlackWholeSphereGO->SetActive(true);
    }
    if (BlackWholeAnimator) BlackWholeAnimator->SetBool(GameConstants::AnimatorParam_IsOn, true);
    Sound::PlayOnce("event:/Weapons/Bombs/black_hole_open", GetTransform().Position());
}

void BlackWhole_Bomb::OnStep() {
    if (!_isPulling || !Fight::IsGamePlay()) return;
    Capture();
    for (Captured& victim : _captured) Pull(victim);
    std::erase_if(_captured, [](const Captured& victim) { return !victim.actor; });
}
void BlackWhole_Bomb::Capture() {
    Collider* found[25];
    const int count = Physics::OverlapSphere(GetTransform().Position(), RadiusMagnetToBlackWhole, found,
                                             Physics::Mask(Layers::Player, Layers::Enemy, Layers::Scraps, Layers::HollowObjs, Layers::DestObjs));
    for (int i = 0; i < count; ++i) {
        IActor* actor = FindVictim(*found[i], _team);
        Body* body = actor ? actor->Rigidbody() : nullptr;
        if (!body || body->IsKinematic()) continue; // already held, by this black hole or by something else
        body->SetKinematic(true);
        _captured.push_back({actor, body});
    }
}
/// Drags a victim toward the center, and lets go once it is dead or destroyed. A dead player's car stays kinematic until it is
/// revived.
void BlackWhole_Bomb::Pull(Captured& victim) {
    if (!victim.actor || !victim.body) return void(victim.actor = nullptr);
    if (!EntitiesEnurableHandler::IsValid(victim.actor)) {
        if (victim.actor->CurrentActorType() != ActorType::Player) victim.body->SetKinematic(false);
        victim.actor = nullptr;
        return;
    }
    const Vec3 center = GetTransform().Position() + _offset, position = victim.body->GetTransform().Position();
    victim.body->GetTransform().SetPosition(MoveTowards(position, center, MagnetSpeed * Time::Delta()));
    if (Distance(position, center) < _minDist)
        victim.actor->TakeDamage(_attacker.Get(), Contracts::Car::DamageType::Bomb, dmgPerFrameInBlackWhole, _weapon);
}

Routine BlackWhole_Bomb::Expire() {
    co_await Seconds(LifeTimeBlackWhole);
    if (BlackWholeAnimator) BlackWholeAnimator->SetBool(GameConstants::AnimatorParam_IsOn, false);
    co_await Seconds(0.15f);
    if (_isPulling) Sound::PlayOnce("event:/Weapons/Bombs/black_hole_close", GetTransform().Position());
    Release(true);
    co_await Seconds(0.65f);
    Deactivate();
}
void BlackWhole_Bomb::Release(bool isThrown) {
    _isPulling = false;
    for (const Captured& victim : std::exchange(_captured, {})) {
        if (!victim.actor || !victim.body || !victim.actor->IsActive() ||
            (victim.actor->IsDeath() && victim.actor->CurrentActorType() == ActorType::Player))
            continue;
        victim.body->SetKinematic(false);
        if (isThrown) victim.body->AddForce(WayOut(RadiusDropObjects, RadiusDropObjects) * ExplosionForce, ForceMode::Impulse);
    }
}
void BlackWhole_Bomb::OnDisabled() {
    Release(false);
    Bomb::OnDisabled();
}

void AutoSpawnerBomb::OnStep() {
    if (!IsRunning || !_owner || !Fight::IsGamePlay()) return;
    _currentTimeToSpawnBomb += Time::Delta();
    if (_currentTimeToSpawnBomb <= timeToSpawnBomb) return;
    _currentTimeToSpawnBomb = 0;
    Spawn();
}
void AutoSpawnerBomb::Spawn() {
    auto* bomb = PoolV2::Spawn<Bomb>(bombType, {(_bombSpawnPoint ? *_bombSpawnPoint : GetTransform()).Position()});
    if (!bomb) return;
    bomb->SetDmgPlayer(true);
    bomb->Init(_owner->Team(), _owner.Get(), {_owner, EquipmentType::Bomb});
    bomb->StartDelayToBoom();
    bomb->EnableCheckCollision();
    if (auto* body = bomb->Get<Body>()) body->AddTorque(forceDir * powerForce);
}

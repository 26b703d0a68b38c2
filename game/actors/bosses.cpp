#include "game/actors/bosses.h"

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/actors/boss_signs.h"
#include "game/actors/car_wheels.h"
#include "game/contracts/fight.h"
#include "game/foundation/pool_v2.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(CarBossRaider)
COMPONENT(CarBossScorpion)
COMPONENT(CarBossSpider)
COMPONENT(CarBossTrain)

void AbstractCarBoss::OnEnabled() {
    Car_Enemy::OnEnabled();
    if (Music) Music->SetParameter("enemyCount", 0);
}
bool AbstractCarBoss::GetDmgByType(const Hit& hit) {
    const bool isTaken = Car_Enemy::GetDmgByType(hit);
    const float lostThirds = std::floor(3 * (1 - HP_CurrentPoints / HP_StartPoints));
    if (Music) Music->SetParameter("enemyCount", lostThirds / 2); // adds instruments each time the boss has lost another third of its hit points
    return isTaken;
}
void AbstractCarBoss::KillCompletely() {
    Car_Enemy::KillCompletely();
    GiveUp();
}
void AbstractCarBoss::SetEndGame() {
    Car_Enemy::SetEndGame();
    GiveUp();
}
void AbstractCarBoss::GiveUp() {
    if (Music) Music->Stop();
}

void CarBossScorpion::OnEnabled() {
    AbstractCarBoss::OnEnabled();
    Start(Begin());
}
void CarBossScorpion::OnDisabled() {
    AbstractCarBoss::OnDisabled();
    DeActivateGun();
}
void CarBossScorpion::GiveUp() {
    AbstractCarBoss::GiveUp();
    DeActivateGun();
}

Routine CarBossScorpion::Begin() {
    co_await Until(Fight::IsGamePlay);
    ActivateGun();
    Start(AimLogic());
}
void CarBossScorpion::ActivateGun() {
    if (std::exchange(_isGunActivated, true)) return;
    _gun->Object().SetActive(true);
    _gun->Init(Team(), _bulletType, _shootingRateSec, _damage, _shootingRadius, [self = Ref<CarBossScorpion>(this)](Vec3 point) {
        if (self) self->OnBulletLanded(point);
    });
    _gun->onAim.Add(*this, [this] { Start(Signs->Warn(_gun->freezTimeBeforeShoot)); });
    _gun->Activate(true);
}
void CarBossScorpion::DeActivateGun() {
    if (!std::exchange(_isGunActivated, false)) return;
    _gun->onAim.Remove(*this);
    _gun->Activate(false);
    _gun->Object().SetActive(false);
}

/// Picks a new aim twice a second and moves the warning ring there. In between, the gun keeps pointing at the ring while the boss
/// turns.
Routine CarBossScorpion::AimLogic() {
    for (float untilLook = 0; _isGunActivated; untilLook -= Time::Delta(), co_await NextFrame()) {
        if (!TargetToMove) continue;
        _gun->SetTarget(Signs->IsReady() ? TargetToMove.Get() : nullptr, DistToTarget()); // no new shot during a warning or a rest
        if (untilLook <= 0) {
            untilLook = 0.5f;
            Signs->AimAt(FindAim());
        }
        _gun->GetTransform().LookAt(Signs->AimOrSelf(), Forward());
    }
}
/// Leads a distant target. Aims straight ahead if the target isn't in front of the boss.
Vec3 CarBossScorpion::FindAim() const {
    const Vec3 target = TargetToMove->Position();
    if (Angle(Forward(), target - Position()) >= _maxAngleRotateGum) return Position() + Forward() * DistToTarget();
    return DistToTarget() > _minDistanceToPredictionTargetPos ? target + TargetToMove->Forward() * _predictionForwardMultyplay : target;
}

/// Leaves a puddle where a bullet hit the ground. Hits high up, on a wall or on the boss's own back, leave none: the puddle would hang
/// in the air and hurt no one.
void CarBossScorpion::OnBulletLanded(Vec3 point) {
    constexpr float High = 0.7f;
    Signs->EndStrike();
    Vec3 road;
    if (!Navigation::NearestPoint(point, 2, road) || point.y > road.y + High) return;
    const Quat away = Quat::Look((Position() - Forward() * 5 - road).Flat());
    if (auto* trap = PoolV2::Spawn<BasePoolElement>(_trapType, {road, away})) trap->Call("Init");
}

void CarBossSpider::OnEnabled() {
    AbstractCarBoss::OnEnabled();
    Start(Breed());
}
/// Spawns minions after each warning, even if the boss dies during the warning, but not once the level has ended.
Routine CarBossSpider::Breed() {
    for (;; co_await NextFrame()) {
        if (IsDeath() || !Fight::IsGamePlay()) continue;
        co_await Start(Signs->Warn(timeToGenerateEnemy));
        if (Fight::IsOver()) co_return;
        Sound::PlayOnce("event:/Actors/Enemies/boss_spider/breed", Position());
        for (int left = Random::Range(minEnemyPerSpawn, maxEnemyPerSpawn + 1); left > 0 && !Fight::IsOver(); --left) {
            SpawnEnemy();
            co_await Seconds(timeToGenerateEnemyPerSpawn);
        }
        Signs->EndStrike();
    }
}
Car_Enemy* CarBossSpider::SpawnEnemy() {
    const Pose pose = FindBirthplace();
    return Fight::CreateEnemyByType(generateEnemyType, pose.position, pose.rotation);
}
/// Returns the nest, or the first drivable spot around the boss if the nest is inside a wall.
Pose CarBossSpider::FindBirthplace() const {
    const Pose nest = (pointGenerateEnemy ? *pointGenerateEnemy : GetTransform()).GetPose();
    for (const float angle : {0, 60, -60, 120, -120, 180}) {
        const Vec3 offset = Quat::Euler(0, angle, 0) * (nest.position - Position()).Flat();
        if (Vec3 road; Navigation::NearestPoint(Position() + offset, 0.5f, road)) return {road + Vec3{0, 0.3f, 0}, Quat::Look(offset)};
    }
    return nest;
}

void CarBossSpider::KillCompletely() {
    const bool wasAlive = !IsDeath();
    AbstractCarBoss::KillCompletely();
    if (wasAlive && Object().IsActive()) Start(BurstIntoMinions());
}
Routine CarBossSpider::BurstIntoMinions() {
    for (int left = countEnemiesSpawnAfterDeadBoss; left > 0; --left) {
        if (Car_Enemy* minion = SpawnEnemy()) {
            minion->SetRotation(Quat::Euler(Random::Range(-MaxAngleX, -MinAngleX), Random::Range(0.0f, 360.0f), 0));
            Body& body = *minion->Rigidbody();
            body.SetVelocity({});
            body.SetAngularVelocity({});
            body.AddForce(minion->Forward() * ExplosionEnemiesForce, ForceMode::Impulse);
        }
        co_await Seconds(timeToGenerateEnemyPerSpawn_AfterDeadBoss);
    }
}

void CarBossTrain::OnEnabled() {
    AbstractCarBoss::OnEnabled();
    Body_RB->SetKinematic(true);
    Scenes::MoveTo(Object(), Scenes::Active()); // the level's scene will destroy the whole train: wagons never return to a pool
    for (const auto& wagon : _wagons)
        if (wagon) wagon->GetTransform().SetParent(nullptr);
    RunDrive(); // puts the train back on its track, since the portal has moved it
}
void CarBossTrain::OnFirstFrame() {
    AbstractCarBoss::OnFirstFrame();
    for (const auto& wagon : _wagons) {
        wagon->Run();
        wagon->hp.onChangeCurrent().Add(*this, [this](float) { UpdateHpBar(); });
    }
}
/// Turns the wheels to match the distance that the train has moved along its track.
void CarBossTrain::OnStep() {
    constexpr float WheelRadius = 0.55f;
    const Vec3 before = Position();
    AbstractCarBoss::OnStep();
    if (WheelsArt) WheelsArt->Roll(Distance(Position(), before), WheelRadius);
}
void CarBossTrain::Init() {
    AbstractCarBoss::Init();
    if (_topGun) _topGun->Init(Team());
    for (const auto& wagon : _wagons) {
        wagon->SetTargetsTypes(TargetsTypes());
        wagon->Init();
    }
}

void CarBossTrain::UpdateHpBar() {
    if (!barSystem || IsDeath()) return;
    float hp = CurrentHP(), max = MaxHP();
    for (const auto& wagon : _wagons) {
        if (!wagon) continue;
        hp += wagon->CurrentHP();
        max += wagon->MaxHP();
    }
    if (max > 0) barSystem->SetValue(hp / max);
}
void CarBossTrain::ListActors(ActorList& actors) {
    AbstractCarBoss::ListActors(actors);
    for (const auto& wagon : _wagons)
        if (wagon) actors.push_back(wagon.Get());
}
std::vector<Ref<Transform>> CarBossTrain::GetMoveTransforms() const {
    std::vector<Ref<Transform>> transforms = {&GetTransform()};
    for (const auto& wagon : _wagons) transforms.push_back(&wagon->GetTransform());
    return transforms;
}

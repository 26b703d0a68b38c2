#include "game/level/factories.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "game/ai/drives.h"
#include "game/data/config/cars.h"
#include "game/data/config/enemies.h"
#include "game/data/player_models.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/library.h"
#include "game/foundation/pool_v2.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/level_controller.h"
#include "game/level/spawn_points.h"
#include "game/shell/game.h"

void AliensFactory::Init(Model model, Car_Player* player) {
    _model = model;
    _player = player;
    ReScanEnemies();
    _wavesInfo = model.configLevel ? model.configLevel->Waves : std::vector<Wave>();
    _wavesCounter = 0;
    _maxEnemyOnLevel = model.configLevel ? model.configLevel->MaxEnemyOnLevel : 0;
    if (_wavesInfo.empty() ? model.isTutorialLevel : Progress::game().Tutorial_Cocoon_Cinematic_Compleate || model.isTutorialLevel)
        AbstractLevelController::Running()->Start(SendWaves()); // run by the level, so that the waves end with it
}

void AliensFactory::AddEnemy(Car_Enemy& enemy, bool isHaveGun) {
    enemy.TargetToMove = _player.Get();
    enemy.endurance = _model.configLevel ? _model.configLevel->EnemiesEndurance : 1;
    enemy.Init(isHaveGun);
    OnCreate(enemy);                      // a listener sets the enemy's team, which `Init` below passes on to the jaws
    if (auto drive = enemy.MakeDrive()) { // null for a train, which gets its drive from the track
        enemy.SetDriveController(std::move(drive));
        enemy.RunDrive();
    }
    enemy.Init(isHaveGun);
    ++_spawnedEnemies;
}

void AliensFactory::NoteInLibrary(Pool::Enemy type) {
    if (const auto* data = EnemiesConfig::Instance().GetEnemyByType(type)) Progress::libraryProgressManager().AddEnemy(data->id);
}

Car_Enemy* AliensFactory::CreateEnemyByType(Pool::Enemy enemyType, Vec3 position, const Quat& rotation) {
    auto* enemy = PoolV2::Spawn<Car_Enemy>(enemyType, {position, rotation});
    if (!enemy) return nullptr;
    NoteInLibrary(enemyType);
    AddEnemy(*enemy, false);
    if (enemyType == Pool::Enemy::enemy_01_01_minion) --_spawnedEnemies;
    return enemy;
}

void AliensFactory::ReScanEnemies() {
    Clear();
    for (Car_Enemy* car : Scenes::FindAll<Car_Enemy>()) AddEnemy(*car, false);
}

void AliensFactory::DoDecelerationByPerc(float factor) {
    for (Car_Enemy* enemy : GetAll()) enemy->DoDecelerationByPerc(factor);
}
void AliensFactory::OffAllEnemy() {
    for (Car_Enemy* enemy : GetAll()) enemy->Object().SetActive(false);
}
Car_Enemy* AliensFactory::GetEnemyWithCardKey() const {
    for (Car_Enemy* enemy : GetAll())
        if (enemy->Drop_CardKey_AfterDead) return enemy;
    return nullptr;
}

// Waves

const AliensFactory::Wave* AliensFactory::GetCurrentWave() const {
    return _wavesCounter >= 0 && _wavesCounter < int(_wavesInfo.size()) ? &_wavesInfo[size_t(_wavesCounter)] : nullptr;
}
SpawnEnemyPoint* AliensFactory::GetRandomSpawnPoint() const {
    return _gnrPoints.empty() ? nullptr : _gnrPoints[size_t(Random::Range(0, int(_gnrPoints.size())))].Get();
}
void AliensFactory::StartSpawnToNearPoint(Car_Enemy& enemy, Vec3 position) {
    SpawnEnemyPoint* nearest = nullptr;
    float best = 9999999;
    for (const auto& point : _gnrPoints) {
        const float distance = point ? Distance(point->GetTransform().Position(), position) : best;
        if (distance >= best) continue;
        best = distance;
        nearest = point.Get();
    }
    if (nearest) nearest->StartSpawn(enemy);
}
bool AliensFactory::SetToCurrentPoint(int index, Car_Enemy& enemy) {
    for (const auto& point : _gnrPoints) {
        if (!point || point->PointIndex != index) continue;
        point->StartSpawn(enemy);
        return true;
    }
    return false;
}
void AliensFactory::SetEndSpawnAllSpawnPoints() {
    for (const auto& point : _gnrPoints)
        if (point) point->EndSpawn();
}

void AliensFactory::SetEndGame() {
    StopALLgeneration = true;
    SetEndSpawnAllSpawnPoints();
}

Routine AliensFactory::SendWaves() {
    while (!Fight::IsGamePlay()) co_await NextFrame();
    for (SpawnEnemyPoint* point : Scenes::FindAll<SpawnEnemyPoint>()) _gnrPoints.push_back(point);
    if (const auto type = _model.configLevel ? _model.configLevel->LevelMission.BossType : Pool::Enemy::none; type != Pool::Enemy::none) {
        if (auto* boss = PoolV2::Get<Car_Enemy>(type)) {
            _car_EnemyBoss = boss;
            NoteInLibrary(type);
            AddEnemy(*boss, false);
            if (auto* point = GetRandomSpawnPoint()) point->StartSpawn(*boss);
            else boss->Object().SetActive(true);
        }
    }
    for (bool isFirst = true; !_wavesInfo.empty(); isFirst = false) {
        const Wave wave = *GetCurrentWave();
        for (float t = float(wave.SecToStartWave); t > 0 && (isFirst || Count() > 0); co_await NextFrame())
            if (Time::Delta() > 0) t -= 0.02f; // waits while the game is paused
        if (!GetIsCanGenerate()) co_return;
        for (int left = wave.EnemyCount; left > 0; --left) {
            co_await Seconds(wave.SecToNextCar_inWave);
            while (Count() >= _maxEnemyOnLevel && !StopALLgeneration) co_await Seconds(1);
            if (!GetIsCanGenerate()) {
                SetEndSpawnAllSpawnPoints();
                co_return;
            }
            Gnr(wave.PointIndex);
        }
        SetEndSpawnAllSpawnPoints();
        _wavesCounter = std::min(_wavesCounter + 1, int(_wavesInfo.size()) - 1);
        co_await NextFrame(); // or waves without enemies would loop forever within one frame
    }
}

const AliensFactory::Wave::Enemy* AliensFactory::Pick(const Wave& wave, int roll) {
    int before = 0;
    for (const auto& entry : wave.Enemies) {
        if (entry.Percent + before >= roll) return &entry;
        before += entry.Percent;
    }
    return nullptr;
}

void AliensFactory::Gnr(int pointIndex) {
    const Wave* wave = GetCurrentWave();
    if (!wave) return;
    int total = 0;
    for (const auto& entry : wave->Enemies) total += entry.Percent;
    const Wave::Enemy* picked = Pick(*wave, Random::Range(0, total));
    if (!picked) return;
    auto* enemy = PoolV2::Get<Car_Enemy>(picked->Type);
    if (!enemy) return;
    if (picked->Type != Pool::Enemy::enemy_00_01 && picked->Type != Pool::Enemy::enemy_00_02) NoteInLibrary(picked->Type);
    AddEnemy(*enemy, picked->IsHaveGun);
    if (_gnrPoints.empty()) {
        Log::Error("EnemyGenerator _gnrPoints = 0! Need ADD points on level!");
        return;
    }
    if (pointIndex == -1 && _player) StartSpawnToNearPoint(*enemy, _player->Position());
    else if (pointIndex >= -1 && (pointIndex <= 0 || !SetToCurrentPoint(pointIndex, *enemy)))
        if (auto* point = GetRandomSpawnPoint()) point->StartSpawn(*enemy);
}

void CivilFactory::InitCivils(const std::vector<Car_Civil*>& cars) {
    for (Car_Civil* car : cars) {
        car->Init();
        OnCreate(*car);
    }
}

Car_Player* PlayersFactory::Create(const ICarData& carData, Teams team) {
    const auto* row = CarsData::Instance().GetCarData(carData.CarId());
    SceneObject* object = row ? Templates::Make(row->Patch) : nullptr;
    auto* car = object ? object->Get<Car_Player>() : nullptr;
    if (!car) {
        Log::Error("Car {} has no model to drive", carData.CarId());
        return nullptr;
    }
    car->SetTeam(team);
    car->hasTurboSwitch = Game::Instance().CurrentTurbo == 1;
    const auto stat = [&](const std::vector<float>& curve, CarsUpgrades::Type type, float& value) {
        const auto& levels = carData.Upgrades().levels;
        const auto found = levels.find(type);
        if (!curve.empty()) value = curve[std::min(curve.size() - 1, size_t(found == levels.end() ? 0 : found->second))];
    };
    using Type = CarsUpgrades::Type;
    stat(row->HP, Type::HP, car->HP_StartPoints);
    stat(row->DamageEat, Type::DamageEat, car->EatDmgPerFrame);
    stat(row->Speed, Type::Speed, car->MaxSpeed);
    stat(row->Turbo, Type::Turbo, car->Turbo_ExpensePercentPerFrame);
    stat(row->Turn, Type::Turn, car->Turn_Speed);
    stat(row->StabilizeMultiplier, Type::Stabilize, car->StabilizeMultiplier);
    OnCreate(*car);
    return car;
}

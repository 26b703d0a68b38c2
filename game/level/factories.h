#pragma once

#include "game/actors/car_civil.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/data/config/levels.h"

#include <ranges>

class ICarData;

/// Keeps the actors of one family: those it made and those it was given, until they die.
template<class T> class AbstractActorsFactory : public Tracked {
public:
    Event<T&> onDead;    ///< it is no longer listed then
    Event<T&> onCreated; ///< it is listed then

    /// In the order in which they came. Those whose object was destroyed are skipped.
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        for (const auto& actor : _actors)
            if (actor) all.push_back(actor.Get());
        return all;
    }
    int Count() const { return int(_actors.size()); }
    void OnCreate(T& actor) {
        actor.onDead().Remove(*this); // pooled actors come again
        actor.onDead().Add(*this, [this, &actor](IActor&) { OnDead(actor); });
        _actors.push_back(&actor);
        onCreated(actor);
    }
    virtual void Clear() { _actors.clear(); }

protected:
    virtual void OnDead(T& actor) {
        actor.onDead().Remove(*this);
        const auto found = std::ranges::find_if(_actors, [&](const Ref<T>& each) { return each.Get() == &actor; });
        if (found != _actors.end()) _actors.erase(found);
        onDead(actor);
    }

private:
    std::vector<Ref<T>> _actors;
};

class SpawnEnemyPoint;

/// The enemies of a level, and the waves in which they come.
class AliensFactory : public AbstractActorsFactory<Car_Enemy> {
public:
    struct Model {
        int pack = 0, level = 0;
        const LevelsConfig::LevelsPack::LevelClass* configLevel = nullptr; ///< none: no waves
        bool isTutorialLevel = false;
        std::optional<int> most; ///< enemies that come; without end when there is none
    };
    using Wave = LevelsConfig::LevelsPack::LevelClass::Wave;

    /// Takes over the scene's enemies, then sends the waves once play has begun.
    void Init(Model model, Car_Player* player);
    /// The one way by which an enemy joins the level.
    void AddEnemy(Car_Enemy& enemy, bool isHaveGun);
    /// From the pool, at once. Null when there is no such kind.
    Car_Enemy* CreateEnemyByType(Pool::Enemy enemyType, Vec3 position, const Quat& rotation);
    void ReScanEnemies();

    void DoDecelerationByPerc(float share);
    void OffAllEnemy();
    Car_Enemy* GetBoss() const { return _car_EnemyBoss.Get(); }
    Car_Enemy* GetEnemyWithCardKey() const;
    int GetEnemyCount() const { return Count(); }

    const Wave* GetCurrentWave() const;
    bool GetIsCanGenerate() const { return !StopALLgeneration && (!_model.most || _spawnedEnemies < *_model.most); }
    /// Nobody comes any more, and the portals close.
    void SetEndGame();
    void StartSpawnToNearPoint(Car_Enemy& enemy, Vec3 position);
    bool SetToCurrentPoint(int index, Car_Enemy& enemy);
    SpawnEnemyPoint* GetRandomSpawnPoint() const;
    void SetEndSpawnAllSpawnPoints();
    void Gnr(int pointIndex);
    /// The entry that a roll hits.
    static const Wave::Enemy* Pick(const Wave& wave, int roll);

    bool StopALLgeneration = false;

private:
    Routine SendWaves();
    static void NoteInLibrary(Pool::Enemy type);

    Model _model;
    Ref<Car_Player> _player;
    std::vector<Wave> _wavesInfo;
    int _wavesCounter = 0, _maxEnemyOnLevel = 0, _spawnedEnemies = 0;
    Ref<Car_Enemy> _car_EnemyBoss;
    std::vector<Ref<SpawnEnemyPoint>> _gnrPoints;
};

class CivilFactory : public AbstractActorsFactory<Car_Civil> {
public:
    void InitCivils(const std::vector<Car_Civil*>& cars);
};

/// Cars of the player's class. They stay listed when they die, since they come back.
class PlayersFactory : public AbstractActorsFactory<Car_Player> {
public:
    /// With the stats that its upgrades give. Null, and a log line, for a car without a row or a template.
    Car_Player* Create(const ICarData& carData, Teams team);

protected:
    void OnDead(Car_Player& actor) override { onDead(actor); }
};

#pragma once

#include "game/actors/car_civil.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/data/config/levels.h"

#include <ranges>

class ICarData;

/// Base of the lists of a level's living actors, one list for each class of actor.
template<class T> class AbstractActorsFactory : public Tracked {
public:
    Event<T&> onDead;    ///< raised after the actor was removed from the list
    Event<T&> onCreated; ///< raised after the actor was added to the list

    /// Returns the listed actors, oldest first, without those whose object was destroyed.
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        for (const auto& actor : _actors)
            if (actor) all.push_back(actor.Get());
        return all;
    }
    int Count() const { return int(_actors.size()); }
    void OnCreate(T& actor) {
        actor.onDead().Remove(*this); // a pooled actor may still have this listener from its last use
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

/// The enemies of a level, and the waves in which they arrive.
class AliensFactory : public AbstractActorsFactory<Car_Enemy> {
public:
    struct Model {
        int pack = 0, level = 0;
        const LevelsConfig::LevelsPack::LevelClass* configLevel = nullptr; ///< null: no waves
        bool isTutorialLevel = false;
        std::optional<int> limit; ///< total number of enemies; empty: unlimited
    };
    using Wave = LevelsConfig::LevelsPack::LevelClass::Wave;

    /// Registers the enemies that are already in the scene, then sends the waves once play has begun.
    void Init(Model model, Car_Player* player);
    /// Registers an enemy and starts the AI that steers it. Call this for every enemy that `CreateEnemyByType` hasn't created.
    void AddEnemy(Car_Enemy& enemy, bool isHaveGun);
    /// Takes an enemy from the pool and puts it into play immediately. Returns null if there is no such kind.
    Car_Enemy* CreateEnemyByType(Pool::Enemy enemyType, Vec3 position, const Quat& rotation);
    void ReScanEnemies();

    void DoDecelerationByPerc(float factor);
    void OffAllEnemy();
    Car_Enemy* GetBoss() const { return _car_EnemyBoss.Get(); }
    Car_Enemy* GetEnemyWithCardKey() const;
    int GetEnemyCount() const { return Count(); }

    const Wave* GetCurrentWave() const;
    bool GetIsCanGenerate() const { return !StopALLgeneration && (!_model.limit || _spawnedEnemies < *_model.limit); }
    /// Keeps more enemies from arriving, and closes the portals.
    void SetEndGame();
    void StartSpawnToNearPoint(Car_Enemy& enemy, Vec3 position);
    bool SetToCurrentPoint(int index, Car_Enemy& enemy);
    SpawnEnemyPoint* GetRandomSpawnPoint() const;
    void SetEndSpawnAllSpawnPoints();
    void Gnr(int pointIndex);
    /// Picks one of the wave's enemies; their percentages are the weights. `roll` is a random number below the sum of all percentages.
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

/// All `Car_Player`s. They stay listed when they die, since they respawn.
class PlayersFactory : public AbstractActorsFactory<Car_Player> {
public:
    /// Creates a car with the stats of its upgrade levels. Returns null and logs an error if the car isn't in the table of cars, or
    /// has no template.
    Car_Player* Create(const ICarData& carData, Teams team);

protected:
    void OnDead(Car_Player& actor) override { onDead(actor); }
};

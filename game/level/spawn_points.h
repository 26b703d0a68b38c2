#pragma once

#include "engine/animation/animator.h"
#include "game/actors/car_enemy.h"
#include "game/foundation/inspector_map.h"

/// The player's starting position. An arena has one for each team, whose car also respawns there.
class PlayerStartPoint : public Component, public virtual ITransform {
public:
    Vec3 Position() const override { return GetTransform().Position(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    FIELDS_OF(Component)
};

class TeamsSpawnPoints : public Component {
public:
    struct Data {
        Ref<PlayerStartPoint> point;
        FIELDS(point)
    };
    std::vector<Data> PointsOf(Teams team) const;

    InspectorDictionary<Teams, std::vector<Data>> _teamsPoints;
    FIELDS_OF(Component, _teamsPoints)
};

/// A portal through which enemies arrive. The first enemy of a wave waits until the portal is open; after the last one it closes.
class SpawnEnemyPoint : public Component {
public:
    void StartSpawn(Car_Enemy& enemy);
    void EndSpawn();

    int PointIndex = 0;
    Ref<Animator> StartSpawn_Animator;
    Ref<Transform> SpawnPoint;
    FIELDS_OF(Component, PointIndex, StartSpawn_Animator, SpawnPoint)

private:
    Routine Open();
    Routine Close();
    void Release();
    void Show(bool on);

    Ref<Car_Enemy> _enemy;
    bool _active = false, _isOpening = false;
    RoutineHandle _endCorutine;
};

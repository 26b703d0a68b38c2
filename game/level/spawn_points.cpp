#include "game/level/spawn_points.h"

#include "engine/sound/sound.h"

COMPONENT(PlayerStartPoint)
COMPONENT(TeamsSpawnPoints)
COMPONENT(SpawnEnemyPoint)

std::vector<TeamsSpawnPoints::Data> TeamsSpawnPoints::PointsOf(Teams team) const {
    const auto* points = _teamsPoints.GetInspectorKeyValuePairByKey(team);
    return points ? points->_value : std::vector<Data>();
}

void SpawnEnemyPoint::Show(bool on) {
    if (StartSpawn_Animator && StartSpawn_Animator->IsRunning()) StartSpawn_Animator->SetBool("is_ON", on);
}
void SpawnEnemyPoint::Release() {
    if (_enemy) _enemy->Object().SetActive(true);
    _enemy = nullptr;
}

void SpawnEnemyPoint::StartSpawn(Car_Enemy& enemy) {
    Show(true);
    _endCorutine.Stop();
    Release();
    _enemy = &enemy;
    enemy.GetTransform().SetPose((SpawnPoint ? *SpawnPoint : GetTransform()).GetPose());
    enemy.SetOnGround(false);
    if (Body* body = enemy.Rigidbody()) {
        body->SetKinematic(true); // clears the velocity
        body->SetKinematic(false);
    }
    if (_active || _isOpening) Release();
    else Start(Open());
}
Routine SpawnEnemyPoint::Open() {
    Sound::PlayOnce("event:/Actors/Enemies/arrive", GetTransform().Position());
    _isOpening = true;
    co_await Seconds(1.5f);
    co_await Until([] { return Fight::IsGamePlay() || Fight::IsOver(); });
    _isOpening = false;
    if (Fight::IsOver()) co_return; // no enemies come out once the level is over
    _active = true;
    Release();
}
void SpawnEnemyPoint::EndSpawn() {
    _endCorutine.Stop();
    _endCorutine = Start(Close());
}
Routine SpawnEnemyPoint::Close() {
    while (_isOpening) co_await NextFrame(); // an enemy is waiting for the portal to open
    co_await Seconds(0.2f);
    Show(false);
    _active = false;
}

#include "game/data/config/enemies.h"

#include "engine/core/log.h"

EnemiesConfig::EnemyData* EnemiesConfig::GetEnemyByID(int id) {
    EnemyData* found = FindRow(enemiesData, [&](const EnemyData& enemy) { return enemy.id == id; });
    if (!found) Log::Error("EnemiesConfig wrong ID {}", id);
    return found;
}
EnemiesConfig::EnemyData* EnemiesConfig::GetEnemyByType(Pool::Enemy type) {
    return FindRow(enemiesData, [&](const EnemyData& enemy) { return enemy.type == type; });
}

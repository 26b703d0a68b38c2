#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"

#include <string>
#include <vector>

class EnemiesConfig : public NamedConfig<EnemiesConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Enemies_Config";

    struct EnemyData {
        std::string name, description; // text keys
        Pool::Enemy type{};
        std::string ico;
        int id = 0, bossIndex = 0;
        std::string boss_name_from_analitycs, pathToPrefab;
        FIELDS(name, description, type, ico, id, bossIndex, boss_name_from_analitycs, pathToPrefab)
    };
    EnemyData* GetEnemyByID(int id);
    EnemyData* GetEnemyByType(Pool::Enemy type);

    std::vector<EnemyData> enemiesData;
    FIELDS(enemiesData)
};

#include "game/data/level_title.h"

#include "engine/core/text.h"
#include "game/data/config/enemies.h"
#include "game/data/config/levels.h"
#include "game/data/config/missions.h"
#include "game/foundation/localization.h"

namespace {
auto* FindBoss(int pack, int level) {
    const auto* row = LevelsConfig::Instance().GetLevelInfo(pack, level);
    return row && row->IsBossLevel() ? EnemiesConfig::Instance().GetEnemyByType(row->LevelMission.BossType) : nullptr;
}
}

std::string LevelCaption(int pack, int level) {
    return Format("{} {}{}", Localizator::ByKey("LEVEL"), MissionsConfig::Instance().GetPackSimbol(pack), level);
}

std::string LevelTitle(int pack, int level) {
    if (pack == 0 && level == 0) return Localizator::ByKey("TUTORIAL");
    const auto* boss = FindBoss(pack, level);
    return boss ? Localizator::ByKey("BOSS LEVEL") + " " + Localizator::ByKey(boss->name) : LevelCaption(pack, level);
}

std::string ShortLevelTitle(int pack, int level) {
    const auto* boss = FindBoss(pack, level);
    return boss ? Format("{} {}", Localizator::ByKey("BOSS"), boss->bossIndex) : LevelTitle(pack, level);
}

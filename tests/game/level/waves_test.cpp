#include "game/level/spawn_points.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

TEST(Waves, APortalStaysOpenUntilTheLastEnemyHasCome) {
    Brawl brawl;
    auto& portal = brawl.Make<SpawnEnemyPoint>("level/portal");
    for (const char* time : {"first", "second"}) {
        SCOPED_TRACE(time);
        auto& enemy = brawl.Make<Car_Enemy>("enemies/enemy_01_01");
        enemy.Object().SetActive(false);
        portal.StartSpawn(enemy);
        portal.EndSpawn(); // a wave of one enemy
        brawl.Run(1.4f);
        EXPECT_FALSE(enemy.Object().IsActive());
        EXPECT_TRUE(portal.StartSpawn_Animator->GetBool("is_ON"));
        brawl.Run(0.5f);
        EXPECT_TRUE(enemy.Object().IsActive());
        EXPECT_FALSE(portal.StartSpawn_Animator->GetBool("is_ON"));
    }
}

#include "engine/core/workers.h"
#include "game/actors/car.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/level/test_level.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <malloc.h>

namespace {
/// Returns the bytes of heap memory in use, in small and in large blocks, as allocations may move from one kind to the other.
double HeapInUse() {
    const auto info = mallinfo2();
    return double(info.uordblks + info.hblkhd);
}
}

/// Players who play for hours see the same scenes again and again.
TEST(Memory, DoesntGrowFromRoundToRound) {
    constexpr int Rounds = 8, FirstThatCounts = 2; // models and templates are loaded in the rounds before
    constexpr double Growth = 20'000;              // bytes per round, for logs and lists that still grow
    StartedGame play;
    MarkStoryAsSeen();
    double before = 0, after = 0;
    for (int round = 0; round <= Rounds; ++round) {
        for (const char* scene : {"garage_v6", "1_1", "map_v3"}) {
            play.Open(scene);
            play.Run(2);
        }
        Workers::Finish();
        after = HeapInUse();
        if (round == FirstThatCounts) before = after;
    }
    EXPECT_LT(after - before, Growth * (Rounds - FirstThatCounts));
}

/// A fight creates and destroys hundreds of shots, bombs, fires and routines, so anything that they leak adds up.
TEST(Memory, DoesntGrowDuringALongFight) {
    Play play("Level_TEST");
    auto& level = *Scenes::FindFirst<TestLevel>();
    level.enemies = {Pool::Enemy::Car_Enemy_Alternator, Pool::Enemy::Car_Enemy_Ash, Pool::Enemy::Car_Enemy_Catapult_03, Pool::Enemy::enemy_01_02};
    play.CountDown();
    for (IActor* actor : Fight::GetActors())
        if (auto* car = dynamic_cast<Car*>(actor)) car->IsImmortal = true; // otherwise fewer and fewer cars would be left
    level.Equip({{EquipmentType::Bomb, 3, 2}, {EquipmentType::Turret, 3, 2}, {EquipmentType::Drone, 3, 2}, {EquipmentType::Ram, 3, 2}});
    play.Run(20);
    const auto medianOfAMinute = [&] {
        std::array<double, 60> seconds;
        for (double& inUse : seconds) {
            play.Run(1);
            inUse = HeapInUse();
        }
        std::ranges::sort(seconds);
        return seconds[30];
    };
    const double before = medianOfAMinute();
    play.Run(240); // pools grow only at first, leaks grow forever
    EXPECT_LT(medianOfAMinute() - before, 50'000) << "bytes";
}

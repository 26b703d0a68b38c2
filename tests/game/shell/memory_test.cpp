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
/// Bytes, in small pieces and in large ones, of which the heap holds now some and now others.
double InUse() {
    const auto info = mallinfo2();
    return double(info.uordblks + info.hblkhd);
}
}

/// Whoever plays for hours comes through the same scenes again and again.
TEST(Memory, StaysWhatItWasRoundAfterRound) {
    constexpr int Rounds = 8, FirstThatCounts = 2; // until then models and templates are read
    constexpr double Growth = 20'000;              // bytes a round: the log and lists find their size
    StartedGame play;
    TakeStoryAsSeen();
    double before = 0, after = 0;
    for (int round = 0; round <= Rounds; ++round) {
        for (const char* scene : {"garage_v6", "1_1", "map_v3"}) {
            play.Open(scene);
            play.Run(2);
        }
        Workers::Finish();
        after = InUse();
        if (round == FirstThatCounts) before = after;
    }
    EXPECT_LT(after - before, Growth * (Rounds - FirstThatCounts));
}

/// Shots, bombs, fires and their routines come and go by the hundred; what each left behind would add up.
TEST(Memory, StaysWhatItWasWhileAFightGoesOn) {
    Play play("Level_TEST");
    auto& level = *Scenes::FindFirst<TestLevel>();
    level.enemies = {Pool::Enemy::Car_Enemy_Alternator, Pool::Enemy::Car_Enemy_Ash, Pool::Enemy::Car_Enemy_Catapult_03, Pool::Enemy::enemy_01_02};
    play.CountDown();
    for (IActor* actor : Fight::GetActors())
        if (auto* car = dynamic_cast<Car*>(actor)) car->IsImmortal = true; // else they would be fewer and fewer
    level.Equip({{EquipmentType::Bomb, 3, 2}, {EquipmentType::Turret, 3, 2}, {EquipmentType::Drone, 3, 2}, {EquipmentType::Ram, 3, 2}});
    play.Run(20);
    const auto middleOfAMinute = [&] {
        std::array<double, 60> seconds;
        for (double& inUse : seconds) {
            play.Run(1);
            inUse = InUse();
        }
        std::ranges::sort(seconds);
        return seconds[30];
    };
    const double before = middleOfAMinute();
    play.Run(240); // pools grow at first, what is left behind for ever
    EXPECT_LT(middleOfAMinute() - before, 50'000) << "bytes";
}

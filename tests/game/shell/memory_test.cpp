#include "engine/core/workers.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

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

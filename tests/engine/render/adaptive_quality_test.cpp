#include "engine/render/adaptive_quality.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
/// A simulated computer. All times in seconds.
struct Machine {
    float cost;    // GPU time of a scene at full quality
    float screen;  // time between two frames of the display
    float rest;    // GPU time of the UI and the desktop
    bool hasClock; // the GPU has a working timer
};

void Play(AdaptiveQuality& quality, const Machine& machine, float seconds) {
    while (seconds > 0) {
        const float scene = machine.cost * quality.Scale() * quality.Scale() * (quality.IsAntiAliased() ? 1 : 0.8f),
                    frame = std::max(scene + machine.rest, machine.screen);
        quality.Judge(frame, frame, machine.hasClock ? scene : 0); // drawing takes the whole frame, as the driver waits for the display
        seconds -= frame;
    }
}
}

TEST(Effort, LowersQualityForASlowGpuButNotForASlowDisplay) {
    static constexpr struct {
        const char* what;
        Machine machine;
        bool isAntiAliased;
        float scale;
    } cases[] = {
        {"a fast GPU", {0.005f, 1 / 60.0f, 0, true}, true, 1},
        {"a slow display", {0.012f, 1 / 30.0f, 0, true}, true, 1},
        {"a hidden window", {0.012f, 1, 0, true}, true, 1},
        {"a GPU slightly too slow", {0.018f, 1 / 60.0f, 0, true}, false, 1},
        {"a GPU too slow because of the desktop", {0.0145f, 1 / 60.0f, 0.003f, true}, false, 1},
        {"a GPU much too slow", {0.025f, 1 / 60.0f, 0, true}, false, 0.85f},
        {"a GPU much too slow, without a timer", {0.025f, 1 / 60.0f, 0, false}, false, 0.85f},
    };
    for (const auto& [what, machine, isAntiAliased, scale] : cases) {
        AdaptiveQuality quality;
        Play(quality, machine, 30);
        EXPECT_EQ(quality.IsAntiAliased(), isAntiAliased) << what;
        EXPECT_EQ(quality.Scale(), scale) << what;
    }
}

TEST(Effort, RestoresQualitySoonAfterALoadPeak) {
    AdaptiveQuality quality;
    Play(quality, {0.03f, 1 / 60.0f, 0, true}, 60);
    EXPECT_LT(quality.Scale(), 1);
    Play(quality, {0.009f, 1 / 60.0f, 0, true}, 60);
    EXPECT_TRUE(quality.IsAntiAliased());
}

TEST(Effort, LowersOnlyHighResolutionsOnTheSlowestComputers) {
    AdaptiveQuality quality;
    Play(quality, {0.2f, 1 / 60.0f, 0, false}, 30);
    EXPECT_FLOAT_EQ(quality.Scale(0.9f), 0.45f);
    EXPECT_FLOAT_EQ(quality.Scale(0.75f), 0.45f);
    EXPECT_FLOAT_EQ(quality.Scale(0.55f), 0.33f);
}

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

/// Draws in software for some seconds. `load` is how many times longer everything takes because of other programs. Returns the number
/// of changes.
int PlayWithoutGpu(AdaptiveQuality& quality, float cost, float load, float seconds) {
    int changes = 0;
    while (seconds > 0) {
        const float scale = quality.Scale(0.75f), frame = std::max(load * cost * (0.4f + 1.6f * scale * scale), 1 / 60.0f);
        quality.Judge(frame, frame, 0);
        changes += quality.Scale(0.75f) != scale;
        seconds -= frame;
    }
    return changes;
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

TEST(Effort, LowersTheResolutionWithoutAGpu) {
    static constexpr struct {
        const char* what;
        float cost, scale;
    } cases[] = {
        {"a fast computer", 0.015f, 0.75f},
        {"a computer with time to spare", 0.037f, 0.525f},
        {"a computer at its limit", 0.043f, 0.4875f},
        {"a slow computer", 0.08f, 0.45f},
    };
    for (const auto& [what, cost, scale] : cases) {
        AdaptiveQuality quality(3, 35, true);
        PlayWithoutGpu(quality, cost, 1, 63);
        EXPECT_FLOAT_EQ(quality.Scale(0.75f), scale) << what;
    }
}

TEST(Effort, RecoversWithoutAGpuOnceOtherProgramsAreDone) {
    AdaptiveQuality quality(3, 35, true);
    for (int i = 0; i < 8; ++i) { // the computer gets busy whenever the quality has just been raised
        for (int j = 0; j < 200 && PlayWithoutGpu(quality, 0.025f, 1, 1) == 0; ++j) {}
        PlayWithoutGpu(quality, 0.025f, 4, 4);
    }
    PlayWithoutGpu(quality, 0.025f, 1, 40);
    EXPECT_GT(quality.Scale(0.75f), 0.5f);
}

TEST(Effort, HardlyFlickersWithoutAGpu) {
    for (float cost = 0.01f; cost < 0.1f; cost += 0.001f) {
        AdaptiveQuality quality(3, 35, true);
        PlayWithoutGpu(quality, cost, 1, 60);
        EXPECT_LE(PlayWithoutGpu(quality, cost, 1, 120), 6) << cost;
    }
}

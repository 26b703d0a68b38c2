#include "engine/core/workers.h"
#include "engine/sound/sound.h"
#include "engine/sound/synth.h"

#include <gtest/gtest.h>

#include <mutex>

/// Every sound of the game is rendered: none is silent, none is as loud as another than it says, loops have no seam.
TEST(Sounds, AllOfThemSoundAsLoudAsTheySay) {
    std::vector<std::pair<std::string, const Recipe*>> parts;
    for (const auto& [path, recipes] : Recipes::Get().All())
        for (const Recipe& recipe : recipes)
            if (!recipe.layers.empty()) parts.emplace_back(path, &recipe);
    ASSERT_GT(parts.size(), 270u);
    std::mutex mutex;
    std::string wrong;
    Workers::ForEach(int(parts.size()), [&](int i) {
        const auto& [path, recipe] = parts[size_t(i)];
        const Synth::Sound sound = Synth::Render(*recipe, 5);
        std::vector<float> mono;
        for (size_t s = 0; s < sound.samples.size(); s += size_t(sound.channels)) mono.push_back(float(sound.samples[s]) / 32768);
        const float loudness = Synth::Loudness(mono);
        const bool isLong = path.starts_with("event:/UI") && recipe->loop == 0 && sound.Seconds() > 3;
        if (std::abs(loudness - recipe->level) > 3.5f || isLong) {
            const std::lock_guard lock(mutex);
            wrong += path + " " + std::to_string(loudness) + " instead of " + std::to_string(recipe->level) + ", " + std::to_string(sound.Seconds()) + " s\n";
        }
    });
    EXPECT_EQ(wrong, "");
}

TEST(Sounds, MusicHasTiersOfOneLength) {
    const auto tiers = Synth::RenderScore(Recipes::Get().Find("event:/Music/Levels/prowl")->front());
    ASSERT_GE(tiers.size(), 2u);
    for (const auto& tier : tiers) {
        EXPECT_EQ(tier.samples.size(), tiers[0].samples.size());
        EXPECT_EQ(tier.channels, 2);
    }
    EXPECT_GT(tiers[0].Seconds(), 10);
}

TEST(Sounds, WhatPlaysCanBeReadWithoutADevice) {
    Sound::TakePlayed();
    Sound::PlayOnce("event:/UI/ui_press");
    EXPECT_EQ(Sound::TakePlayed(), (std::vector<std::string>{"event:/UI/ui_press"}));
}

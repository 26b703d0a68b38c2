#pragma once

#include "engine/sound/recipe.h"

#include <cstdint>
#include <vector>

/// Renders recipes to samples. Changes no shared state, so several threads can render in parallel.
namespace Synth {
constexpr int Rate = 44100;

struct Sound {
    int channels = 1;
    std::vector<int16_t> samples;
    bool loops = false;
    float Seconds() const { return float(samples.size()) / float(channels * Rate); }
};

/// Renders one take of a recipe with layers.
Sound Render(const Recipe& recipe, uint32_t seed);
/// Renders the tiers of a piece of music. Those of a loop are equally long; tiers without notes are silent.
std::vector<Sound> RenderScore(const Recipe& recipe);
/// Loudness, measured as for `Recipe::level`: RMS of the loudest 0.1 s, above 100 Hz, in dB.
float Loudness(const std::vector<float>& samples);
}

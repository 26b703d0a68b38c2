#pragma once

#include "engine/sound/recipe.h"

#include <cstdint>
#include <vector>

/// Turns recipes into sound. Uses nothing but its arguments, so several can be made at once.
namespace Synth {
constexpr int Rate = 44100;

struct Sound {
    int channels = 1;
    std::vector<int16_t> samples;
    bool loops = false;
    float Seconds() const { return float(samples.size()) / float(channels * Rate); }
};

/// One take of a part with layers.
Sound Render(const Recipe& recipe, uint32_t seed);
/// The tiers of a piece of music, of equal length; those without notes are silent.
std::vector<Sound> RenderScore(const Recipe& recipe);
/// The loudness that `level` means: RMS of the loudest 0.1 s, above 100 Hz, in dB.
float Loudness(const std::vector<float>& samples);
}

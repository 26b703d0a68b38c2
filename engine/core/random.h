#pragma once

#include <cstdint>

/// The game's one source of chance. The same seed gives the same game.
namespace Random {
void Seed(uint64_t seed);
/// A whole number from `min` up to, but without, `max`; `min` when the range is empty.
int Range(int min, int max);
/// Both ends can come out.
float Range(float min, float max);
/// 0 to 1, both ends included.
float Value();
}

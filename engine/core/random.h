#pragma once

#include <cstdint>

/// The game's random number generator. The same seed gives the same game.
namespace Random {
void Seed(uint64_t seed);
/// Random integer from `min` to `max` - 1; `min` if the range is empty.
int Range(int min, int max);
/// Random number from `min` to `max`, both included.
float Range(float min, float max);
/// Random number from 0 to 1, both included.
float Value();
}

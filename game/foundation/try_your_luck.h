#pragma once

#include "engine/core/random.h"

#include <cstddef>
#include <utility>
#include <vector>

/// Random decisions and draws.
namespace TryYourLuck {
/// Returns true with a probability of `chance` percent.
bool TrueOrNotTrue(float chance);

/// Turns weights into cumulative probabilities, the last one exactly 1. If all weights are 0, so are the probabilities.
std::vector<float> GenerateChances(const std::vector<float>& listOfItems);
/// Draws an index by cumulative probabilities; -1 only if all are 0.
int GetRandomIndex(const std::vector<float>& listOfItems);
/// Draws an index by weights.
int GetRandomItem(const std::vector<float>& listOfChances);

inline float Range01() { return Random::Value(); }

/// Shuffles the list in place, by swapping each element with a random one, and returns it.
template<class T> std::vector<T>& Shuffle(std::vector<T>& list) {
    if (list.size() < 2) return list;
    for (std::size_t i = 0; i < list.size(); ++i) std::swap(list[i], list[std::size_t(Random::Range(0, int(list.size())))]);
    return list;
}
}

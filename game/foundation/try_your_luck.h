#pragma once

#include "engine/core/random.h"

#include <cstddef>
#include <utility>
#include <vector>

/// Chance in its everyday forms.
namespace TryYourLuck {
/// True in `chance` per cent of the calls.
bool TrueOrNotTrue(float chance);

/// Weights as cumulative shares, the last one exactly 1; all 0 when there is no weight.
std::vector<float> GenerateChances(const std::vector<float>& listOfItems);
/// A position drawn by cumulative shares; -1 only when all are 0.
int GetRandomIndex(const std::vector<float>& listOfItems);
/// A position drawn by weights.
int GetRandomItem(const std::vector<float>& listOfChances);

inline float Range01() { return Random::Value(); }

/// Swaps each element with any other. Returns the same list.
template<class T> std::vector<T>& Shuffle(std::vector<T>& list) {
    if (list.size() < 2) return list;
    for (std::size_t i = 0; i < list.size(); ++i) std::swap(list[i], list[std::size_t(Random::Range(0, int(list.size())))]);
    return list;
}
}

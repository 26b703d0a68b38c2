#pragma once

#include "engine/core/log.h"
#include "engine/core/random.h"

#include <ranges>
#include <stdexcept>
#include <vector>

/// Common helpers for lists and other sequences.
namespace CustomExtensions {
template<std::ranges::range R> int Count(R&& items) { return int(std::ranges::distance(items)); }

/// Returns the index of the first element that equals `item`, or -1.
template<std::ranges::range R, class T> int IndexOf(R&& items, const T& item) {
    int index = 0;
    for (auto&& each : items) {
        if (each == item) return index;
        ++index;
    }
    return -1;
}

template<class T> const T& Random(const std::vector<T>& list) { return list.at(size_t(::Random::Range(0, int(list.size())))); }
template<class T> T Random(std::vector<T>&& list) { return Random(list); }
/// Returns a random element of a sequence that isn't a vector. Iterates it twice.
template<std::ranges::range R> std::ranges::range_value_t<R> Random(const R& items) {
    int left = ::Random::Range(0, Count(items));
    for (const auto& each : items)
        if (left-- == 0) return each;
    throw std::out_of_range("Random: there is nothing to choose from");
}

/// Draws `quanity` different elements. Returns fewer if `listExclusion` or duplicates leave too few; throws if `list` itself is too
/// short.
template<class T> std::vector<T> RandomUnique(const std::vector<T>& list, int quanity, const std::vector<T>& listExclusion = {}) {
    if (quanity > int(list.size())) throw std::invalid_argument("quantity > listUnique.Count");
    std::vector<T> left, drawn;
    for (const T& item : list)
        if (IndexOf(left, item) < 0 && IndexOf(listExclusion, item) < 0) left.push_back(item);
    while (int(drawn.size()) < quanity && !left.empty()) {
        const int index = ::Random::Range(0, int(left.size()));
        drawn.push_back(left[size_t(index)]);
        left.erase(left.begin() + index);
    }
    if (int(drawn.size()) < quanity) Log::Warning("Only {} of {} different elements could be drawn", drawn.size(), quanity);
    return drawn;
}
}

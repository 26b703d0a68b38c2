#pragma once

#include "engine/core/log.h"
#include "engine/core/random.h"

#include <ranges>
#include <stdexcept>
#include <vector>

/// What nearly everybody does with lists. Ranges may be any sequence; lists have positions.
namespace CustomExtensions {
template<std::ranges::range R> int Count(R&& items) { return int(std::ranges::distance(items)); }

/// The position of the first equal element, or -1.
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
/// Any other sequence is walked twice.
template<std::ranges::range R> std::ranges::range_value_t<R> Random(const R& items) {
    int left = ::Random::Range(0, Count(items));
    for (const auto& each : items)
        if (left-- == 0) return each;
    throw std::out_of_range("Random: there is nothing to choose from");
}

/// So many different elements, none of the excluded ones, in the order of drawing. When the list has too few different ones
/// the result is shorter.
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

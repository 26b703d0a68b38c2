#pragma once

#include "engine/core/random.h"

#include <algorithm>
#include <vector>

template<class T> struct ChanceElement {
    float chance; ///< a weight, not a percentage
    T element;
};

/// A weighted pick. Positions count in its own list, sorted by chance, largest first.
template<class T> class RandomizeByChancesGetter {
public:
    explicit RandomizeByChancesGetter(std::vector<ChanceElement<T>> elements) : _chanceElements(std::move(elements)) {
        std::ranges::stable_sort(_chanceElements, std::greater{}, &ChanceElement<T>::chance);
    }

    const T& GetRandomByChance(int& index) const {
        float remaining = 0;
        for (const auto& each : _chanceElements) remaining += each.chance;
        const float drawn = Random::Range(0.0f, remaining);
        for (index = 0; index < int(_chanceElements.size()); ++index) {
            remaining -= _chanceElements[size_t(index)].chance;
            if (drawn >= remaining) return _chanceElements[size_t(index)].element;
        }
        index = 0;
        return _chanceElements.at(0).element;
    }

private:
    std::vector<ChanceElement<T>> _chanceElements;
};

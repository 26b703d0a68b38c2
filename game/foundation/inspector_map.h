#pragma once

#include "engine/core/fields.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>
#include <vector>

template<class TKey, class TValue> struct InspectorKeyValuePair {
    TKey _key{};
    TValue _value{};

    FIELDS(_key, _value)
};

/// A small map, stored as a list of pairs. If a key occurs twice, the first pair is used. `operator[]` never adds a pair: it throws
/// for an unknown key.
template<class TKey, class TValue> class InspectorDictionary {
public:
    using Pair = InspectorKeyValuePair<TKey, TValue>;

    auto Keys() const { return std::views::transform(_keyValuePairs, &Pair::_key); }
    auto Values() const { return std::views::transform(_keyValuePairs, &Pair::_value); }

    Pair* GetInspectorKeyValuePairByKey(const TKey& key) {
        const auto found = std::ranges::find(_keyValuePairs, key, &Pair::_key);
        return found == _keyValuePairs.end() ? nullptr : &*found;
    }
    const Pair* GetInspectorKeyValuePairByKey(const TKey& key) const {
        return const_cast<InspectorDictionary*>(this)->GetInspectorKeyValuePairByKey(key);
    }
    TValue& operator[](const TKey& key) {
        if (Pair* pair = GetInspectorKeyValuePairByKey(key)) return pair->_value;
        throw std::out_of_range("the map has no such key");
    }
    const TValue& operator[](const TKey& key) const { return const_cast<InspectorDictionary&>(*this)[key]; }

    std::vector<Pair> _keyValuePairs;

    FIELDS(_keyValuePairs)
};

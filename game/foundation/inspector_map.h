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

/// A small map stored as a list of pairs. The first pair with a key counts; writing never adds one.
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

    /// The pairs as they are stored.
    std::vector<Pair> _keyValuePairs;

    FIELDS(_keyValuePairs)
};

/// The same for an enum, with one pair for each of its values once it was normalised.
template<NamedEnum TEnum, class TValue> class InspectorMap : public InspectorDictionary<TEnum, TValue> {
    using Base = InspectorDictionary<TEnum, TValue>;

public:
    int Count() const { return int(this->_keyValuePairs.size()); }
    bool ContainsKey(TEnum key) const { return this->GetInspectorKeyValuePairByKey(key) != nullptr; }
    bool TryGetValue(TEnum key, TValue& value) const {
        const auto* pair = this->GetInspectorKeyValuePairByKey(key);
        value = pair ? pair->_value : TValue{};
        return pair;
    }

    /// Adds a pair for each missing value of the enum, except -1, and drops doubles and unknown keys.
    void Normalize() {
        std::vector<TEnum> values = EnumValues<TEnum>();
        std::ranges::sort(values, {}, [](TEnum value) { return unsigned(value); });
        auto& pairs = this->_keyValuePairs;
        for (const TEnum value : values)
            if (int(value) != -1 && !ContainsKey(value)) pairs.push_back({value, {}});
        std::vector<TEnum> kept;
        std::erase_if(pairs, [&](const auto& pair) {
            if (!IsNamed(pair._key) || std::ranges::find(kept, pair._key) != kept.end()) return true;
            kept.push_back(pair._key);
            return false;
        });
    }

    FIELDS_OF(Base)
};

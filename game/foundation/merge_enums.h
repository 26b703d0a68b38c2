#pragma once

#include "game/foundation/multy_enums.h"

#include <memory>

/// The values of several enums in one list, so that a position in it stands for a value.
class MergeEnums {
public:
    /// MergeEnums({&EnumTableOf(Keys{}), &EnumTableOf(ResourcesType{})}); the enums must be known by name (ENUM_TYPE).
    explicit MergeEnums(const std::vector<const EnumTable*>& typesEnums);

    const std::vector<SerializedEnum>& EnumsValues() const { return _enumsValues; }
    /// What a person reads in their place: "Resources_Alloy".
    const std::vector<std::string>& StringEnumElems() const { return _stringEnumElems; }
    const SerializedEnum& GetEnumByIndex(int index) const { return _enumsValues.at(size_t(index)); }
    /// Without the words that only say that it is an enum.
    static std::string ModifyEnumName(std::string enumTypeName);

private:
    std::vector<SerializedEnum> _enumsValues;
    std::vector<std::string> _stringEnumElems;
};

/// A value by its position, and what belongs to it.
template<class T> struct EnumElementPair {
    std::shared_ptr<const MergeEnums> mergeEnums;
    T element{};
    int index = 0;

    const SerializedEnum& Current() const { return mergeEnums->GetEnumByIndex(index); }
};

template<class T> class ListEnumElementPair {
public:
    explicit ListEnumElementPair(MergeEnums mergeEnums) : _mergeEnums(std::make_shared<MergeEnums>(std::move(mergeEnums))) {}

    const std::vector<EnumElementPair<T>>& Elements() const { return _elements; }
    EnumElementPair<T>& Add(T element = {}) { return _elements.emplace_back(EnumElementPair<T>{_mergeEnums, std::move(element)}); }
    void RemoveAt(int index) {
        _elements.at(size_t(index));
        _elements.erase(_elements.begin() + index);
    }

private:
    std::shared_ptr<const MergeEnums> _mergeEnums;
    std::vector<EnumElementPair<T>> _elements;
};

class RewardsEnumTypes {
public:
    struct Reward {
        int indexOfEnumerableEnums = 0, quantity = 0, tier = 0, idEquipment = 0;
    };

    explicit RewardsEnumTypes(MergeEnums enumRewardTypes) : _mergeEnums(std::move(enumRewardTypes)) {}
    const std::vector<std::string>& StringEnumElems() const { return _mergeEnums.StringEnumElems(); }
    const SerializedEnum& GetEnumByIndexReward(int indexReward) const {
        return _mergeEnums.GetEnumByIndex(rewards.at(size_t(indexReward)).indexOfEnumerableEnums);
    }

    std::vector<Reward> rewards;

private:
    MergeEnums _mergeEnums;
};

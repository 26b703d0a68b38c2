#pragma once

#include "game/contracts/kinds.h"

#include <algorithm>
#include <span>

/// Whether what is there covers what is asked for. Both answer `GetResourceByType`.
namespace ResourcesChecker {
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& forCheck, ResourcesType resourcesType) {
    return atBase.GetResourceByType(resourcesType) >= forCheck.GetResourceByType(resourcesType);
}
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& forCheck, std::span<const ResourcesType> resourcesTypes) {
    return std::ranges::all_of(resourcesTypes, [&](ResourcesType type) { return IsEnough(atBase, forCheck, type); });
}
/// In everything that the price names.
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& price) {
    return IsEnough(atBase, price, std::span<const ResourcesType>(Price::ResourcesTypes));
}
}

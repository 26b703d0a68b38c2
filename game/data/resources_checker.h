#pragma once

#include "game/contracts/enum_forwards.h"

#include <algorithm>
#include <span>

/// Compares resources with a price. Both need a `GetResourceByType`.
namespace ResourcesChecker {
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& forCheck, ResourcesType resourcesType) {
    return atBase.GetResourceByType(resourcesType) >= forCheck.GetResourceByType(resourcesType);
}
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& forCheck, std::span<const ResourcesType> resourcesTypes) {
    return std::ranges::all_of(resourcesTypes, [&](ResourcesType type) { return IsEnough(atBase, forCheck, type); });
}
/// Checks every resource in the price.
template<class Base, class Price> bool IsEnough(const Base& atBase, const Price& price) {
    return IsEnough(atBase, price, std::span<const ResourcesType>(Price::ResourcesTypes));
}
}

#pragma once

#include "engine/core/enums.h"
#include "engine/core/log.h"
#include "engine/core/math.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/scene/scene_object.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>
#include <string>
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

template<std::ranges::range R, class T> bool TryGetFirst(R&& items, T& item) {
    for (auto&& each : items) {
        item = each;
        return true;
    }
    item = T{};
    return false;
}

template<class T> const T& Last(const std::vector<T>& list) { return list.at(list.size() - 1); }
template<class T> void RemoveLast(std::vector<T>& list) {
    if (list.empty()) throw std::out_of_range("RemoveLast: the list is empty");
    list.pop_back();
}

/// The elements at `startIndex` and after, read when walked.
template<class T> auto GetRange(const std::vector<T>& list, int startIndex, int count) {
    return std::views::iota(startIndex, startIndex + std::max(0, count)) |
           std::views::transform([&list](int index) -> const T& { return list.at(size_t(index)); });
}
template<class T> auto GetRange(const std::vector<T>&& list, int startIndex, int count) = delete; // it would be gone by then

template<class T> const T& Random(const std::vector<T>& list) { return list.at(size_t(::Random::Range(0, int(list.size())))); }
template<class T> T Random(std::vector<T>&& list) { return Random(list); }
/// Any other sequence is walked twice.
template<std::ranges::range R> std::ranges::range_value_t<R> Random(const R& items) {
    int left = ::Random::Range(0, Count(items));
    for (const auto& each : items)
        if (left-- == 0) return each;
    throw std::out_of_range("Random: there is nothing to choose from");
}

/// So many draws; an element may come again.
template<class T> std::vector<T> Random(const std::vector<T>& list, int quanity) {
    std::vector<T> drawn;
    for (int i = 0; i < quanity; ++i) drawn.push_back(Random(list));
    return drawn;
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

/// By name in any case of letters, or by number; throws when neither fits.
template<NamedEnum T> T ToEnum(std::string_view text) {
    for (const auto& member : EnumTableOf(T{}).Members())
        if (ToLower(member.name) == ToLower(Trim(text))) return T(member.value);
    if (const auto number = ParseInt(text)) return T(*number);
    throw std::invalid_argument("\"" + std::string(text) + "\" is no " + std::string(EnumTableOf(T{}).Name()));
}

inline void SetX(Transform& transform, float x) { transform.SetPosition({x, transform.Position().y, transform.Position().z}); }
inline void SetY(Transform& transform, float y) { transform.SetPosition({transform.Position().x, y, transform.Position().z}); }
inline void SetZ(Transform& transform, float z) { transform.SetPosition({transform.Position().x, transform.Position().y, z}); }

/// Stops the routine if there is one.
bool TryStopCorutine(RoutineHandle& routine);

/// Turned about `centerPoint`, counter-clockwise when y points up.
Vec2 RotatePoint(Vec2 pointToRotate, Vec2 centerPoint, double angleInDegrees);
}

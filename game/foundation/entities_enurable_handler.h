#pragma once

#include "game/contracts/actors.h"
#include "game/foundation/vector_helper.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <ranges>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

/// A lazy filter: each iteration reads the source again. If the source is a variable, the filter keeps a reference to it. A temporary
/// source is moved into the filter, so that filters can be chained.
template<class Source, class Test> class FilteredEntities {
public:
    FilteredEntities(Source&& source, Test test) : _source(std::forward<Source>(source)), _test(std::move(test)) {}

    template<class At, class End> class Iterator {
    public:
        using value_type = std::iter_value_t<At>;
        using difference_type = std::ptrdiff_t;

        Iterator(const Test& test, At at, End end) : _test(&test), _at(std::move(at)), _end(std::move(end)) { Skip(); }
        decltype(auto) operator*() const { return *_at; }
        Iterator& operator++() {
            ++_at;
            Skip();
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return !(_at != _end); }

    private:
        void Skip() {
            while (_at != _end && !(*_test)(*_at)) ++_at;
        }

        const Test* _test;
        At _at;
        End _end;
    };

    auto begin() const { return Iterator(_test, std::begin(_source), std::end(_source)); }
    std::default_sentinel_t end() const { return {}; }

private:
    Source _source; // a reference type if the source is an lvalue
    Test _test;
};

/// Filters with which weapons, traps and drivers choose their targets. Elements are pointers or `Ref`s to actors, bonuses or anything
/// else with a position. Start chains with FilterByValid, since the other filters don't check for null.
namespace EntitiesEnurableHandler {
template<class T> T* Target(T* entity) { return entity; }
template<class T> T* Target(const Ref<T>& entity) { return entity.Get(); }

template<class R, class Test> auto Filter(R&& entities, Test test) { return FilteredEntities<R, Test>(std::forward<R>(entities), std::move(test)); }

/// True if the target exists and is active and alive.
template<class E> bool IsValid(const E& target) {
    const auto* actor = Target(target);
    return actor && actor->IsActive() && !actor->IsDeath();
}

template<class R> auto FilterByValid(R&& entities, bool mustValid = true) {
    return Filter(std::forward<R>(entities), [mustValid](const auto& each) { return IsValid(each) == mustValid; });
}
// The filters below take a set of values to look for. If the set is a variable, they keep a reference to it and read it again at each
// iteration.
template<class Set, class T> bool Has(const Set& set, T value) { return std::ranges::find(set, value) != std::ranges::end(set); }
template<class R, class Set> auto FilterByTeams(R&& targets, Set&& teams) {
    return Filter(std::forward<R>(targets),
                  [teams = std::views::all(std::forward<Set>(teams))](const auto& each) { return Has(teams, Target(each)->Team()); });
}
template<class R, class Set> auto FilterByActorTypes(R&& entities, Set&& actorTypes) {
    return Filter(std::forward<R>(entities), [types = std::views::all(std::forward<Set>(actorTypes))](const auto& each) {
        return Has(types, Target(each)->CurrentActorType());
    });
}
template<class R, class Set> auto FilterWithoutActorTypes(R&& entities, Set&& actorTypes) {
    return Filter(std::forward<R>(entities), [types = std::views::all(std::forward<Set>(actorTypes))](const auto& each) {
        return !Has(types, Target(each)->CurrentActorType());
    });
}
/// Keeps the elements nearer than `maxDistance`.
template<class R> auto FilterByDist(R&& entities, Vec3 point, float maxDistance) {
    return Filter(std::forward<R>(entities),
                  [point, maxDistance](const auto& each) { return (Target(each)->Position() - point).SqrLength() < maxDistance * maxDistance; });
}
/// True if the direction to the entity is between the two angles, inclusive. Angles are degrees in the ground plane, 0 straight ahead.
template<class E> bool ExistInAngleByAxisXZ(const E& entity, const IReadOnlyTransform& transform, float minAngle, float maxAngle) {
    const float angle = VectorHelper::GetAngleByAxisXZ(transform, Target(entity)->Position());
    return minAngle <= angle && angle <= maxAngle;
}
template<class R> auto FilterByAngleByAxisXZ(R&& entities, const IReadOnlyTransform& transform, float minAngle, float maxAngle) {
    return Filter(std::forward<R>(entities),
                  [&transform, minAngle, maxAngle](const auto& each) { return ExistInAngleByAxisXZ(each, transform, minAngle, maxAngle); });
}
template<class R> auto FilterByAngleByAxisXZ(R&&, const IReadOnlyTransform&&, float, float) = delete; // the filter would keep a dangling reference
template<class R> auto FilterByIntersectsPhysicts(R&& entities, Bounds globalWorldBounds) {
    return Filter(std::forward<R>(entities), [box = globalWorldBounds](const auto& each) {
        const Bounds own = Target(each)->PhysicGlobalWorldBounds();
        return own.min.x <= box.max.x && own.max.x >= box.min.x && own.min.y <= box.max.y && own.max.y >= box.min.y && own.min.z <= box.max.z &&
               own.max.z >= box.min.z;
    });
}

/// Returns the element nearest to the point, or null.
template<class R> auto Nearest(R&& entities, Vec3 point) {
    decltype(Target(*std::begin(entities))) nearest = nullptr;
    float best = 0;
    for (auto&& each : entities) {
        const float distance = (Target(each)->Position() - point).SqrLength();
        if (nearest && distance >= best) continue;
        nearest = Target(each);
        best = distance;
    }
    return nearest;
}

/// Returns null if no element has that id.
template<class R> auto FindByInstanceId(R&& entities, int instanceId) -> decltype(Target(*std::begin(entities))) {
    for (auto&& each : entities)
        if (auto* target = Target(each); target && target->GetGameObjectInstanceID() == instanceId) return target;
    return nullptr;
}
}

namespace TeamsUtility {
/// Returns all teams except `team`. `Undefined` counts as a team, too.
std::span<const Teams> GetOpponentTeams(Teams team);
inline bool IsOpponent(Teams team, Teams team2) { return team != team2; }
}

namespace ActorsTypesUtility {
std::span<const ActorType> GetActorTypesBy(bool alien, bool civil, bool player);
}

#pragma once

#include "game/contracts/actors.h"
#include "game/contracts/layers.h"

#include <limits>

class Collider;

/// An object, other than an actor, that reacts to blasts and bullets, for example by breaking.
class IBlastable {
public:
    virtual ~IBlastable() = default;
    /// `team` is the attacker's.
    virtual void OnBlast(Vec3 from, Teams team) = 0;
};

/// Marks an object that no blast pushes.
class IImmovable {
public:
    virtual ~IImmovable() = default;
};

/// Returns the actor that a weapon hurts when it touches this collider: a living opponent in play, or anyone in the test room. Null
/// otherwise.
IActor* FindVictim(const Collider& collider, Teams team);

/// An explosion: pushes everything around, breaks what can break and hurts the opponents of `team`.
struct Blast {
    static constexpr uint32_t Everything = 1u << Layers::Player | 1u << Layers::Enemy | 1u << Layers::EnemyDeath | 1u << Layers::Object |
                                           1u << Layers::ObjectOff | 1u << Layers::Scraps | 1u << Layers::HollowObjs | 1u << Layers::HollowScraps |
                                           1u << Layers::DestObjs;

    Vec3 center;
    float radius = 5; ///< nothing beyond is affected
    float force = 5000;
    float pushRadius = 5; ///< distance at which the push has dropped to 0
    Teams team = Teams::Undefined;
    uint32_t layers = Everything;
    bool isSparingFriends = false; ///< false: friends are pushed, too, even the attacker's own car

    /// Calls `hurt` for each victim, after pushing it. Without `hurt`, no one takes damage.
    void GoOff(const std::function<void(IActor& victim)>& hurt = {}) const;
};

#pragma once

#include "game/contracts/actors.h"
#include "game/contracts/layers.h"

#include <limits>

class Collider;

/// What a blast does to things that are no actors. Whoever can be broken by one implements it.
class IBlastable {
public:
    virtual ~IBlastable() = default;
    /// `team` is whose blast it was.
    virtual void OnBlast(Vec3 from, Teams team) = 0;
};

/// No blast pushes it, however loose it lies.
class IImmovable {
public:
    virtual ~IImmovable() = default;
};

/// Whom a weapon hurts when it meets this: a living opponent on the field, in the test room whoever is there. Null for everything
/// else.
IActor* FindVictim(const Collider& collider, Teams team);

/// Something goes off: it pushes whatever is around, breaks what can break and hurts the opponents of its team.
struct Blast {
    static constexpr uint32_t Everything = 1u << Layers::Player | 1u << Layers::Enemy | 1u << Layers::EnemyDeath | 1u << Layers::Object |
                                           1u << Layers::ObjectOff | 1u << Layers::Scraps | 1u << Layers::HollowObjs | 1u << Layers::HollowScraps |
                                           1u << Layers::DestObjs;

    Vec3 center;
    float radius = 5; ///< of what it reaches
    float force = 5000;
    float pushRadius = 5; ///< where the force has fallen to nothing
    Teams team = Teams::Undefined;
    uint32_t layers = Everything;
    bool isSparingFriends = false; ///< else they are pushed, the dropper's own car as well

    /// `hurt` is told of each victim, who was pushed then. Without it nobody is hurt.
    void GoOff(const std::function<void(IActor& victim)>& hurt = {}) const;
};

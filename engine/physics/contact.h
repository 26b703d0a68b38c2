#pragma once

#include "engine/core/math.h"

#include <span>

class Collider;
class SceneObject;

/// Two touching solid colliders, from the point of view of one of them. Valid during the callback only.
struct Contact {
    Collider& collider; ///< the collider on the notified side
    Collider& otherCollider;
    SceneObject& other;           ///< object of the other collider's body, or its own object if it has no body
    Vec3 normal;                  ///< points toward the notified side
    std::span<const Vec3> points; ///< at most four, in world space
    Vec3 relativeVelocity;        ///< the other's velocity relative to the notified side, before the step
    float impulse = 0;            ///< how hard the step had to push the two apart: mass times speed
};

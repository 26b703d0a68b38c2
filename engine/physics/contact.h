#pragma once

#include "engine/core/math.h"

#include <span>

class Collider;
class SceneObject;

/// Two touching solid colliders, from the point of view of the object whose components are notified. Valid during the callback only.
struct Contact {
    Collider& collider; ///< belongs to the notified object
    Collider& otherCollider;
    SceneObject& other;           ///< object of the other collider's body, or its own object if it has no body
    Vec3 normal;                  ///< points toward `collider`
    std::span<const Vec3> points; ///< at most four, in world space
    Vec3 relativeVelocity;        ///< velocity of the other collider relative to `collider`, before the step
    float impulse = 0;            ///< how hard the step had to push the two apart: mass times speed
};

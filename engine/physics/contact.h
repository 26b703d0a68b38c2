#pragma once

#include "engine/core/math.h"

#include <span>

class Collider;
class SceneObject;

/// Two solid things that touch, as one of them sees it. Valid during the call.
struct Contact {
    Collider& collider; ///< the own one
    Collider& otherCollider;
    SceneObject& other;           ///< the other's body, or the object of its collider when it has none
    Vec3 normal;                  ///< towards the own side
    std::span<const Vec3> points; ///< at most four, in the world
    Vec3 relativeVelocity;        ///< of the other, as seen from here, before the step
    float impulse = 0;            ///< how hard the step had to push them apart: mass times speed
};

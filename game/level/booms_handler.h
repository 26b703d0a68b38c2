#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"

/// Where everything that blows up tells of it; the camera shakes.
namespace BoomsHandler {
struct Data {
    Vec3 position;
    float power;
};
Event<Data>& onBoom();
inline void OnBoom(Vec3 position, float power) { onBoom()({position, power}); }
}

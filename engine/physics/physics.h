#pragma once

#include "engine/core/math.h"

#include <array>
#include <cstdint>
#include <span>

class Collider;

struct RayHit {
    Collider* collider = nullptr;
    Vec3 point;
    Vec3 normal; ///< away from the surface
    float distance = 0;
};

/// Questions about the world, and its settings. Everything sees poses that were written in the same step, volumes included.
namespace Physics {
constexpr uint32_t AllLayers = ~0u;
template<class... Layers> constexpr uint32_t Mask(Layers... layers) { return (0u | ... | (1u << unsigned(layers))); }

/// The nearest hit. A ray passes what it starts in.
bool Raycast(Vec3 from, Vec3 direction, float distance, RayHit& hit, uint32_t layers = AllLayers, bool withVolumes = true);
/// All hits, nearest first, one a collider; returns how many were put into the buffer.
int RaycastAll(Vec3 from, Vec3 direction, float distance, std::span<RayHit> hits, uint32_t layers = AllLayers, bool withVolumes = true);
/// What a ball touches; returns how many were put into the buffer.
int OverlapSphere(Vec3 center, float radius, std::span<Collider*> found, uint32_t layers = AllLayers, bool withVolumes = true);

Vec3 Gravity();
void SetGravity(Vec3 gravity);

/// Whether two layers meet; the rest passes through. Starts with what `assets/config/layers.json` says.
bool Collide(int layer, int other);
void SetCollide(int layer, int other, bool collide);
}

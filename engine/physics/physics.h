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

/// Queries about the physics world, and its settings. Queries see every transform that was written before them, even in the same step.
namespace Physics {
constexpr uint32_t AllLayers = ~0u;
template<class... Layers> constexpr uint32_t Mask(Layers... layers) { return (0u | ... | (1u << unsigned(layers))); }

/// Finds the nearest hit. A ray ignores colliders that it starts in.
bool Raycast(Vec3 from, Vec3 direction, float distance, RayHit& hit, uint32_t layers = AllLayers, bool includeTriggers = true);
/// Finds all hits, nearest first, one per collider. Returns how many were written to `hits`.
int RaycastAll(Vec3 from, Vec3 direction, float distance, std::span<RayHit> hits, uint32_t layers = AllLayers, bool includeTriggers = true);
/// Finds the colliders that touch a sphere. Returns how many were written to `found`.
int OverlapSphere(Vec3 center, float radius, std::span<Collider*> found, uint32_t layers = AllLayers, bool includeTriggers = true);

Vec3 Gravity();
void SetGravity(Vec3 gravity);

/// Whether objects on two layers collide; otherwise they pass through each other. Initialized from `assets/config/layers.json`.
bool LayersCollide(int layer, int other);
void SetCollide(int layer, int other, bool collide);
}

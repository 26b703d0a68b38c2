#pragma once

#include "engine/core/math.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

/// A vertex of a solid shape. Colors are sRGB bytes, r first.
struct MeshVertex {
    Vec3 position;
    Vec3 normal;
    uint8_t color[4] = {255, 255, 255, 255};
    uint8_t occlusion = 255; ///< ambient occlusion; 255: none
    uint8_t gloss = 0;
    uint8_t glow = 0;
    uint8_t staysWhole = 0; ///< 255: isn't cut open, even if the mesh `isCutAway`
};

/// A vertex of the ground: the colors on both sides of the nearest border, such as a road's edge, and the signed distance to it.
/// `light` and `dark` are signed distances to the edges of lighter and darker patches.
struct GroundVertex {
    Vec3 position;
    Vec3 normal = Vec3::Up();
    uint8_t inside[4] = {255, 255, 255, 255};
    uint8_t outside[4] = {255, 255, 255, 255};
    float edge = 0;  ///< units to the border; positive: inside
    float light = 0; ///< positive in lighter patches
    float dark = 0;  ///< positive in darker patches
    uint8_t occlusion = 255;
    uint8_t patches = 255; ///< contrast of the lighter and darker patches
    uint8_t water[2] = {}; ///< 255 if there is water: [0] inside the border, [1] outside; ignored unless the mesh `hasWater`
};

/// Triangles in main memory, clockwise seen from outside (left-handed: y up, z forward). Shared, and never changed once built.
struct MeshData {
    MeshData() : id(++_lastId) {}
    MeshData(const MeshData& other)
        : vertices(other.vertices), ground(other.ground), indices(other.indices), bounds(other.bounds), hasWater(other.hasWater),
          isCutAway(other.isCutAway), shadowMesh(other.shadowMesh), id(++_lastId) {}
    MeshData& operator=(const MeshData&) = delete;

    std::vector<MeshVertex> vertices;
    std::vector<GroundVertex> ground; ///< used instead of `vertices` by ground meshes
    std::vector<uint32_t> indices;
    Bounds bounds;
    bool hasWater = false;                      ///< ground with animated water, which makes every pixel of the mesh slower
    bool isCutAway = false;                     ///< is cut open where it covers the camera's subject
    std::shared_ptr<const MeshData> shadowMesh; ///< simpler mesh for the shadow; null: the mesh itself
    const uint32_t id;                          ///< never reused, so the renderer can use it as a cache key
    const MeshData& ForShadow() const { return shadowMesh ? *shadowMesh : *this; }

private:
    static inline std::atomic<uint32_t> _lastId = 0;
};
using Mesh = std::shared_ptr<const MeshData>;

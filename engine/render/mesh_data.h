#pragma once

#include "engine/core/math.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

/// A corner of a solid shape. Colours are sRGB bytes, r first.
struct MeshVertex {
    Vec3 position;
    Vec3 normal;
    uint8_t color[4] = {255, 255, 255, 255};
    uint8_t occlusion = 255; ///< 255: open to the sky
    uint8_t gloss = 0;
    uint8_t glow = 0;
    uint8_t unused = 0;
};

/// A corner of the ground: two colours and the signed distance to the edge between them, and two more for patches.
struct GroundVertex {
    Vec3 position;
    Vec3 normal = Vec3::Up();
    uint8_t inside[4] = {255, 255, 255, 255};
    uint8_t outside[4] = {255, 255, 255, 255};
    float edge = 0;  ///< units; above 0 is inside
    float light = 0; ///< above 0: a lighter patch
    float dark = 0;  ///< above 0: a darker patch
    uint8_t occlusion = 255;
    uint8_t patches = 255; ///< how much they differ from the rest
    uint8_t water[2] = {}; ///< 255 where the inside, the outside is water; only a mesh that `hasWater` shows it
};

/// Triangles in main memory, clockwise seen from outside (as y up, z forward gives). Made once, shared, never changed.
struct MeshData {
    MeshData() : id(++_lastId) {}
    MeshData(const MeshData& other)
        : vertices(other.vertices), ground(other.ground), indices(other.indices), bounds(other.bounds), hasWater(other.hasWater),
          givesWay(other.givesWay), plain(other.plain), id(++_lastId) {}
    MeshData& operator=(const MeshData&) = delete;

    std::vector<MeshVertex> vertices;
    std::vector<GroundVertex> ground; ///< instead of `vertices` for a ground
    std::vector<uint32_t> indices;
    Bounds bounds;
    bool hasWater = false;                 ///< on a ground, where it moves: each pixel of the mesh costs more
    bool givesWay = false;                 ///< opens where it covers the camera's subject
    std::shared_ptr<const MeshData> plain; ///< throws its shadow, if there is one
    const uint32_t id;                     ///< never reused, so that the renderer can keep its copy by it
    const MeshData& ForShadow() const { return plain ? *plain : *this; }

private:
    static inline std::atomic<uint32_t> _lastId = 0;
};
using Mesh = std::shared_ptr<const MeshData>;

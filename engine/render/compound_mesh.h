#pragma once

#include "engine/render/shape.h"

#include <memory>
#include <span>
#include <vector>

// Meshes of objects that consist of several shapes, which hide and darken each other.

/// Makes one mesh of the shapes, without triangles that are never visible: those inside another shape and, if `isFixed`, those that
/// face down. Returns the shape of each vertex.
std::vector<int> BuildCompound(std::span<const Shape> shapes, const ShapeDetail& detail, bool isFixed, MeshData& mesh);
/// Adds a copy of a mesh, rotated and scaled about its origin.
void Append(MeshData& into, const MeshData& mesh, Vec3 position, const Quat& rotation, float scale, const Color& tint = {1, 1, 1});
/// Makes a simpler mesh for shadows, with sharp edges and as few vertices as possible. Leaves out shapes thinner than `thin`.
std::shared_ptr<MeshData> MakeShadowMesh(std::span<const Shape> shapes, float thin, float sides = 0.8f, bool isFixed = true);

struct OcclusionRule {
    float reach = 0.55f; ///< multiplies the distance at which shapes darken each other
    float strength = 1;
    bool hasGround = true; ///< the ground plane at height 0 darkens shapes, too
};
/// Computes the ambient occlusion of each vertex from the shapes near it. `shapeOf[i]` is the shape of vertex i.
void BakeOcclusion(MeshData& mesh, std::span<const Shape> shapes, std::span<const int> shapeOf, const OcclusionRule& rule);
/// Removes the vertices that flat areas of uniform color and occlusion don't need. The mesh looks the same.
void MergeFlat(MeshData& mesh);
/// Computes the mesh's bounds.
void Measure(MeshData& mesh);

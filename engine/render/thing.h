#pragma once

#include "engine/render/shape.h"

#include <memory>
#include <span>
#include <vector>

// A thing is built of several shapes, which hide and shade each other.

/// Makes one mesh of them, without the triangles that nobody can see: those inside another shape and, where a thing stays put, those
/// that face down. Returns the shape of each corner.
std::vector<int> BuildThing(std::span<const Shape> shapes, const ShapeDetail& detail, bool isFixed, MeshData& mesh);
/// Adds a copy of a mesh, turned and scaled around its own zero.
void Append(MeshData& into, const MeshData& mesh, Vec3 position, const Quat& rotation, float scale, const Color& tint = {1, 1, 1});
/// The same solids without rounded edges and corners between them: enough for a shadow. Thin ones throw none.
std::shared_ptr<MeshData> MakePlain(std::span<const Shape> shapes, float thin, float sides = 0.8f, bool isFixed = true);

struct OcclusionRule {
    float reach = 0.55f; ///< times the usual distances
    float strength = 1;
    bool hasGround = true; ///< the plane at height 0
};
/// Darkens the corners where other shapes are near. `own[i]` is the shape of corner i.
void BakeOcclusion(MeshData& mesh, std::span<const Shape> shapes, std::span<const int> own, const OcclusionRule& rule);
/// Leaves out the corners within flat areas of one colour and shade, where only others needed them. What it looks like stays the same.
void MergeFlat(MeshData& mesh);
/// Finds its bounds.
void Measure(MeshData& mesh);

#include "engine/render/compound_mesh.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <tuple>

namespace {
using Kind = Shape::Kind;

Shape Make(Kind kind, Vec3 size, float bevel = -1) {
    Shape shape;
    shape.kind = kind;
    shape.size = size;
    shape.bevel = bevel;
    return shape;
}

MeshData Build(const Shape& shape, float slanted = 0) {
    MeshData mesh;
    BuildShape(shape, {3, 0.45f, 0, slanted}, mesh);
    return mesh;
}

float Volume(const MeshData& mesh) {
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](size_t k) { return mesh.vertices[mesh.indices[i + k]].position; };
        volume += Dot(corner(0), Cross(corner(1), corner(2))) / 6; // the triangles' front sides are clockwise, in a left-handed space
    }
    return volume;
}

/// Counts the triangle edges that no other triangle shares.
int OpenEdges(const MeshData& mesh) {
    using Point = std::tuple<long, long, long>;
    const auto position = [&](uint32_t index) {
        const Vec3 p = mesh.vertices[index].position;
        return Point{std::lround(p.x * 2e4f), std::lround(p.y * 2e4f), std::lround(p.z * 2e4f)};
    };
    std::map<std::pair<Point, Point>, int> edges;
    for (size_t i = 0; i < mesh.indices.size(); i += 3)
        for (size_t k = 0; k < 3; ++k) {
            const Point a = position(mesh.indices[i + k]), b = position(mesh.indices[i + (k + 1) % 3]);
            if (a == b) continue;
            ++edges[{a, b}];
            --edges[{b, a}];
        }
    int open = 0;
    for (const auto& [edge, count] : edges) open += count > 0;
    return open;
}
}

TEST(Shapes, AreClosedFaceOutwardAndHaveTheGivenSize) {
    struct Case {
        const char* name;
        Shape shape;
        float volume; // without bevel
    };
    const Case cases[] = {
        {"box", Make(Kind::Box, {1, 2, 3}, 0.01f), 6},
        {"thin box", Make(Kind::Box, {3, 0.06f, 2}), 0.36f},
        {"wedge", Make(Kind::Wedge, {1, 1, 2}, 0.01f), 1.08f},
        {"cylinder", Make(Kind::Cylinder, {1, 2, 1}, 0.01f), Pi / 2},
        {"flat disc", Make(Kind::Cylinder, {2, 0.05f, 2}, 0.001f), Pi * 0.05f},
        {"oval cylinder", Make(Kind::Cylinder, {2, 1, 1}, 0.01f), Pi / 2},
        {"cone", Make(Kind::Cone, {1, 2, 1}, 0.005f), Pi / 6},
        {"arrowhead", Make(Kind::Cone, {1.04f, 1.36f, 0.46f}, 0.005f), Pi / 12 * 1.04f * 0.46f * 1.36f},
        {"egg", Make(Kind::Sphere, {1, 2, 3}), Pi},
        {"capsule", Make(Kind::Capsule, {1, 3, 1}), Pi / 2 + Pi / 6},
        {"rock", Make(Kind::Rock, {2, 1, 2}, 0.01f), 2.65f},
    };
    for (int i = 0; i < 2 * int(std::size(cases)); ++i) {
        const Case& each = cases[i / 2];
        const bool isSlanted = i % 2;
        SCOPED_TRACE(std::string(each.name) + (isSlanted ? ", slanted" : ""));
        const MeshData mesh = Build(each.shape, isSlanted ? 1.0f : 0.0f);
        EXPECT_EQ(OpenEdges(mesh), 0);
        EXPECT_NEAR(Volume(mesh) / each.volume, 1, 0.07f);
        Bounds bounds{mesh.vertices[0].position, mesh.vertices[0].position};
        for (const MeshVertex& vertex : mesh.vertices) bounds.Add(vertex.position);
        const Vec3 missing = each.shape.size - (bounds.max - bounds.min);
        EXPECT_LT(std::max({missing.x, missing.y, missing.z}), 0.06f);
        EXPECT_GT(std::min({missing.x, missing.y, missing.z}), -1e-4f);
        for (const MeshVertex& vertex : mesh.vertices) {
            EXPECT_NEAR(vertex.normal.Length(), 1, 1e-4f);
            EXPECT_LT(std::abs(each.shape.Distance(vertex.position)), 0.05f);
        }
    }
}

TEST(Shapes, FacesAreFlatUpToTheirBevel) {
    const MeshData box = Build(Make(Kind::Box, {2, 1, 2}, 0.1f));
    int straight = 0;
    for (const MeshVertex& vertex : box.vertices) {
        if (vertex.position.y < 0.5f - 1e-5f || std::abs(vertex.position.x) > 0.9f + 1e-5f || std::abs(vertex.position.z) > 0.9f + 1e-5f) continue;
        EXPECT_EQ(vertex.normal, Vec3(0, 1, 0));
        ++straight;
    }
    EXPECT_GE(straight, 16); // long faces have extra vertices for ambient occlusion
}

TEST(Shapes, UseTheirPositionAndRotation) {
    Shape shape = Make(Kind::Cone, {0.2f, 2, 0.2f}, 0.01f);
    shape.position = {5, 1, 0};
    shape.rotation = Quat::Euler(90, 0, 0); // the tip points forward
    const MeshData mesh = Build(shape);
    float tip = 0;
    for (const MeshVertex& vertex : mesh.vertices) tip = std::max(tip, vertex.position.z);
    EXPECT_NEAR(tip, 1, 1e-3f);
    EXPECT_LT(shape.Distance({5, 1, 0.9f}), 0.02f);
    EXPECT_GT(shape.Distance({5, 2, 0}), 0.8f);
}

TEST(Shapes, AreDarkenedByNearbyShapes) {
    Shape ball = Make(Kind::Sphere, {1, 1, 1}), roof = Make(Kind::Box, {3, 0.1f, 3}), lamp = Make(Kind::Sphere, {0.2f, 0.2f, 0.2f});
    ball.position = {0, 0.5f, 0};
    roof.position = {0, 1.1f, 0};
    lamp.position = {0, 0.1f, 0.8f};
    lamp.glow = 0.9f;
    const Shape shapes[] = {ball, roof, lamp};
    MeshData mesh;
    std::vector<int> own;
    for (int i = 0; i < 3; ++i) {
        BuildShape(shapes[i], {}, mesh);
        own.resize(mesh.vertices.size(), i);
    }
    BakeOcclusion(mesh, shapes, own, {});
    for (size_t i = 0; i < own.size(); ++i) {
        const MeshVertex& vertex = mesh.vertices[i];
        if (own[i] == 2) EXPECT_EQ(vertex.occlusion, 255);
        if (own[i] == 1 && vertex.normal.y > 0.9f) EXPECT_EQ(vertex.occlusion, 255);
        if (own[i] != 0) continue;
        if (std::abs(vertex.normal.y) > 0.95f) EXPECT_LT(vertex.occlusion, 110); // the ball's top and bottom, near roof or ground
        if (std::abs(vertex.normal.y) < 0.1f) EXPECT_GT(vertex.occlusion, 180);
    }
}

TEST(Shapes, MergingVerticesChangesNothingVisible) {
    for (const Kind kind : {Kind::Box, Kind::Cylinder}) {
        MeshData mesh = Build(Make(kind, {6, 2, 6}));
        const size_t corners = mesh.vertices.size();
        const float volume = Volume(mesh);
        MeshVertex& dark = *std::ranges::find_if(mesh.vertices, [](const MeshVertex& corner) {
            return corner.normal.y > 0.99f && std::hypot(corner.position.x, corner.position.z) < 1.5f;
        });
        dark.occlusion = 100;
        const Vec3 position = dark.position;
        MergeFlat(mesh);
        EXPECT_LT(mesh.vertices.size(), corners * 2 / 3);
        EXPECT_EQ(OpenEdges(mesh), 0);
        EXPECT_NEAR(Volume(mesh), volume, 1e-3f * volume);
        EXPECT_TRUE(std::ranges::any_of(mesh.vertices, [&](const MeshVertex& corner) {
            return corner.occlusion == 100 && corner.position == position;
        })) << "occlusion stays at its vertex";
    }
}

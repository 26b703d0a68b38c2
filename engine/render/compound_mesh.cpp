#include "engine/render/compound_mesh.h"

#include <algorithm>

namespace {
/// Removes triangles inside another shape and, if `isFixed`, those that face down.
void DropUnseen(MeshData& mesh, std::span<const Shape> shapes, std::vector<int>& shapeOf, bool isFixed) {
    std::vector<uint32_t> indices, newIndices(mesh.vertices.size(), ~0u);
    std::vector<MeshVertex> vertices;
    std::vector<int> newShapeOf;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const std::span triangle(&mesh.indices[i], 3);
        const auto at = [&](size_t k) { return mesh.vertices[triangle[k]].position; };
        if (isFixed && Cross(at(1) - at(0), at(2) - at(0)).Normalized().y < -0.7f) continue;
        const auto hides = [&](const Shape& shape) { // allowing for rounded edges
            const auto covers = [&](size_t k) {
                return Distance(at(k), shape.position) < shape.Reach() && shape.Distance(at(k)) < -0.42f * shape.Bevel();
            };
            return &shape != &shapes[size_t(shapeOf[triangle[0]])] && covers(0) && covers(1) && covers(2);
        };
        if (std::ranges::any_of(shapes, hides)) continue;
        for (const uint32_t vertex : triangle) {
            if (newIndices[vertex] == ~0u) {
                newIndices[vertex] = uint32_t(vertices.size());
                vertices.push_back(mesh.vertices[vertex]);
                newShapeOf.push_back(shapeOf[vertex]);
            }
            indices.push_back(newIndices[vertex]);
        }
    }
    mesh.vertices = std::move(vertices);
    mesh.indices = std::move(indices);
    shapeOf = std::move(newShapeOf);
}
}

std::vector<int> BuildCompound(std::span<const Shape> shapes, const ShapeDetail& detail, bool isFixed, MeshData& mesh) {
    std::vector<int> shapeOf;
    for (size_t i = 0; i < shapes.size(); ++i) {
        BuildShape(shapes[i], detail, mesh);
        shapeOf.resize(mesh.vertices.size(), int(i));
    }
    DropUnseen(mesh, shapes, shapeOf, isFixed);
    return shapeOf;
}

void Append(MeshData& into, const MeshData& mesh, Vec3 position, const Quat& rotation, float scale, const Color& tint) {
    const auto first = uint32_t(into.vertices.size());
    const float tints[] = {tint.r, tint.g, tint.b};
    for (MeshVertex vertex : mesh.vertices) {
        for (int i = 0; i < 3; ++i) vertex.color[i] = uint8_t(float(vertex.color[i]) * tints[i]);
        vertex.position = position + rotation * (vertex.position * scale);
        vertex.normal = rotation * vertex.normal;
        into.vertices.push_back(vertex);
    }
    for (const uint32_t index : mesh.indices) into.indices.push_back(first + index);
}

std::shared_ptr<MeshData> MakeShadowMesh(std::span<const Shape> shapes, float thin, float sides, bool isFixed) {
    auto mesh = std::make_shared<MeshData>();
    std::vector<int> shapeOf;
    for (size_t i = 0; i < shapes.size(); ++i) {
        Shape shape = shapes[i];
        if (std::min({shape.size.x, shape.size.y, shape.size.z}) <= thin) continue;
        if (shape.kind == Shape::Kind::Box) shape.size -= Vec3::One() * (0.6f * shape.Bevel()); // sharp edges make a box look larger
        BuildShape(shape, {sides, 99, 99}, *mesh);
        shapeOf.resize(mesh->vertices.size(), int(i));
    }
    DropUnseen(*mesh, shapes, shapeOf, isFixed);
    return mesh;
}

void BakeOcclusion(MeshData& mesh, std::span<const Shape> shapes, std::span<const int> shapeOf, const OcclusionRule& rule) {
    static constexpr float Steps[] = {0.06f, 0.14f, 0.28f, 0.5f, 0.85f}, Weights[] = {0.22f, 0.22f, 0.22f, 0.2f, 0.14f};
    std::vector<const Shape*> near;
    int nearOf = -1;
    for (size_t i = 0; i < shapeOf.size(); ++i) {
        MeshVertex& vertex = mesh.vertices[i];
        if (vertex.glow > 127) continue;
        if (shapeOf[i] != nearOf) { // runs once per shape, since the vertices of a shape are consecutive
            nearOf = shapeOf[i];
            near.clear();
            const Shape& self = shapes[size_t(nearOf)];
            for (const Shape& shape : shapes)
                if (&shape != &self && Distance(shape.position, self.position) < shape.Reach() + self.Reach() + Steps[4] * rule.reach)
                    near.push_back(&shape);
        }
        float missing = 0;
        for (int step = 0; step < 5; ++step) {
            const float d = Steps[step] * rule.reach;
            const Vec3 point = vertex.position + vertex.normal * d;
            float free = d;
            for (const Shape* shape : near) {
                if (Distance(point, shape->position) > shape->Reach() + free) continue;
                free = std::min(free, shape->Distance(point));
            }
            if (rule.hasGround) free = std::min(free, point.y);
            missing += Clamp01((d - free) / d) * Weights[step];
        }
        vertex.occlusion = uint8_t(std::lround(std::max(0.28f, 1 - missing * rule.strength) * 255));
    }
}

void Measure(MeshData& mesh) {
    const auto measure = [&](const auto& vertices) {
        if (vertices.empty()) return;
        mesh.bounds = {vertices.front().position, vertices.front().position};
        for (const auto& vertex : vertices) mesh.bounds.Add(vertex.position);
    };
    measure(mesh.vertices);
    measure(mesh.ground);
}

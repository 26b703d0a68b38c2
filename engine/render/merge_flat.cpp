#include "engine/render/compound_mesh.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

namespace {
bool LookAlike(const MeshVertex& a, const MeshVertex& b) {
    return (a.normal - b.normal).SqrLength() < 1e-6f && std::equal(std::begin(a.color), std::end(a.color), b.color) && a.gloss == b.gloss &&
           a.glow == b.glow && std::abs(a.occlusion - b.occlusion) <= 1;
}

class Merger {
public:
    explicit Merger(MeshData& mesh) : _mesh(mesh), _fans(mesh.vertices.size()) {
        for (uint32_t i = 0; i < mesh.indices.size(); ++i) _fans[mesh.indices[i]].push_back(i / 3);
    }

    /// Removes a vertex and closes the hole. Returns false if the vertex is needed.
    bool Drop(uint32_t vertex) {
        if (!FindRing(vertex)) return false;
        for (size_t start = 0; start < _ring.size(); ++start) {
            std::ranges::rotate(_ring, _ring.begin() + 1);
            if (!IsFanGood(_mesh.vertices[vertex].normal)) continue;
            Close(vertex);
            return true;
        }
        return false;
    }

    void Tidy() {
        std::vector<uint32_t> indices, newIndices(_mesh.vertices.size());
        std::vector<MeshVertex> vertices;
        for (size_t i = 0; i < _fans.size(); ++i) {
            newIndices[i] = uint32_t(vertices.size());
            if (!_fans[i].empty()) vertices.push_back(_mesh.vertices[i]);
        }
        for (size_t i = 0; i < _mesh.indices.size(); i += 3)
            if (_mesh.indices[i] != Gone)
                for (size_t k = i; k < i + 3; ++k) indices.push_back(newIndices[_mesh.indices[k]]);
        _mesh.vertices = std::move(vertices);
        _mesh.indices = std::move(indices);
    }

private:
    static constexpr uint32_t Gone = ~0u;
    static constexpr size_t Most = 12; // maximum number of triangles around a vertex

    /// Finds the neighbors of a vertex, in order. Returns false unless they surround it completely and have the same appearance.
    bool FindRing(uint32_t vertex) {
        const auto& fan = _fans[vertex];
        if (fan.size() < 3 || fan.size() > Most) return false;
        std::array<std::array<uint32_t, 2>, Most> sides;
        for (size_t i = 0; i < fan.size(); ++i) {
            const uint32_t* triangle = &_mesh.indices[fan[i] * 3];
            const int at = triangle[0] == vertex ? 0 : triangle[1] == vertex ? 1 : 2;
            sides[i] = {triangle[(at + 1) % 3], triangle[(at + 2) % 3]};
            if (!LookAlike(_mesh.vertices[vertex], _mesh.vertices[sides[i][0]])) return false;
        }
        _ring = {sides[0][0]};
        for (uint32_t next = sides[0][1]; next != _ring.front();) {
            const auto side = std::find_if(sides.begin(), sides.begin() + ptrdiff_t(fan.size()), [&](const auto& each) { return each[0] == next; });
            if (side == sides.begin() + ptrdiff_t(fan.size()) || _ring.size() == fan.size()) return false;
            _ring.push_back(next);
            next = (*side)[1];
        }
        return _ring.size() == fan.size();
    }

    /// Whether a triangle fan from the ring's first vertex can fill the hole.
    bool IsFanGood(Vec3 normal) const {
        const auto at = [this](size_t i) { return _mesh.vertices[_ring[i]].position; };
        for (size_t i = 1; i + 1 < _ring.size(); ++i) {
            const Vec3 a = at(i) - at(0), b = at(i + 1) - at(0);
            if (Dot(Cross(a, b), normal) < 0.02f * a.Length() * b.Length()) return false; // flipped, or too thin
        }
        return true;
    }

    void Close(uint32_t vertex) {
        const std::vector<uint32_t> fan = std::exchange(_fans[vertex], {});
        for (const uint32_t other : _ring)
            std::erase_if(_fans[other], [&](uint32_t triangle) { return std::ranges::find(fan, triangle) != fan.end(); });
        for (size_t i = 0; i < fan.size(); ++i) {
            uint32_t* triangle = &_mesh.indices[fan[i] * 3];
            if (i + 2 >= fan.size()) {
                triangle[0] = Gone;
                continue;
            }
            const uint32_t vertices[] = {_ring[0], _ring[i + 1], _ring[i + 2]};
            std::ranges::copy(vertices, triangle);
            for (const uint32_t each : vertices) _fans[each].push_back(fan[i]);
        }
    }

    MeshData& _mesh;
    std::vector<std::vector<uint32_t>> _fans; // the triangles at each vertex
    std::vector<uint32_t> _ring;
};
}

void MergeFlat(MeshData& mesh) {
    Merger merger(mesh);
    for (size_t dropped = 1; dropped > 0;) {
        dropped = 0;
        for (uint32_t vertex = 0; vertex < mesh.vertices.size(); ++vertex) dropped += merger.Drop(vertex);
        if (dropped < mesh.vertices.size() / 50) break; // the rest isn't worth another round
    }
    merger.Tidy();
}

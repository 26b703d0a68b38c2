#include "engine/render/shape.h"

#include <algorithm>
#include <array>

namespace {
constexpr float Diagonal = 0.70710678f;

/// Collects corners in the shape's own space.
class Builder {
public:
    Builder(const Shape& shape, MeshData& mesh) : _shape(shape), _mesh(mesh) {}

    uint32_t Corner(Vec3 position, Vec3 normal) {
        MeshVertex vertex;
        vertex.position = _shape.position + _shape.rotation * position;
        vertex.normal = (_shape.rotation * normal).Normalized();
        const float parts[] = {_shape.color.r, _shape.color.g, _shape.color.b, _shape.color.a};
        for (int i = 0; i < 4; ++i) vertex.color[i] = uint8_t(std::lround(Clamp01(parts[i]) * 255));
        vertex.gloss = uint8_t(std::lround(Clamp01(_shape.gloss) * 255));
        vertex.glow = uint8_t(std::lround(Clamp01(_shape.glow) * 255));
        _mesh.vertices.push_back(vertex);
        return uint32_t(_mesh.vertices.size() - 1);
    }

    /// Clockwise from outside, whatever the order given.
    void Triangle(uint32_t a, uint32_t b, uint32_t c) {
        const MeshVertex &va = _mesh.vertices[a], &vb = _mesh.vertices[b], &vc = _mesh.vertices[c];
        const Vec3 out = Cross(vb.position - va.position, vc.position - va.position);
        if (out.SqrLength() < 1e-14f) return;
        if (Dot(out, va.normal + vb.normal + vc.normal) < 0) std::swap(b, c);
        _mesh.indices.insert(_mesh.indices.end(), {a, b, c});
    }
    void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

private:
    const Shape& _shape;
    MeshData& _mesh;
};

/// A ring of a turned shape: its distance inside the outer radius, or a share of it, its height and its normal.
struct Ring {
    float share, inset, y, out, up;
};

void Turn(Builder& builder, std::span<const Ring> rings, Vec3 half, int sides) {
    uint32_t before = 0;
    bool beforeIsPoint = false;
    for (size_t r = 0; r < rings.size(); ++r) {
        const Ring& ring = rings[r];
        const float rx = half.x * ring.share - ring.inset, rz = half.z * ring.share - ring.inset;
        const bool isPoint = std::max(rx, rz) < 1e-4f;
        uint32_t first = 0;
        if (isPoint) {
            first = builder.Corner({0, ring.y, 0}, {0, ring.up, 0});
        } else {
            for (int i = 0; i < sides; ++i) {
                const float angle = 2 * Pi * float(i) / float(sides), c = std::cos(angle), s = std::sin(angle);
                const Vec3 out = Vec3{c * half.z, 0, s * half.x}.Normalized(); // of the ellipse
                const uint32_t corner =
                    builder.Corner({c * std::max(rx, 0.0f), ring.y, s * std::max(rz, 0.0f)}, out * ring.out + Vec3{0, ring.up, 0});
                if (i == 0) first = corner;
            }
        }
        if (r > 0)
            for (int i = 0; i < sides; ++i) {
                const uint32_t a = uint32_t(i), b = uint32_t((i + 1) % sides);
                if (isPoint && beforeIsPoint) break;
                if (isPoint) builder.Triangle(before + a, before + b, first);
                else if (beforeIsPoint) builder.Triangle(before, first + a, first + b);
                else builder.Quad(before + a, before + b, first + b, first + a);
            }
        before = first;
        beforeIsPoint = isPoint;
    }
}

/// Rings between two, so that no step is longer than allowed.
void AddBetween(std::vector<Ring>& rings, const Ring& to, float radius, float longest) {
    const Ring from = rings.back();
    const float way = std::hypot((to.share - from.share) * radius - (to.inset - from.inset), to.y - from.y);
    const int steps = std::max(1, int(std::ceil(way / longest)));
    for (int i = 1; i <= steps; ++i) {
        const float t = float(i) / float(steps);
        rings.push_back({from.share + (to.share - from.share) * t, from.inset + (to.inset - from.inset) * t, from.y + (to.y - from.y) * t,
                         from.out + (to.out - from.out) * t, from.up + (to.up - from.up) * t});
    }
}

/// Slopes along the edges of a box, and a triangle at each of its corners. `firsts` are the first corners of its sides.
void JoinSides(Builder& builder, const std::array<std::vector<float>, 3>& lines, const uint32_t (&firsts)[3][2]) {
    using Place = std::array<size_t, 3>; // along the three axes, as numbers of lines
    const auto on = [&](size_t axis, const Place& place) {
        const size_t u = (axis + 1) % 3, v = (axis + 2) % 3;
        return firsts[axis][place[axis] > 0] + uint32_t(place[v] * lines[u].size() + place[u]);
    };
    const auto end = [&](size_t axis, int side) { return side ? lines[axis].size() - 1 : 0; };
    for (size_t axis = 0; axis < 3; ++axis)
        for (const int corner : {0, 1, 2, 3}) {
            const size_t u = (axis + 1) % 3, v = (axis + 2) % 3;
            Place from{}, to{};
            from[u] = to[u] = end(u, corner & 1);
            from[v] = to[v] = end(v, corner >> 1);
            for (from[axis] = 0; (to[axis] = from[axis] + 1) < lines[axis].size(); ++from[axis])
                builder.Quad(on(u, from), on(u, to), on(v, to), on(v, from));
        }
    for (int corner = 0; corner < 8; ++corner) {
        const Place place{end(0, corner & 1), end(1, corner >> 1 & 1), end(2, corner >> 2)};
        builder.Triangle(on(0, place), on(1, place), on(2, place));
    }
}

void BuildBox(Builder& builder, const Shape& shape, const ShapeDetail& detail, bool isWedge) {
    const Vec3 half = shape.size * 0.5f;
    const bool isSharp = shape.Bevel() < detail.finest, isSlanted = !isSharp && shape.Bevel() < detail.slanted;
    const float b = isSharp ? 0 : shape.Bevel();
    // Along each axis: the edge's ring at 45 degrees, the inner edge, steps between, and the same on the other side. What is slanted
    // has no ring: its sides are joined by their inner edges.
    std::array<std::vector<float>, 3> lines;
    const float halves[] = {half.x, half.y, half.z};
    for (int axis = 0; axis < 3; ++axis) {
        const float inner = halves[axis] - b;
        const int steps = std::max(1, int(std::ceil(2 * inner / detail.longest)));
        if (!isSharp && !isSlanted) lines[size_t(axis)].push_back(-2);
        for (int i = 0; i <= steps; ++i) lines[size_t(axis)].push_back(-1 + 2 * float(i) / float(steps));
        if (!isSharp && !isSlanted) lines[size_t(axis)].push_back(2);
    }
    // A wedge is a box whose upper side slopes down to the front.
    const float thin = std::clamp(3 * b / std::max(shape.size.y, 1e-4f), 0.08f, 0.5f);
    const auto corner = [&](Vec3 position, Vec3 normal) {
        if (isWedge) {
            const float k = 1 + (thin - 1) * (position.z + half.z) / shape.size.z, dk = (thin - 1) / shape.size.z, y = position.y + half.y;
            normal = {normal.x, normal.y / k, normal.z - normal.y * y * dk / k};
            position.y = -half.y + y * k;
        }
        return builder.Corner(position, normal);
    };
    uint32_t firsts[3][2] = {};
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.0f, 1.0f}) {
            const auto u = size_t((axis + 1) % 3), v = size_t((axis + 2) % 3);
            const size_t columns = lines[u].size(), rows = lines[v].size();
            uint32_t& first = firsts[axis][side > 0];
            for (size_t j = 0; j < rows; ++j)
                for (size_t i = 0; i < columns; ++i) {
                    const float s = lines[u][i], t = lines[v][j];
                    float normal[3] = {}, position[3];
                    const float ou = std::abs(s) > 1.5f ? std::copysign(1.0f, s) : 0, ov = std::abs(t) > 1.5f ? std::copysign(1.0f, t) : 0;
                    normal[axis] = side;
                    normal[u] = ou;
                    normal[v] = ov;
                    const float length = std::sqrt(1 + ou * ou + ov * ov);
                    position[axis] = side * (halves[axis] - b) + b * normal[axis] / length;
                    position[u] = std::clamp(s, -1.0f, 1.0f) * (halves[u] - b) + b * ou / length;
                    position[v] = std::clamp(t, -1.0f, 1.0f) * (halves[v] - b) + b * ov / length;
                    const uint32_t made = corner({position[0], position[1], position[2]}, {normal[0], normal[1], normal[2]});
                    if (i == 0 && j == 0) first = made;
                }
            const auto at = [&](size_t i, size_t j) { return first + uint32_t(j * columns + i); };
            for (size_t j = 0; j + 1 < rows; ++j)
                for (size_t i = 0; i + 1 < columns; ++i) builder.Quad(at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1));
        }
    if (isSlanted) JoinSides(builder, lines, firsts);
}

void BuildSphere(Builder& builder, Vec3 half, int sides) {
    const int rows = std::max(4, sides / 2 + 1);
    uint32_t before = 0;
    for (int r = 0; r <= rows; ++r) {
        const float tilt = Pi * (float(r) / float(rows) - 0.5f), level = std::sin(tilt), round = std::cos(tilt);
        const bool isPoint = r == 0 || r == rows, beforeIsPoint = r == 1;
        uint32_t first = 0;
        for (int i = 0; i < (isPoint ? 1 : sides); ++i) {
            const float angle = 2 * Pi * float(i) / float(sides);
            const Vec3 unit = isPoint ? Vec3{0, level, 0} : Vec3{round * std::cos(angle), level, round * std::sin(angle)};
            const uint32_t corner = builder.Corner(unit * half, {unit.x / half.x, unit.y / half.y, unit.z / half.z});
            if (i == 0) first = corner;
        }
        if (r > 0)
            for (int i = 0; i < sides; ++i) {
                const uint32_t a = uint32_t(i), b = uint32_t((i + 1) % sides);
                if (isPoint) builder.Triangle(before + a, before + b, first);
                else if (beforeIsPoint) builder.Triangle(before, first + a, first + b);
                else builder.Quad(before + a, before + b, first + b, first + a);
            }
        before = first;
    }
}
}

float Shape::Bevel() const {
    const float smallest = std::min({size.x, size.y, size.z});
    return std::clamp(bevel < 0 ? std::min(0.18f * smallest, 0.06f) : bevel, 0.001f, 0.49f * smallest);
}

float Shape::Distance(Vec3 point) const {
    const Vec3 p = rotation.Inverse() * (point - position), half = size * 0.5f;
    const auto ellipsoid = [](Vec3 q, Vec3 r) {
        const float k0 = Vec3{q.x / r.x, q.y / r.y, q.z / r.z}.Length(), k1 = Vec3{q.x / (r.x * r.x), q.y / (r.y * r.y), q.z / (r.z * r.z)}.Length();
        return k1 > 1e-6f ? k0 * (k0 - 1) / k1 : -std::min({r.x, r.y, r.z});
    };
    // Round shapes with an oval foot are measured as if it were a circle, in the smaller scale.
    const float across = std::max(half.x, 1e-4f), round = std::hypot(p.x, p.z * across / std::max(half.z, 1e-4f)),
                squeeze = std::min(1.0f, half.z / across);
    switch (kind) {
    case Kind::Box:
    case Kind::Wedge: {
        float top = half.y;
        if (kind == Kind::Wedge) top = half.y * (1 - 0.9f * (std::clamp(p.z, -half.z, half.z) + half.z) / std::max(size.z, 1e-4f)) * 2 - half.y;
        const Vec3 q{std::abs(p.x) - half.x, std::max(p.y - top, -half.y - p.y), std::abs(p.z) - half.z};
        return Vec3{std::max(q.x, 0.0f), std::max(q.y, 0.0f), std::max(q.z, 0.0f)}.Length() + std::min(std::max({q.x, q.y, q.z}), 0.0f);
    }
    case Kind::Cylinder: {
        const float x = (round - across) * squeeze, y = std::abs(p.y) - half.y;
        return std::hypot(std::max(x, 0.0f), std::max(y, 0.0f)) + std::min(std::max(x, y), 0.0f);
    }
    case Kind::Cone: {
        const float slope = std::hypot(size.y, across), side = ((round - across) * size.y + (p.y + half.y) * across) / slope * squeeze;
        return std::max(side, -half.y - p.y);
    }
    case Kind::Sphere: return ellipsoid(p, {std::max(half.x, 1e-4f), std::max(half.y, 1e-4f), std::max(half.z, 1e-4f)});
    case Kind::Capsule: {
        const float cap = std::min(half.x, half.z), rest = std::max(half.y - cap, 0.0f);
        return (std::hypot(round, p.y - std::clamp(p.y, -rest, rest)) - across) * squeeze;
    }
    }
    return 1e9f;
}

void BuildShape(const Shape& shape, const ShapeDetail& detail, MeshData& mesh) {
    Builder builder(shape, mesh);
    const Vec3 half = shape.size * 0.5f;
    const float b = shape.Bevel(), k = b * (1 - Diagonal), radius = std::max(half.x, half.z);
    const auto sidesOf = [&](float r) { return int(std::lround((r < 3 ? 9 + 14 * r : 29.4f * std::sqrt(r)) * detail.sides)); }; // as round to the eye
    const int sides = std::max(5, sidesOf(radius));
    const bool isSharp = b < detail.finest, isRound = !isSharp && b >= detail.slanted;
    std::vector<Ring> rings;
    switch (shape.kind) {
    case Shape::Kind::Box: BuildBox(builder, shape, detail, false); break;
    case Shape::Kind::Wedge: BuildBox(builder, shape, detail, true); break;
    case Shape::Kind::Sphere: BuildSphere(builder, half, std::max(6, sidesOf(std::max(radius, half.y)))); break;
    case Shape::Kind::Cylinder:
        rings.push_back({0, 0, -half.y, 0, -1});
        AddBetween(rings, {1, isSharp ? 0 : b, -half.y, 0, -1}, radius, detail.longest);
        if (isRound) rings.push_back({1, k, -half.y + k, Diagonal, -Diagonal});
        rings.push_back({1, 0, -half.y + (isSharp ? 0 : b), 1, 0});
        AddBetween(rings, {1, 0, half.y - (isSharp ? 0 : b), 1, 0}, radius, detail.longest);
        if (isRound) rings.push_back({1, k, half.y - k, Diagonal, Diagonal});
        rings.push_back({1, isSharp ? 0 : b, half.y, 0, 1});
        AddBetween(rings, {0, 0, half.y, 0, 1}, radius, detail.longest);
        Turn(builder, rings, half, sides);
        break;
    case Shape::Kind::Cone: {
        // The tip is a small ball that the sides touch.
        const float narrow = std::min(half.x, half.z), tip = std::min(b, narrow * 0.45f);
        const float slope = std::hypot(shape.size.y, narrow), out = shape.size.y / slope, up = narrow / slope;
        const float ball = half.y - tip; // height of its middle
        rings.push_back({0, 0, -half.y, 0, -1});
        if (isSharp) {
            rings.push_back({1, 0, -half.y, 0, -1});
            rings.push_back({1, 0, -half.y, out, up});
            AddBetween(rings, {0, 0, half.y, out, up}, radius, detail.longest);
            Turn(builder, rings, half, sides);
            break;
        }
        AddBetween(rings, {1, b, -half.y, 0, -1}, radius, detail.longest);
        if (isRound) rings.push_back({1, k, -half.y + k, Diagonal, -Diagonal});
        rings.push_back({1, b * up * 0.5f, -half.y + b, out, up});
        const float last = tip * out / narrow;
        AddBetween(rings, {last, 0, ball + tip * up, out, up}, radius, detail.longest);
        const float start = std::atan2(up, out);
        for (int i = 1; i <= 2; ++i) {
            const float angle = start + (Pi / 2 - start) * float(i) / 3;
            rings.push_back({tip * std::cos(angle) / narrow, 0, ball + tip * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        rings.push_back({0, 0, half.y, 0, 1});
        Turn(builder, rings, half, sides);
        break;
    }
    case Shape::Kind::Capsule: {
        const float cap = std::min({half.x, half.z, half.y}), rest = half.y - cap;
        const int steps = isSharp ? 2 : 4;
        for (int i = 0; i <= steps; ++i) {
            const float angle = -Pi / 2 + Pi / 2 * float(i) / float(steps);
            rings.push_back({std::cos(angle), 0, -rest + cap * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        rings.front().share = 0;
        AddBetween(rings, {1, 0, rest, 1, 0}, radius, detail.longest);
        for (int i = 1; i <= steps; ++i) {
            const float angle = Pi / 2 * float(i) / float(steps);
            rings.push_back({i == steps ? 0 : std::cos(angle), 0, rest + cap * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        Turn(builder, rings, half, sides);
        break;
    }
    }
}

namespace {
/// Leaves out the triangles inside another shape and, where a thing stays put, those that face down.
void DropUnseen(MeshData& mesh, std::span<const Shape> shapes, std::vector<int>& own, bool isFixed) {
    std::vector<uint32_t> indices, moved(mesh.vertices.size(), ~0u);
    std::vector<MeshVertex> vertices;
    std::vector<int> owners;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const std::span corners(&mesh.indices[i], 3);
        const auto at = [&](size_t k) { return mesh.vertices[corners[k]].position; };
        if (isFixed && Cross(at(1) - at(0), at(2) - at(0)).Normalized().y < -0.7f) continue;
        const auto hides = [&](const Shape& shape) { // also with its edges rounded
            const auto covers = [&](size_t k) {
                return Distance(at(k), shape.position) < shape.Reach() && shape.Distance(at(k)) < -0.42f * shape.Bevel();
            };
            return &shape != &shapes[size_t(own[corners[0]])] && covers(0) && covers(1) && covers(2);
        };
        if (std::ranges::any_of(shapes, hides)) continue;
        for (const uint32_t corner : corners) {
            if (moved[corner] == ~0u) {
                moved[corner] = uint32_t(vertices.size());
                vertices.push_back(mesh.vertices[corner]);
                owners.push_back(own[corner]);
            }
            indices.push_back(moved[corner]);
        }
    }
    mesh.vertices = std::move(vertices);
    mesh.indices = std::move(indices);
    own = std::move(owners);
}
}

std::vector<int> BuildThing(std::span<const Shape> shapes, const ShapeDetail& detail, bool isFixed, MeshData& mesh) {
    std::vector<int> own;
    for (size_t i = 0; i < shapes.size(); ++i) {
        BuildShape(shapes[i], detail, mesh);
        own.resize(mesh.vertices.size(), int(i));
    }
    DropUnseen(mesh, shapes, own, isFixed);
    return own;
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

std::shared_ptr<MeshData> MakePlain(std::span<const Shape> shapes, float thin, float sides, bool isFixed) {
    auto mesh = std::make_shared<MeshData>();
    std::vector<int> own;
    for (size_t i = 0; i < shapes.size(); ++i) {
        Shape shape = shapes[i];
        if (std::min({shape.size.x, shape.size.y, shape.size.z}) <= thin) continue;
        if (shape.kind == Shape::Kind::Box) shape.size -= Vec3::One() * (0.6f * shape.Bevel()); // as large as it seems with round edges
        BuildShape(shape, {sides, 99, 99}, *mesh);
        own.resize(mesh->vertices.size(), int(i));
    }
    DropUnseen(*mesh, shapes, own, isFixed);
    return mesh;
}

void BakeOcclusion(MeshData& mesh, std::span<const Shape> shapes, std::span<const int> own, const OcclusionRule& rule) {
    static constexpr float Steps[] = {0.06f, 0.14f, 0.28f, 0.5f, 0.85f}, Weights[] = {0.22f, 0.22f, 0.22f, 0.2f, 0.14f};
    std::vector<const Shape*> near;
    int nearOf = -1;
    for (size_t i = 0; i < own.size(); ++i) {
        MeshVertex& vertex = mesh.vertices[i];
        if (vertex.glow > 127) continue;
        if (own[i] != nearOf) { // corners of one shape follow each other
            nearOf = own[i];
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

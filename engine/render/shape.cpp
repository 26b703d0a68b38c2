#include "engine/render/shape.h"

#include <algorithm>
#include <array>

namespace {
constexpr float Diagonal = 0.70710678f;

/// Adds vertices, given in the shape's local space, to a mesh.
class Builder {
public:
    Builder(const Shape& shape, MeshData& mesh) : _shape(shape), _mesh(mesh) {}

    uint32_t AddVertex(Vec3 position, Vec3 normal) {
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

    /// Adds a triangle. Its vertices can be given in any order: it is always clockwise as seen from outside.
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

/// A ring of a solid of revolution. Its radius is `fraction` of the solid's, minus `inset`; its normal has the components `out` and
/// `up`.
struct Ring {
    float fraction, inset, y, out, up;
};

void AddSolidOfRevolution(Builder& builder, std::span<const Ring> rings, Vec3 half, int sides) {
    uint32_t before = 0;
    bool beforeIsPoint = false;
    for (size_t r = 0; r < rings.size(); ++r) {
        const Ring& ring = rings[r];
        const float rx = half.x * ring.fraction - ring.inset, rz = half.z * ring.fraction - ring.inset;
        const bool isPoint = std::max(rx, rz) < 1e-4f;
        uint32_t first = 0;
        if (isPoint) {
            first = builder.AddVertex({0, ring.y, 0}, {0, ring.up, 0});
        } else {
            for (int i = 0; i < sides; ++i) {
                const float angle = 2 * Pi * float(i) / float(sides), c = std::cos(angle), s = std::sin(angle);
                const Vec3 out = Vec3{c * half.z, 0, s * half.x}.Normalized(); // normal of the ellipse
                const uint32_t vertex =
                    builder.AddVertex({c * std::max(rx, 0.0f), ring.y, s * std::max(rz, 0.0f)}, out * ring.out + Vec3{0, ring.up, 0});
                if (i == 0) first = vertex;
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

/// The rings of a solid of revolution around the y axis, from bottom to top.
class Outline {
public:
    Outline(const Shape& shape, const ShapeDetail& detail)
        : _half(shape.size * 0.5f), _bevel(shape.Bevel()), _longest(detail.longest), _isSharp(_bevel < detail.finest),
          _isRound(!_isSharp && _bevel >= detail.slanted) {}

    std::span<const Ring> OfCylinder() {
        const float edge = _isSharp ? 0 : _bevel;
        AddFoot(edge);
        _rings.push_back({1, 0, -_half.y + edge, 1, 0});
        AddTo({1, 0, _half.y - edge, 1, 0});
        if (_isRound) _rings.push_back({1, Corner(), _half.y - Corner(), Diagonal, Diagonal});
        _rings.push_back({1, edge, _half.y, 0, 1});
        AddTo({0, 0, _half.y, 0, 1});
        return _rings;
    }

    /// The tip is a small sphere, tangent to the sides.
    std::span<const Ring> OfCone() {
        const float narrow = std::min(_half.x, _half.z), tip = std::min(_bevel, narrow * 0.45f), height = 2 * _half.y;
        const float slope = std::hypot(height, narrow), out = height / slope, up = narrow / slope;
        if (_isSharp) {
            _rings = {{0, 0, -_half.y, 0, -1}, {1, 0, -_half.y, 0, -1}, {1, 0, -_half.y, out, up}};
            AddTo({0, 0, _half.y, out, up});
            return _rings;
        }
        AddFoot(_bevel);
        _rings.push_back({1, _bevel * up * 0.5f, -_half.y + _bevel, out, up});
        const float tipCenter = _half.y - tip, start = std::atan2(up, out);
        AddTo({tip * out / narrow, 0, tipCenter + tip * up, out, up});
        for (int i = 1; i <= 2; ++i) {
            const float angle = start + (Pi / 2 - start) * float(i) / 3;
            _rings.push_back({tip * std::cos(angle) / narrow, 0, tipCenter + tip * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        _rings.push_back({0, 0, _half.y, 0, 1});
        return _rings;
    }

    std::span<const Ring> OfCapsule() {
        const float cap = std::min({_half.x, _half.z, _half.y}), rest = _half.y - cap;
        const int steps = _isSharp ? 2 : 4;
        for (int i = 0; i <= steps; ++i) {
            const float angle = -Pi / 2 + Pi / 2 * float(i) / float(steps);
            _rings.push_back({std::cos(angle), 0, -rest + cap * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        _rings.front().fraction = 0;
        AddTo({1, 0, rest, 1, 0});
        for (int i = 1; i <= steps; ++i) {
            const float angle = Pi / 2 * float(i) / float(steps);
            _rings.push_back({i == steps ? 0 : std::cos(angle), 0, rest + cap * std::sin(angle), std::cos(angle), std::sin(angle)});
        }
        return _rings;
    }

private:
    float Corner() const { return _bevel * (1 - Diagonal); }

    void AddFoot(float edge) {
        _rings.push_back({0, 0, -_half.y, 0, -1});
        AddTo({1, edge, -_half.y, 0, -1});
        if (_isRound) _rings.push_back({1, Corner(), -_half.y + Corner(), Diagonal, -Diagonal});
    }
    /// Adds a ring. If it is farther than `_longest` from the last one, also adds rings in between.
    void AddTo(const Ring& to) {
        const Ring from = _rings.back();
        const float radius = std::max(_half.x, _half.z);
        const float distance = std::hypot((to.fraction - from.fraction) * radius - (to.inset - from.inset), to.y - from.y);
        const int steps = std::max(1, int(std::ceil(distance / _longest)));
        for (int i = 1; i <= steps; ++i) {
            const float t = float(i) / float(steps);
            _rings.push_back({from.fraction + (to.fraction - from.fraction) * t, from.inset + (to.inset - from.inset) * t,
                              from.y + (to.y - from.y) * t, from.out + (to.out - from.out) * t, from.up + (to.up - from.up) * t});
        }
    }

    const Vec3 _half;
    const float _bevel, _longest;
    const bool _isSharp, _isRound;
    std::vector<Ring> _rings;
};

/// Adds the bevels along the edges of a box, and a triangle at each corner. `firsts` are the first vertices of its sides.
void JoinSides(Builder& builder, const std::array<std::vector<float>, 3>& lines, const uint32_t (&firsts)[3][2]) {
    using GridPoint = std::array<size_t, 3>; // indices into `lines`, one per axis
    const auto on = [&](size_t axis, const GridPoint& point) {
        const size_t u = (axis + 1) % 3, v = (axis + 2) % 3;
        return firsts[axis][point[axis] > 0] + uint32_t(point[v] * lines[u].size() + point[u]);
    };
    const auto end = [&](size_t axis, int side) { return side ? lines[axis].size() - 1 : 0; };
    for (size_t axis = 0; axis < 3; ++axis)
        for (const int corner : {0, 1, 2, 3}) {
            const size_t u = (axis + 1) % 3, v = (axis + 2) % 3;
            GridPoint from{}, to{};
            from[u] = to[u] = end(u, corner & 1);
            from[v] = to[v] = end(v, corner >> 1);
            for (from[axis] = 0; (to[axis] = from[axis] + 1) < lines[axis].size(); ++from[axis])
                builder.Quad(on(u, from), on(u, to), on(v, to), on(v, from));
        }
    for (int corner = 0; corner < 8; ++corner) {
        const GridPoint point{end(0, corner & 1), end(1, corner >> 1 & 1), end(2, corner >> 2)};
        builder.Triangle(on(0, point), on(1, point), on(2, point));
    }
}

void BuildBox(Builder& builder, const Shape& shape, const ShapeDetail& detail, bool isWedge) {
    const Vec3 half = shape.size * 0.5f;
    const bool isSharp = shape.Bevel() < detail.finest, isSlanted = !isSharp && shape.Bevel() < detail.slanted;
    const float b = isSharp ? 0 : shape.Bevel();
    // Positions of the grid lines along each axis: -1 and 1 are the edges of the flat side, -2 and 2 the middle of the rounded bevels
    // around it. Slanted bevels have no such line: `JoinSides` connects the flat sides directly.
    std::array<std::vector<float>, 3> lines;
    const float halfExtents[] = {half.x, half.y, half.z};
    for (int axis = 0; axis < 3; ++axis) {
        const float inner = halfExtents[axis] - b;
        const int steps = std::max(1, int(std::ceil(2 * inner / detail.longest)));
        if (!isSharp && !isSlanted) lines[size_t(axis)].push_back(-2);
        for (int i = 0; i <= steps; ++i) lines[size_t(axis)].push_back(-1 + 2 * float(i) / float(steps));
        if (!isSharp && !isSlanted) lines[size_t(axis)].push_back(2);
    }
    // A wedge is a box that slopes down to this fraction of its height at the front.
    const float thin = std::clamp(3 * b / std::max(shape.size.y, 1e-4f), 0.08f, 0.5f);
    const auto add = [&](Vec3 position, Vec3 normal) {
        if (isWedge) {
            const float k = 1 + (thin - 1) * (position.z + half.z) / shape.size.z, dk = (thin - 1) / shape.size.z, y = position.y + half.y;
            normal = {normal.x, normal.y / k, normal.z - normal.y * y * dk / k};
            position.y = -half.y + y * k;
        }
        return builder.AddVertex(position, normal);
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
                    position[axis] = side * (halfExtents[axis] - b) + b * normal[axis] / length;
                    position[u] = std::clamp(s, -1.0f, 1.0f) * (halfExtents[u] - b) + b * ou / length;
                    position[v] = std::clamp(t, -1.0f, 1.0f) * (halfExtents[v] - b) + b * ov / length;
                    const uint32_t made = add({position[0], position[1], position[2]}, {normal[0], normal[1], normal[2]});
                    if (i == 0 && j == 0) first = made;
                }
            const auto at = [&](size_t i, size_t j) { return first + uint32_t(j * columns + i); };
            for (size_t j = 0; j + 1 < rows; ++j)
                for (size_t i = 0; i + 1 < columns; ++i) builder.Quad(at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1));
        }
    if (isSlanted) JoinSides(builder, lines, firsts);
}

/// The base of a rock, as fractions of its half extents. All sides differ in length.
constexpr Vec3 Foot[] = {{1, 0, -0.2f}, {0.95f, 0, 0.6f}, {0.45f, 0, 1}, {-0.7f, 0, 0.9f}, {-1, 0, 0.4f}, {-0.85f, 0, -0.75f}, {0.1f, 0, -1}};

/// Returns how much a rock narrows toward the top, as a fraction of its half extents.
float Lean(Vec3 half) { return std::min(0.16f, 0.3f * half.y / std::min(half.x, half.z)); }

/// All sides are flat, with a single bevel along the upper edge.
void BuildRock(Builder& builder, Vec3 half, float bevel) {
    struct Level {
        float fraction, y;
    };
    const float narrow = std::min(half.x, half.z), lean = Lean(half), shoulder = half.y - bevel;
    std::vector<Level> levels = {{1, -half.y}, {1 - lean * (shoulder + half.y) / (2 * half.y), shoulder}};
    if (bevel > 0) levels.push_back({levels.back().fraction - std::min(bevel / narrow, 0.5f), half.y});
    constexpr size_t Sides = std::size(Foot);
    const auto at = [&](const Level& level, size_t side) {
        const Vec3 foot = Foot[side % Sides] * level.fraction;
        return Vec3{foot.x * half.x, level.y, foot.z * half.z};
    };
    for (size_t i = 0; i + 1 < levels.size(); ++i)
        for (size_t side = 0; side < Sides; ++side) {
            const Vec3 corners[] = {at(levels[i], side), at(levels[i], side + 1), at(levels[i + 1], side + 1), at(levels[i + 1], side)};
            const Vec3 normal = Cross(corners[2] - corners[0], corners[1] - corners[3]).Normalized();
            uint32_t made[4];
            std::ranges::transform(corners, made, [&](Vec3 corner) { return builder.AddVertex(corner, normal); });
            builder.Quad(made[0], made[1], made[2], made[3]);
        }
    for (const bool isTop : {false, true}) {
        uint32_t made[Sides];
        for (size_t side = 0; side < Sides; ++side)
            made[side] = builder.AddVertex(at(isTop ? levels.back() : levels.front(), side), {0, isTop ? 1.0f : -1.0f, 0});
        for (size_t side = 1; side + 1 < Sides; ++side) builder.Triangle(made[0], made[side], made[side + 1]);
    }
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
            const uint32_t vertex = builder.AddVertex(unit * half, {unit.x / half.x, unit.y / half.y, unit.z / half.z});
            if (i == 0) first = vertex;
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
    // An oval base is scaled along z into a circle. If that enlarges the shape, the distance is scaled down again, so that it is never
    // too large.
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
    case Kind::Rock: {
        const float inset = Lean(half) * std::min(half.x, half.z) * (p.y + half.y) / std::max(size.y, 1e-4f);
        float away = std::abs(p.y) - half.y;
        for (size_t i = 0; i < std::size(Foot); ++i) {
            const Vec3 from = Foot[i] * half, along = Foot[(i + 1) % std::size(Foot)] * half - from;
            away = std::max(away, Dot(Vec3{p.x - from.x, 0, p.z - from.z}, Vec3{along.z, 0, -along.x}.Normalized()) + inset);
        }
        return away;
    }
    case Kind::Capsule: {
        const float cap = std::min(half.x, half.z), rest = std::max(half.y - cap, 0.0f);
        return (std::hypot(round, p.y - std::clamp(p.y, -rest, rest)) - across) * squeeze;
    }
    }
    return 1e9f;
}

void BuildShape(const Shape& shape, const ShapeDetail& detail, MeshData& mesh) {
    Builder builder(shape, mesh);
    Outline outline(shape, detail);
    const Vec3 half = shape.size * 0.5f;
    const float radius = std::max(half.x, half.z);
    const auto sidesOf = [&](float r) {
        return int(std::lround((r < 3 ? 9 + 14 * r : 29.4f * std::sqrt(r)) * detail.sides));
    }; // this number of sides makes shapes of all sizes look equally round
    const int sides = std::max(5, sidesOf(radius));
    switch (shape.kind) {
    case Shape::Kind::Box: return BuildBox(builder, shape, detail, false);
    case Shape::Kind::Wedge: return BuildBox(builder, shape, detail, true);
    case Shape::Kind::Rock: return BuildRock(builder, half, shape.Bevel() < detail.finest ? 0 : shape.Bevel());
    case Shape::Kind::Sphere: return BuildSphere(builder, half, std::max(6, sidesOf(std::max(radius, half.y))));
    case Shape::Kind::Cylinder: return AddSolidOfRevolution(builder, outline.OfCylinder(), half, sides);
    case Shape::Kind::Cone: return AddSolidOfRevolution(builder, outline.OfCone(), half, sides);
    case Shape::Kind::Capsule: return AddSolidOfRevolution(builder, outline.OfCapsule(), half, sides);
    }
}

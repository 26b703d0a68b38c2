#include "engine/render/render_list.h"

#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/shadow_map.h"

#include <algorithm>
#include <utility>

namespace {
// Sort keys of instances, from the highest bit: static, outline, shadow, mesh, outside the view, index in `_unsorted`.
constexpr int MeshAt = 25, ShadowAt = 57, InkAt = 58, StaticAt = 59;
constexpr uint64_t Unseen = 1u << 24, Index = Unseen - 1;

/// Packs an outline color into one number, which the shader unpacks; 0: the environment's color.
float PackInk(const Color& ink) {
    if (ink.a <= 0) return 0;
    const auto byte = [](float part) { return int(std::lround(Clamp01(part) * 255)); };
    return float((byte(ink.r) << 16 | byte(ink.g) << 8 | byte(ink.b)) + 1);
}

void Put(Instance& instance, const Mat4& m) {
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) instance.rows[row * 4 + column] = m.m[column * 4 + row];
}

float LargestScale(const Mat4& m) {
    const auto square = [&](int i) { return m.m[i] * m.m[i] + m.m[i + 1] * m.m[i + 1] + m.m[i + 2] * m.m[i + 2]; };
    return std::sqrt(std::max({square(0), square(4), square(8)}));
}
}

RenderList& RenderList::Get() {
    static RenderList& list = *new RenderList();
    return list;
}

void RenderList::Build(const Camera& camera) {
    _order.clear();
    _unsorted.clear();
    _unsortedMeshes.clear();
    _markOrder.clear();
    _unsortedMarks.clear();
    _ribbons.clear();

    SetView(camera);
    const uint32_t layers = camera.LayerMask();
    for (MeshRenderer* renderer : meshes)
        if (renderer->GetMesh() && layers >> renderer->Object().Layer() & 1) {
            const Mat4 transform = renderer->GetTransform().Matrix();
            const bool isStatic = _staticReach > 0 && renderer->castsShadow && !renderer->isMover && renderer->IsStaticAt(transform);
            Add(*renderer->GetMesh(), transform, renderer->material,
                {renderer->hasInk, renderer->castsShadow, renderer->isMover, renderer->isSeen, isStatic});
            if (_subjectTransform && !_isCovered && renderer->isMover && renderer->isSeen) _isCovered = MayCover(*renderer);
        }
    AddMarks(layers);
    for (const Contributor contributor : _contributors) contributor(*this, camera);
    Sort();
    AddSubject();
}

void RenderList::AddContributor(Contributor contributor) {
    if (std::ranges::find(_contributors, contributor) == _contributors.end()) _contributors.push_back(contributor);
}

void RenderList::SetView(const Camera& camera) {
    const Transform& transform = camera.GetTransform();
    _eye = transform.Position();
    _right = transform.Right();
    _up = transform.Up();
    _focus = camera.Target() ? camera.PointOnGround() : Atmosphere::Focus();
    _shadowReach = Atmosphere::Current().shadowWidth * 0.5f;
    _staticReach = camera.Target() ? 0 : Atmosphere::Current().shadowWidth * ShadowMap::Reach;
    _subjectTransform = camera.Subject();
    _isCovered = false;
    if (_subjectTransform) _towardsCamera = (_eye - _subjectTransform->Position()).Normalized();
    const Mat4 clip = camera.Projection() * camera.View();
    for (int plane = 0; plane < 6; ++plane) {
        const float sign = plane & 1 ? -1.0f : 1.0f;
        float length = 0;
        for (int i = 0; i < 4; ++i) _planes[plane][i] = clip.m[i * 4 + 3] + sign * clip.m[i * 4 + plane / 2];
        for (int i = 0; i < 3; ++i) length += _planes[plane][i] * _planes[plane][i];
        for (float& value : _planes[plane]) value /= std::sqrt(length);
    }
}

void RenderList::Add(const MeshData& mesh, const Mat4& m, const MeshMaterial& material, Role role) {
    auto [hasInk, castsShadow, isMover, isSeen, isStatic] = role;
    const Vec3 center = m.TransformPoint(mesh.bounds.Center());
    const float radius = mesh.bounds.Size().Length() * 0.5f * LargestScale(m);
    for (const auto& plane : _planes) isSeen &= plane[0] * center.x + plane[1] * center.y + plane[2] * center.z + plane[3] > -radius;
    // Objects outside the view may still cast a shadow into it.
    if (!isSeen && !(castsShadow && (center - _focus).Flat().Length() < (isStatic ? _staticReach : _shadowReach) + radius)) return;

    _order.push_back(uint64_t(isStatic) << StaticAt | uint64_t(hasInk) << InkAt | uint64_t(castsShadow) << ShadowAt | uint64_t(mesh.id) << MeshAt |
                     (isSeen ? 0 : Unseen) | _unsorted.size());
    _unsortedMeshes.push_back(&mesh);
    Instance& instance = _unsorted.emplace_back();
    Put(instance, m);
    const Color &tint = material.tint, &rim = material.rim;
    const auto& near = _planes[4];
    const float end = near[0] * center.x + near[1] * center.y + near[2] * center.z + near[3] + radius;
    const float rest[] = {tint.r,
                          tint.g,
                          tint.b,
                          tint.a,
                          rim.r * rim.a,
                          rim.g * rim.a,
                          rim.b * rim.a,
                          material.flash,
                          isMover ? 1.0f : 0.0f,
                          material.glow,
                          PackInk(material.ink),
                          end};
    std::copy(std::begin(rest), std::end(rest), instance.tint);
}

/// Returns whether an object may cover the center of the car that the camera follows. The car's own parts don't count.
bool RenderList::MayCover(const MeshRenderer& renderer) const {
    // Units from the car's center toward the camera. What is on this line before that point is behind the car's surface, so it can't
    // cover it.
    constexpr float Height = 1.2f;
    constexpr float Small = 0.75f; // half the diagonal, in units, of loot, debris and other objects that can't hide a car
    const Vec3 from = renderer.GetTransform().Position() - _subjectTransform->Position();
    if (from.Length() > 8) return false; // units; a cheap test before the exact one
    const Mat4 m = renderer.GetTransform().Matrix();
    const Bounds& bounds = renderer.GetMesh()->bounds;
    const Vec3 half = bounds.Size() * 0.5f, toCar = _subjectTransform->Position() - m.TransformPoint(bounds.Center());
    if (m.TransformDirection(half).Length() < Small) return false;
    // Intersects the line with the ellipsoid in the box, since most boxes have empty corners. Scaled by its axes, it's a unit sphere.
    float a = 0, b = 0, c = -1;
    for (const Vec3 axis : {Vec3{half.x, 0, 0}, Vec3{0, half.y, 0}, Vec3{0, 0, half.z}}) {
        const Vec3 radius = m.TransformDirection(axis);
        const float square = std::max(radius.SqrLength(), 1e-4f), start = Dot(toCar, radius) / square, step = Dot(_towardsCamera, radius) / square;
        a += step * step;
        b += start * step;
        c += start * start;
    }
    const float root = b * b - a * c;
    return root > 0 && std::sqrt(root) - b > Height * a && !renderer.GetTransform().IsChildOf(*_subjectTransform);
}

void RenderList::Add(const Mark& mark) {
    Vec3 center = mark.center, right = mark.right, up = mark.up;
    if (mark.shape == MarkShape::Halo) { // moved toward the camera, so that the halo doesn't intersect objects
        const float radius = right.Length();
        center += (_eye - center).Normalized() * (radius * 0.9f);
        right = _right * radius;
        up = _up * radius;
    }
    PutMark(center, right, up, mark.color, mark.adds, {float(mark.shape), mark.width}, mark.order);
}

void RenderList::AddGlyph(Vec3 center, Vec3 right, Vec3 up, const Color& color, const std::array<float, 4>& part, int order) {
    constexpr float GlyphShape = 9; // the shader's number for this shape
    PutMark(center, right, up, color, false, {GlyphShape, 0}, order);
    std::ranges::copy(part, _unsortedMarks.back().part);
}

void RenderList::PutMark(Vec3 center, Vec3 right, Vec3 up, const Color& color, bool adds, Vec2 shape, int order) {
    const float a = color.a;
    _markOrder.push_back(uint64_t(uint32_t(order) ^ 0x80000000u) << 32 | _unsortedMarks.size());
    _unsortedMarks.push_back({{center.x, center.y, center.z},
                              {right.x, right.y, right.z},
                              {up.x, up.y, up.z},
                              {color.r * a, color.g * a, color.b * a, adds ? 0 : a},
                              {shape.x, shape.y},
                              {}});
}

void RenderList::AddRibbon(std::span<const Vec3> points, float width, const Color& color, float length, bool adds, bool isFlat) {
    if (points.size() < 2) return;
    float distance = 0;
    RibbonVertex before[2];
    for (size_t i = points.size(); i-- > 0;) { // backward from the newest
        const Vec3 along = i + 1 < points.size() ? points[i + 1] - points[i] : points[i] - points[i - 1];
        if (i + 1 < points.size()) distance += along.Length();
        const Vec3 side = Cross(isFlat ? Vec3::Up() : _eye - points[i], along).Normalized() * (width / 2);
        const float left = length > 0 ? std::max(0.0f, 1 - distance / length) : 1, opacity = color.a * left;
        RibbonVertex now[2] = {{points[i] + side, {color.r * opacity, color.g * opacity, color.b * opacity, adds ? 0 : opacity}}, {}};
        now[1] = now[0];
        now[1].position = points[i] - side;
        if (i + 1 < points.size()) _ribbons.insert(_ribbons.end(), {before[0], now[0], before[1], before[1], now[0], now[1]});
        before[0] = now[0];
        before[1] = now[1];
        if (left <= 0) break;
    }
}

void RenderList::AddBeam(std::span<const Vec3> points, const LineRenderer& line) {
    constexpr std::pair<float, float> Across[] = {{-1, 0}, {-0.5f, 0.7f}, {0, 1}, {0.5f, 0.7f}, {1, 0}}; // position across the beam, and brightness
    RibbonVertex before[std::size(Across)], now[std::size(Across)];
    for (size_t i = 0; i < points.size() && points.size() > 1; ++i) {
        const Vec3 along = i > 0 ? points[i] - points[i - 1] : points[1] - points[0];
        const float width = Lerp(line.width, line.widthAtEnd, float(i) / float(points.size() - 1));
        const Vec3 side = Cross(_eye - points[i], along).Normalized() * (width / 2);
        for (size_t k = 0; k < std::size(Across); ++k) {
            const float a = line.color.a * Across[k].second * (i + 1 < points.size() ? 1 : line.lightAtEnd);
            now[k] = {points[i] + side * Across[k].first, {line.color.r * a, line.color.g * a, line.color.b * a, line.adds ? 0 : a}};
        }
        for (size_t k = 1; i > 0 && k < std::size(Across); ++k)
            _ribbons.insert(_ribbons.end(), {before[k - 1], now[k - 1], before[k], before[k], now[k - 1], now[k]});
        std::ranges::copy(now, before);
    }
}

void RenderList::AddMarks(uint32_t layers) {
    const auto isShown = [layers](const Component* component) { return (layers >> component->Object().Layer() & 1) != 0; };
    for (const GroundMark* mark : groundMarks)
        if (isShown(mark)) {
            const Quat rotation = mark->tilts ? mark->GetTransform().Rotation() : Quat();
            const Vec3 position = mark->GetTransform().Position() + rotation * Vec3{0, mark->height, 0};
            Add(Mark{mark->shape, position, rotation * Vec3{mark->radius, 0, 0}, rotation * Vec3{0, 0, mark->radius}, mark->color, mark->width,
                     mark->adds});
        }
    for (const Trail* trail : trails)
        if (isShown(trail)) AddTrail(*trail);
    for (const LineRenderer* line : lines) {
        if (!isShown(line)) continue;
        _points.clear();
        for (const Vec3 point : line->points) _points.push_back(line->GetTransform().TransformPoint(point));
        if (line->isLoop && !_points.empty()) _points.push_back(_points.front());
        if (line->isLight) AddBeam(_points, *line);
        else AddRibbon(_points, line->width, line->color, 0, line->adds, false);
    }
}

void RenderList::AddTrail(const Trail& trail) {
    Vec3 points[Trail::Capacity + 1];
    int start = 0;
    for (int i = 0; i <= trail._count; ++i) {
        const bool isNow = i == trail._count;
        if (!isNow) points[i] = trail._points[i].position;
        else if (trail.isEmitting) points[i] = trail.GetTransform().Position();
        if (!isNow && !trail._points[i].cut) continue;
        const int end = !isNow || trail.isEmitting ? i + 1 : i;
        AddRibbon(std::span(points + start, size_t(end - start)), trail.width, trail.color, trail.length, trail.adds, trail.isFlat);
        start = i + 1;
    }
}

void RenderList::Sort() {
    std::ranges::sort(_order);
    _instances.clear();
    _batches.clear();
    uint64_t last = ~uint64_t(0);
    for (const uint64_t key : _order) {
        const MeshData* mesh = _unsortedMeshes[key & Index];
        if (key >> MeshAt != last) {
            last = key >> MeshAt;
            _batches.push_back({mesh, int(_instances.size()), 0, 0, (key >> InkAt & 1) != 0, (key >> ShadowAt & 1) != 0, (key >> StaticAt & 1) != 0,
                                int(mesh->indices.size() / 3), mesh->ground.empty() ? int(mesh->ForShadow().indices.size() / 3) : 0, 1e9f});
        }
        Batch& batch = _batches.back();
        const Instance& instance = _instances.emplace_back(_unsorted[key & Index]);
        ++batch.count;
        if (key & Unseen) continue;
        ++batch.visibleCount;
        batch.sortDepth = std::min(batch.sortDepth, instance.misc[3]);
    }
    SortBatches();

    std::ranges::sort(_markOrder);
    _marks.clear();
    _marksBelow = 0;
    for (const uint64_t key : _markOrder) {
        if (key >> 32 <= 0x80000000u) ++_marksBelow; // marks of order 0 or less
        _marks.push_back(_unsortedMarks[key & 0xFFFFFFFFu]);
    }
}

void RenderList::AddSubject() {
    _subject.clear();
    if (!_subjectTransform || !_isCovered) return;
    constexpr float Reach = 4; // units between a car's center and its parts, at most; cheaper to test than `IsChildOf`
    _parts.clear();
    for (const MeshRenderer* renderer : meshes)
        if (renderer->GetMesh() && renderer->isMover && Distance(renderer->GetTransform().Position(), _subjectTransform->Position()) < Reach &&
            renderer->GetTransform().IsChildOf(*_subjectTransform))
            _parts.push_back(renderer);
    std::ranges::sort(_parts, {}, [](const MeshRenderer* part) { return part->GetMesh()->id; });
    for (const MeshRenderer* part : _parts) {
        const MeshData& mesh = *part->GetMesh();
        if (_subject.empty() || _subject.back().mesh != &mesh) _subject.push_back({.mesh = &mesh, .first = int(_instances.size())});
        ++_subject.back().visibleCount;
        Put(_instances.emplace_back(), part->GetTransform().Matrix());
    }
}

/// Sorts meshes front to back by their far ends, so that few pixels are shaded twice. By their near ends, a room or the ground would
/// come before everything in it. All ground meshes are drawn together, after everything on them.
void RenderList::SortBatches() {
    float ground = 0;
    for (const Batch& batch : _batches)
        if (!batch.mesh->ground.empty() && batch.visibleCount > 0) ground = std::max(ground, batch.sortDepth);
    for (Batch& batch : _batches)
        if (!batch.mesh->ground.empty()) batch.sortDepth = ground;
    std::ranges::sort(_batches, {}, [](const Batch& batch) { return std::pair(batch.sortDepth, batch.first); });
}

Renderer::Counts RenderList::Count(bool shadows, bool ink) const {
    Renderer::Counts counts;
    const auto draw = [&counts](int triangles, int instanceCount) {
        counts.drawCalls += instanceCount > 0;
        counts.triangles += triangles * instanceCount;
    };
    for (const Batch& batch : _batches) {
        counts.shapes += batch.visibleCount;
        draw(batch.triangles, batch.visibleCount);
        if (ink && batch.hasInk) draw(batch.triangles, batch.visibleCount);
        if (shadows && batch.castsShadow && batch.shadowTriangles > 0) draw(batch.shadowTriangles, batch.count);
    }
    counts.drawCalls += int(!_ribbons.empty()) + int(_marksBelow > 0) + int(_marksBelow < _marks.size());
    return counts;
}

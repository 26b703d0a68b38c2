#include "engine/render/render_list.h"

#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"

#include <algorithm>

COMPONENT(MeshRenderer)
COMPONENT(GroundMark)
COMPONENT(Trail)
COMPONENT(LineRenderer)

RenderList& RenderList::Get() {
    static RenderList& list = *new RenderList();
    return list;
}

// Who takes part

void MeshRenderer::SetMesh(Mesh mesh) { _mesh = std::move(mesh); }

void MeshRenderer::OnEnabled() {
    auto& all = RenderList::Get().meshes;
    _place = int(all.size());
    all.push_back(this);
}

void MeshRenderer::OnDisabled() {
    auto& all = RenderList::Get().meshes;
    all.back()->_place = _place;
    all[size_t(_place)] = all.back();
    all.pop_back();
    _place = -1;
}

bool MeshRenderer::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = look.tint;
    else if (property == AnimatedProperty::Fill) value = {look.flash, 0, 0, 0};
    else return false;
    return true;
}

bool MeshRenderer::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) look.tint = value;
    else if (property == AnimatedProperty::Fill) look.flash = value.r;
    else return false;
    return true;
}

void GroundMark::OnEnabled() { RenderList::Get().groundMarks.push_back(this); }
void GroundMark::OnDisabled() { std::erase(RenderList::Get().groundMarks, this); }

bool GroundMark::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = color;
    else if (property == AnimatedProperty::Opacity) value = {color.a, 0, 0, 0};
    else if (property == AnimatedProperty::Size) value = {radius, 0, 0, 0};
    else return false;
    return true;
}

bool GroundMark::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) color = value;
    else if (property == AnimatedProperty::Opacity) color.a = value.r;
    else if (property == AnimatedProperty::Size) radius = value.r;
    else return false;
    return true;
}

void Trail::OnEnabled() {
    _count = 0;
    RenderList::Get().trails.push_back(this);
}
void Trail::OnDisabled() { std::erase(RenderList::Get().trails, this); }

void Trail::OnLateFrame() {
    const Vec3 place = GetTransform().Position();
    if (_count > 0 && Distance(_points[_count - 1].position, place) < length / Capacity) return;
    if (!isEmitting && (_count == 0 || _points[_count - 1].cut)) return;
    if (_count == Capacity) std::copy(_points + 1, _points + _count--, _points);
    _points[_count++] = {place, !isEmitting};
}

void LineRenderer::OnEnabled() { RenderList::Get().lines.push_back(this); }
void LineRenderer::OnDisabled() { std::erase(RenderList::Get().lines, this); }

// One picture

void RenderList::Put(const MeshData* mesh, const Mat4& m, const MeshLook& look, bool hasInk, bool castsShadow, bool isMover) {
    const Vec3 center = m.TransformPoint(mesh->bounds.Center());
    const float scale = std::sqrt(std::max({m.m[0] * m.m[0] + m.m[1] * m.m[1] + m.m[2] * m.m[2], m.m[4] * m.m[4] + m.m[5] * m.m[5] + m.m[6] * m.m[6],
                                            m.m[8] * m.m[8] + m.m[9] * m.m[9] + m.m[10] * m.m[10]}));
    const float radius = mesh->bounds.Size().Length() * 0.5f * scale;
    bool inView = true;
    for (const auto& plane : _planes) inView &= plane[0] * center.x + plane[1] * center.y + plane[2] * center.z + plane[3] > -radius;
    // What stands outside may still throw its shadow into the picture.
    const bool inLight = castsShadow && (center - _focus).Flat().Length() < _shadowReach + radius;
    if (!inView && !inLight) return;
    _visible.push_back({mesh, (inView ? 4u : 0u) | (hasInk ? 2u : 0u) | (castsShadow ? 1u : 0u), uint32_t(_unsorted.size())});
    Instance& instance = _unsorted.emplace_back();
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) instance.rows[row * 4 + column] = m.m[column * 4 + row];
    const Color rim = look.rim;
    const float values[] = {look.tint.r, look.tint.g, look.tint.b, look.tint.a, rim.r * rim.a, rim.g * rim.a, rim.b * rim.a, look.flash, isMover ? 1.0f : 0.0f,
                            look.glow, 0, 0};
    std::copy(std::begin(values), std::end(values), instance.tint);
}

void RenderList::Add(const Mesh& mesh, const Mat4& place, const MeshLook& look, bool hasInk, bool isMover) {
    if (mesh) Put(mesh.get(), place, look, hasInk, false, isMover);
}

void RenderList::Add(const Mark& mark) {
    Vec3 center = mark.center, right = mark.right, up = mark.up;
    if (mark.shape == MarkShape::Halo) { // stands nearer to the eye, or it would cut into things
        const float radius = right.Length();
        center += (_eye - center).Normalized() * (radius * 0.9f);
        right = _right * radius;
        up = _up * radius;
    }
    const float a = mark.color.a;
    _markOrder.push_back({mark.order,
                          {{center.x, center.y, center.z},
                           {right.x, right.y, right.z},
                           {up.x, up.y, up.z},
                           {mark.color.r * a, mark.color.g * a, mark.color.b * a, mark.adds ? 0 : a},
                           {float(mark.shape), mark.width}}});
}

void RenderList::AddRibbon(std::span<const Vec3> points, float width, const Color& color, float length, bool adds, bool isFlat, Vec3 eye) {
    if (points.size() < 2) return;
    float way = 0;
    RibbonVertex before[2];
    for (size_t i = points.size(); i-- > 0;) { // from the newest back
        const Vec3 along = i + 1 < points.size() ? points[i + 1] - points[i] : points[i] - points[i - 1];
        if (i + 1 < points.size()) way += along.Length();
        const Vec3 side = Cross(isFlat ? Vec3::Up() : eye - points[i], along).Normalized() * (width / 2);
        const float left = length > 0 ? std::max(0.0f, 1 - way / length) : 1, opacity = color.a * left;
        RibbonVertex now[2] = {{points[i] + side, {color.r * opacity, color.g * opacity, color.b * opacity, adds ? 0 : opacity}}, {}};
        now[1] = now[0];
        now[1].position = points[i] - side;
        if (i + 1 < points.size()) _ribbons.insert(_ribbons.end(), {before[0], now[0], before[1], before[1], now[0], now[1]});
        before[0] = now[0];
        before[1] = now[1];
        if (left <= 0) break;
    }
}

void RenderList::Build(const Camera& camera) {
    _visible.clear();
    _unsorted.clear();
    _instances.clear();
    _batches.clear();
    _markOrder.clear();
    _marks.clear();
    _ribbons.clear();

    const Transform& transform = camera.GetTransform();
    _eye = transform.Position();
    _right = transform.Right();
    _up = transform.Up();
    _focus = Atmosphere::Focus();
    _shadowReach = Atmosphere::Current().shadowWidth * 0.5f;
    const Mat4 clip = camera.Projection() * camera.View();
    for (int plane = 0; plane < 6; ++plane) {
        const float sign = plane & 1 ? -1.0f : 1.0f;
        float length = 0;
        for (int i = 0; i < 4; ++i) _planes[plane][i] = clip.m[i * 4 + 3] + sign * clip.m[i * 4 + plane / 2];
        for (int i = 0; i < 3; ++i) length += _planes[plane][i] * _planes[plane][i];
        for (float& value : _planes[plane]) value /= std::sqrt(length);
    }

    const uint32_t layers = camera.LayerMask();
    for (const MeshRenderer* renderer : meshes) {
        if (!renderer->_mesh || !(layers >> renderer->Object().Layer() & 1)) continue;
        Put(renderer->_mesh.get(), renderer->GetTransform().Matrix(), renderer->look, renderer->hasInk, renderer->castsShadow, renderer->isMover);
    }
    for (const GroundMark* mark : groundMarks) {
        if (!(layers >> mark->Object().Layer() & 1)) continue;
        const Vec3 place = mark->GetTransform().Position() + Vec3{0, mark->height, 0};
        Add(Mark{mark->shape, place, {mark->radius, 0, 0}, {0, 0, mark->radius}, mark->color, mark->width, mark->adds, 0});
    }
    for (const Trail* trail : trails) {
        if (!(layers >> trail->Object().Layer() & 1)) continue;
        Vec3 points[Trail::Capacity + 1];
        int start = 0;
        for (int i = 0; i <= trail->_count; ++i) {
            if (i < trail->_count) points[i] = trail->_points[i].position;
            else if (trail->isEmitting) points[i] = trail->GetTransform().Position();
            const bool ends = i == trail->_count || trail->_points[i].cut;
            if (!ends) continue;
            const int end = i < trail->_count || trail->isEmitting ? i + 1 : i;
            AddRibbon(std::span(points + start, size_t(end - start)), trail->width, trail->color, trail->length, trail->adds, trail->isFlat, _eye);
            start = i + 1;
        }
    }
    for (const LineRenderer* line : lines) {
        if (!(layers >> line->Object().Layer() & 1)) continue;
        static std::vector<Vec3> points;
        points.clear();
        for (const Vec3 point : line->points) points.push_back(line->GetTransform().TransformPoint(point));
        if (line->isLoop && !points.empty()) points.push_back(points.front());
        AddRibbon(points, line->width, line->color, 0, line->adds, false, _eye);
    }
    for (const auto contributor : contributors) contributor(*this, camera);

    std::ranges::sort(_visible, [](const Visible& a, const Visible& b) {
        return a.flags != b.flags ? a.flags > b.flags : a.mesh != b.mesh ? a.mesh < b.mesh : a.index < b.index;
    });
    _instances.reserve(_visible.size());
    for (const Visible& visible : _visible) {
        if (_batches.empty() || _batches.back().mesh != visible.mesh || _batches.back().hasInk != bool(visible.flags & 2) ||
            _batches.back().castsShadow != bool(visible.flags & 1))
            _batches.push_back({visible.mesh, int(_instances.size()), 0, bool(visible.flags & 2), bool(visible.flags & 1)});
        ++_batches.back().count;
        _instances.push_back(_unsorted[visible.index]);
    }
    std::ranges::stable_sort(_markOrder, {}, [](const auto& mark) { return mark.first; });
    _marksBelow = size_t(std::ranges::count_if(_markOrder, [](const auto& mark) { return mark.first <= 0; }));
    for (const auto& [order, mark] : _markOrder) _marks.push_back(mark);
}

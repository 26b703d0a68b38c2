#include "engine/render/frame_snapshot.h"

#include "engine/render/camera.h"
#include "engine/render/render_list.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

namespace {
template<class T> void Put(std::vector<float>& numbers, std::span<const T> values) {
    static_assert(sizeof(T) % sizeof(float) == 0);
    const auto* first = reinterpret_cast<const float*>(values.data());
    numbers.insert(numbers.end(), first, first + values.size_bytes() / sizeof(float));
}
}

bool FrameSnapshot::IsSame(const Camera& camera, bool shadows, bool ink) {
    const RenderList& list = RenderList::Get();
    const Place& place = Atmosphere::Current();
    const Heavens* heavens = Atmosphere::HeavensSeenBy(camera);
    bool isAlive = heavens && heavens->clouds.a > 0; // water and clouds are animated
    const Vec3 focus = Atmosphere::Focus();
    const Mat4 clip = camera.Projection() * camera.View();
    _now = {focus.x, focus.y, focus.z, camera.cutawayRadius, float(shadows), float(ink), float(list.Subject().size())};
    _now.insert(_now.end(), std::begin(clip.m), std::end(clip.m));
    // Sorted by mesh, since the order of the render list also depends on distances and on what has just come to rest.
    _batches.clear();
    for (const Batch& batch : list.Batches()) _batches.push_back(&batch);
    std::ranges::sort(_batches, {}, [](const Batch* batch) { return std::pair(batch->mesh->id, batch->first); });
    for (const Batch* batch : _batches) {
        _now.insert(_now.end(), size_t(batch->count), float(batch->mesh->id));
        isAlive |= batch->mesh->hasWater;
    }
    Put(_now, list.Marks());
    Put(_now, list.Ribbons());
    _objects = _now.size();
    for (const Batch* batch : _batches) Put(_now, list.Instances().subspan(size_t(batch->first), size_t(batch->count)));

    // Objects that come to rest gradually keep moving for a long time, by amounts too small to see. The frame is compared with what
    // was last drawn, not with the previous frame, so that a slow drift still shows.
    constexpr float Unseen = 1e-5f; // smaller differences are invisible: units, or fractions of a rotation or color
    const auto looksAlike = [](float a, float b) { return std::abs(a - b) < Unseen; };
    _isSamePlace = !isAlive && _place == place;
    if (_isSamePlace && std::ranges::equal(_drawn, _now, looksAlike)) return true;
    std::swap(_drawn, _now);
    _place = place;
    return false;
}

std::optional<Rect> FrameSnapshot::ChangedPart(const Camera& camera) const {
    constexpr size_t Size = sizeof(Instance) / sizeof(float);
    constexpr float Below = 0.5f; // units; shadows fall on nothing lower than this, compared with `Atmosphere::Focus`
    constexpr float Margin = 8;   // pixels, for outlines and smooth edges
    if (!_isSamePlace || !RenderList::Get().Subject().empty() || _now.size() != _drawn.size()) return {};
    if (!std::equal(_drawn.begin(), _drawn.begin() + ptrdiff_t(_objects), _now.begin())) return {};

    const Vec3 sun = Quat::Euler(_place.pitch, _place.yaw, 0) * Vec3::Forward();
    const float ground = Atmosphere::Focus().y - Below;
    Bounds part{Vec3::One() * 1e9f, Vec3::One() * -1e9f};
    const auto add = [&](const Batch& batch, const float* rows) {
        const Bounds& bounds = batch.mesh->bounds;
        for (int corner = 0; corner < 8; ++corner) {
            const Vec3 local{(corner & 1 ? bounds.min : bounds.max).x, (corner & 2 ? bounds.min : bounds.max).y,
                             (corner & 4 ? bounds.min : bounds.max).z};
            const auto along = [&](int axis) { return Dot({rows[axis * 4], rows[axis * 4 + 1], rows[axis * 4 + 2]}, local) + rows[axis * 4 + 3]; };
            const Vec3 point{along(0), along(1), along(2)};
            part.Add(camera.WorldToScreen(point));
            if (batch.castsShadow && point.y > ground) part.Add(camera.WorldToScreen(point + sun * ((ground - point.y) / std::min(sun.y, -0.1f))));
        }
    };
    size_t at = _objects;
    for (const Batch* batch : _batches)
        for (int i = 0; i < batch->count; ++i, at += Size) {
            if (std::equal(&_drawn[at], &_drawn[at] + Size, &_now[at])) continue;
            add(*batch, &_now[at]);
            add(*batch, &_drawn[at]);
        }
    if (part.min.z < 0.1f) return {}; // partly behind the camera
    const float left = std::max(0.0f, part.min.x - Margin), bottom = std::max(0.0f, part.min.y - Margin);
    return Rect{left, bottom, std::max(0.0f, std::min(float(Renderer::Width()), part.max.x + Margin) - left),
                std::max(0.0f, std::min(float(Renderer::Height()), part.max.y + Margin) - bottom)};
}

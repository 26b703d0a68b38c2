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
    _now = {focus.x, focus.y, focus.z, camera.cutawayRadius, float(shadows), float(ink)};
    _now.insert(_now.end(), std::begin(clip.m), std::end(clip.m));
    for (const Batch& batch : list.Batches()) {
        _now.insert(_now.end(), {float(batch.mesh->id), float(batch.count)});
        isAlive |= batch.mesh->hasWater;
    }
    Put(_now, list.Instances());
    Put(_now, list.Marks());
    Put(_now, list.Ribbons());

    // Objects that come to rest gradually keep moving for a long time, by amounts too small to see. The frame is compared with what
    // was last drawn, not with the previous frame, so that a slow drift still shows.
    constexpr float Unseen = 1e-5f; // smaller differences are invisible: units, or fractions of a rotation or color
    const auto looksAlike = [](float a, float b) { return std::abs(a - b) < Unseen; };
    if (!isAlive && _place == place && std::ranges::equal(_drawn, _now, looksAlike)) return true;
    std::swap(_drawn, _now);
    _place = place;
    return false;
}

#include "engine/render/sight.h"

#include "engine/render/camera.h"
#include "engine/render/render_list.h"

#include <utility>

namespace {
template<typename T> void Put(std::string& bytes, std::span<const T> values) {
    bytes.append(reinterpret_cast<const char*>(values.data()), values.size_bytes());
}
template<typename T> void Put(std::string& bytes, const T& value) { Put(bytes, std::span(&value, 1)); }
}

bool Sight::IsSame(const Camera& camera, bool shadows, bool ink) {
    const RenderList& list = RenderList::Get();
    _now.clear();
    Put(_now, camera.Projection() * camera.View());
    Put(_now, Atmosphere::Focus());
    Put(_now, camera.opening);
    Put(_now, shadows);
    Put(_now, ink);
    const Place& place = Atmosphere::Current();
    bool isAlive = place.heavens && place.heavens->clouds.a > 0; // water and clouds move by themselves
    for (const Batch& batch : list.Batches()) {
        Put(_now, batch.mesh->id);
        Put(_now, batch.all);
        isAlive |= batch.mesh->hasWater;
    }
    Put(_now, list.Instances());
    Put(_now, list.Marks());
    Put(_now, list.Ribbons());
    std::swap(_last, _now);
    const bool isSame = !isAlive && _last == _now && _place == place;
    if (!isSame) _place = place;
    return isSame;
}

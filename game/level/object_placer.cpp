#include "game/level/object_placer.h"

#include "engine/core/log.h"
#include "engine/store/json_document.h"
#include "game/level/check_points.h"
#include "game/places/place_builder.h"

#include <random>

ObjectPlacer::ObjectPlacer(SceneObject& parent, const LevelLayout& layout, const JsonDocument& level, unsigned seed)
    : row(level), start(layout.Start()), pads(layout.Spots("pads")), line(layout.Route(level.value("route", "main"))), _parent(parent),
      _free(layout.Spots("spots")) {
    std::mt19937 shuffle(seed);
    std::ranges::shuffle(_free, shuffle);
}

void ObjectPlacer::LogShortage(const char* what) const { Log::Error("levels.json, level {}: its place has too few {}", row.value("id", ""), what); }

SceneObject& ObjectPlacer::PutAt(const Spot& spot, const char* name) { return Places::Use(_parent, name, spot); }

void ObjectPlacer::PutGates(const char* gate, int count) {
    if (count > int(line.size())) LogShortage("points in its line");
    if (line.empty()) return;
    size_t first = 0; // index of the nearest point ahead of the start
    float nearest = 1e9f;
    for (size_t i = 0; i < line.size(); ++i) {
        const Vec3 offset = line[i].position - start.position;
        if (Dot(offset, start.Rotation() * Vec3::Forward()) < 4 || offset.Length() >= nearest) continue;
        nearest = offset.Length();
        first = i;
    }
    for (int i = 0; i < count; ++i) PutAt(line[(first + size_t(i)) % line.size()], gate).Get<AbstractCheckPoint>()->Index = i + 1;
}

SceneObject& ObjectPlacer::Take(std::vector<Spot>::iterator spot, const char* name) {
    const Spot taken = *spot;
    _free.erase(spot);
    return PutAt(taken, name);
}
SceneObject* ObjectPlacer::Put(const char* name) { return _free.empty() ? nullptr : &Take(_free.begin(), name); }
void ObjectPlacer::Put(const char* name, int count) {
    if (count > int(_free.size())) LogShortage("spots");
    for (int i = 0; i < count; ++i) Put(name);
}

SceneObject* ObjectPlacer::PutFarFrom(const std::vector<Vec3>& positions, const char* name) {
    const auto distance = [&](const Spot& spot) {
        float nearest = 1e9f;
        for (const Vec3 position : positions) nearest = std::min(nearest, Distance(spot.position, position));
        return nearest;
    };
    return _free.empty() ? nullptr : &Take(std::ranges::max_element(_free, {}, distance), name);
}
int ObjectPlacer::BeginFarFrom(Vec3 position, float distance) {
    const auto near = std::ranges::stable_partition(_free, [&](const Spot& spot) { return Distance(spot.position, position) > distance; });
    return int(near.begin() - _free.begin());
}

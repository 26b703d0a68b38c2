#include "engine/render/atmosphere.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/ambient_particles.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/store/json_document.h"

#include <algorithm>
#include <cmath>
#include <utility>

COMPONENT(Atmosphere)

namespace {
std::vector<Atmosphere*> active;

/// Returns a row of places.json. Returns null and logs an error if there is none of that name.
const JsonDocument* FindRow(const std::string& name) {
    static const JsonDocument file = Json::Parse(Files::Read(Files::Assets() / "config" / "places.json").value_or(""));
    if (const auto rows = file.find("places"); rows != file.end())
        for (const auto& row : *rows)
            if (row.is_object() && row.contains("name") && row["name"] == name) return &row;
    Log::Error("There is no place called \"{}\"", name);
    return nullptr;
}

void ReadInto(Place& place, JsonDocument row) {
    for (const char* other : {"hours", "ground"}) row.erase(other); // not part of `Place`: `SetPlace` reads `hours`, the game's code reads `ground`
    for (const std::string& mistake : Json::Read(row, &place, TypeOf<Place>())) Log::Error("places.json, {}: {}", place.name, mistake);
}
Place ReadPlace(const JsonDocument& row) {
    Place place;
    ReadInto(place, row);
    return place;
}
}

const Place& Atmosphere::Current() {
    static const Place plain;
    return active.empty() ? plain : active.back()->_light;
}

Vec3 Atmosphere::Focus() {
    if (!active.empty() && active.back()->_focus) return active.back()->_focus->Position();
    const Camera* camera = Camera::Main();
    return camera ? camera->PointOnGround() : Vec3{};
}

const Heavens* Atmosphere::HeavensSeenBy(const Camera& camera) {
    const Place& place = Current();
    const Transform& eye = camera.GetTransform();
    const Vec3 upperEdge = eye.Forward() + eye.Up() * std::tan(camera.FieldOfView() * DegToRad / 2);
    return place.heavens && upperEdge.y > 0 ? &*place.heavens : nullptr;
}

void Atmosphere::Read() {
    if (std::exchange(_isRead, true) || _place.empty()) return;
    if (const auto* row = FindRow(_place)) _light = ReadPlace(*row);
}

void Atmosphere::SetPlace(const std::string& place, const std::string& hour) {
    _place = place;
    _isRead = false;
    Read();
    if (hour.empty()) return;
    const auto* row = FindRow(place);
    if (row && row->contains("hours") && row->at("hours").contains(hour)) ReadInto(_light, row->at("hours").at(hour));
    else Log::Error("{} knows no \"{}\"", place, hour);
}

void Atmosphere::OnCreated() {
    RenderList::Get().AddContributor(&AddAmbientParticles);
    Read();
}
void Atmosphere::OnEnabled() { active.push_back(this); }
void Atmosphere::OnDisabled() { std::erase(active, this); }

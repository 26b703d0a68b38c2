#include "engine/render/atmosphere.h"

#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/store/json.h"

#include <algorithm>
#include <utility>

COMPONENT(Atmosphere)

namespace {
std::vector<Atmosphere*> active;

struct PlaceFile {
    std::vector<Place> places;
    FIELDS(places)
};

const Place* FindPlace(const std::string& name) {
    static const PlaceFile file = [] {
        PlaceFile read;
        Json::ReadAsset("config/places.json", read);
        return read;
    }();
    const auto found = std::ranges::find(file.places, name, &Place::name);
    return found == file.places.end() ? nullptr : &*found;
}
}

const Place& Atmosphere::Current() {
    static const Place plain;
    return active.empty() ? plain : active.back()->_light;
}

Vec3 Atmosphere::Focus() {
    if (!active.empty() && active.back()->_focus) return active.back()->_focus->Position();
    const Camera* camera = Camera::Main();
    return camera ? camera->LooksAt() : Vec3{};
}

void Atmosphere::Read() {
    if (std::exchange(_isRead, true)) return;
    if (const Place* place = FindPlace(_place)) _light = *place;
    else Log::Error("\"{}\": there is no place called \"{}\"", Name(), _place);
}

void Atmosphere::OnCreated() { Read(); }
void Atmosphere::OnEnabled() { active.push_back(this); }
void Atmosphere::OnDisabled() { std::erase(active, this); }

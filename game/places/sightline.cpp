#include "game/places/sightline.h"

#include "engine/render/camera.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <utility>

COMPONENT(Sightline)

bool Sightline::IsHidden(Vec3 subject, Vec3 eye, float margin, bool withSmall) const {
    constexpr float Reach = 12; // units; no object farther from a car is high enough to hide it
    const auto hides = [&](const Occluder& occluder) {
        if ((occluder.isSmall && !withSmall) || (occluder.pose.position - subject).Flat().Length() > Reach) return false;
        const Quat back = occluder.pose.rotation.Inverse();
        const Vec3 from = back * (subject - occluder.pose.position), toEye = back * (eye - subject);
        float enter = 0, leave = 1;
        for (const float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
            const float half = occluder.half.*axis + margin, step = std::abs(toEye.*axis) < 1e-5f ? 1e-5f : toEye.*axis;
            const auto [near, far] = std::minmax({(-half - from.*axis) / step, (half - from.*axis) / step});
            enter = std::max(enter, near);
            leave = std::min(leave, far);
        }
        return enter < leave;
    };
    return std::ranges::any_of(occluders, hides);
}

void Sightline::OnLateFrame() {
    constexpr float Widest = 2, Opens = 20, Closes = 10; // radius in units; speeds in units per second
    Camera* camera = Camera::Main();
    if (!camera || !camera->Subject()) return;
    const bool isOpen = camera->cutawayRadius > 0; // an open cutaway stays until the subject is clearly visible
    const bool isHidden = IsHidden(camera->Subject()->Position() + Vec3{0, 0.7f, 0}, camera->GetTransform().Position(), isOpen ? 0.7f : 0.3f);
    camera->cutawayRadius = std::clamp(camera->cutawayRadius + Time::Delta() * (isHidden ? Opens : -Closes), 0.0f, Widest);
}

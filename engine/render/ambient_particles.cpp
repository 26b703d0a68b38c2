#include "engine/render/ambient_particles.h"

#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/render/shape.h"
#include "engine/scene/time.h"

#include <algorithm>

namespace {
constexpr Vec3 Room{30, 7, 26}; // units; particles that leave this box on one side return on the other

const MeshData& Flake() {
    static const Mesh flake = [] {
        auto mesh = std::make_shared<MeshData>();
        BuildShape({.kind = Shape::Kind::Sphere, .size = {0.6f, 0.12f, 1}, .gloss = 0}, {0.5f, 2}, *mesh);
        mesh->bounds = {Vec3::One() * -0.5f, Vec3::One() * 0.5f};
        return mesh;
    }();
    return *flake;
}

/// Returns a pseudo-random value from 0 to 1, always the same for the same number.
float Chance(int number) {
    auto mixed = uint32_t(number) + 0x9E3779B9u;
    for (const uint32_t factor : {0x85EBCA6Bu, 0xC2B2AE35u}) mixed = (mixed ^ mixed >> 15) * factor;
    return float(mixed >> 8) / float(1 << 24);
}
/// Returns `value` modulo `length`. Takes doubles, to stay exact in long games.
float Wrap(double value, double length) { return float(value - std::floor(value / length) * length); }
}

void AddAmbientParticles(RenderList& list, const Camera& camera) {
    const auto& air = Atmosphere::Current().air;
    if (!air || camera.Target()) return;
    const Vec3 corner = Atmosphere::Focus() - Vec3{Room.x / 2, 0, Room.z / 2};
    for (int i = 0; i < air->count; ++i) {
        const float own = Chance(i * 5), phase = own * 40 + Wrap(Time::Now(), 20 * double(Pi)); // 20 pi: the common period of all waves below
        const double blown = Time::Now() * double(0.7f + 0.6f * own);
        const Vec3 start = Vec3{Chance(i * 5 + 1) * Room.x, Chance(i * 5 + 2) * Room.y, Chance(i * 5 + 3) * Room.z} +
                           Vec3{std::sin(phase * 0.9f), 0, std::cos(phase * 0.7f)} * air->sway;
        const Vec3 position{corner.x + Wrap(start.x - corner.x + air->wind.x * blown, Room.x), Wrap(start.y + air->wind.y * blown, Room.y),
                            corner.z + Wrap(start.z - corner.z + air->wind.z * blown, Room.z)};
        const Color color = Lerp(air->color, air->colorTo, Chance(i * 5 + 4));
        // Particles shrink near the floor, the ceiling and the camera, so that none pops in or out and none fills the view.
        const float room = std::min({position.y * 2, (Room.y - position.y) * 2, Distance(position, camera.GetTransform().Position()) / 3 - 0.3f});
        const float size = air->size * (0.7f + 0.6f * own) * Clamp01(room);
        if (size <= 0) continue;
        if (air->isLight) {
            const float light = std::max(0.0f, std::sin(phase * 1.7f) + 0.4f);
            list.Add(Mark{MarkShape::Halo, position, {size, 0, 0}, {0, 0, size}, color.WithAlpha(color.a * light), 0, true});
        } else {
            const Quat turn = Quat::Euler(phase * 1.2f * RadToDeg, own * 360, 40 * std::sin(phase * 1.3f));
            list.Add(Flake(), Mat4::FromPose({position, turn}, Vec3::One() * size), {.tint = color}, {});
        }
    }
}

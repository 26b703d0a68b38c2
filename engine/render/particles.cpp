#include "engine/render/particles.h"

#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/render_list.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

#include <array>

COMPONENT(ParticleEffect)

namespace {
constexpr float PopTime = 0.06f;
constexpr float GoldenAngle = 137.508f; // degrees between successive particles; spreads any number of them evenly
constexpr int MostOfABurst = 120;       // particles reserved per burst

std::vector<ParticleEffect*>& Effects() {
    static std::vector<ParticleEffect*> effects;
    return effects;
}

/// Separate random number generator: an extra spark mustn't change the course of the game.
uint32_t randomState = 1;
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { randomState = 1; });
float Value() {
    randomState ^= randomState << 13;
    randomState ^= randomState >> 17;
    randomState ^= randomState << 5;
    return float(randomState >> 8) / float(1 << 24);
}
float Between(Vec2 range) { return range.x + (range.y - range.x) * Value(); }

/// A white solid of size 1, to be tinted.
const MeshData& SolidOf(ParticleKind kind) {
    static std::array<Mesh, 6> meshes;
    Mesh& mesh = meshes[size_t(kind)];
    if (!mesh) {
        auto made = std::make_shared<MeshData>();
        const bool isRound = kind == ParticleKind::Sphere;
        BuildShape({.kind = Shape::Kind(kind), .size = Vec3::One(), .gloss = 0.1f}, {isRound ? 1.0f : 0.6f, 2}, *made);
        made->bounds = {Vec3::One() * -0.5f, Vec3::One() * 0.5f};
        mesh = std::move(made);
    }
    return *mesh;
}
}

struct ParticleDrawing {
    static void Draw(RenderList& list, const Camera& camera) {
        const uint32_t layers = camera.LayerMask();
        for (const ParticleEffect* effect : Effects()) {
            if (effect->_particles.empty() || !(layers >> effect->Object().Layer() & 1)) continue;
            for (const auto& particle : effect->_particles) Draw(*effect, particle, list);
        }
    }

    static void Draw(const ParticleEffect& effect, const ParticleEffect::Particle& particle, RenderList& list) {
        const ParticleBurst& burst = effect.bursts[size_t(particle.burst)];
        const Transform& object = effect.GetTransform();
        const float fraction = particle.age / particle.life, left = fraction < burst.holds ? 1 : (1 - fraction) / std::max(1 - burst.holds, 0.01f);
        const Color start = burst.isDust ? Atmosphere::Current().dust : burst.color,
                    color = burst.colorTo ? Lerp(start, *burst.colorTo, fraction) : start;
        float size = particle.size * (1 + (burst.growth - 1) * fraction);
        Pose pose{particle.position, particle.rotation};
        if (burst.follows) {
            pose = {object.TransformPoint(particle.position), object.Rotation() * particle.rotation};
            size *= object.Scale().y;
        }
        if (burst.kind >= ParticleKind::Disc && burst.model.empty()) {
            const auto shape = MarkShape(int(burst.kind) - int(ParticleKind::Disc));
            list.Add(Mark{
                shape, pose.position, {size / 2, 0, 0}, {0, 0, size / 2}, color.WithAlpha(color.a * left), burst.width, shape == MarkShape::Halo});
            return;
        }
        size *= std::min(1.0f, particle.age / std::min(PopTime, particle.life * 0.2f)) * left;
        if (size <= 0) return;
        const auto& model = effect._burstStates[size_t(particle.burst)].model;
        const MeshData* mesh = model ? model->parts[size_t(particle.part)].mesh.get() : &SolidOf(burst.kind);
        MeshMaterial material;
        material.tint = color;
        material.glow = burst.glow;
        if (mesh)
            list.Add(*mesh, Mat4::FromPose(pose, burst.stretch * size), material,
                     {.hasInk = burst.hasInk, .castsShadow = burst.hasInk && burst.glow == 0, .isMover = true});
    }
};

void ParticleEffect::Prepare() {
    RenderList::Get().AddContributor(&ParticleDrawing::Draw);
    if (_burstStates.size() == bursts.size()) return;
    _burstStates.clear();
    _burstStates.resize(bursts.size());
    float most = 0;
    for (size_t i = 0; i < bursts.size(); ++i) {
        const ParticleBurst& burst = bursts[i];
        if (!burst.model.empty()) {
            _burstStates[i].model = Models::Get({burst.model, 0.8f, {}});
            if (_burstStates[i].model && _burstStates[i].model->parts.empty()) _burstStates[i].model = nullptr;
        }
        const float pause = burst.every > 0 ? burst.every : every, longest = std::max(burst.life.x, burst.life.y);
        const float times = burst.step > 0 ? 20 * longest / burst.step : pause > 0 ? longest / pause : 0;
        most += std::min(float(burst.count) * (times + 2), float(MostOfABurst));
    }
    _particles.reserve(size_t(most)); // avoids allocations while the effect plays
}

void ParticleEffect::Play() {
    Prepare();
    for (size_t i = 0; i < bursts.size(); ++i) _burstStates[i].next = bursts[i].step > 0 ? bursts[i].step : bursts[i].delay;
    _time = _traveled = 0;
    _lastPosition = GetTransform().Position();
    _isPlaying = true;
}

void ParticleEffect::OnEnabled() {
    Effects().push_back(this);
    if (playsOnEnable) Play();
}
void ParticleEffect::OnDisabled() {
    std::erase(Effects(), this);
    _particles.clear();
    _isPlaying = false;
}

void ParticleEffect::OnFrame() {
    const float delta = Time::Delta();
    Move(delta);
    if (_isPlaying) EmitWhatIsDue(delta);
}

void ParticleEffect::Move(float delta) {
    for (Particle& particle : _particles) {
        const ParticleBurst& burst = bursts[size_t(particle.burst)];
        particle.age += delta;
        particle.velocity.y -= burst.gravity * delta;
        particle.velocity *= std::max(0.0f, 1 - burst.drag * delta);
        particle.position += particle.velocity * delta;
        if (burst.spin != 0) particle.rotation = Quat::AngleAxis(burst.spin * delta, particle.axis) * particle.rotation;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleEffect::EmitWhatIsDue(float delta) {
    const Vec3 position = GetTransform().Position();
    _traveled += std::min(Distance(position, _lastPosition), 2.0f); // limited, in case the object was teleported
    _lastPosition = position;
    bool goesOn = false;
    for (size_t i = 0; i < bursts.size(); ++i) {
        const ParticleBurst& burst = bursts[i];
        float& next = _burstStates[i].next;
        const float now = burst.step > 0 ? _traveled : _time, pause = burst.step > 0 ? burst.step : burst.every > 0 ? burst.every : every;
        for (int times = 0; next >= 0 && next <= now && times < MostOfABurst; ++times) {
            Emit(int(i));
            next = pause > 0 ? next + pause : -1;
        }
        goesOn |= next >= 0;
    }
    _isPlaying = goesOn;
    _time += delta;
}

void ParticleEffect::Emit(int index) {
    const ParticleBurst& burst = bursts[size_t(index)];
    BurstState& state = _burstStates[size_t(index)];
    const Transform& object = GetTransform();
    // Particles that follow the object are in its local space, all others in world space.
    const float scale = burst.follows ? 1 : object.Scale().y;
    const Quat turn = burst.follows ? Quat() : object.Rotation();
    const Vec3 toward = burst.toward.Normalized(), side = Cross(toward, std::abs(toward.x) < 0.9f ? Vec3::Right() : Vec3::Up()).Normalized();
    for (int i = 0; i < burst.count && _particles.size() < _particles.capacity(); ++i, ++state.count) {
        // Spreads the directions evenly, with a little randomness.
        const float fraction = (float(i) + (burst.count > 1 ? 0.2f + 0.6f * Value() : Value())) / float(burst.count);
        Vec3 direction;
        if (burst.isFlat) {
            direction = Quat::AngleAxis((2 * fraction - 1) * burst.spread, side) * toward;
        } else {
            const float open = std::acos(1 - fraction * (1 - std::cos(burst.spread * DegToRad))) * RadToDeg;
            direction = Quat::AngleAxis(float(state.count % 360) * GoldenAngle, toward) * (Quat::AngleAxis(open, side) * toward);
        }
        Vec3 start = burst.at;
        if (burst.takesTurns && state.count % 2 == 1) start.x = -start.x;
        start += direction * burst.radius;
        direction = turn * direction;

        Particle particle;
        particle.position = burst.follows ? start : object.TransformPoint(start);
        particle.velocity = (direction * Between(burst.speed) + Vec3{0, burst.lift, 0}) * scale;
        particle.axis = Vec3{Value() - 0.5f, Value() - 0.5f, Value() - 0.5f}.Normalized();
        switch (burst.turn) {
        case ParticleFacing::Way:
            particle.rotation = Quat::FromTo(Vec3::Up(), particle.velocity.SqrLength() > 1e-4f ? particle.velocity.Normalized() : direction);
            break;
        case ParticleFacing::Outwards: particle.rotation = Quat::Look(direction.Flat()); break;
        case ParticleFacing::Object: particle.rotation = turn; break;
        case ParticleFacing::Any: particle.rotation = Quat::AngleAxis(360 * Value(), particle.axis); break;
        }
        particle.rotation = particle.rotation * Quat::Euler(burst.angles);
        particle.size = Between(burst.size) * scale;
        particle.life = std::max(0.02f, Between(burst.life));
        particle.age = 0;
        particle.burst = index;
        particle.part = state.model ? int(Value() * float(state.model->parts.size())) : 0;
        _particles.push_back(particle);
    }
}

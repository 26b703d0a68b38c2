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
constexpr float GoldenAngle = 137.508f; // degrees between successive particles, so that a few look like many
constexpr int MostOfABurst = 120;       // particles alive at once

std::vector<ParticleEffect*>& Effects() {
    static std::vector<ParticleEffect*> effects;
    return effects;
}

/// Separate random number generator: an extra spark mustn't change the course of the game.
uint32_t chance = 1;
const bool resets = Frame::On(Frame::Stage::Reset, [] { chance = 1; });
float Value() {
    chance ^= chance << 13;
    chance ^= chance >> 17;
    chance ^= chance << 5;
    return float(chance >> 8) / float(1 << 24);
}
float Between(Vec2 range) { return range.x + (range.y - range.x) * Value(); }

/// A white solid of size 1, to be tinted.
const MeshData& SolidOf(PieceKind kind) {
    static std::array<Mesh, 6> meshes;
    Mesh& mesh = meshes[size_t(kind)];
    if (!mesh) {
        auto made = std::make_shared<MeshData>();
        const bool isRound = kind == PieceKind::Sphere;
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
            if (effect->_pieces.empty() || !(layers >> effect->Object().Layer() & 1)) continue;
            for (const auto& piece : effect->_pieces) Draw(*effect, piece, list);
        }
    }

    static void Draw(const ParticleEffect& effect, const ParticleEffect::Piece& piece, RenderList& list) {
        const ParticleBurst& burst = effect.bursts[size_t(piece.burst)];
        const Transform& object = effect.GetTransform();
        const float share = piece.age / piece.life, left = share < burst.holds ? 1 : (1 - share) / std::max(1 - burst.holds, 0.01f);
        const Color start = burst.isDust ? Atmosphere::Current().dust : burst.color,
                    color = burst.colorTo ? Lerp(start, *burst.colorTo, share) : start;
        float size = piece.size * (1 + (burst.growth - 1) * share);
        Pose pose{piece.position, piece.rotation};
        if (burst.follows) {
            pose = {object.TransformPoint(piece.position), object.Rotation() * piece.rotation};
            size *= object.Scale().y;
        }
        if (burst.kind >= PieceKind::Disc && burst.model.empty()) {
            const auto shape = MarkShape(int(burst.kind) - int(PieceKind::Disc));
            list.Add(Mark{
                shape, pose.position, {size / 2, 0, 0}, {0, 0, size / 2}, color.WithAlpha(color.a * left), burst.width, shape == MarkShape::Halo});
            return;
        }
        size *= std::min(1.0f, piece.age / std::min(PopTime, piece.life * 0.2f)) * left;
        if (size <= 0) return;
        const auto& model = effect._sources[size_t(piece.burst)].model;
        const MeshData* mesh = model ? model->parts[size_t(piece.part)].mesh.get() : &SolidOf(burst.kind);
        MeshLook look;
        look.tint = color;
        look.glow = burst.glow;
        if (mesh)
            list.Add(*mesh, Mat4::FromPose(pose, burst.stretch * size), look, {.hasInk = burst.hasInk, .castsShadow = burst.hasInk, .isMover = true});
    }
};

void ParticleEffect::Prepare() {
    RenderList::Get().Join(&ParticleDrawing::Draw);
    if (_sources.size() == bursts.size()) return;
    _sources.clear();
    _sources.resize(bursts.size());
    float most = 0;
    for (size_t i = 0; i < bursts.size(); ++i) {
        const ParticleBurst& burst = bursts[i];
        if (!burst.model.empty()) {
            _sources[i].model = Models::Get({burst.model, 0.8f, {}});
            if (_sources[i].model && _sources[i].model->parts.empty()) _sources[i].model = nullptr;
        }
        const float pause = burst.every > 0 ? burst.every : every, longest = std::max(burst.life.x, burst.life.y);
        const float times = burst.step > 0 ? 20 * longest / burst.step : pause > 0 ? longest / pause : 0;
        most += std::min(float(burst.count) * (times + 2), float(MostOfABurst));
    }
    _pieces.reserve(size_t(most)); // so that nothing is allocated while it plays
}

void ParticleEffect::Play() {
    Prepare();
    for (size_t i = 0; i < bursts.size(); ++i) _sources[i].next = bursts[i].step > 0 ? bursts[i].step : bursts[i].delay;
    _time = _way = 0;
    _lastPlace = GetTransform().Position();
    _isPlaying = true;
}

void ParticleEffect::OnEnabled() {
    Effects().push_back(this);
    if (playsOnEnable) Play();
}
void ParticleEffect::OnDisabled() {
    std::erase(Effects(), this);
    _pieces.clear();
    _isPlaying = false;
}

void ParticleEffect::OnFrame() {
    const float delta = Time::Delta();
    Move(delta);
    if (_isPlaying) EmitWhatIsDue(delta);
}

void ParticleEffect::Move(float delta) {
    for (Piece& piece : _pieces) {
        const ParticleBurst& burst = bursts[size_t(piece.burst)];
        piece.age += delta;
        piece.velocity.y -= burst.gravity * delta;
        piece.velocity *= std::max(0.0f, 1 - burst.drag * delta);
        piece.position += piece.velocity * delta;
        if (burst.spin != 0) piece.rotation = Quat::AngleAxis(burst.spin * delta, piece.axis) * piece.rotation;
    }
    std::erase_if(_pieces, [](const Piece& piece) { return piece.age >= piece.life; });
}

void ParticleEffect::EmitWhatIsDue(float delta) {
    const Vec3 place = GetTransform().Position();
    _way += std::min(Distance(place, _lastPlace), 2.0f); // limited, in case the object was teleported
    _lastPlace = place;
    bool goesOn = false;
    for (size_t i = 0; i < bursts.size(); ++i) {
        const ParticleBurst& burst = bursts[i];
        float& next = _sources[i].next;
        const float now = burst.step > 0 ? _way : _time, pause = burst.step > 0 ? burst.step : burst.every > 0 ? burst.every : every;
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
    Source& source = _sources[size_t(index)];
    const Transform& object = GetTransform();
    // Particles that follow the object are in its local space, all others in world space.
    const float scale = burst.follows ? 1 : object.Scale().y;
    const Quat turn = burst.follows ? Quat() : object.Rotation();
    const Vec3 toward = burst.toward.Normalized(), side = Cross(toward, std::abs(toward.x) < 0.9f ? Vec3::Right() : Vec3::Up()).Normalized();
    for (int i = 0; i < burst.count && _pieces.size() < _pieces.capacity(); ++i, ++source.count) {
        // Spread evenly, with a little randomness.
        const float share = (float(i) + (burst.count > 1 ? 0.2f + 0.6f * Value() : Value())) / float(burst.count);
        Vec3 way;
        if (burst.isFlat) {
            way = Quat::AngleAxis((2 * share - 1) * burst.spread, side) * toward;
        } else {
            const float open = std::acos(1 - share * (1 - std::cos(burst.spread * DegToRad))) * RadToDeg;
            way = Quat::AngleAxis(float(source.count % 360) * GoldenAngle, toward) * (Quat::AngleAxis(open, side) * toward);
        }
        Vec3 start = burst.at;
        if (burst.takesTurns && source.count % 2 == 1) start.x = -start.x;
        start += way * burst.radius;
        way = turn * way;

        Piece piece;
        piece.position = burst.follows ? start : object.TransformPoint(start);
        piece.velocity = (way * Between(burst.speed) + Vec3{0, burst.lift, 0}) * scale;
        piece.axis = Vec3{Value() - 0.5f, Value() - 0.5f, Value() - 0.5f}.Normalized();
        switch (burst.turn) {
        case PieceTurn::Way: piece.rotation = Quat::FromTo(Vec3::Up(), piece.velocity.SqrLength() > 1e-4f ? piece.velocity.Normalized() : way); break;
        case PieceTurn::Outwards: piece.rotation = Quat::Look(way.Flat()); break;
        case PieceTurn::Object: piece.rotation = turn; break;
        case PieceTurn::Any: piece.rotation = Quat::AngleAxis(360 * Value(), piece.axis); break;
        }
        piece.rotation = piece.rotation * Quat::Euler(burst.angles);
        piece.size = Between(burst.size) * scale;
        piece.life = std::max(0.02f, Between(burst.life));
        piece.age = 0;
        piece.burst = index;
        piece.part = source.model ? int(Value() * float(source.model->parts.size())) : 0;
        _pieces.push_back(piece);
    }
}

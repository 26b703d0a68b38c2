#include "engine/render/particles.h"

#include "engine/core/random.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/scene/time.h"

#include <array>

COMPONENT(ParticleEffect)

namespace {
std::vector<ParticleEffect*>& Playing() {
    static std::vector<ParticleEffect*> playing;
    return playing;
}
float Between(Vec2 range) { return Random::Range(std::min(range.x, range.y), std::max(range.x, range.y)); }

/// A white solid of size 1; the look colours it.
const Mesh& MeshOf(PieceKind kind, bool glows) {
    static std::array<Mesh, 12> meshes;
    Mesh& mesh = meshes[size_t(kind) * 2 + glows];
    if (!mesh) {
        auto made = std::make_shared<MeshData>();
        BuildShape({.kind = Shape::Kind(kind), .glow = glows ? 1.0f : 0.0f, .color = {1, 1, 1, 1}}, {.sides = 0.6f, .longest = 2}, *made);
        mesh = made;
    }
    return mesh;
}
}

struct ParticleDrawing {
    static void Draw(RenderList& list, const Camera& camera) {
        const Vec3 right = camera.GetTransform().Right(), up = camera.GetTransform().Up();
        for (const ParticleEffect* effect : Playing())
            for (const auto& piece : effect->_pieces) {
                const ParticleBurst& burst = effect->bursts[size_t(piece.burst)];
                const float share = piece.age / piece.life;
                const float pop = std::min(1.0f, piece.age / 0.06f), end = 1 - std::max(0.0f, (share - 0.4f) / 0.6f);
                const Color color = burst.colorTo.a > 0 ? Lerp(burst.color, burst.colorTo, share) : burst.color;
                const Vec3 place = burst.follows ? effect->GetTransform().TransformPoint(piece.position) : piece.position;
                const float grown = piece.size * (1 + (burst.growth - 1) * share);
                if (burst.kind >= PieceKind::Disc) {
                    const bool isHalo = burst.kind == PieceKind::Halo;
                    Mark mark{.shape = MarkShape(int(burst.kind) - int(PieceKind::Disc)), .center = place, .color = color, .width = 0.12f, .adds = isHalo};
                    mark.right = (isHalo ? right : Vec3::Right()) * (grown / 2);
                    mark.up = (isHalo ? up : Vec3::Forward()) * (grown / 2);
                    if (isHalo) mark.center += (camera.GetTransform().Position() - place).Normalized() * (grown * 0.45f);
                    mark.color.a *= end;
                    list.Add(mark);
                    continue;
                }
                MeshLook look;
                look.tint = color;
                look.tint.a = 1;
                const Vec3 scale = burst.stretch * (grown * pop * end);
                list.Add(MeshOf(burst.kind, burst.glow > 0), Mat4::FromPose({place, piece.rotation}, scale), look, false, false);
            }
    }
};

void ParticleEffect::Play() {
    static const bool joined = (RenderList::Get().contributors.push_back(&ParticleDrawing::Draw), true);
    (void)joined;
    _time = 0;
    _next = 0;
    _isPlaying = true;
}

void ParticleEffect::OnEnabled() {
    Playing().push_back(this);
    if (playsOnEnable) Play();
}
void ParticleEffect::OnDisabled() {
    std::erase(Playing(), this);
    _pieces.clear();
    _isPlaying = false;
}

void ParticleEffect::Emit(int index) {
    const ParticleBurst& burst = bursts[size_t(index)];
    const Transform& place = GetTransform();
    for (int i = 0; i < burst.count; ++i) {
        // Evenly within the cone, so that few pieces look like many.
        const float turn = 360.0f * (float(i) + Random::Value() * 0.8f) / float(burst.count);
        const float open = burst.spread * std::sqrt(Random::Value());
        const Vec3 way = Quat::AngleAxis(turn, Vec3::Forward()) * (Quat::AngleAxis(open, Vec3::Right()) * Vec3::Forward());
        const Vec3 heading = burst.follows ? way : place.TransformDirection(way);
        Piece piece;
        piece.position = (burst.follows ? Vec3{} : place.Position()) + heading * burst.radius;
        piece.velocity = heading * Between(burst.speed) + Vec3{0, burst.lift, 0};
        piece.axis = Vec3{Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)}.Normalized();
        // Long pieces point along their way.
        piece.rotation = burst.spin != 0 ? Quat::AngleAxis(360 * Random::Value(), piece.axis) : Quat::FromTo(Vec3::Up(), piece.velocity.Normalized());
        piece.size = Between(burst.size);
        piece.life = std::max(0.05f, Between(burst.life));
        piece.age = 0;
        piece.burst = index;
        _pieces.push_back(piece);
    }
}

void ParticleEffect::OnFrame() {
    const float delta = Time::Delta();
    if (_isPlaying) {
        _time += delta;
        while (_next < int(bursts.size()) && bursts[size_t(_next)].delay <= _time) Emit(_next++);
        if (_next == int(bursts.size())) {
            if (every <= 0) _isPlaying = false;
            else if (_time >= every) _time -= every, _next = 0;
        }
    }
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

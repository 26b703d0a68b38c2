#pragma once

#include "engine/core/math.h"
#include "engine/render/shape.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <string>
#include <vector>

ENUM(PieceKind, Box, Wedge, Cylinder, Cone, Sphere, Capsule, Disc, SoftDisc, Ring, Halo)

/// Pieces of one kind that come out of an effect together. Pairs are drawn between.
struct ParticleBurst {
    PieceKind kind = PieceKind::Sphere;
    int count = 8;
    float delay = 0; ///< seconds
    Vec2 size = {0.2f, 0.3f};
    Vec3 stretch = {1, 1, 1};
    float growth = 1;  ///< size at the end of its life, as a share; a ring runs out with it
    Vec2 speed = {2, 4};
    float spread = 180; ///< degrees around the effect's z axis
    float lift = 0;     ///< upward speed on top
    float gravity = 0;
    float drag = 1;
    float radius = 0; ///< how far from the middle they begin
    float spin = 0;   ///< degrees a second
    Vec2 life = {0.3f, 0.6f};
    Color color{1, 1, 1, 1}, colorTo{1, 1, 1, 0}; ///< `colorTo` counts when it is visible
    float glow = 0;
    bool follows = false; ///< goes on with the effect's object

    FIELDS(kind, count, delay, size, stretch, growth, speed, spread, lift, gravity, drag, radius, spin, life, color, colorTo, glow, follows)
};

/// Sparks, smoke, flames, flying parts. Pieces pop to full size in 0.06 s and shrink to nothing at the end.
class ParticleEffect : public Component {
public:
    void Play();
    /// What flies goes on to its end.
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying || !_pieces.empty(); }

    std::vector<ParticleBurst> bursts;
    bool playsOnEnable = true;
    float every = 0; ///< comes again after so many seconds; 0: once

    FIELDS_OF(Component, bursts, playsOnEnable, every)
    METHODS_OF(Component, Play, Stop)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    friend struct ParticleDrawing;
    struct Piece {
        Vec3 position, velocity, axis;
        Quat rotation;
        float size, age, life;
        int burst;
    };
    void Emit(int burst);

    std::vector<Piece> _pieces;
    float _time = 0;
    int _next = 0; // burst, in the order of their delays
    bool _isPlaying = false;
};

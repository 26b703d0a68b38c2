#pragma once

#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct ModelData;

/// Solids first, then what lies flat on the ground, at last what faces the camera.
ENUM(PieceKind, Box, Wedge, Cylinder, Cone, Sphere, Capsule, Disc, SoftDisc, Ring, Halo)
/// Where a piece's y axis points: along its way; up, with z away from the middle; as the effect's object; anywhere.
ENUM(PieceTurn, Way, Outwards, Object, Any)

/// Pieces of one kind. Pairs are drawn between. All lengths grow with the scale of the effect's object.
struct ParticleBurst {
    PieceKind kind = PieceKind::Sphere;
    std::string model; ///< a part of this shape file, another one each time, in place of `kind`

    // When
    int count = 8;   ///< so many at once
    float delay = 0; ///< seconds
    float every = 0; ///< seconds until the next ones, as long as the effect plays; 0: as the effect says
    float step = 0;  ///< the same in units that the object moves
    Vec2 life = {0.3f, 0.6f};

    // Where they start, measured from the object, and where to
    Vec3 at;
    bool takesTurns = false; ///< every second one starts on the other side, x mirrored
    Vec3 toward = {0, 0, 1};
    float spread = 180;  ///< degrees to each side of `toward`
    bool isFlat = false; ///< all in one plane, the one that `toward` and the object's x axis lie in
    float radius = 0;    ///< how far from `at`
    Vec2 speed;
    float lift = 0; ///< upward speed on top
    float gravity = 0, drag = 0;
    bool follows = false; ///< moves with the object; all others stay where they came out

    // What they look like
    Vec2 size = {0.2f, 0.3f};
    Vec3 stretch = {1, 1, 1};
    float growth = 1;   ///< the size at the end as a share of that at the start
    float holds = 0.4f; ///< share of its life after which a piece shrinks to nothing, or light fades
    PieceTurn turn = PieceTurn::Way;
    Vec3 angles;    ///< on top of that
    float spin = 0; ///< degrees a second
    Color color;
    std::optional<Color> colorTo;
    bool isDust = false; ///< in the colour of the place's dust instead
    float glow = 0;
    float width = 0.07f; ///< of a ring, as a share of its radius
    bool hasInk = false; ///< a line around it, and a shadow

    FIELDS(kind, model, count, delay, every, step, life, at, takesTurns, toward, spread, isFlat, radius, speed, lift, gravity, drag, follows, size,
           stretch, growth, holds, turn, angles, spin, color, colorTo, isDust, glow, width, hasInk)
};

/// Sparks, smoke, flames, flying parts. Pieces pop to full size in 0.06 s and shrink to nothing at their end; they never fade.
class ParticleEffect : public Component {
public:
    /// From the beginning. What still flies from before goes on.
    void Play();
    /// No new pieces; those that are out go on to their end.
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying || !_pieces.empty(); }
    int PieceCount() const { return int(_pieces.size()); }

    std::vector<ParticleBurst> bursts;
    bool playsOnEnable = true;
    float every = 0; ///< seconds until all bursts come again; 0: they come once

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
        int burst, part;
    };
    /// What a burst is at while it plays.
    struct Source {
        std::shared_ptr<const ModelData> model;
        float next = 0; // seconds since the start, or units on the way; below 0: never again
        int count = 0;  // pieces so far
    };
    void Prepare();
    void Emit(int burst);
    void EmitWhatIsDue(float delta);
    void Move(float delta);

    std::vector<Piece> _pieces;
    std::vector<Source> _sources; // one a burst
    Vec3 _lastPlace;
    float _time = 0, _way = 0;
    bool _isPlaying = false;
};

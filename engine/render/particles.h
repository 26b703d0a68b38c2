#pragma once

#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct ModelData;

/// The first six are solids. Disc, SoftDisc and Ring lie flat on the ground; a Halo faces the camera.
ENUM(ParticleKind, Box, Wedge, Cylinder, Cone, Sphere, Capsule, Disc, SoftDisc, Ring, Halo)
/// Where a particle's y axis points. Way: along its velocity. Outwards: up, while z points away from the center. Object: along the y
/// axis of the effect's object. Any: in a random direction.
ENUM(ParticleFacing, Way, Outwards, Object, Any)

/// Particles of one kind. `Vec2` fields are ranges for random values. All lengths scale with the effect's object.
struct ParticleBurst {
    ParticleKind kind = ParticleKind::Sphere;
    std::string model; ///< shape file used instead of `kind`: each particle is a random part of it

    // Timing
    int count = 8;   ///< particles per burst
    float delay = 0; ///< seconds
    float every = 0; ///< seconds between two bursts while the effect plays; 0: the effect's own `every`
    float step = 0;  ///< units traveled between two bursts; 0: bursts are timed
    Vec2 life = {0.3f, 0.6f};

    // Position and direction, relative to the object
    Vec3 at;
    bool takesTurns = false; ///< every other particle starts on the opposite side, with x mirrored
    Vec3 toward = {0, 0, 1};
    float spread = 180;  ///< degrees to each side of `toward`
    bool isFlat = false; ///< all directions lie in one plane, through `toward` and the object's x axis
    float radius = 0;    ///< distance from `at` at the start
    Vec2 speed;
    float lift = 0; ///< added upward speed
    float gravity = 0, drag = 0;
    bool follows = false; ///< moves with the object; otherwise particles stay behind

    // Appearance
    Vec2 size = {0.2f, 0.3f};
    Vec3 stretch = {1, 1, 1};
    float growth = 1;   ///< size at the end, relative to the start
    float holds = 0.4f; ///< fraction of its life after which a particle shrinks to nothing, or fades if it is flat
    ParticleFacing turn = ParticleFacing::Way;
    Vec3 angles;    ///< additional rotation, in degrees
    float spin = 0; ///< degrees per second
    Color color;
    std::optional<Color> colorTo;
    bool isDust = false; ///< uses the environment's dust color instead
    float glow = 0;
    float width = 0.07f; ///< ring: line width, as a fraction of the radius
    bool hasInk = false; ///< has an outline and, unless it glows, a shadow

    FIELDS(kind, model, count, delay, every, step, life, at, takesTurns, toward, spread, isFlat, radius, speed, lift, gravity, drag, follows, size,
           stretch, growth, holds, turn, angles, spin, color, colorTo, isDust, glow, width, hasInk)
};

/// Sparks, smoke, flames, debris. Solid particles pop to full size within 0.06 s and shrink to nothing at the end; flat ones fade.
class ParticleEffect : public Component {
public:
    /// Restarts the effect. Particles already emitted live on.
    void Play();
    /// Stops emitting. Particles already emitted live on.
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying || !_particles.empty(); }
    int ParticleCount() const { return int(_particles.size()); }

    std::vector<ParticleBurst> bursts;
    bool playsOnEnable = true;
    float every = 0; ///< seconds until all bursts repeat; 0: they don't

    FIELDS_OF(Component, bursts, playsOnEnable, every)
    METHODS_OF(Component, Play, Stop)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    friend struct ParticleDrawing;
    struct Particle {
        Vec3 position, velocity, axis;
        Quat rotation;
        float size, age, life;
        int burst, part;
    };
    /// Playback state of a burst.
    struct BurstState {
        std::shared_ptr<const ModelData> model;
        float next = 0; // next emission: seconds or units traveled since the start; negative: never
        int count = 0;  // particles emitted so far
    };
    void Prepare();
    void Emit(int burst);
    void EmitWhatIsDue(float delta);
    void Move(float delta);

    std::vector<Particle> _particles;
    std::vector<BurstState> _burstStates; // one per burst
    Vec3 _lastPosition;
    float _time = 0, _traveled = 0;
    bool _isPlaying = false;
};

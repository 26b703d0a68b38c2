#pragma once

#include "engine/animation/animator.h"
#include "engine/render/atmosphere.h"
#include "game/contracts/cinematics.h"

/// A cut scene: a look that moves a camera, actors, sounds and effects. The look's state `play` is the scene, and its event `end` ends
/// it. This component is on the root object. Everything else, including the animator, is below a single child, the film, which is
/// inactive until the scene plays and keeps showing its last frame afterwards. The film contains an `Eye` with a camera of order 10
/// and a `SoundListener`, the `Focus` that the camera looks at, actors with a `CinematicCar`, sounds, effects, and a canvas for one
/// line of text.
class Cinematic : public Component, public IReplay {
public:
    /// Starts the scene.
    void Init(std::function<void()> onCinematicEnd) override;
    /// Ends the scene. May be called early; further calls have no effect.
    virtual void OnCinematicEnd();

    FIELDS_OF(Component, _film, _focus)

protected:
    void OnCreated() override;
    Animator& GetAnimator() const { return *_film->Get<Animator>(); }

private:
    Ref<SceneObject> _film;
    Ref<Transform> _focus;
    std::function<void()> _onCinematicEnd;
    bool _isEndCinematic = false;
};

/// Silences everything in `film`. Used when a cut scene is skipped, since its sounds would ring on for seconds.
void FallSilent(SceneObject& film);

/// A cut scene that a level plays. Side effects, such as saving that it was seen, belong in `Play`: the cinema replays scenes through
/// `Init` alone.
class LevelCinematic : public Cinematic, public ILevelCinematic {
public:
    Moment When() const override { return _moment; }
    void SetLevel(int, int) override {}
    void Play(std::function<void()> onCinematicEnd) override;
    /// Jumps to the look's state `camera_idle`, if there is one. It serves as the backdrop for whatever comes next.
    void Skip() override;
    void Leave() override;

    FIELDS_OF(Cinematic, _moment)

private:
    Moment _moment{};
    std::vector<Ref<SceneObject>> _hidden; ///< objects hidden while the scene plays
};

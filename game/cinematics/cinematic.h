#pragma once

#include "engine/animation/animator.h"
#include "engine/render/atmosphere.h"
#include "game/contracts/cinematics.h"

/// A cut scene, played by an animator. In the animator's file, the state `play` moves the camera, actors, sounds and effects, and the
/// event `end` ends the scene.
///
/// This component is on the root object. Below it is a single child, the film, which has the animator. The film is inactive until the
/// scene plays, and keeps showing its last frame afterward. It contains:
/// - an `Eye`, with a camera of order 10 and a `SoundListener`;
/// - the `Focus` that the camera looks at;
/// - actors with a `CinematicCar`, sounds and effects;
/// - a canvas for one line of text.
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

/// A cut scene of a level. The level calls `Play`; the map's cinema calls only `Init`, to replay the scene. So whatever mustn't happen
/// in a replay, such as saving that the player has seen the scene, belongs in `Play`.
class LevelCinematic : public Cinematic, public ILevelCinematic {
public:
    Moment When() const override { return _moment; }
    void SetLevel(int, int) override {}
    void Play(std::function<void()> onCinematicEnd) override;
    /// Ends the scene. If the animator has a state `camera_idle`, shows that state as the background of whatever comes next.
    void Skip() override;
    void Leave() override;

    FIELDS_OF(Cinematic, _moment)

private:
    Moment _moment{};
    std::vector<Ref<SceneObject>> _hidden; ///< objects hidden while the scene plays
};

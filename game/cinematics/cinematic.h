#pragma once

#include "engine/animation/animator.h"
#include "engine/render/atmosphere.h"
#include "game/contracts/cinematics.h"

/// A cut scene: a look that moves a camera, actors, sounds and effects. Its state `play` is the scene, its marker `end` the end.
/// This stands on the root. The animator and all that it moves lie on one object below, the film, which is off until it plays
/// and keeps its last picture when it is over: an `Eye` with a camera of order 10 and ears, the `Focus` that it looks at, actors
/// with a `CinematicCar`, sounds, effects, and a canvas for one line of words.
class Cinematic : public Component, public IReplay {
public:
    /// Begins.
    void Init(std::function<void()> onCinematicEnd) override;
    /// The end; whoever plays it may end it early. Counts once.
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

/// For whoever ends a film early: what it plays would ring on for seconds. Nothing below that object is heard any more.
void FallSilent(SceneObject& film);

/// One that a level plays. Only what belongs to the story stands in its `Play`, so that it can be seen again in the cinema.
class LevelCinematic : public Cinematic, public ILevelCinematic {
public:
    Moment When() const override { return _moment; }
    void SetLevel(int, int) override {}
    void Play(std::function<void()> onCinematicEnd) override;
    /// Goes to the look's state `camera_idle`, if there is one: what is seen behind whatever comes next.
    void Skip() override;
    void Leave() override;

    FIELDS_OF(Cinematic, _moment)

private:
    Moment _moment{};
    std::vector<Ref<SceneObject>> _aside; ///< who and what stood on the set
};

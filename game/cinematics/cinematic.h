#pragma once

#include "engine/animation/animator.h"
#include "engine/render/atmosphere.h"
#include "game/contracts/cinematics.h"

/// A cut scene: a look that moves a camera, actors, sounds and effects. Its state `play` is the scene, its marker `end` the end.
/// This stands on the root. The animator and all that it moves lie on one object below, the film, which is off until it plays
/// and keeps its last picture when it is over.
class Cinematic : public Component {
public:
    /// Begins.
    virtual void Init(std::function<void()> onCinematicEnd);
    /// The end; whoever plays it may end it early. Counts once.
    virtual void OnCinematicEnd();
    bool IsEndCinematic() const { return _isEndCinematic; }

    FIELDS_OF(Component, _film)

protected:
    Animator& GetAnimator() const { return *_film->Get<Animator>(); }

private:
    Ref<SceneObject> _film;
    std::function<void()> _onCinematicEnd;
    bool _isEndCinematic = false;
};

/// One that stands in a level and wears its light. Fog and shadows follow what it looks at.
class LevelCinematic : public Cinematic, public ILevelCinematic {
public:
    Moment When() const override { return _moment; }
    void SetLevel(int, int) override {}
    void Play(std::function<void()> onCinematicEnd) override;
    /// Goes to the look's state `camera_idle`, if there is one: what is seen behind whatever comes next.
    void Skip() override;
    void Leave() override { Object().Destroy(); }

    FIELDS_OF(Cinematic, _moment, _focus)

private:
    Moment _moment{};
    Ref<Transform> _focus;
};

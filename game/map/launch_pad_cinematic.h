#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cinematics.h"

/// The cut scene of the rocket's destruction, in a scene of its own that is loaded in addition to the map. The camera and light of
/// that scene are children of this object, so deactivating the object makes the map visible again.
class LaunchPad_Controller_forVideo : public Component, public IReplay {
public:
    void PlayCinema_RocketDestroy() { Play("is_ROCKET"); }
    /// Drops the wreckage in front of the player's car.
    void PlayCinema_RocketDestroy_Scrap() { Play("is_SCRAP"); }
    bool IsPlaying() const { return _isPlaying; }

    /// Plays both parts of the cut scene, one after the other.
    void Init(std::function<void()> onCinematicEnd) override { Start(Replay(std::move(onCinematicEnd))); }

    // Called by the animation at the end of each part.
    void AnimEvent_EndCinema_RocketDestroy() { _isPlaying = false; }
    void AnimEvent_EndCinema_RocketDestroy_Scrap() { _isPlaying = false; }

    FIELDS_OF(Component, animator)
    METHODS_OF(Component, AnimEvent_EndCinema_RocketDestroy, AnimEvent_EndCinema_RocketDestroy_Scrap)

private:
    void Play(std::string_view film);
    Routine Replay(std::function<void()> onCinematicEnd);

    Ref<Animator> animator;
    bool _isPlaying = false;
};

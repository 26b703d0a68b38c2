#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cinematics.h"

/// The end of the rocket, in a set of its own beside whatever is loaded. Its camera and its light lie below it: while it is off,
/// the map is seen.
class LaunchPad_Controller_forVideo : public Component, public IReplay {
public:
    /// The ship is blown up.
    void PlayCinema_RocketDestroy() { Play("is_ROCKET"); }
    /// What is left of it falls before the player's car.
    void PlayCinema_RocketDestroy_Scrap() { Play("is_SCRAP"); }
    bool IsPlaying() const { return _isPlaying; }

    /// Both, one after the other.
    void Init(std::function<void()> onCinematicEnd) override { Start(Replay(std::move(onCinematicEnd))); }

    // The film's last frames call these.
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

#include "game/map/launch_pad_cinematic.h"

COMPONENT(LaunchPad_Controller_forVideo)

void LaunchPad_Controller_forVideo::Play(std::string_view film) {
    _isPlaying = true;
    animator->SetTrigger(film);
}

Routine LaunchPad_Controller_forVideo::Replay(std::function<void()> onCinematicEnd) {
    const auto isOver = [this] { return !_isPlaying; };
    PlayCinema_RocketDestroy();
    co_await Until(isOver);
    PlayCinema_RocketDestroy_Scrap();
    co_await Until(isOver);
    onCinematicEnd();
}

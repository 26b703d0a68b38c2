#include "game/cinematics/cinematic.h"

COMPONENT(Cinematic)
COMPONENT(LevelCinematic)

void Cinematic::Init(std::function<void()> onCinematicEnd) {
    _onCinematicEnd = std::move(onCinematicEnd);
    _film->SetActive(true);
    GetAnimator().Marker("end").onEnter.Add(*this, [this] { OnCinematicEnd(); });
    GetAnimator().Play("play");
}

void Cinematic::OnCinematicEnd() {
    if (std::exchange(_isEndCinematic, true)) return;
    if (const auto onEnd = std::exchange(_onCinematicEnd, {})) onEnd(); // last, since it may destroy this
}

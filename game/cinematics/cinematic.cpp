#include "game/cinematics/cinematic.h"

#include "engine/scene/scenes.h"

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

void LevelCinematic::Play(std::function<void()> onCinematicEnd) {
    if (auto* light = Scenes::FindFirst<Atmosphere>()) light->SetFocus(_focus.Get()); // until that is gone
    Init(std::move(onCinematicEnd));
}

void LevelCinematic::Skip() {
    GetAnimator().Play("camera_idle");
    OnCinematicEnd();
}

#include "game/level/secret_place.h"

#include "game/level/level_controller.h"

COMPONENT(SecretPlace_Trigger)
COMPONENT(SecretPlace_Controller)

void SecretPlace_Trigger::OnTriggerEnter(Collider& other) {
    const auto* level = Level_Controller::Instance();
    if (OnEnter && level && level->Player() && other.Object().Id() == level->Player()->Object().Id()) OnEnter();
}

void SecretPlace_Controller::OnFirstFrame() {
    if (EnterTrigger) EnterTrigger->OnEnter = [this] { Enter(); };
}

void SecretPlace_Controller::Enter() {
    auto& level = *Level_Controller::Instance();
    if (!std::exchange(level.SecretPlaceOpen, true) && level.HUD()) level.HUD()->ShowSecretPlace();
    _clock.Set({.freezeTime = true});
    for (const auto& exit : ExitTriggers)
        if (exit) exit->OnEnter = [this] { _clock.Release(); };
}

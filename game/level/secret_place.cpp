#include "game/level/secret_place.h"

#include "engine/core/text.h"
#include "game/data/config/game_constants.h"
#include "game/level/level_controller.h"
#include "game/services/analytics_manager.h"

COMPONENT(SecretPlace_Trigger)
COMPONENT(SecretPlace_Controller)

void SecretPlace_Trigger::OnTriggerEnter(Collider& other) {
    if (OnEnter && !Fight::IsOver() && other.Object().Tag() == GameConstants::TagPlayer) OnEnter();
}

void SecretPlace_Controller::OnFirstFrame() {
    for (const auto& enter : EnterTriggers)
        if (enter) enter->OnEnter = [this, enter] { Enter(*enter); };
}

void SecretPlace_Controller::Enter(SecretPlace_Trigger& end) {
    auto& level = *Level_Controller::Instance();
    if (!std::exchange(level.Tally.SecretPlaceOpen, true)) {
        level.HUD()->ShowSecretPlace();
        Templates::Make("effects/secret_found", &end.GetTransform());
        const std::string label = Format("level_{}_{}", level.Tally.Pack, level.Tally.Level);
        AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::secret_places, AnalyticsManager::EventAction::found, label);
        AnalyticsManager::LogEventFA("secret_places", "secret_places", label);
    }
    _clock.Set({.stopsClock = true});
    for (const auto& exit : ExitTriggers)
        if (exit) exit->OnEnter = [this] { _clock.Release(); };
}

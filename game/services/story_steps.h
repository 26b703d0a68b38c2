#pragma once

#include "game/services/analytics_manager.h"

/// Logs a step of the story to both analytics services, once per saved game.
inline void LogStoryStep(const std::string& name) {
    AnalyticsManager::TryLogEventIfUnique(AnalyticsManager::EventCategoty::tutorial_flow_new, AnalyticsManager::EventAction::tutorial_flow_new, name);
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_" + name);
}

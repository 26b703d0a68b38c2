#pragma once

#include "game/services/analytics_manager.h"

/// A step of the story, told to both services the first time.
inline void LogStoryStep(const std::string& name) {
    AnalyticsManager::TryLogEventIfUnique(AnalyticsManager::EventCategoty::tutorial_flow_new, AnalyticsManager::EventAction::tutorial_flow_new, name);
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_" + name);
}

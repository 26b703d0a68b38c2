#include "game/tutorial/event_components.h"

#include "game/services/attribution.h"

COMPONENT(AnalyticsOnCompleteStageTutorial)
COMPONENT(AnaliticsEventOnCompletedPatternTutorial)
COMPONENT(AnaliticsEventOnSkippedPatternTutorial)
COMPONENT(ExcludeFromShadeOnRunStageTutorial)

void TutorialAnalytics::LogEvents() const {
    AnalyticsManager::TryLogEventIfUnique(_eventCategoty, _eventAction, _eventString);
    if (!_eventStringFA.empty()) AnalyticsManager::TryLogEventIfUniqueFA(_eventStringFA);
}

void AnaliticsEventOnCompletedPatternTutorial::Act() {
    LogEvents();
    if (_eventString == "17_garage_merge_finish") AdjustWrapper::Instance().LogEvent("Tutorial_Finish");
}

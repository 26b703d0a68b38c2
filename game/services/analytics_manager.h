#pragma once

#include "game/contracts/analytics.h"
#include "game/foundation/instances.h"

#include <string>

/// Sends analytics to two services. The event service gets a category, an action and a label. The parameter service gets the name of
/// an event and at most one parameter; characters that it doesn't accept are replaced.
class AnalyticsManager {
public:
    using EventCategoty = Contracts::Analytics::EventCategoty;
    using EventAction = Contracts::Analytics::EventAction;

    /// Call once, when the game is launched.
    static void StartSession();

    // `LogEvent` sends to the event service. The number at the end is ignored.
    static void LogEvent(const std::string& category, std::string action, const std::string& label, int = -1);
    static void LogEvent(EventCategoty category, EventAction action, const std::string& label, int = -1);
    static void LogEvent(EventCategoty category, const std::string& action, const std::string& label, int = -1) {
        LogEvent(EnumName(category), action, label);
    }
    /// Sends the event only once per saved game.
    static void TryLogEventIfUnique(EventCategoty category, EventAction action, const std::string& label);

    /// Sends to the parameter service. Without a parameter name the event has no parameter.
    static void LogEventFA(const std::string& eventName, const std::string& parameterName = "", const std::string& parameterValue = "");
    /// Sends the event only once per saved game.
    static void TryLogEventIfUniqueFA(const std::string& eventName, const std::string& parametrName = "", const std::string& parametrValue = "");

    static std::string ConvertToValidStrFA(std::string input);
    static bool IsValidSymbol(char sym) { return sym != '.' && sym != ',' && sym != ' '; }

    /// Called after every scene load: stops measuring the loading time.
    static void TrackNewLevel();
};

/// Logs every item that is added to the inventory.
class AnalyticsHandler : public DontDestroyOnLoadInstance<AnalyticsHandler> {
public:
    FIELDS_OF(DontDestroyOnLoadInstance<AnalyticsHandler>)

protected:
    void OnCreated() override;
};

/// Measures loading times, from the first scene until the game quits.
class PerfomanceTuner : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
};

#pragma once

#include "game/contracts/analytics.h"
#include "game/foundation/instances.h"

#include <string>

/// Tells two services what happens in the game. The event service gets events of a category with one parameter; the parameter
/// service gets events of any name, with one parameter or none, and its texts are cleaned of what it refuses.
class AnalyticsManager {
public:
    using EventCategoty = Contracts::Analytics::EventCategoty;
    using EventAction = Contracts::Analytics::EventAction;

    /// Once, when the game is launched.
    static void StartSession();

    // To the event service. The number at the end is for callers that give one; no service wants it.
    static void LogEvent(const std::string& category, std::string action, const std::string& label, int = -1);
    static void LogEvent(EventCategoty category, EventAction action, const std::string& label, int = -1);
    static void LogEvent(EventCategoty category, const std::string& action, const std::string& label, int = -1) {
        LogEvent(EnumName(category), action, label);
    }
    /// Once in a saved game.
    static void TryLogEventIfUnique(EventCategoty category, EventAction action, const std::string& label);

    /// To the parameter service; an empty parameter name is an event without one.
    static void LogEventFA(const std::string& eventName, const std::string& parameterName = "", const std::string& parameterValue = "");
    /// Once in a saved game.
    static void TryLogEventIfUniqueFA(const std::string& eventName, const std::string& parametrName = "", const std::string& parametrValue = "");

    static std::string ConvertToValidStrFA(std::string input);
    static bool IsValidSymbol(char sym) { return sym != '.' && sym != ',' && sym != ' '; }

    /// After every load of a scene: the player waits no longer.
    static void TrackNewLevel();
};

/// Tells of every item that comes into the inventory.
class AnalyticsHandler : public DontDestroyOnLoadInstance<AnalyticsHandler> {
public:
    FIELDS_OF(DontDestroyOnLoadInstance<AnalyticsHandler>)

protected:
    void OnCreated() override;
};

/// Measures how long the player waits, from the first scene to the end of the run.
class PerfomanceTuner : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
};

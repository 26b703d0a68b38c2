#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"

#include <string>
#include <string_view>
#include <vector>

/// Analytics events. They are sent to no server, only written to a file in the user's folder, one per line.
namespace Tracking {
ENUM(Channel, Events, Parameters, Attribution)

struct Event {
    Channel channel;
    std::string name, parameter, value;
    bool operator==(const Event&) const = default;
};

void Send(Event event);
/// Returns the events sent since the last call (at most 1,000), for tests.
std::vector<Event> TakeSent();
}

/// Measures how long the player has to wait.
namespace Telemetry {
/// Returns the status of the measurements: always "OK", since nothing has to be started.
std::string Start();
/// Starts to measure a wait, such as "inter-level" or "warm start". Several may run in parallel.
void Begin(std::string wait);
/// Ends the wait of that name, or all of them if it's empty, and reports how many seconds each took.
void End(std::string_view wait = {});
/// Fired for each reported wait, in a later frame, with its name and seconds.
extern Event<const std::string&> onUploaded;
}

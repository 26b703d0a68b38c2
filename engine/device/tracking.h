#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"

#include <string>
#include <string_view>
#include <vector>

/// What happens in the game, told to those who count it. Here it ends in a file of the user's, one event a line.
namespace Tracking {
ENUM(Channel, Events, Parameters, Attribution)

struct Event {
    Channel channel;
    std::string name, parameter, value;
    bool operator==(const Event&) const = default;
};

void Send(Event event);
/// What was sent since the last call (at most 1,000), for tests.
std::vector<Event> TakeSent();
}

/// How long the player waits.
namespace Telemetry {
/// Says how it went.
std::string Start();
/// A wait begins: "inter-level", "warm start". Several may run at once.
void Begin(std::string wait);
/// Ends that one, or all of them; each is told with its seconds.
void End(std::string_view wait = {});
/// With the name of what was handed on, a moment later.
extern Event<const std::string&> onUploaded;
}

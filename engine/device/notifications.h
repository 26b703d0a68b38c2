#pragma once

#include "engine/core/event.h"
#include "engine/core/fields.h"

#include <string>
#include <vector>

/// Lines that the phone shows at a time, also when the game isn't running.
namespace Notifications {
struct Notification {
    int id = 0;
    std::string channel, title, text;
    DateTime time; ///< UTC
    bool isShownInGame = true;

    FIELDS(id, channel, title, text, time, isShownInGame)
};

void AddChannel(const std::string& id, const std::string& name, const std::string& description, int importance);
/// The id that cancels it; never 0.
int Schedule(Notification notification);
void Cancel(int id);
void CancelAll();
std::vector<Notification> Scheduled();

/// One was due while the game runs.
extern Event<const Notification&> onReceived;
}

/// Messages that servers send to this phone.
namespace Push {
void Start(const std::string& application);
/// The phone's id at the service; empty until a frame after the start.
const std::string& UserId();
}

#pragma once

#include "engine/core/event.h"
#include "engine/core/fields.h"

#include <string>
#include <vector>

/// Messages that the operating system shows at a given time, even when the game isn't running.
namespace Notifications {
struct Notification {
    int id = 0;
    std::string channel, title, text;
    DateTime time; ///< UTC
    bool isShownInGame = true;

    FIELDS(id, channel, title, text, time, isShownInGame)
};

void AddChannel(const std::string& id, const std::string& name, const std::string& description, int importance);
/// Returns the id for `Cancel`; never 0.
int Schedule(Notification notification);
void Cancel(int id);
void CancelAll();
std::vector<Notification> Scheduled();

/// Fired when a notification comes due while the game is running.
extern Event<const Notification&> onReceived;
}

/// Push messages from servers to this device.
namespace Push {
void Start(const std::string& application);
/// This device's id at the push service. On the first run, empty until the frame after `Start`.
const std::string& UserId();
}

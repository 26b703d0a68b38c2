#pragma once

#include "engine/core/date_time.h"

#include <string>

/// Notifications that the system shows when something in the game is ready. Code that schedules one records it in the saved game, so
/// that it can be canceled later, even in another run.
class NotificationWrapper {
public:
    /// Call once at start-up. Cancels everything scheduled before, since the player is back.
    static void InitAndroid();
    static void RegistrationChannel(const std::string& id, const std::string& name);

    /// Schedules a notification in `time` seconds. Its channel is called "channel" plus `id`: "channel5". `message` is a text key.
    /// Returns the id with which it can be canceled.
    static int ScheduleLocalNotification(int id, const std::string& title, const std::string& message, float time);
    /// Schedules a notification for `time` by the device's clock. It isn't shown while the game is running.
    static int ScheduleLocalNotification(const std::string& idChanel, const std::string& title, const std::string& message, DateTime time);
    /// Cancels a notification and deletes its record.
    static void Clear(int id);
    static void ClearAll();
};

/// Push messages that the developer sends to all players.
class OneSignalManager {
public:
    /// Starts the push service. Saves the id that the service gives this device as soon as it is known.
    static bool Init();
};

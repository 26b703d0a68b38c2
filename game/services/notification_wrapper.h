#pragma once

#include "engine/core/date_time.h"

#include <string>

/// Lines that the phone shows when something in the game is ready. Whoever schedules one records it in the saved game, so that
/// it can be cancelled later, also by a later run.
class NotificationWrapper {
public:
    /// Once at the start. What was scheduled before is cancelled: the player is here.
    static void InitAndroid();
    static void RegistrationChannel(const std::string& id, const std::string& name);

    /// The message is the key of a text. Fires after so many seconds on "channel" and the number; gives the id that cancels it.
    static int ScheduleLocalNotification(int id, const std::string& title, const std::string& message, float time);
    /// At a moment of the device's clock, and not while the game runs.
    static int ScheduleLocalNotification(const std::string& idChanel, const std::string& title, const std::string& message, DateTime time);
    /// Cancels one and forgets its record.
    static void Clear(int id);
    static void ClearAll();
};

/// Messages that the makers send to all phones.
class OneSignalManager {
public:
    /// The phone's id at the service goes into the settings as soon as it is known.
    static bool Init();
};

#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "game/contracts/enum_forwards.h"
#include "game/contracts/users.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

/// A default callback that another subsystem can replace.
template<class Answer> struct ServiceHook : std::function<Answer> {
    using std::function<Answer>::function;
    /// Sets the callback. Always returns true, for use in an initializer: `const bool answers = ...SetHandler(...)`.
    bool SetHandler(std::function<Answer> answer) {
        this->swap(answer);
        return true;
    }
};

/// Events and callbacks that connect the saved game and its rules to other subsystems. As long as no subsystem uses them, events are
/// ignored and callbacks run their defaults.
struct ServiceHooks {
    /// Sends an event to analytics. Arguments: event, parameter, value.
    Event<const std::string&, const std::string&, const std::string&> onStatistics;
    /// The player's total of stars has reached a multiple of five. Argument: that total.
    Event<int> onStars;
    /// The player did something that a weekly mission may count. Arguments: type of mission, amount.
    Event<Contracts::WeeklyMissions_Manager::Type, float> onWeeklyAction;
    /// Requests that the whole saved game be copied to the player's account.
    Event<> onCloudSaveNeeded;
    /// An equipment slot of a car was unlocked. Arguments: car, equipment type, slot position.
    Event<int, EquipmentType, int> onSlotUnlocked;
    /// The player got a new car. Argument: the car's name.
    Event<const std::string&> onCarOwned;
    /// The player was given rubies or resources. Argument: their number.
    Event<int> onResourcesCollected;
    Event<> onBoxOpened, onCarUpgraded;
    /// A level was lost, and an item that the player doesn't own could have helped. Raised once the fight has calmed down.
    Event<Contracts::Purchaser_v2::Type> onTrialOffer;

    // Steps of start-up, in order
    Event<> onStartSession, onFetchOffers, onStartServices, onCheckWeek, onStartContent, onSignIn, onFetchShop;
    /// Fetches the true time, or reports that it's unavailable.
    ServiceHook<void(std::function<void(DateTime)>, std::function<void()>)> loadTime = [](auto, auto failed) { failed(); };
    /// Fetches the game's remote settings, then calls back, even if that has failed.
    ServiceHook<void(std::function<void()>)> fetchConstants = [](auto done) { done(); };

    /// Schedules a notification: channel, title, text, delay in seconds. Returns an id, or 0 if the notification was rejected.
    ServiceHook<int(int, const std::string&, const std::string&, int)> scheduleNotification = [](auto&&...) { return 0; };
    /// Cancels a notification and deletes its record in the saved game.
    ServiceHook<void(int)> clearNotification = [](int) {};
    /// Cancels all notifications, including those of a saved game that was replaced.
    ServiceHook<void()> cancelNotifications = [] {};

    struct Names {
        Contracts::NickNamesGenerationSettings::GenerationSettings settings;
        int amount, chance;
    };
    ServiceHook<std::vector<std::string>(int, const std::vector<Names>&)> generateNickNames = [](int count, auto&&) {
        return std::vector<std::string>(size_t(std::max(0, count)), "player");
    };
    /// Creates a simulated user for a match, with an id that isn't in the given list.
    ServiceHook<std::shared_ptr<IUserData>(const std::vector<int>&)> generateUser = [](auto&&) { return nullptr; };

    static ServiceHooks& Get() {
        static ServiceHooks hooks;
        return hooks;
    }
};

#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "game/contracts/kinds.h"
#include "game/contracts/users.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

/// What somebody else answers, or the function that stands here while nobody does.
template<class Answer> struct Question : std::function<Answer> {
    using std::function<Answer>::function;
    /// From now on he is asked. Always true, so that a source file can say it once: `const bool answers = ...AnswerBy(...)`.
    bool AnswerBy(std::function<Answer> answer) {
        this->swap(answer);
        return true;
    }
};

/// What the saved game and its rules tell and ask those who know more. Without an owner nothing is told, and the answers are
/// those given here.
struct Outside {
    /// Event, parameter and value, for the statistics of play.
    Event<const std::string&, const std::string&, const std::string&> onStatistics;
    /// Every fifth star that the player wins, with all he has.
    Event<int> onStars;
    /// Progress that a weekly mission may count.
    Event<Contracts::WeeklyMissions_Manager::Type, float> onWeeklyAction;
    /// The whole saved game should also be written where the player's account keeps it.
    Event<> onSaveElsewhere;
    /// A car's place for equipment opened: the car, its kind, its position.
    Event<int, EquipmentType, int> onSlotUnlocked;
    /// The player got a car that he didn't have: its name.
    Event<const std::string&> onCarOwned;
    /// Rubies and resources that he was given.
    Event<int> onResourcesCollected;
    Event<> onBoxOpened, onCarUpgraded;
    /// A level was lost, and an item that the player doesn't have could have helped. Told when the fight has calmed down.
    Event<Contracts::Purchaser_v2::Type> onCouldTryEquipment;

    // What start-up asks for, in its order
    Event<> onStartSession, onFetchOffers, onStartServices, onCheckWeek, onStartContent, onSignIn, onFetchShop;
    /// The true time, or that it can't be had.
    Question<void(std::function<void(DateTime)>, std::function<void()>)> loadTime = [](auto, auto failed) { failed(); };
    /// The remote values of the game; the callback comes in any case.
    Question<void(std::function<void()>)> fetchConstants = [](auto done) { done(); };

    /// Channel, title, text and seconds to wait; gives an id, 0 when it wasn't accepted.
    Question<int(int, const std::string&, const std::string&, int)> scheduleNotification = [](auto&&...) { return 0; };
    /// Also forgets its record in the saved game.
    Question<void(int)> clearNotification = [](int) {};
    /// All of them, also those of a saved game that was replaced.
    Question<void()> cancelNotifications = [] {};

    struct Names {
        Contracts::NickNamesGenerationSettings::GenerationSettings settings;
        int amount, chance;
    };
    Question<std::vector<std::string>(int, const std::vector<Names>&)> generateNickNames = [](int count, auto&&) {
        return std::vector<std::string>(size_t(std::max(0, count)), "player");
    };
    /// A simulated user for a match, none of those.
    Question<std::shared_ptr<IUserData>(const std::vector<int>&)> generateUser = [](auto&&) { return nullptr; };

    static Outside& Get() {
        static Outside outside;
        return outside;
    }
};

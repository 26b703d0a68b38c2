#pragma once

#include "engine/core/date_time.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

/// Data that the platform stores for its players: saved games, achievements, leaderboards. Callbacks are called in a later frame.
namespace GameServices {
void SignIn(std::function<void(bool ok)> done);
bool IsSignedIn();

/// Describes a saved game that was opened. Stays valid after a commit.
struct SavedGame {
    std::string name;
    bool isOpen = true;
    DateTime modified; ///< UTC
    std::string description;
    TimeSpan played;
    int version = 0;
};
using SavedGameHandle = std::shared_ptr<SavedGame>;

struct SavedGameUpdate {
    TimeSpan played;
    std::string description;
    std::string cover; ///< cover image, as a PNG file; empty: none
};

/// Opens a saved game, or an empty one if it has never been written. On failure, `done` is called with null. If another device has
/// saved in the meantime, `Commit` keeps the version that was played longer.
void Open(const std::string& name, std::function<void(SavedGameHandle)> done);
void Read(SavedGameHandle game, std::function<void(std::optional<std::string> bytes)> done);
void Commit(SavedGameHandle game, SavedGameUpdate update, std::string bytes, std::function<void(bool ok)> done);
bool Delete(SavedGameHandle game);

/// An achievement may take several steps. `Unlock` completes all of them.
void Unlock(const std::string& achievement);
void AddSteps(const std::string& achievement, int steps);
void SubmitScore(const std::string& leaderboard, int64_t score);
/// Opens one of the platform's own windows. `nameOf` returns the localized name of an id, and may add a second line that explains it.
void ShowAchievements(const std::string& title, const std::function<std::string(std::string_view)>& nameOf);
void ShowLeaderboards(const std::string& title, const std::function<std::string(std::string_view)>& nameOf);

/// The player's progress in an achievement. The number of steps needed comes from assets/config/platform.json.
struct Achievement {
    int steps = 0, needed = 1;
    bool isDone = false;
};
Achievement GetAchievement(const std::string& achievement);
int64_t BestScore(const std::string& leaderboard);
}

#pragma once

#include "game/data/rewards.h"
#include "game/foundation/instances.h"

#include <vector>

/// Runs three weekly missions at a time: an easy, a medium and a hard one. Counts the player's actions for them, starts new weeks and
/// knows which rewards can be taken. Everything is stored in the saved game.
class WeeklyMissions_Manager : public DontDestroyOnLoadInstance<WeeklyMissions_Manager> {
public:
    using Type = Contracts::WeeklyMissions_Manager::Type;
    using Complexity = Contracts::WeeklyMissions_Manager::Complexity;

    /// Subscribes to the upgrades of all cars. Call again when the saved game has been replaced.
    void ReInit();
    void AddMissionAction(Type type, float value);

    /// Starts a new week when it's time, and makes sure that there are missions.
    void CheckTime();
    /// Ends the cooldown of missions whose time has come.
    void CheckMissions();
    /// Replaces a mission with another one of the same complexity. With `noTime`, no cooldown follows when the new mission is
    /// completed.
    void ReplaceMissions(Complexity complexity, int indexToReplace, bool noTime) { CreateMission(complexity, indexToReplace, noTime); }

    /// Whether a reward of the weekly track is reached and hasn't been taken yet.
    bool CanGetActiveReward(int index) const;
    /// Whether the reward at the week's end is reached and hasn't been taken yet.
    bool CanGetLast() const;

    FIELDS_OF(DontDestroyOnLoadInstance<WeeklyMissions_Manager>)

private:
    void CreateMission(Complexity complexity, int indexToReplace, bool noTime);
    int GetNewMission_ID(Complexity complexity) const;
};

/// The rewards for the points won in a week.
namespace WeekRewards {
/// Adds the points of a completed mission. Its slot then waits for the next one.
void TakeMission(int index);
/// Gives the player the reward at a position of the weekly track. The position after the last one stands for the end of the week:
/// taking that reward also gives all others that are left, and starts a new week. Returns what was given, or nothing if the player
/// doesn't have enough points.
std::vector<Reward> Take(int index);
/// Gives the player all rewards that can be taken.
void TakeAll();
/// Whether any reward can be taken.
bool IsExistReward();
}

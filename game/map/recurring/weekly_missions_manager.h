#pragma once

#include "game/data/rewards.h"
#include "game/foundation/instances.h"

#include <vector>

/// Keeps three missions going, an easy, a medium and a hard one. It hears what the player does, counts it for the missions that
/// want it, begins new weeks and says which rewards may be taken. All of it stands in the saved game.
class WeeklyMissions_Manager : public DontDestroyOnLoadInstance<WeeklyMissions_Manager> {
public:
    using Type = Contracts::WeeklyMissions_Manager::Type;
    using Complexity = Contracts::WeeklyMissions_Manager::Complexity;

    /// Listens to the upgrades of all cars. To be repeated when the saved game was replaced.
    void ReInit();
    void AddMissionAction(Type type, float value);

    /// Begins a new week when one is due, and sees to it that there are missions.
    void CheckTime();
    /// Ends the wait of missions whose time has come.
    void CheckMissions();
    /// Another mission of that complexity takes the place; it may be taken again after its hours, or at once.
    void ReplaceMissions(Complexity complexity, int indexToReplace, bool noTime) { CreateMission(complexity, indexToReplace, noTime); }

    /// A reward of the week's line that is reached and not yet taken.
    bool CanGetActiveReward(int index) const;
    /// The same for the reward at the week's end.
    bool CanGetLast() const;

    FIELDS_OF(DontDestroyOnLoadInstance<WeeklyMissions_Manager>)

private:
    void CreateMission(Complexity complexity, int indexToReplace, bool noTime);
    int GetNewMission_ID(Complexity complexity) const;
};

/// What the points of a week pay.
namespace WeekRewards {
/// A completed mission gives its points, and its place waits for the next one.
void TakeMission(int index);
/// Takes the reward at that place of the line; the place behind the line is the week's end. That takes along whatever was left
/// on the line and begins a new week. Tells what the player was given, nothing when the reward isn't reached.
std::vector<Reward> Take(int index);
/// Some reward waits to be taken.
bool IsExistReward();
}

#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/tutorial.h"

// Adjusts the saved game to the configuration tables at every start: first `Progress::Game::ModifyProgressByConfigs`, then these
// repairs in this order, then the conversion of data from older versions.

/// Takes back cars that the player hasn't unlocked by the rules.
void CheckValidBuyedCar_Bug();
/// Recomputes stats and unlocked slots from each car's upgrade level.
void CheckValidProgress_CarsUpgrades();
void CheckValidProgress_CinematicsCount();
void CheckValidProgressOffers();

/// Whether the player has already received the car as a reward at the end of a week.
bool IsReceivedCarInWeeklyMission(int carId);

namespace AdaptProgressToNewVersion {
constexpr int MIN_COUNT_WIN_MAIN_MISSION_TO_GET_STAR = 1;
void Do();
}

/// Adjusts the saved game of players who quit in the middle of a lesson.
namespace ModifierProgressForTutorial {
using Pattern = TutorialConfig::Pattern::Type;
void Modify();
bool IsCompleted(Pattern type);
/// Returns true when start-up should load `scene` to continue the tutorial.
bool TryGetSceneForTutorial(Contracts::Game::Scenes& scene);
}

#pragma once

#include "game/contracts/kinds.h"
#include "game/data/config/tutorial.h"

// At every start the saved game is brought in line with the tables of the game: first `Progress::Game::ModifyProgressByConfigs`, then
// these repairs in this order, then what older versions stored.

/// Cars that the rules of their unlocking don't grant are taken back.
void CheckValidBuyedCar_Bug();
/// Stats and open slots follow from the steps taken.
void CheckValidProgress_CarsUpgrades();
void CheckValidProgress_CinematicsCount();
void CheckValidProgressOffers();

/// A car stands among the rewards of the weeks' ends before the one that comes next.
bool IsReceivedCarInWeeklyMission(int carId);

namespace AdaptProgressToNewVersion {
constexpr int MIN_COUNT_WIN_MAIN_MISSION_TO_GET_STAR = 1;
void Do();
}

/// Where a player stands who left in the middle of a lesson.
namespace ModifierProgressForTutorial {
using Pattern = TutorialConfig::Pattern::Type;
void Modify();
bool IsCompleted(Pattern type);
/// True when start-up should lead to that scene.
bool TryGetSceneForTutorial(Contracts::Game::Scenes& scene);
}

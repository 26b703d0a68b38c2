#pragma once

#include "game/data/rewards.h"

#include <optional>

/// The cinema's line of rewards: one opens after the other, a while after the last was taken, and after some hours a new line
/// begins.
namespace CinemaLine {
/// What lies in a panel of the present line.
Reward At(int panel);
/// Gives the next reward to the player; none when its time hasn't come.
std::optional<Reward> TakeNext();
/// When the present line ends.
DateTime WhenEnds();
}

#pragma once

#include "game/data/rewards.h"

#include <optional>

/// The cinema's reward track. Each reward opens some time after the last one was taken; after some hours a new track starts.
namespace CinemaRewardTrack {
/// Returns the reward at a position of the current track.
Reward At(int panel);
/// Gives the next reward to the player. Returns nothing if it isn't open yet.
std::optional<Reward> TakeNext();
/// When the current track ends.
DateTime EndTime();
}

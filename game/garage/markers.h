#pragma once

/// What waits for the player, reckoned from the saved game.
namespace MarkerSystem {
/// A gift box can be opened, or one could be put into a free slot.
bool CheckMarkerSlotsForBoxes();
}

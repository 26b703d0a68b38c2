#include "game/garage/markers.h"

#include "game/data/progress/boxes.h"

bool MarkerSystem::CheckMarkerSlotsForBoxes() {
    const bool isBoxWaiting = !Progress::GetNotUnlockingBoxes().empty();
    return std::ranges::any_of(Progress::slotsBoxUnlockingManager().slots,
                               [&](const auto& slot) { return slot->isUnlocked && (slot->IsExistBox() ? slot->isUnlockedBox : isBoxWaiting); });
}

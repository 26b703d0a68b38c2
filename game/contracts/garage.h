#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"
#include "engine/core/tracked.h"

/// The garage's categories, for those who lead there.
class IGarageCategories {
public:
    CLASS_ENUM(Category, Boxes, Cars, Equipment, Levels)
    virtual ~IGarageCategories() = default;
    virtual void Press(Category category) = 0; ///< as if the player had pressed it
};
inline Ref<IGarageCategories>& GarageCategories() {
    static Ref<IGarageCategories> owner;
    return owner;
}

/// The room in which one item is shown at work, alone or within the garage. What is shown there stands in `Game`:
/// `TestRoomSelectedGadgetType`, `TestRoomSelectedDeviceId` and `testRoomSelectedEqupmentTier`.
class ITestRoom {
public:
    virtual ~ITestRoom() = default;
    /// Opens it on the chosen item, or closes it.
    virtual void SwitchTo(bool open) = 0;
};
inline Ref<ITestRoom>& TestRoom() {
    static Ref<ITestRoom> owner;
    return owner;
}
/// The player leaves the room, by its button or the way back. Whoever opened it closes it.
inline Event<>& onExitTestRoom() {
    static Event<> event;
    return event;
}

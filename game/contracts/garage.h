#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"
#include "engine/core/tracked.h"

/// The garage's categories, for code that leads the player to them.
class IGarageCategories {
public:
    CLASS_ENUM(Category, Boxes, Cars, Equipment, Levels)
    virtual ~IGarageCategories() = default;
    virtual void Press(Category category) = 0; ///< acts as if the player had pressed the button
};
inline Ref<IGarageCategories>& GarageCategories() {
    static Ref<IGarageCategories> owner;
    return owner;
}

/// The test room, which shows one item in action, by itself or inside the garage. The item is set in `SceneParameters`:
/// `TestRoomSelectedGadgetType`, `TestRoomSelectedDeviceId` and `testRoomSelectedEqupmentTier`.
class ITestRoom {
public:
    virtual ~ITestRoom() = default;
    /// Opens the room with the selected item, or closes it.
    virtual void SwitchTo(bool open) = 0;
};
inline Ref<ITestRoom>& TestRoom() {
    static Ref<ITestRoom> owner;
    return owner;
}
/// Raised when the player leaves the test room, by its button or by going back. Whatever opened the room has to close it.
inline Event<>& onExitTestRoom() {
    static Event<> event;
    return event;
}

#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/scene/component.h"

#include <map>

/// Detects swipes up and down by several fingers together, or by the mouse while Ctrl is held. Fires in every frame while the swipe is
/// long enough.
class SwipeHandler : public Component {
public:
    Event<> onShow, onHide; ///< `onShow`: fingers swiped down; `onHide`: fingers swiped up

    FIELDS_OF(Component, minTouchCount)

protected:
    void OnFrame() override;

private:
    /// Whether every finger has swiped far enough in that direction; 1 is up.
    bool HasSwiped(float direction) const;

    int minTouchCount = 3;
    std::map<int, Vec2> allTouches; // where each finger on the screen started, in pixels
};

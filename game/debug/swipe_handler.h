#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/scene/component.h"

#include <map>

/// Several fingers that move up or down together. Told in every frame in which they are far enough from where they began.
class SwipeHandler : public Component {
public:
    Event<> onShow, onHide; ///< down, up

    FIELDS_OF(Component, minTouchCount)

protected:
    void OnFrame() override;

private:
    /// Whether every finger has gone so far that way: 1 is up.
    bool HasSwiped(float direction) const;

    int minTouchCount = 3;
    std::map<int, Vec2> allTouches; // where each finger that is down began, pixels
};

#include "game/debug/swipe_handler.h"

#include "engine/input/input.h"
#include "engine/render/renderer.h"

#include <algorithm>

COMPONENT(SwipeHandler)

void SwipeHandler::OnFrame() {
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) allTouches[touch.finger] = touch.position;
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) allTouches.erase(touch.finger);
    }
    if (int(allTouches.size()) < (Input::KeyHeld("Left Ctrl") ? 1 : minTouchCount)) return;
    if (HasSwiped(-1)) onShow();
    else if (HasSwiped(1)) onHide();
}

bool SwipeHandler::HasSwiped(float direction) const {
    constexpr float Way = 0.3f; // length of a swipe, as a fraction of the screen's height
    const auto& touches = Input::Touches();
    return touches.size() == allTouches.size() && std::ranges::all_of(touches, [&](const Touch& touch) {
               const auto start = allTouches.find(touch.finger);
               return start != allTouches.end() && (touch.position.y - start->second.y) * direction >= Way * float(Renderer::Height());
           });
}

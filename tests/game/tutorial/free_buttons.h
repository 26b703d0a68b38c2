#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

#include <vector>

/// All that a finger could press now.
inline std::vector<Button*> FreeButtons() {
    std::vector<Button*> free;
    for (Button* button : Scenes::FindAll<Button>()) {
        const auto* widget = button->Get<Widget>();
        const Widget* top = widget && button->IsInteractable() ? Canvas::WidgetAt(widget->Center()) : nullptr;
        if (top && top->GetTransform().IsChildOf(button->GetTransform())) free.push_back(button);
    }
    return free;
}

#pragma once

#include "engine/ui/controls.h"

#include <vector>

/// All that a finger could press now.
inline std::vector<Button*> FreeButtons() {
    std::vector<Button*> free;
    for (const SceneObject* object : Pointers::Pressable())
        if (auto* button = object->Get<Button>()) free.push_back(button);
    return free;
}

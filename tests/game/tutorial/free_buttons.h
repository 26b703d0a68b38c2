#pragma once

#include "engine/ui/controls.h"

#include <vector>

/// Returns all buttons that a player could tap at the moment.
inline std::vector<Button*> FreeButtons() {
    std::vector<Button*> free;
    for (const SceneObject* object : Pointers::Pressable())
        if (auto* button = object->Get<Button>()) free.push_back(button);
    return free;
}

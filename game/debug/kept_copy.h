#pragma once

#include "engine/scene/scenes.h"

#include <stdexcept>
#include <string>

/// The one copy of a template that outlives all scenes, by the component that it brings. Made when it is first needed.
template<class T> T& KeptCopy(const std::string& path) {
    static Ref<T> copy;
    if (copy) return *copy;
    SceneObject* made = Templates::Make(path);
    if (!made || !made->Get<T>()) throw std::runtime_error(path + " can't be made");
    Scenes::Keep(*made);
    copy = made->Get<T>();
    return *copy;
}

#pragma once

#include "engine/scene/scenes.h"

#include <stdexcept>
#include <string>

/// Returns the component `T` of a template's only instance, which is created on first use and outlives all scenes.
template<class T> T& PersistentInstance(const std::string& path) {
    static Ref<T> copy;
    if (copy) return *copy;
    SceneObject* made = Templates::Make(path);
    if (!made || !made->Get<T>()) throw std::runtime_error(path + " can't be made");
    Scenes::MakePersistent(*made);
    copy = made->Get<T>();
    return *copy;
}

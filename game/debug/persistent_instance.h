#pragma once

#include "engine/scene/scenes.h"

#include <stdexcept>
#include <string>

/// Returns the component `T` of an object that outlives all scenes. The first call creates that object from the template at `path`.
template<class T> T& PersistentInstance(const std::string& path) {
    static Ref<T> copy;
    if (copy) return *copy;
    SceneObject* made = Templates::Make(path);
    if (!made || !made->Get<T>()) throw std::runtime_error(path + " can't be made");
    Scenes::MakePersistent(*made);
    copy = made->Get<T>();
    return *copy;
}

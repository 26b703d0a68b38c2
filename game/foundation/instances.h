#pragma once

#include "engine/core/fields.h"
#include "engine/scene/scenes.h"

#include <string>

/// Base of components that exist once, on an object of their own ("_" and the class name with a small first letter), and
/// outlive every scene. Made on first use.
template<class T> class DontDestroyOnLoadInstance : public Component {
public:
    static T& Instance() {
        if (_instance) return *_instance;
        std::string name = TypeName<T>();
        name[0] = char(name[0] >= 'A' && name[0] <= 'Z' ? name[0] - 'A' + 'a' : name[0]);
        SceneObject& object = SceneObject::Create("_" + name);
        Scenes::Keep(object);
        object.SetActive(false); // so that its creation hook finds the instance set
        T& made = object.Add<T>();
        _instance = &made;
        object.SetActive(true);
        return made;
    }
    /// False before the first use.
    static bool Exists() { return bool(_instance); }

    FIELDS_OF(Component)

private:
    static inline Ref<T> _instance;
};

#pragma once

#include "engine/core/fields.h"
#include "engine/scene/scenes.h"

#include <string>

/// Base of components that exist only once and outlive every scene. Created on first use, on an object of its own. The object's name
/// is "_" and the class name with a lower-case first letter.
template<class T> class DontDestroyOnLoadInstance : public Component {
public:
    static T& Instance() {
        if (_instance) return *_instance;
        std::string name = TypeName<T>();
        name[0] = char(name[0] >= 'A' && name[0] <= 'Z' ? name[0] - 'A' + 'a' : name[0]);
        SceneObject& object = SceneObject::Create("_" + name);
        Scenes::MakePersistent(object);
        object.SetActive(false); // inactive until `_instance` is set, since the component's creation hook may need it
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

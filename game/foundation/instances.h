#pragma once

#include "engine/core/fields.h"
#include "engine/scene/scenes.h"

#include <string>
#include <utility>
#include <vector>

/// Finds things again by the id of their scene object.
template<class T> class CachedInstanceManager {
public:
    bool TryAdd(int instanceId, T instance) {
        if (IsExist(instanceId)) return false;
        _cachedInstances.push_back({instanceId, std::move(instance)});
        return true;
    }
    bool IsExist(int instanceId) const { return IndexOf(instanceId) >= 0; }
    bool TryGetIndex(int instanceId, int& index) const { return (index = IndexOf(instanceId)) >= 0; }
    bool TryGetByInstanceId(int instanceId, T& instance) const {
        const int index = IndexOf(instanceId);
        instance = index < 0 ? T{} : _cachedInstances[size_t(index)].instance;
        return index >= 0;
    }
    bool TryRemove(int instanceId) {
        const int index = IndexOf(instanceId);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        _cachedInstances.at(size_t(index));
        _cachedInstances.erase(_cachedInstances.begin() + index);
    }
    void Clear() { _cachedInstances.clear(); }

private:
    struct CachedInstance {
        int instanceId;
        T instance;
    };

    int IndexOf(int instanceId) const {
        for (size_t i = 0; i < _cachedInstances.size(); ++i)
            if (_cachedInstances[i].instanceId == instanceId) return int(i);
        return -1;
    }

    std::vector<CachedInstance> _cachedInstances;
};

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

/// Gives back what it was made with.
template<class T> class DecoratorT {
public:
    explicit DecoratorT(T data) : _data(std::move(data)) {}
    const T& Build() const { return _data; }

private:
    T _data;
};

/// Base of components that bring a setting of the player into the scene.
class AbstractSetting : public Component {
public:
    /// Applies the setting; called at creation and after every change.
    virtual void ReInit() {}

protected:
    void OnCreated() override { ReInit(); }

    FIELDS_OF(Component)
};

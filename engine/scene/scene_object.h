#pragma once

#include "engine/core/math.h"
#include "engine/scene/component.h"

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

class Scene;

/// An object in a scene: a name, a tag, a layer, an active flag, a pose with children (`Transform`) and components.
class SceneObject final : public Tracked {
public:
    /// Creates an active object. Without a parent it becomes a root of the active scene.
    static SceneObject& Create(std::string name, Transform* parent = nullptr);

    ~SceneObject() override;

    /// A number that no other object has, not even after this one is destroyed.
    int Id() const { return _id; }
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    int Layer() const { return _layer; } ///< 0 to 31
    void SetLayer(int layer);
    /// Incremented whenever any object changes its layer.
    static uint32_t LayerRevision() { return _layerRevision; }
    Scene& GetScene() const;

    /// The object's own flag. `IsActive` also depends on its parents.
    bool ActiveSelf() const { return _activeSelf; }
    bool IsActive() const { return _active; }
    /// Calls all hooks that the change triggers before it returns. Deactivating an object also ends its routines and those of its
    /// descendants.
    void SetActive(bool active);

    Transform& GetTransform() const { return *_transform; }

    // Look-ups find components by class or interface. They skip destroyed components, but include inactive objects.
    template<class T> T* Get() const {
        for (const auto& component : _components)
            if (component->IsAlive())
                if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    /// Searches the object itself first, then its descendants, depth first.
    template<class T> T* GetInChildren() const {
        T* found = nullptr;
        Walk([&](SceneObject& object) { return !(found = object.Get<T>()); });
        return found;
    }
    /// Searches the object itself first, then its parents upward.
    template<class T> T* GetInParents() const {
        for (const SceneObject* object = this; object; object = object->Parent())
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template<class T> std::vector<T*> GetAll() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    template<class T> std::vector<T*> GetAllInChildren() const {
        std::vector<T*> found;
        Walk([&](SceneObject& object) {
            object.Collect(found);
            return true;
        });
        return found;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    /// Finds an object by name: this one, or the first of its descendants, depth first.
    SceneObject* Find(std::string_view name) const;
    SceneObject* Parent() const;
    /// Visits this object and its descendants, depth first, until `visit` returns false.
    template<class Visit> bool Walk(Visit&& visit) const;

    /// Adds a component. On an active object, its OnCreated and OnEnabled hooks have run when this returns.
    template<class T> T& Add() {
        auto component = std::make_unique<T>();
        T& added = *component;
        Insert(std::move(component), ComponentType::Find(typeid(T)));
        return added;
    }
    Component& Add(const ComponentType& type);

    /// Runs the OnDisabled and OnDestroyed hooks of the object and its descendants; then look-ups no longer find them, and references
    /// become null. The memory stays valid until the frame ends, so a component may destroy its own object and finish its call.
    void Destroy();

private:
    friend class Component;
    friend class Transform;
    friend class World;

    explicit SceneObject(std::string name);

    void Insert(std::unique_ptr<Component> component, const ComponentType* type);
    template<class T> void Collect(std::vector<T*>& found) const {
        for (const auto& component : _components)
            if (component->IsAlive())
                if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }

    int _id;
    std::string _name, _tag;
    int _layer = 0;
    static inline uint32_t _layerRevision = 0;
    bool _activeSelf = true;
    bool _active = false;
    bool _isBeingDestroyed = false;
    bool _awaitsRelease = false; // true for templates and for roots that are still being built: they are never active
    Scene* _scene = nullptr;     // set for roots only
    Transform* _transform = nullptr;
    std::vector<std::unique_ptr<Component>> _components; // the transform is the first
};

#include "engine/scene/transform.h"

template<class Visit> bool SceneObject::Walk(Visit&& visit) const {
    if (!visit(const_cast<SceneObject&>(*this))) return false;
    for (int i = 0; i < _transform->ChildCount(); ++i)
        if (!_transform->Child(i).Object().Walk(visit)) return false;
    return true;
}

template<class T> T* Component::Get() const { return _object->Get<T>(); }
template<class T> T* Component::GetInChildren() const { return _object->GetInChildren<T>(); }
template<class T> T* Component::GetInParents() const { return _object->GetInParents<T>(); }
inline Transform& Component::GetTransform() const { return _object->GetTransform(); }
inline const std::string& Component::Name() const { return _object->Name(); }

#include "engine/scene/scene_object.h"

#include "engine/core/log.h"
#include "engine/scene/world.h"

INTERFACE(SceneObject)

SceneObject::SceneObject(std::string name) : _id(World::Get().NextId()), _name(std::move(name)) {
    auto transform = std::make_unique<Transform>();
    _transform = transform.get();
    _transform->_object = this;
    _components.push_back(std::move(transform));
    World::Get().Register(*this);
}

SceneObject::~SceneObject() { World::Get().Forget(*this); }

SceneObject& SceneObject::Create(std::string name, Transform* parent) {
    std::unique_ptr<SceneObject> made(new SceneObject(std::move(name)));
    SceneObject& object = *made;
    if (parent) {
        object._transform->_parent = parent;
        parent->_children.push_back(std::move(made));
    } else {
        World::Get().AddRoot(Scenes::Active(), std::move(made));
    }
    World::Get().Refresh(object);
    return object;
}

Scene& SceneObject::GetScene() const {
    const SceneObject* root = this;
    while (const SceneObject* parent = root->Parent()) root = parent;
    return root->_scene ? *root->_scene : Scenes::Active();
}

SceneObject* SceneObject::Parent() const { return _transform->Parent() ? &_transform->Parent()->Object() : nullptr; }

void SceneObject::SetLayer(int layer) {
    if (layer < 0 || layer > 31) {
        Log::Error("\"{}\": there is no layer {}", _name, layer);
        return;
    }
    if (_layer == layer) return;
    _layer = layer;
    ++_layerRevision;
}

void SceneObject::SetActive(bool active) {
    if (active == _activeSelf || _isBeingDestroyed || !IsAlive()) return;
    _activeSelf = active;
    World::Get().Refresh(*this);
}

SceneObject* SceneObject::Find(std::string_view name) const {
    SceneObject* found = nullptr;
    Walk([&](SceneObject& object) {
        if (object.Name() == name) found = &object;
        return !found;
    });
    return found;
}

Component& SceneObject::Add(const ComponentType& type) {
    if (!type.make) throw std::runtime_error(type.name + " can't be added to an object");
    std::unique_ptr<Component> component(type.make());
    Component& added = *component;
    Insert(std::move(component), &type);
    return added;
}

void SceneObject::Insert(std::unique_ptr<Component> component, const ComponentType* type) {
    Component& added = *component;
    added._type = type;
    added._object = this;
    _components.push_back(std::move(component));
    if (!_active) return;
    added._created = true;
    Guarded(added, [&] { added.OnCreated(); });
    World::Get().RefreshComponent(added);
}

void SceneObject::Destroy() { World::Get().Destroy(*this); }

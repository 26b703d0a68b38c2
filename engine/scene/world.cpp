#include "engine/scene/world.h"

#include "engine/core/log.h"
#include "engine/scene/scene_reader.h"

#include <cstdlib>
#include <cxxabi.h>
#include <typeinfo>
#include <utility>

void LogHookError(const Component& component, const char* what) {
    char* name = abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, nullptr);
    Log::Error("{} on \"{}\": {}", name ? name : "A component", component.Name(), what);
    std::free(name);
}

namespace {
/// Calls the listeners of `onLoaded` or `onUnloaded`. An exception is logged, and stops neither the loading of the scene nor the
/// frame.
template<class Call> void Announce(Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        Log::Error("A listener to the scenes: {}", error.what());
    }
}
}

World& World::Get() {
    static World& world = *new World(); // never destroyed, as its objects need it until the program ends
    return world;
}

World::World() {
    scenes.push_back(std::make_unique<Scene>("lasting"));
    scenes.insert(scenes.begin(), std::make_unique<Scene>(""));
    active = scenes.front().get();
}

SceneObject* World::ById(int id) const {
    const auto found = _byId.find(id);
    return found != _byId.end() && found->second->IsAlive() ? found->second : nullptr;
}

void World::AddRoot(Scene& scene, std::unique_ptr<SceneObject> root) {
    root->_scene = &scene;
    root->_transform->_parent = nullptr;
    scene._roots.push_back(std::move(root));
}

std::unique_ptr<SceneObject> World::TakeOut(SceneObject& object) {
    if (!object._transform->_parent && !object._scene) return nullptr; // the object is still owned by the code that made it
    auto& family = object._transform->_parent ? object._transform->_parent->_children : object._scene->_roots;
    for (auto it = family.begin(); it != family.end(); ++it) {
        if (it->get() != &object) continue;
        auto taken = std::move(*it);
        family.erase(it);
        return taken;
    }
    return nullptr;
}

void World::SetFlags(SceneObject& object, bool parentActive, std::vector<Component*>& touched) {
    const bool active = parentActive && object._activeSelf && !object._awaitsRelease;
    if (!active && !object._active) return; // then no descendant is active either
    object._active = active;
    for (const auto& component : object._components) touched.push_back(component.get());
    for (const auto& child : object._transform->_children) SetFlags(*child, active, touched);
}

std::vector<Component*> World::Borrow() {
    if (_scratch.size() <= _depth) _scratch.emplace_back();
    std::vector<Component*> list = std::move(_scratch[_depth++]);
    list.clear();
    return list;
}

void World::Refresh(std::span<SceneObject* const> roots) {
    std::vector<Component*> touched = Borrow();
    for (SceneObject* root : roots) {
        const SceneObject* parent = root->Parent();
        SetFlags(*root, !parent || parent->_active, touched);
    }
    // Hooks may activate, destroy and add anything, so each component's state is checked again. Destroyed ones stay in memory until
    // the frame ends.
    for (size_t i = 0; i < touched.size(); ++i) {
        Component& component = *touched[i];
        if (component._created || !component.IsAlive() || !component._object->_active) continue;
        component._created = true;
        Guarded(component, [&] { component.OnCreated(); });
    }
    for (size_t i = 0; i < touched.size(); ++i) RefreshComponent(*touched[i]);
    GiveBack(std::move(touched));
}

void World::RefreshComponent(Component& component) {
    if (!component.IsAlive()) return;
    const bool active = component._object->_active;
    const bool running = active && component._enabled && component._created;
    if (running != component._running) {
        component._running = running;
        for (int hook = 0; hook < HookCount; ++hook) {
            if (running && !component._lacksHook[hook]) {
                component._hookIndices[hook] = int(_lists[hook].size());
                _lists[hook].push_back(&component);
            } else if (!running) {
                Unlist(component, Hook(hook));
            }
        }
        if (running && !component._started) _newcomers.push_back(&component);
        if (running) Guarded(component, [&] { component.OnEnabled(); });
        else Guarded(component, [&] { component.OnDisabled(); });
    }
    if (!component._object->_active) component.StopRoutines();
}

void World::Unlist(Component& component, Hook hook) {
    int& index = component._hookIndices[hook];
    if (index < 0) return;
    _lists[hook][size_t(index)] = nullptr;
    index = -1;
    _gaps[hook] = true;
}

void World::RunHook(Hook hook) {
    auto& list = _lists[hook];
    if (_gaps[hook] && _running == 0) {
        size_t kept = 0;
        for (Component* component : list) {
            if (!component) continue;
            component->_hookIndices[hook] = int(kept);
            list[kept++] = component;
        }
        list.resize(kept);
        _gaps[hook] = false;
    }
    ++_running;
    for (size_t i = 0, count = list.size(); i < count; ++i) {
        Component* component = list[i];
        if (!component) continue;
        Guarded(*component, [&] {
            if (hook == Step) component->OnStep();
            else if (hook == Frame) component->OnFrame();
            else component->OnLateFrame();
        });
    }
    --_running;
}

void World::RunFirstFrames() {
    while (!_newcomers.empty()) {
        std::swap(_newcomers, _starting);
        for (const Ref<Component>& newcomer : _starting) {
            Component* component = newcomer.Get();
            // A component that was disabled before its first frame has its turn when it is enabled again.
            if (!component || component->_started || !component->_running) continue;
            component->_started = true;
            Guarded(*component, [&] { component->OnFirstFrame(); });
        }
        _starting.clear();
    }
}

void World::Destroy(SceneObject& object) {
    if (!object.IsAlive()) return;
    const Transform::ScaledPose world = object._transform->InWorld();
    object._isBeingDestroyed = true; // keeps hooks from activating it again
    object._activeSelf = false;
    Refresh(object);
    // A hook of the object may itself destroy the object. That nested call then does all the work, and nothing is left to do here.
    std::vector<Component*> all = Borrow();
    object.Walk([&](SceneObject& each) {
        for (const auto& component : each._components) all.push_back(component.get());
        return true;
    });
    // If a hook destroys the object, the `Refresh` that runs this hook may not have disabled all components yet.
    for (Component* component : all) RefreshComponent(*component);
    for (Component* component : all)
        if (component->IsAlive() && std::exchange(component->_created, false)) Guarded(*component, [&] { component->OnDestroyed(); });
    GiveBack(std::move(all));
    if (!object.IsAlive()) return;
    MarkDestroyed(object);
    auto taken = TakeOut(object);
    // Callbacks may still read the object's pose, so keep it in world space.
    object._scene = nullptr;
    object._transform->_parent = nullptr;
    object._transform->_local = world.pose;
    object._transform->_scale = world.scale;
    object._transform->_dirty = true;
    if (taken) _deadObjects.push_back(std::move(taken));
}

void World::MarkDestroyed(SceneObject& object) {
    object.Forget();
    for (const auto& component : object._components) Retire(*component);
    for (const auto& child : object._transform->_children) MarkDestroyed(*child);
}

void World::Retire(Component& component) {
    component.Forget(); // has to come first: ending the routines runs destructors, which could enable the component again
    component._running = false;
    for (int hook = 0; hook < HookCount; ++hook) Unlist(component, Hook(hook));
    component.StopRoutines();
}

void World::Destroy(Component& component) {
    if (!component.IsAlive() || &component == component._object->_transform) return;
    component._enabled = false;
    RefreshComponent(component);
    if (component._created && component.IsAlive()) {
        component._created = false;
        RefreshComponent(component); // disables the component for good if OnDisabled has enabled it again
        Guarded(component, [&] { component.OnDestroyed(); });
    }
    if (!component.IsAlive()) return;
    Retire(component);
    auto& all = component._object->_components;
    for (auto it = all.begin(); it != all.end(); ++it) {
        if (it->get() != &component) continue;
        _deadComponents.push_back(std::move(*it));
        all.erase(it);
        return;
    }
}

void World::BuryTheDead() {
    // Destructors may destroy further objects.
    while (!_deadObjects.empty() || !_deadComponents.empty()) {
        const auto objects = std::move(_deadObjects);
        const auto components = std::move(_deadComponents);
        _deadObjects.clear();
        _deadComponents.clear();
    }
}

void World::Notify(const std::function<void(Component&)>& call) {
    std::vector<Ref<Component>> all;
    Scenes::Walk([&](SceneObject& object) {
        for (const auto& component : object.Components())
            if (component->_created) all.push_back(component.get());
        return true;
    });
    for (const auto& component : all)
        if (component) Guarded(*component, [&] { call(*component); });
}

std::unique_ptr<SceneObject> World::MakeInactive(std::string name) {
    std::unique_ptr<SceneObject> root(new SceneObject(std::move(name)));
    root->_awaitsRelease = true;
    return root;
}

void World::Release(Scene& scene, std::vector<std::unique_ptr<SceneObject>> roots) {
    std::vector<SceneObject*> released;
    for (auto& root : roots) {
        root->_awaitsRelease = false;
        released.push_back(root.get());
        AddRoot(scene, std::move(root));
    }
    Refresh(released);
}

SceneObject& World::Release(std::unique_ptr<SceneObject> root, Transform* parent) {
    SceneObject& object = *root;
    object._awaitsRelease = false;
    if (parent) {
        object._transform->_parent = parent;
        parent->_children.push_back(std::move(root));
    } else {
        AddRoot(Scenes::Active(), std::move(root));
    }
    Refresh(object);
    return object;
}

void World::UnloadScene(Scene& scene) {
    while (!scene._roots.empty()) {
        SceneObject& root = *scene._roots.back();
        Destroy(root);
        if (!scene._roots.empty() && scene._roots.back().get() == &root) break; // this root can't be removed: don't loop forever
    }
    const std::string name = scene.Name();
    for (auto it = scenes.begin(); it != scenes.end(); ++it) {
        if (it->get() != &scene) continue;
        scenes.erase(it);
        break;
    }
    Announce([&] { Scenes::onUnloaded(name); });
}

void World::RunLoads() {
    for (size_t done = 0; !loads.empty() && done < 100; ++done) { // limited, in case a scene loads itself in a hook
        const Load load = loads.front();
        loads.erase(loads.begin());
        if (load.unload) {
            if (Scene* scene = Scenes::Find(load.name)) UnloadScene(*scene);
            if (!active) active = scenes.front().get();
            continue;
        }
        std::vector<std::unique_ptr<SceneObject>> roots;
        bool isRead = false;
        try {
            isRead = SceneReader::ReadScene(load.name, roots);
        } catch (const std::exception& error) { // thrown by a provider whose data is unusable
            Log::Error("{}", error.what());
        }
        if (!isRead) {
            Log::Error("There is no scene \"{}\".", load.name);
            if (load.handle) load.handle->_failed = load.handle->_done = true;
            continue;
        }
        auto made = std::make_unique<Scene>(load.name);
        Scene& scene = *made;
        if (load.mode == LoadMode::Single)
            while (scenes.size() > 1) UnloadScene(*scenes.front());
        scenes.insert(scenes.end() - 1, std::move(made));
        if (load.mode == LoadMode::Single || !active) active = &scene;
        Release(scene, std::move(roots));
        if (load.handle) load.handle->_done = true;
        Announce([&] { Scenes::onLoaded(scene, load.mode); });
    }
}

void World::Clear() {
    loads.clear();
    while (scenes.size() > 1) UnloadScene(*scenes.front());
    while (!scenes.back()->_roots.empty()) Destroy(*scenes.back()->_roots.back());
    Routines::Clear();
    BuryTheDead();
    _newcomers.clear();
    scenes.insert(scenes.begin(), std::make_unique<Scene>(""));
    active = scenes.front().get();
}

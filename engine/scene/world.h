#pragma once

#include "engine/scene/scenes.h"

#include <array>
#include <functional>
#include <span>
#include <string>
#include <unordered_map>

/// Holds all scenes and objects, and lists the components to call for OnStep, OnFrame and OnLateFrame. Code outside engine/scene only
/// uses it to announce pause, focus and quit.
class World {
public:
    enum Hook { Step, Frame, Late, HookCount };

    static World& Get();

    // Objects
    int NextId() { return ++_lastId; }
    void Register(SceneObject& object) { _byId[object._id] = &object; }
    void Forget(const SceneObject& object) { _byId.erase(object._id); }
    SceneObject* ById(int id) const;
    void AddRoot(Scene& scene, std::unique_ptr<SceneObject> root);
    static std::unique_ptr<SceneObject> TakeOut(SceneObject& object);
    /// Updates the active flags of these objects and their descendants, and calls the hooks that the changes trigger.
    void Refresh(std::span<SceneObject* const> roots);
    void Refresh(SceneObject& root) {
        SceneObject* one = &root;
        Refresh(std::span(&one, 1));
    }
    void RefreshComponent(Component& component);
    void Destroy(SceneObject& object);
    void Destroy(Component& component);

    /// Creates an inactive root. Objects are built below it one by one, then all activated together.
    std::unique_ptr<SceneObject> MakeInactive(std::string name);
    /// Makes a copy that stays inactive until it is passed to `Release`.
    std::unique_ptr<SceneObject> CopyInactive(const SceneObject& original);
    /// Adds inactive roots to a scene and activates them. All their components are created before the first is enabled.
    void Release(Scene& scene, std::vector<std::unique_ptr<SceneObject>> roots);
    /// Activates a single root, below `parent` or as a root of the active scene.
    SceneObject& Release(std::unique_ptr<SceneObject> root, Transform* parent);

    // Calling hooks of all components
    void RunHook(Hook hook);
    void RunFirstFrames();
    void Unlist(Component& component, Hook hook);
    void BuryTheDead();
    void Notify(const std::function<void(Component&)>& call);
    void NotifyPause(bool paused) {
        Notify([paused](Component& component) { component.OnPause(paused); });
    }
    void NotifyFocus(bool focused) {
        Notify([focused](Component& component) { component.OnFocus(focused); });
    }
    void NotifyQuit() {
        Notify([](Component& component) { component.OnQuit(); });
    }

    // Scenes
    struct Load {
        std::string name;
        LoadMode mode;
        std::shared_ptr<SceneLoad> handle;
        bool unload = false;
    };
    void RunLoads();
    void UnloadScene(Scene& scene);
    void Clear();

    std::vector<std::unique_ptr<Scene>> scenes; // the persistent one last
    Ref<Scene> active;
    std::vector<Load> loads;

private:
    World();

    void SetFlags(SceneObject& object, bool parentActive, std::vector<Component*>& touched);
    std::vector<Component*> Borrow();
    void GiveBack(std::vector<Component*> list) { _scratch[--_depth] = std::move(list); }
    void MarkDestroyed(SceneObject& object);
    /// Last step of destroying a component: references to it become null, and none of its hooks is called again.
    void Retire(Component& component);

    int _lastId = 0;
    std::unordered_map<int, SceneObject*> _byId;
    std::array<std::vector<Component*>, HookCount> _lists;
    std::array<bool, HookCount> _gaps{};
    int _running = 0;
    std::vector<Ref<Component>> _newcomers, _starting;
    std::vector<std::unique_ptr<SceneObject>> _deadObjects;
    std::vector<std::unique_ptr<Component>> _deadComponents;
    std::vector<std::vector<Component*>> _scratch; // reused lists, one per level of nested calls
    size_t _depth = 0;
};

void LogHookError(const Component& component, const char* what);

/// Runs one hook. An exception is logged and ends only that call.
template<class Call> void Guarded(const Component& component, Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        LogHookError(component, error.what());
    }
}

#pragma once

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// Objects that are loaded and unloaded together. References in files never lead to another scene.
class Scene : public Tracked {
public:
    explicit Scene(std::string name) : _name(std::move(name)) {}

    const std::string& Name() const { return _name; }
    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return _roots; }

private:
    friend class SceneObject;
    friend class Transform;
    friend class World;

    std::string _name;
    std::vector<std::unique_ptr<SceneObject>> _roots;
};

enum class LoadMode { Single, Additive };

/// The state of a load started with `LoadAsync`.
class SceneLoad {
public:
    bool IsDone() const { return _done; }
    bool HasFailed() const { return _failed; }

private:
    friend class World;
    bool _done = false, _failed = false;
};

/// The loaded scenes. Loads are queued and carried out in call order at the start of the next frame.
namespace Scenes {
void Load(std::string name, LoadMode mode = LoadMode::Single);
/// Returns a handle that shows when the scene has been loaded.
std::shared_ptr<SceneLoad> LoadAsync(std::string name, LoadMode mode = LoadMode::Single);
void Unload(std::string name);
/// True if there is a file or a provider for a scene of that name.
bool Exists(std::string_view name);
/// A function that builds scenes that have no file. If it knows the name, it adds roots made with `MakeRoot` and returns true. With
/// `checkOnly` it only returns whether it knows the name.
using Provider = bool (*)(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots, bool checkOnly);
bool AddProvider(Provider provider); ///< registers a provider; always returns true, so that a source file can call this at startup
/// Creates an inactive root: no hook runs below it before the scene is complete.
std::unique_ptr<SceneObject> MakeRoot(std::string name);
/// Raised for every load, after the new objects were created and enabled.
extern Event<const Scene&, LoadMode> onLoaded;
extern Event<const std::string&> onUnloaded;

/// The scene that new objects without a parent join, and whose sky and light are drawn.
Scene& Active();
void SetActive(Scene& scene);
Scene* Find(std::string_view name);
/// All loaded scenes, the persistent one last.
const std::vector<std::unique_ptr<Scene>>& All();
/// The persistent scene, which outlives every load. Moving a root there, or back with `MoveTo`, runs no hooks.
Scene& Persistent();
void MoveTo(SceneObject& root, Scene& scene);
inline void MakePersistent(SceneObject& root) { MoveTo(root, Persistent()); }

enum class Which { Active, All };
/// Visits every object of the loaded scenes until `visit` returns false.
void Walk(const std::function<bool(SceneObject&)>& visit, Which which = Which::Active);
SceneObject* FindObject(std::string_view name, Which which = Which::Active);
SceneObject* FindById(int id);

template<class T> T* FindFirst(Which which = Which::Active) {
    T* found = nullptr;
    Walk([&](SceneObject& object) { return !(found = object.Get<T>()); }, which);
    return found;
}
template<class T> std::vector<T*> FindAll(Which which = Which::Active) {
    std::vector<T*> found;
    Walk(
        [&](SceneObject& object) {
            for (T* component : object.GetAll<T>()) found.push_back(component);
            return true;
        },
        which);
    return found;
}
}

/// Objects that never run; only their copies in scenes do.
namespace Templates {
/// Returns the template from `assets/templates/<path>.xml`, or one that was built in code; null, with an error logged, if there is
/// none. Templates are cached.
SceneObject* Find(std::string_view path);
/// A function that builds templates that have no file. It returns null for a path that it doesn't know.
using Provider = std::unique_ptr<SceneObject> (*)(std::string_view path);
bool AddProvider(Provider provider); ///< registers a provider; always returns true, so that a source file can call this at startup
/// Adds a template that was built in code, for example from a table. `root` comes from `Scenes::MakeRoot`.
SceneObject& Put(std::string path, std::unique_ptr<SceneObject> root);
/// Makes a deep copy of a template, or of an object in a scene. References between the copied objects lead to their copies, others
/// stay the same. If `original` is set active, the copy's OnCreated and OnEnabled hooks have run when this returns.
SceneObject& Copy(const SceneObject& original, Transform* parent = nullptr);
SceneObject& Copy(const SceneObject& original, const Pose& pose, Transform* parent = nullptr);
template<class T> T& Copy(const T& component, Transform* parent = nullptr) { return *Copy(component.Object(), parent).template Get<T>(); }
/// Makes an inactive copy, to be changed before it joins a scene.
std::unique_ptr<SceneObject> CopyInactive(const SceneObject& original);
/// Forgets all templates, for tests and reloading.
void Clear();
/// Copies the template of that path; null if there is none.
SceneObject* Make(std::string_view path, Transform* parent = nullptr);
}

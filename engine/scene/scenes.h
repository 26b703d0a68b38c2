#pragma once

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// What was loaded together and goes together. References never cross scenes.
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

enum class LoadMode { Single, OnTop };

/// A load that takes several frames.
class SceneLoad {
public:
    bool IsDone() const { return _done; }
    bool HasFailed() const { return _failed; }

private:
    friend class World;
    bool _done = false, _failed = false;
};

/// The loaded scenes. Loads are queued and carried out in call order between two frames.
namespace Scenes {
void Load(std::string name, LoadMode mode = LoadMode::Single);
/// The scene is built on a later frame; the handle tells when it stands.
std::shared_ptr<SceneLoad> LoadAsync(std::string name, LoadMode mode = LoadMode::Single);
void Unload(std::string name);
/// Whether there is a scene file of that name, or somebody who supplies it.
bool Exists(std::string_view name);
/// Puts scenes together that have no file of their own: when it knows the name it adds roots made with `MakeRoot` and
/// returns true. With `onlyAsk` it merely tells whether it would.
using Supplier = bool (*)(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots, bool onlyAsk);
bool Supply(Supplier supplier); ///< always true, as `Frame::On` is
/// A root that doesn't live yet: nothing below it gets a hook before the scene stands.
std::unique_ptr<SceneObject> MakeRoot(std::string name);
/// Raised for every load, after the new objects were created and enabled.
extern Event<const Scene&, LoadMode> onLoaded;
extern Event<const std::string&> onUnloaded;

/// New objects without a parent go there, and its sky and light are drawn.
Scene& Active();
void SetActive(Scene& scene);
Scene* Find(std::string_view name);
/// All loaded scenes, the lasting one last.
const std::vector<std::unique_ptr<Scene>>& All();
/// The part that outlives every load. Moving a root there, and back with `MoveTo`, runs no hooks.
Scene& Lasting();
void MoveTo(SceneObject& root, Scene& scene);
inline void Keep(SceneObject& root) { MoveTo(root, Lasting()); }

enum class Which { Active, All };
/// Every object of the loaded scenes, until `visit` returns false.
void Walk(const std::function<bool(SceneObject&)>& visit, Which which = Which::Active);
SceneObject* FindObject(std::string_view name, Which which = Which::Active);
/// The object with that instance id, or null.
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

/// Authored objects that are copied, never run themselves.
namespace Templates {
/// The template at `assets/templates/<path>.xml`, or one that was put there; null and a log line when there is none. Kept for the run.
SceneObject* Find(std::string_view path);
/// Makes templates that have no file of their own, or returns null for a path that it doesn't know.
using Supplier = std::unique_ptr<SceneObject> (*)(std::string_view path);
bool Supply(Supplier supplier); ///< always true, as `Frame::On` is
/// Puts a template together in code, from a table for example. `root` comes from Scenes::MakeRoot.
SceneObject& Put(std::string path, std::unique_ptr<SceneObject> root);
/// A deep copy: fields are copied, references inside lead to the copy, others stay. An active template's copy has been
/// created and enabled when this returns. `original` may also be an object of a scene.
SceneObject& Copy(const SceneObject& original, Transform* parent = nullptr);
SceneObject& Copy(const SceneObject& original, const Pose& pose, Transform* parent = nullptr);
template<class T> T& Copy(const T& component, Transform* parent = nullptr) { return *Copy(component.Object(), parent).template Get<T>(); }
/// A copy that doesn't live yet, to be changed before it joins a scene.
std::unique_ptr<SceneObject> CopyHeld(const SceneObject& original);
/// Forgets all templates, for tests and reloading.
void Clear();
/// Finds and copies; null when there is no such template.
SceneObject* Make(std::string_view path, Transform* parent = nullptr);
}

#include "engine/scene/scenes.h"

#include "engine/core/log.h"
#include "engine/scene/world.h"

namespace Scenes {
Event<const Scene&, LoadMode> onLoaded;
Event<const std::string&> onUnloaded;

void Load(std::string name, LoadMode mode) { World::Get().loads.push_back({std::move(name), mode, nullptr}); }

std::shared_ptr<SceneLoad> LoadAsync(std::string name, LoadMode mode) {
    auto handle = std::make_shared<SceneLoad>();
    World::Get().loads.push_back({std::move(name), mode, handle});
    return handle;
}

void Unload(std::string name) { World::Get().loads.push_back({std::move(name), LoadMode::Additive, nullptr, true}); }

Scene& Active() {
    World& world = World::Get();
    return world.active ? *world.active : *world.scenes.front();
}
void SetActive(Scene& scene) { World::Get().active = &scene; }

Scene* Find(std::string_view name) {
    for (const auto& scene : All())
        if (scene->Name() == name) return scene.get();
    return nullptr;
}

const std::vector<std::unique_ptr<Scene>>& All() { return World::Get().scenes; }
Scene& Persistent() { return *World::Get().scenes.back(); }

void MoveTo(SceneObject& root, Scene& scene) {
    if (root.Parent()) {
        Log::Error("\"{}\" is no root, so it can't change its scene", root.Name());
        return;
    }
    if (&root.GetScene() == &scene) return;
    if (auto taken = World::TakeOut(root)) World::Get().AddRoot(scene, std::move(taken)); // null: the root was destroyed, or isn't in the world yet
}

void Walk(const std::function<bool(SceneObject&)>& visit, Which which) {
    const auto walk = [&](const auto& self, SceneObject& object) -> bool {
        if (which == Which::Active && !object.IsActive()) return true;
        if (!visit(object)) return false;
        for (int i = 0; i < object.GetTransform().ChildCount(); ++i)
            if (!self(self, object.GetTransform().Child(i).Object())) return false;
        return true;
    };
    for (size_t s = 0; s < All().size(); ++s)
        for (size_t i = 0; i < All()[s]->Roots().size(); ++i)
            if (!walk(walk, *All()[s]->Roots()[i])) return;
}

SceneObject* FindObject(std::string_view name, Which which) {
    SceneObject* found = nullptr;
    Walk(
        [&](SceneObject& object) {
            if (object.Name() == name) found = &object;
            return !found;
        },
        which);
    return found;
}

SceneObject* FindById(int id) { return World::Get().ById(id); }
}

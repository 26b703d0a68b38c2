#include "engine/core/files.h"
#include "engine/render/model.h"
#include "engine/scene/scenes.h"

// Provides a template "art/NAME" for each model: just the model, for display only.

namespace {
std::unique_ptr<SceneObject> MakeArt(std::string_view path) {
    if (!path.starts_with("art/")) return nullptr;
    const std::string name(path.substr(4));
    if (!Files::Exists(Files::Assets() / "shapes" / (name + ".txt"))) return nullptr;
    auto root = Scenes::MakeRoot(name);
    root->Add<Model>().SetFile(name);
    return root;
}

const bool provides = Templates::AddProvider(MakeArt);
}

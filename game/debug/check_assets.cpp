#include "game/debug/check_assets.h"

#include "engine/animation/look_file.h"
#include "engine/core/log.h"
#include "engine/render/model.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/scenes.h"
#include "engine/sound/recipe.h"
#include "game/data/config/config.h"

#include <atomic>

bool CheckAssets() {
    std::atomic mistakes = 0; // workers may find some
    Log::SetReceiver([&](const Log::Entry& entry) { mistakes += entry.kind == Log::Kind::Error; });
    for (const std::string& table : Configs::LoadAll()) Log::Error("{}.json is missing, or can't be used as it is", table);
    for (const std::string& path : SceneReader::FilesBelow("templates")) Templates::Find(path);
    for (const std::string& name : SceneReader::FilesBelow("scenes")) {
        std::vector<std::unique_ptr<SceneObject>> roots;
        SceneReader::ReadScene(name, roots);
    }
    for (const std::string& name : SceneReader::FilesBelow("looks", ".json")) LookFile::Get(name);
    for (const std::string& name : SceneReader::FilesBelow("shapes", ".txt"))
        if (name != "palette") Models::ReadShapes(name, Color::Hex(0xFF6A13)); // some leave it open
    Recipes::Get();
    Log::SetReceiver({});
    return mistakes == 0;
}

#include "game/debug/check_assets.h"

#include "engine/animation/look_file.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/atmosphere.h"
#include "engine/render/model.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/scenes.h"
#include "engine/sound/recipe.h"
#include "engine/store/json_document.h"
#include "game/data/config/config.h"
#include "game/places/environment_style.h"

#include <atomic>

namespace {
/// Checks every environment: its light at each hour, and its ground.
void CheckPlaces() {
    const JsonDocument file = Json::Parse(Files::Read(Files::Assets() / "config" / "places.json").value_or(""));
    const auto sun = Scenes::MakeRoot("Sun");
    auto& light = sun->Add<Atmosphere>();
    for (const auto& place : file.at("places")) {
        light.SetPlace(place.at("name"));
        const auto hours = place.value("hours", JsonDocument::object());
        for (const auto& hour : hours.items()) light.SetPlace(place.at("name"), hour.key());
    }
    EnvironmentStyle::All();
}
}

bool CheckAssets() {
    std::atomic mistakes = 0; // worker threads may log errors, too
    Log::SetReceiver([&](const Log::Entry& entry) { mistakes += entry.level == Log::Level::Error; });
    for (const std::string& table : Configs::LoadAll()) Log::Error("{}.json is missing, or can't be used as it is", table);
    for (const std::string& path : SceneReader::FilesBelow("templates")) Templates::Find(path);
    for (const std::string& name : SceneReader::FilesBelow("scenes")) {
        std::vector<std::unique_ptr<SceneObject>> roots;
        SceneReader::ReadScene(name, roots);
    }
    for (const std::string& name : SceneReader::FilesBelow("looks", ".json")) LookFile::Get(name);
    for (const std::string& name : SceneReader::FilesBelow("shapes", ".txt"))
        if (name != "palette") Models::ReadShapes(name, Color::Hex(0xFF6A13)); // paint color of models whose files don't set one
    Recipes::Get();
    try {
        CheckPlaces();
    } catch (const std::exception& error) {
        Log::Error("places.json: {}", error.what());
    }
    Log::SetReceiver({});
    return mistakes == 0;
}

#pragma once

#include "engine/scene/scene_object.h"
#include "game/places/level_layout.h"

/// Builds an environment into a scene: its light, its ground, its scenery and the walls around it.
namespace Places {
void Build(SceneObject& root, const LevelLayout& layout, const std::string& hour);

SceneObject& Child(SceneObject& parent, std::string name, Vec3 position = {}, const Quat& rotation = {});
/// Creates an instance of a template. Throws if there is no such template.
SceneObject& Use(SceneObject& parent, const char* path, const LevelLayout::Spot& spot);
}

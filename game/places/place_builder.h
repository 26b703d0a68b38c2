#pragma once

#include "engine/scene/scene_object.h"
#include "game/places/layout.h"

/// Builds a place into a scene: its light, its ground, all that stands there and the walls around it.
namespace Places {
void Build(SceneObject& root, const Layout& layout, const std::string& hour);

SceneObject& Child(SceneObject& parent, std::string name, Vec3 position = {}, const Quat& rotation = {});
/// A copy of a template. Throws when there is none.
SceneObject& Use(SceneObject& parent, const char* path, const Layout::Spot& spot);
}

#pragma once

#include "engine/scene/scene_object.h"

#include <string>

/// Creates and places models for close-up display.
namespace DisplayModels {
/// Builds the model of a template on a worker thread, so that it's ready when shown.
void Prepare(const std::string& path);
/// Returns an instance of the template; null if there is none.
SceneObject* Make(const std::string& path, Transform& parent);
/// Centers the model on its parent, and scales it down to one unit if it's longer.
void MoveToCenter(SceneObject& art);
/// Centers the model on its parent, then scales the parent so that all models look equally large.
void FitHolder(SceneObject& art);
}

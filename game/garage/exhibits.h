#pragma once

#include "engine/scene/scene_object.h"

#include <string>

/// Models that stand somewhere to be looked at from near.
namespace Exhibits {
/// Other threads make the model of a template, for the moment in which it is shown.
void Prepare(const std::string& path);
/// A copy of the template; null when there is none.
SceneObject* Make(const std::string& path, Transform& parent);
/// Puts the middle of its model where its parent is. One that is longer than a unit is cut down to that.
void BringToMiddle(SceneObject& art);
/// The same, but the model keeps its size: its parent is scaled, so that all prizes look equally long.
void FitHolder(SceneObject& art);
}

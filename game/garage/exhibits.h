#pragma once

#include "engine/scene/scene_object.h"

#include <string>

/// Models that stand somewhere to be looked at from near.
namespace Exhibits {
/// Other threads make the model of a template, for the moment in which it is shown.
void Prepare(const std::string& path);
/// A copy of the template; null when there is none.
SceneObject* Make(const std::string& path, Transform& parent);
/// Puts the middle of its model where its parent is. One that is longer than a unit is cut down to that; a shorter one grows to
/// it when it shall fill the place.
void BringToMiddle(SceneObject& art, bool fills = false);
}

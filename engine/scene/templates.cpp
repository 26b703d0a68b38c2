#include "engine/scene/world.h"
bool ReadScene(const std::string&, std::vector<std::unique_ptr<SceneObject>>&) { return false; }

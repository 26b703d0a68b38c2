#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

/// The object layers, 0 to 31. `assets/config/layers.json` names them and says which collide.
namespace LayerTable {
/// Returns the number of a layer, or -1 if no layer has this name.
int Find(std::string_view name);
/// Returns a mask with one bit per layer. Unknown names are logged and skipped.
uint32_t Mask(const std::vector<std::string>& names);
/// Returns for each layer the mask of the layers that it collides with.
const std::array<uint32_t, 32>& CollisionMasks();
}

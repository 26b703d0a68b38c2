#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

/// The layers of objects, 0 to 31: `assets/config/layers.json` names them and says who meets whom.
namespace LayerTable {
/// -1 when no layer is called so.
int Find(std::string_view name);
/// A bit for each. Unknown names are logged and left out.
uint32_t Mask(const std::vector<std::string>& names);
/// For each layer the bits of those that it meets.
const std::array<uint32_t, 32>& Meets();
}

#pragma once

#include "engine/ui/widget.h"

/// Shows pictures by the names that config tables use: "ruby" and other icons with a color of their own (assets/config/icons.json),
/// models such as "model:beetle" and "front:beetle", and all plain icons.
namespace Pictures {
void Show(Image& image, const std::string& name);
/// Returns the tag that shows the picture inside a text: a colored icon, or nothing for a model.
std::string TextTag(const std::string& name);
}

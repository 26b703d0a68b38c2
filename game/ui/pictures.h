#pragma once

#include "engine/ui/widget.h"

/// Shows the pictures that tables name: "ruby" and others with a color of their own (assets/config/icons.json), "model:beetle",
/// "front:beetle", or simply an icon.
namespace Pictures {
void Show(Image& image, const std::string& name);
/// Returns the tag that shows the picture inside a text: a colored icon, or nothing for a model.
std::string TextTag(const std::string& name);
}

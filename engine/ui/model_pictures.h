#pragma once

#include <memory>
#include <string_view>

class RenderTarget;

/// Images of 3D models for the UI, drawn once and cached. A name is that of the model's file, optionally followed by the color of its
/// paint: "beetle", "beetle #3FC24A".
namespace ModelPictures {
enum class View { Side, Front };

/// Returns an image that stays empty for a few frames: worker threads build the models, and only a few are drawn per frame. A large
/// image has enough pixels for a third of the screen.
std::shared_ptr<RenderTarget> Get(std::string_view name, View view = View::Side, bool isLarge = false);
}

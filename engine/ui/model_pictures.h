#pragma once

#include <memory>
#include <string_view>

class RenderTarget;

/// Pictures of models for tiles, drawn once and kept. The name is the model's file, with the colour of its paint behind it if
/// it has one: "beetle", "beetle #3FC24A".
namespace ModelPictures {
enum class View { Side, Front };

/// Stays empty for a few frames: models are made on the worker threads and drawn a few a frame. A large one has pixels for a
/// third of the screen.
std::shared_ptr<RenderTarget> Get(std::string_view name, View view = View::Side, bool isLarge = false);
}

#pragma once

#include "engine/render/shape.h"
#include "game/places/level_layout.h"

/// The shapes that the scenery is made of. The origin is at the foot of houses and rocks, but at the center of boxes. `number` is the
/// index of the house or rock; it makes neighbors differ.
namespace Scenery {
std::vector<Shape> HouseShapes(const LevelLayout::House& house, const std::vector<std::string>& roofs, int number);
/// Adds flat windows, doors and shops on the sides that the level's camera sees, and the seams of the roof.
void AddWindowsAndSeams(const LevelLayout::House& house, int number, MeshData& mesh);
/// A stack of layers that get narrower and shift to one side, with a pale cap.
std::vector<Shape> RockShapes(const LevelLayout::House& rock, const EnvironmentStyle::Rocks& style, int number);
std::vector<Shape> BoxShapes(const LevelLayout::Box& box);
/// The white lines on roads, and the rails and sleepers of tracks, all in world space.
std::vector<Shape> LineShapes(const LevelLayout& layout);
}

#pragma once

#include "engine/render/shape.h"
#include "game/places/layout.h"

/// The solids that things of a place are made of. Houses and rocks stand at 0, boxes have their middle there; `number` is their place
/// in the list, so that neighbours differ.
namespace Scenery {
std::vector<Shape> HouseShapes(const Layout::House& house, const std::vector<std::string>& roofs, int number);
/// Cut from paper: windows, doors and shops on the sides that one sees from above and behind, and the seams of the roof.
void AddWindowsAndSeams(const Layout::House& house, int number, MeshData& mesh);
/// Steps that narrow towards one side, and a pale lid.
std::vector<Shape> RockShapes(const Layout::House& rock, const PlaceGround::Rocks& look, int number);
std::vector<Shape> BoxShapes(const Layout::Box& box);
/// White lines along roads, rails and sleepers along tracks; where they lie.
std::vector<Shape> LineShapes(const Layout& layout);
}

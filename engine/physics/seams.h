#pragma once

class btManifoldPoint;
struct btCollisionObjectWrapper;

/// Ground and walls are laid from several boxes or triangles, and a car that slides over a seam would trip on an edge that
/// isn't there. This corrects each new contact with something fixed: near the upper rim of a box it pushes up, and one on a
/// side that a neighbour hides pushes out of the free side next to it.
bool SmoothSeam(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                int indexB);

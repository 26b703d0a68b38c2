#pragma once

class btManifoldPoint;
struct btCollisionObjectWrapper;

/// Ground and walls consist of several boxes or triangles, and a car that slides over a seam would trip on an edge that isn't there.
/// Corrects each new contact with something static: near the upper edge of a box it pushes up, and on a side that a neighbor covers it
/// pushes out of the free side next to it.
bool SmoothSeam(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                int indexB);

#pragma once

class btManifoldPoint;
struct btCollisionObjectWrapper;

/// Ground and walls consist of several boxes or triangles, and a car that slides over a seam would trip on an edge that isn't there.
/// Corrects each new contact with a static object. Near the upper edge of a box, the contact pushes up. If another box covers the side
/// that was hit, the contact pushes out of a side that is free.
bool FixInternalEdge(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                     int indexB);

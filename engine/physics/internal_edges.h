#pragma once

class btManifoldPoint;
struct btCollisionObjectWrapper;

/// Corrects a new contact with a static object, so that cars don't trip over the seams between the boxes or triangles of the ground
/// and the walls. Near the upper edge of a box, the contact then pushes up. If another box covers the side that was hit, it pushes out
/// of a side that is free.
bool FixInternalEdge(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                     int indexB);

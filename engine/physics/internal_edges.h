#pragma once

class btManifoldPoint;
struct btCollisionObjectWrapper;

/// Corrects a new contact with a static object, so that cars don't trip over the seams between the boxes or triangles of the ground
/// and the walls. A contact near the upper edge of a box pushes the car up. If another box covers the side that was hit, the contact
/// pushes the car out of a free side.
bool FixInternalEdge(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                     int indexB);

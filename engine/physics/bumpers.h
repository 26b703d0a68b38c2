#pragma once

class btCollisionObject;
class btManifoldPoint;

/// Corrects a new contact between two bodies with bumpers, so that they push each other back. Without this, one may hop over the other at
/// high speed: by their first contact they are already so deep inside each other that the shortest way out may be up. At low speed, one may
/// slide up the other's slopes.
bool MeetBumpers(btManifoldPoint& point, const btCollisionObject& a, const btCollisionObject& b);

#pragma once

class btCollisionObject;
class btManifoldPoint;

/// Corrects a new contact between two bodies with bumpers that collide at high speed. By their first contact they are already so deep
/// inside each other that the shortest way out may be up, and one would hop over the other. Makes them push each other back instead.
bool MeetBumpers(btManifoldPoint& point, const btCollisionObject& a, const btCollisionObject& b);

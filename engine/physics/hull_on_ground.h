#pragma once

class btCollisionConfiguration;
class btCollisionDispatcher;

/// Bullet finds one contact per step between a hull and the ground. A car needs more: resting on one point, and on another one in the
/// next step, it rocks, sinks and finally falls through. So on top of static and kinematic objects each low vertex of a hull gets a
/// contact of its own, which is also cheaper to find.
void UseHullOnGround(btCollisionDispatcher& dispatcher, btCollisionConfiguration& configuration);

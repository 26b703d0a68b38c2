#pragma once

class btCollisionConfiguration;
class btCollisionDispatcher;

/// The library finds one contact a step between a hull and the ground. A car needs more: standing on one point, and on another
/// one in the next step, it rocks, sinks and at last falls through. So on top of what doesn't give way, each low corner of a hull
/// gets its own contact, which is also cheaper to find.
void UseHullOnGround(btCollisionDispatcher& dispatcher, btCollisionConfiguration& configuration);

#pragma once

class btCollisionConfiguration;
class btCollisionDispatcher;

/// Gives each low vertex of a hull a contact of its own where it rests on a static or kinematic object. Bullet finds only one contact
/// per step: a car that rests on a different point in each step rocks, sinks and finally falls through the ground. Finding all
/// contacts this way is also faster.
void UseHullOnGround(btCollisionDispatcher& dispatcher, btCollisionConfiguration& configuration);

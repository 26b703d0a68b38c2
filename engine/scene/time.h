#pragma once

/// The engine's clocks, in seconds. They advance once per frame.
namespace Time {
/// Game time since the start. The time scale affects it.
double Now();
/// Length of this frame in game time. In step hooks: length of the physics step.
float Delta();
/// Real time since the start, independent of the time scale. A frame adds at most 0.1 s.
double RealNow();
float RealDelta();
int FrameCount();

float Scale();
void SetScale(float scale); // at least 0
/// Stops all clocks, real time included, while something other than the game fills the screen, such as an ad.
void SetHalted(bool halted);
bool IsHalted();
/// Length of a physics step in game seconds. 0 stops the physics.
float Step();
void SetStep(float seconds);
}

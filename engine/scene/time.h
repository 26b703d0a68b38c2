#pragma once

/// The engine's clocks, in seconds. They move once a frame.
namespace Time {
/// Game time since the start; runs with the time scale.
double Now();
/// Game time of this frame, or of the step inside step hooks.
float Delta();
/// Time since the start at scale 1, long frames cut to 0.1 s.
double RealNow();
float RealDelta();
int FrameCount();

float Scale();
void SetScale(float scale); // 0 or more
/// While it is halted all clocks stand still, real time too: something that isn't the game fills the screen.
void SetHalted(bool halted);
bool IsHalted();
/// Game seconds a physics step. 0 stops them.
float Step();
void SetStep(float seconds);
}

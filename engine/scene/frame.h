#pragma once

/// Runs the frames of the main loop. Other parts of the engine register callbacks for its stages.
namespace Frame {
enum class Stage {
    Input,       ///< start of the frame: handles touches, keys and results of services that have arrived since the last frame
    Loads,       ///< after the queued scenes have been loaded
    BeforeStep,  ///< before OnStep: bodies return from interpolated to simulated poses
    Simulate,    ///< after OnStep: the physics step and its contact events
    BeforeFrame, ///< before OnFrame: bodies are interpolated between their last two steps
    Animate,     ///< after OnFrame and routines
    Layout,      ///< after OnLateFrame
    Paint,       ///< the canvas is painted; frames that `AdvanceAndDraw` doesn't draw skip this stage and the next
    Draw,
    End,   ///< before the memory of destroyed objects is freed
    Reset, ///< not part of a frame: called by `Frame::Reset` after it has destroyed all objects
};

/// Registers a callback for a stage of every frame. Callbacks run in the order of registration; registering one again changes nothing.
/// Always returns true, so that a source file can register one at startup: `const bool resets = Frame::AddCallback(...)`.
bool AddCallback(Stage stage, void (*work)());

/// Runs one frame. `realSeconds` is the time since the last frame; more than 0.1 s counts as 0.1 s.
void Advance(float realSeconds);
/// Runs as many frames as are due after `realSeconds`, 60 per second, and draws only the last one. Some game rules count frames, so a slow
/// computer has to run as many as a fast one. At about 60 calls per second, each runs one frame.
void AdvanceAndDraw(float realSeconds);
/// Number of frames that `AdvanceAndDraw` runs for the current picture, and how many of them are left, including this one.
int PerPicture();
int UntilDrawn();

/// Position of this frame between the last two physics steps, 0 to 1.
float StepFraction();

/// Starts over: clocks at 0, time scale 1, physics steps of 0.02 s. Destroys all objects. For tests.
void Reset();
}

#pragma once

/// One frame of the program, and the places at which other parts of the engine take part in it.
namespace Frame {
enum class Stage {
    Input,       ///< what fingers, keys and services did since the last frame
    Loads,       ///< queued scene loads
    BeforeStep,  ///< before the step hooks: bodies stand at their true poses
    Simulate,    ///< after the step hooks: the physics step and its contact events
    BeforeFrame, ///< before the frame hooks: bodies are shown between their last two steps
    Animate,     ///< after frame hooks and routines
    Layout,      ///< after the late hooks
    Draw,
    End,   ///< destroyed objects go
    Reset, ///< not of a frame: everything starts anew, and all objects are gone
};

/// Takes part in every frame from now on, after those who asked earlier for the same stage. Asking again changes nothing. Always true,
/// so that a source file can ask once: `const bool resets = Frame::On(...)`.
bool On(Stage stage, void (*work)());

/// Runs one frame that took so many real seconds; longer ones than 0.1 s are cut.
void Advance(float realSeconds);

/// How far the frame stands between the last two physics steps, 0 to 1.
float BetweenSteps();

/// Back to the first frame: clocks at 0, scale 1, step 0.02. Destroys all objects. For tests.
void Reset();
}

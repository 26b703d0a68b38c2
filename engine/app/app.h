#pragma once

#include <functional>
#include <string>

/// The program around the frame: its window, its clock and its end.
namespace App {
struct Options {
    std::string scene; ///< what is loaded first
    std::string title;
    std::string icon;   ///< the model that the window shows in lists and bars
    std::string script; ///< what is done then, see script.h; without a window its end ends the program
    std::string shot;   ///< a PNG of the last frame
    int frames = 0;     ///< ends after so many; 0: never
    int width = 1920, height = 1080;
    int notch[2] = {};      ///< pixels that a phone's notch covers at the left and the right
    bool headless = false;  ///< no window, no sound: frames of 1/60 s as fast as they go
    bool offscreen = false; ///< draws without a display, on the same clock as headless
};

/// Understands --headless, --offscreen, --do SCRIPT, --shot FILE, --frames N, --size WxH, --notch LEFT,RIGHT, and the name of a
/// scene. Prints how to use it and returns false when something else is given, or a value is missing.
bool ReadArguments(int count, char** arguments, Options& options);

/// Takes the player's saved game for this run. False when he has the game open already: only one of two could save. Runs without a
/// window are never in his way: they play with a copy, unless AUTOVORE_HOME names one for them that is free.
bool ClaimHome(const Options& options);
/// A window of the system's own, for what keeps the game from starting. Returns when the player has closed it.
void TellBeforeStart(const std::string& title, const std::string& text);

/// Loads a scene or level by its name, in place of what is loaded. False and a log line when there is none.
bool Open(const std::string& name);
/// Asked first: opens what needs more than one scene, and returns false for all else.
std::function<bool(const std::string&)>& Opener();

/// Runs until somebody quits. The result is that of the program.
int Run(const Options& options);
/// Ends the program after this frame; components hear OnQuit.
void Quit();
/// True once the program is ending.
bool IsQuitting();
/// Pictures are drawn, but nobody sees them before they are saved.
bool IsOffscreen();

/// What the phone would say: components hear OnPause and OnFocus.
void SetPaused(bool paused);
void SetFocused(bool focused);
bool IsPaused();
bool IsFocused();
}

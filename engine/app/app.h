#pragma once

#include <functional>
#include <string>

/// The application: its window, its main loop and its shutdown.
namespace App {
struct Options {
    std::string scene; ///< scene or level to load at the start
    std::string title;
    std::string icon;   ///< model rendered as the window's icon
    std::string script; ///< steps to play, see script.h; without a window the program ends after them
    std::string shot;   ///< PNG file for the last frame
    int frames = 0;     ///< the program ends after this many frames; 0: never
    int width = 1920, height = 1080;
    int notch[2] = {};      ///< pixels that a phone's notch covers at the left and the right
    bool headless = false;  ///< no window, no sound; runs as fast as possible, and each frame counts as 1/60 s
    bool offscreen = false; ///< draws without a display; frames are timed as in `headless`
};

/// Parses --headless, --offscreen, --do SCRIPT, --shot FILE, --frames N, --size WxH, --notch LEFT,RIGHT, and the name of a scene.
/// Prints the usage and returns false for anything else, or when a value is missing.
bool ReadArguments(int count, char** arguments, Options& options);

/// Locks the player's saved game for this run. Returns false if the game is already running, since only one of two instances could
/// save. Without a window, the game uses a copy of the saved game instead, unless AUTOVORE_HOME names a folder that isn't in use.
bool ClaimHome(const Options& options);
/// Shows a system message box that says why the game can't start. Returns when the player has closed it.
void ShowStartupError(const std::string& title, const std::string& text);

/// Loads a scene or level by its name, in place of what is loaded. Logs an error and returns false when there is none.
bool OpenScene(const std::string& name);
/// A function that `OpenScene` calls first. It opens levels and anything else that takes more than loading one scene; for all other
/// names it returns false.
std::function<bool(const std::string&)>& SceneOpener();

/// Runs the game until it quits. Returns the exit code of the process.
int Run(const Options& options);
/// Ends the program after this frame; components get OnQuit.
void Quit();
bool IsQuitting();
/// True when frames are drawn without a display, only to be saved as files.
bool IsOffscreen();

/// `SetPaused` calls the hook OnPause on all components, and `SetFocused` calls OnFocus. Used for window events, after the computer
/// has been asleep, and while the screen is locked.
void SetPaused(bool paused);
void SetFocused(bool focused);
bool IsPaused();
bool IsFocused();
}

#include "engine/app/app.h"

#include "engine/app/screen_lock.h"
#include "engine/app/script.h"
#include "engine/core/date_time.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/model_pictures.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <future>
#include <malloc.h>
#include <string_view>
#include <sys/file.h>
#include <thread>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace App {
namespace {
volatile std::sig_atomic_t asked = 0;
bool quitting = false, paused = false, focused = true, offscreen = false;

/// Keeps rejected X requests from ending the game: Xlib exits on them by default, and a display without an OpenGL driver rejects some.
/// SDL detects such failures itself.
void OutliveRefusals() {
    using Handler = int (*)(void* display, void* refusal);
    const auto set = reinterpret_cast<Handler (*)(Handler)>(SDL_LoadFunction(SDL_LoadObject("libX11.so.6"), "XSetErrorHandler"));
    if (set) set([](void*, void*) { return 0; });
}

void Save() {
    World::Get().NotifyQuit();
    Preferences::Flush();
}

/// When the connection to the display is lost, at logout for example, Xlib calls exit(), which would destroy statics that workers
/// still use. Saves and ends the process immediately instead.
void OutliveTheDisplay() {
    using Handler = int (*)(void* display);
    const auto set = reinterpret_cast<Handler (*)(Handler)>(SDL_LoadFunction(SDL_LoadObject("libX11.so.6"), "XSetIOErrorHandler"));
    if (!set) return;
    set([](void*) -> int {
        Save();
        std::_Exit(0);
    });
}

/// Ends the process if it takes longer than 2 seconds to shut down, for example because a sound server hangs. Everything has been
/// saved by then.
void LimitTheEnd() {
    constexpr unsigned Longest = 2; // seconds until the process is ended by force
    std::signal(SIGALRM, [](int) { std::_Exit(0); });
    ::alarm(Longest);
}

constexpr const char* FullScreen = "full screen"; // key in the preferences

/// Height of the window's title bar; 0 in full screen and on desktops that draw none.
int TitleHeight(SDL_Window* window) {
    int height = 0;
    SDL_GetWindowBordersSize(window, &height, nullptr, nullptr, nullptr);
    return height;
}

/// Moves the window back up after full screen: on many desktops, the SDL of Debian 13 restores it too low, by the height of its title
/// bar. Waits until the title bar is back.
Routine PutBack(SDL_Window* window, SDL_Point position, int title) {
    for (int frame = 0; frame < 60; ++frame) {
        co_await Frames(1);
        int y = 0;
        SDL_GetWindowPosition(window, nullptr, &y);
        const bool hasSunk = TitleHeight(window) == title && y > position.y && y <= position.y + title;
        if (!hasSunk) continue;
        SDL_SetWindowPosition(window, position.x, position.y);
        co_return;
    }
}

void SetFullScreen(SDL_Window* window, bool isFull) {
    static bool wasMaximized = false; // SDL forgets this in full screen
    static SDL_Point position;
    static int title = 0;
    if (isFull) {
        wasMaximized = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
        SDL_GetWindowPosition(window, &position.x, &position.y);
        title = TitleHeight(window);
    }
    if (SDL_SetWindowFullscreen(window, isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        return Log::Error("The window stays as it is: {}", SDL_GetError());
    if (!isFull && wasMaximized) SDL_MaximizeWindow(window);
    else if (!isFull) Routines::Start(nullptr, PutBack(window, position, title));
    Preferences::SetInt(FullScreen, isFull);
}

/// True for F11 and Alt+Return, the usual keys for full screen.
bool IsFullScreenKey(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || event.key.repeat) return false;
    const SDL_Keysym& key = event.key.keysym;
    return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT);
}

SDL_Window* OpenWindow(const Options& options) {
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str()); // shown by the desktop as the program that keeps the screen on
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");           // the click that focuses the window also presses what is under it
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");               // the input method itself shows the text being composed
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // otherwise some desktops turn off their effects while the game runs
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,kmsdrm");       // without a display SDL would choose a driver that shows nothing
    if (SDL_Init(SDL_INIT_VIDEO) != 0) {
        Log::Error("There is no display for a window ({}): start the game from a desktop", SDL_GetError());
        return nullptr;
    }
    ScreenLock::Watch();
    OutliveRefusals();
    std::error_code error;
    if (std::filesystem::space(Files::Cache(), error).available < 16'000'000)
        SDL_setenv("MESA_SHADER_CACHE_DISABLE", "true", 0); // Mesa crashes when the disk is full
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    int width = options.width, height = options.height;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0) {
        constexpr float Inside = 0.94f; // leaves room for the window's title bar and frame
        const float fraction = std::min({1.0f, float(room.w) / float(width) * Inside, float(room.h) / float(height) * Inside});
        width = int(float(width) * fraction);
        height = int(float(height) * fraction);
    }
    SDL_Window* window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window && !SDL_GetHintBoolean(SDL_HINT_VIDEO_X11_FORCE_EGL, SDL_FALSE) && SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO); // SDL tries GLX first, which some X servers lack: retry with EGL
        SDL_Delay(200);                    // an X server may reset when its last client disconnects: wait until it's back
        return OpenWindow(options);
    }
    if (window && Preferences::GetInt(FullScreen)) SetFullScreen(window, true);
    if (!window)
        Log::Error("There is no driver for OpenGL ES 3.0 ({}): on Debian the package libgl1-mesa-dri has one; put LIBGL_ALWAYS_SOFTWARE=1 "
                   "before the command to use it",
                   SDL_GetError());
    Input::SetTyping(false);
    return window;
}

/// Sets the window's icon. False while the icon is still being rendered, which takes a few frames.
bool ShowIcon(SDL_Window* window, const std::string& model) {
    int width = 0, height = 0;
    auto pixels = Renderer::ReadPixels(*ModelPictures::Get(model, ModelPictures::View::Front), width, height);
    if (pixels.empty()) return false;
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
    return true;
}

/// Limits the game to 60 frames per second: some game rules count frames.
class Pace {
public:
    /// Waits until the next frame may begin and returns the seconds since the last one.
    float Next() {
        constexpr std::chrono::nanoseconds Frame(1'000'000'000 / 60);
        std::this_thread::sleep_until(_due);
        const auto now = Clock::now();
        _due = std::max(_due + Frame, now); // not `now + Frame`: sleeps end late, and a 60 Hz screen would miss a frame every few seconds
        return std::chrono::duration<float>(now - std::exchange(_last, now)).count();
    }

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point _last = Clock::now(), _due = _last;
};

/// Pauses and resumes the game if the system clock has jumped by a minute or more: the computer was asleep, or its clock was changed.
/// Desktops announce neither.
void NoticeLostTime() {
    constexpr double Longest = 60; // seconds; no frame takes that long
    static DateTime last = DateTime::UtcNow();
    const DateTime now = DateTime::UtcNow();
    const double lost = std::abs((now - std::exchange(last, now)).TotalSeconds());
    if (lost > 1) Renderer::CheckForLostContents(); // GPU memory may be lost even if the computer was suspended only briefly
    if (lost < Longest || paused) return;
    SetPaused(true);
    SetPaused(false);
}

void TakeEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) Quit();
        if (IsFullScreenKey(event)) {
            SDL_Window* window = SDL_GetWindowFromID(event.key.windowID);
            SetFullScreen(window, !(SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN));
            continue; // buttons mustn't react to the key that switches full screen
        }
        if (event.type == SDL_WINDOWEVENT) {
            Renderer::RequestRedraw(); // the window may have been covered or resized
            if (event.window.event == SDL_WINDOWEVENT_EXPOSED) Renderer::CheckForLostContents();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                SetFocused(true);
                Sound::Reopen(); // the player may have connected a sound device
            }
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) SetFocused(false);
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) SetPaused(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) SetPaused(false);
        }
        Input::Feed(event);
    }
    static bool wasLocked = false;
    const bool isLocked = ScreenLock::IsOn();
    if (std::exchange(wasLocked, isLocked) != isLocked) SetFocused(!isLocked);
}
}

bool ReadArguments(int count, char** arguments, Options& options) {
    bool isGood = true;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = arguments[i];
        const auto value = [&] { return i + 1 < count ? std::string_view(arguments[++i]) : std::string_view{}; };
        const auto number = [&](std::string_view text, int least) {
            const int read = ParseInt(text).value_or(-1);
            isGood = isGood && read >= least;
            return read;
        };
        const auto pair = [&](std::string_view text, char separator, int least) {
            const size_t split = std::min(text.find(separator), text.size());
            return std::pair(number(text.substr(0, split), least), number(text.substr(std::min(split + 1, text.size())), least));
        };
        if (word == "--headless") options.headless = true;
        else if (word == "--offscreen") options.offscreen = true;
        else if (word == "--do") isGood = !(options.script = value()).empty() && isGood;
        else if (word == "--shot") isGood = !(options.shot = value()).empty() && isGood;
        else if (word == "--frames") options.frames = number(value(), 1);
        else if (word == "--size") {
            std::tie(options.width, options.height) = pair(value(), 'x', 1);
        } else if (word == "--notch") {
            std::tie(options.notch[0], options.notch[1]) = pair(value(), ',', 0);
        } else if (!word.empty() && !word.starts_with('-')) options.scene = word;
        else isGood = false;
    }
    if (!isGood)
        std::fprintf(stderr,
                     "usage: %s [SCENE] [--size WxH] [--notch LEFT,RIGHT] [--headless | --offscreen] [--do SCRIPT] [--frames N] [--shot FILE.png]\n",
                     arguments[0]);
    return isGood;
}

void Quit() { quitting = true; }
bool IsQuitting() { return quitting; }
bool IsPaused() { return paused; }
bool IsFocused() { return focused; }
bool IsOffscreen() { return offscreen; }

void SetPaused(bool value) {
    if (std::exchange(paused, value) == value || Time::IsHalted()) return; // a full-screen ad has paused the game already
    if (!value) Sound::Suspend(false);
    World::Get().NotifyPause(value);
    if (!value) return;
    Preferences::Flush(); // no frame runs while paused, and the game may be ended before the next one
    Sound::Suspend(true); // last, since a hanging sound server would block here
}

void SetFocused(bool value) {
    if (std::exchange(focused, value) != value) World::Get().NotifyFocus(value);
}

bool ClaimHome(const Options& options) {
    const bool hasWindow = !options.headless && !options.offscreen;
    const char* home = std::getenv("AUTOVORE_HOME");
    const auto isFree = [] {
        static const int file = ::open((Files::Data() / "open").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600); // stays locked until the process ends
        std::packaged_task<bool()> lock([] { return ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; });
        auto answer = lock.get_future();
        std::thread(std::move(lock)).detach(); // on a thread of its own, since some network file systems never answer
        return answer.wait_for(std::chrono::seconds(3)) != std::future_status::ready || answer.get();
    };
    if ((hasWindow || (home && *home)) && isFree()) return true;
    if (!hasWindow) {
        Files::UseTemporaryCopies();
        return true;
    }
    Log::Error("{} is already open", options.title);
    return false;
}

void ShowStartupError(const std::string& title, const std::string& text) {
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr) != 0) Log::Info("No window: {}", SDL_GetError());
}

std::function<bool(const std::string&)>& SceneOpener() {
    static std::function<bool(const std::string&)> opener;
    return opener;
}
bool OpenScene(const std::string& name) {
    if (SceneOpener() && SceneOpener()(name)) return true;
    if (!Scenes::Exists(name)) {
        Log::Error("There is no scene or level \"{}\"", name);
        return false;
    }
    Scenes::Load(name);
    return true;
}

int Run(const Options& options) {
#ifdef __GLIBC__
    mallopt(M_TRIM_THRESHOLD, 256 << 20); // keeps freed memory: drivers allocate the same megabytes in every frame, and new pages are slow
#endif
    quitting = paused = false;
    offscreen = options.offscreen;
    asked = 0;
    const auto handler = [](int signal) {
        asked = 1;
        if (signal != SIGHUP) std::signal(signal, SIG_DFL); // a second signal kills a hanging game, except SIGHUP: terminals send it twice
    };
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        if (std::signal(signal, handler) == SIG_IGN && signal == SIGHUP) std::signal(signal, SIG_IGN); // under `nohup` the game outlives its terminal
    std::signal(SIGPIPE, SIG_IGN); // otherwise a closed connection or log pipe would end the game

    if (!OpenScene(options.scene)) return 1;
    const bool live = !options.headless && !options.offscreen;
    if (options.offscreen && !Renderer::StartOffscreen(options.width, options.height)) return 1;
    SDL_Window* window = nullptr;
    if (live) {
        OutliveTheDisplay();
        window = OpenWindow(options);
        if (!window || !Renderer::Start(window)) return 1;
    }
    const RoutineHandle script = options.script.empty() ? RoutineHandle() : Routines::Start(nullptr, FollowScript(options.script));
    Canvas::SetNotch(float(options.notch[0]), float(options.notch[1]));
    bool hasIcon = !live || options.icon.empty();
    Pace pace;
    for (int frame = 1; !quitting; ++frame) {
        const float passed = live ? pace.Next() : 1.0f / 60;
        if (live) {
            NoticeLostTime();
            TakeEvents(); // after the wait, so that this frame has the latest input
        }
        if (offscreen && options.frames > 0) Renderer::SetDrawing(frame + 2 > options.frames); // only the last two frames are needed
        if (paused) SDL_WaitEventTimeout(nullptr, 100);
        else Frame::AdvanceAndDraw(passed);
        hasIcon = hasIcon || ShowIcon(window, options.icon);
        if (live && frame == 1) Sound::Start(); // after the first frame, since opening the device can take a while
        if (asked || frame == options.frames || (!live && !options.script.empty() && !script.IsRunning())) Quit();
    }
    int result = 0;
    if (!options.shot.empty() && !Renderer::SaveCurrentFrame(options.shot)) {
        Log::Error("{} can't be written", options.shot);
        result = 1;
    }
    Save();
    if (live) LimitTheEnd();
    Frame::Reset();
    Sound::Stop();
    Renderer::Stop();
    SDL_Quit();
    return result;
}
}

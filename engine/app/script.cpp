#include "engine/app/script.h"

#include "engine/app/app.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/pointers.h"

#include <cstdio>
#include <fstream>
#include <map>

namespace {
std::map<std::string, Routine (*)(std::string), std::less<>>& OwnSteps() {
    static std::map<std::string, Routine (*)(std::string), std::less<>> steps;
    return steps;
}

std::string_view Take(std::string_view& text, char separator) {
    const std::string_view part = Trim(TakeBefore(text, separator));
    text = Trim(text);
    return part;
}

Routine Film(std::string name, float seconds) {
    const double begin = Time::RealNow();
    for (double next = 0;; co_await NextFrame()) {
        const double now = Time::RealNow() - begin;
        if (App::IsOffscreen()) Renderer::SetDrawing(now + 0.05 > next); // draws only the frames that will be saved
        if (now < next) continue;
        char number[24];
        std::snprintf(number, sizeof number, "_%07.2f.png", now);
        Renderer::SaveNextFrame(name + number);
        next += double(seconds);
    }
}

Routine Listen(std::string file) {
    std::ofstream text(file);
    if (!text) Log::Error("{} can't be written", file);
    const double begin = Time::RealNow();
    for (Sound::TakePlayed(); text; co_await NextFrame()) {
        const auto sounds = Sound::TakePlayed();
        if (sounds.empty()) continue;
        char time[20];
        std::snprintf(time, sizeof time, "%7.2f", Time::RealNow() - begin);
        text << time;
        for (const std::string& sound : sounds) text << ' ' << sound.substr(sound.find(":/") + 2);
        text << std::endl;
    }
}

/// Returns the real duration of a frame in seconds, even while a full-screen ad has stopped the game's clocks.
float FrameSeconds() { return Time::RealDelta() > 0 ? Time::RealDelta() : 1.0f / 60; }
/// Like `RealSeconds`, but also ends during such an ad.
Wait Hold(double seconds) {
    return Until([left = seconds]() mutable { return (left -= double(FrameSeconds())) <= 1e-6; });
}
}

bool AddScriptStep(std::string name, Routine (*work)(std::string what)) {
    OwnSteps().emplace(std::move(name), work);
    return true;
}

Routine FollowScript(std::string script) {
    Renderer::SetDrawing(!App::IsOffscreen());
    RoutineHandle film, listening;
    for (std::string_view rest = script; !rest.empty();) {
        std::string_view what = Take(rest, ';');
        const std::string_view step = Take(what, ' ');
        if (step == "wait") {
            for (double left = ParseFloat(what).value_or(0); left > 1e-6; left -= double(FrameSeconds())) co_await NextFrame();
        } else if (step == "press") {
            bool isPressed = false;
            for (float left = 10; !(isPressed = Pointers::Press(what)) && left > 0; left -= FrameSeconds()) co_await NextFrame();
            if (!isPressed) Log::Error("Nobody can press \"{}\"", what);
            co_await Frames(3);
        } else if (step == "tap" || step == "touch") {
            Vec2 point;
            const std::string_view where = Take(what, ' ');
            const int finger = step == "touch" ? Input::FirstFinger : 0;
            if (ParseValue(point, where)) {
                Input::TouchDown({point.x, float(Renderer::Height()) - point.y}, finger);
                co_await Hold(ParseFloat(what).value_or(0));
                Input::TouchUp(finger);
            } else {
                Log::Error("\"{}\" is no place", where);
            }
            co_await Frames(3);
        } else if (step == "drag") {
            Vec2 from, to;
            const std::string_view begin = Take(what, ' ');
            if (ParseValue(from, begin) && ParseValue(to, Take(what, ' '))) {
                const float height = float(Renderer::Height()), seconds = std::max(ParseFloat(what).value_or(0.5f), 0.1f);
                Input::TouchDown({from.x, height - from.y}, Input::FirstFinger);
                for (float done = 0; done < 1; co_await NextFrame()) {
                    done = std::min(done + FrameSeconds() / seconds, 1.0f);
                    const Vec2 point = from + (to - from) * done;
                    Input::TouchMove({point.x, height - point.y}, Input::FirstFinger);
                }
                Input::TouchUp(Input::FirstFinger);
            } else {
                Log::Error("A drag leads from one place to another");
            }
            co_await Frames(3);
        } else if (step == "key") {
            const std::string key(Take(what, ' '));
            Input::PressKey(key);
            co_await Hold(ParseFloat(what).value_or(0));
            Input::ReleaseKey(key);
        } else if (step == "type") {
            Input::Type(what);
            co_await NextFrame();
        } else if (step == "shot") {
            Renderer::SetDrawing(true);
            co_await Frames(8); // waits until the images on tiles are rendered, which takes a few frames
            Renderer::SaveNextFrame(what);
            Renderer::SetDrawing(!App::IsOffscreen());
        } else if (step == "film") {
            film.Stop();
            Renderer::SetDrawing(!App::IsOffscreen());
            const std::string name(Take(what, ' '));
            if (const float seconds = ParseFloat(what).value_or(0); seconds > 0) film = Routines::Start(nullptr, Film(name, seconds));
        } else if (step == "listen") {
            listening.Stop();
            if (!what.empty()) listening = Routines::Start(nullptr, Listen(std::string(what)));
        } else if (step == "open") {
            const Ref<Scene> old = &Scenes::Active();
            const bool isComing = App::OpenScene(std::string(what));
            for (float left = 30; isComing && old && left > 0; left -= FrameSeconds()) co_await NextFrame(); // levels may have to be downloaded first
            co_await Frames(3);
        } else if (step == "seed") {
            Random::Seed(uint64_t(ParseInt(what).value_or(1)));
        } else if (step == "quit") {
            App::Quit();
        } else if (const auto own = OwnSteps().find(step); own != OwnSteps().end()) {
            const RoutineHandle work = Routines::Start(nullptr, own->second(std::string(what)));
            co_await work;
        } else if (!step.empty()) {
            Log::Error("A script has no step \"{}\"", step);
        }
    }
}

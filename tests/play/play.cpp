#include "tests/play/play.h"

#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointers.h"
#include "game/contracts/fight.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

Play::Play(const std::string& scene) {
    Frame::Reset();
    Input::Reset();
    Preferences::DeleteAll();
    Sound::TakePlayed();
    Random::Seed(1);
    Log::Clear();
    Log::SetPrintLevel(Log::Level(3)); // errors that matter are reported at the end of the test
    Open(scene);
}

Play::~Play() {
    Frame::Reset();
    std::vector<Log::Entry> errors = Log::Entries();
    std::erase_if(errors, [](const Log::Entry& entry) { return entry.level != Log::Level::Error; });
    for (const std::string& part : _expected)
        if (std::erase_if(errors, [&](const Log::Entry& entry) { return entry.text.find(part) != std::string::npos; }) == 0)
            ADD_FAILURE() << "No logged error contains \"" << part << "\".";
    for (const Log::Entry& error : errors) ADD_FAILURE() << "Logged: " << error.text;
    Log::SetPrintLevel(Log::Level::Info);
}

void Play::Open(const std::string& scene) {
    if (!App::OpenScene(scene)) throw std::runtime_error("there is no scene \"" + scene + "\"");
    Frames();
}

void Play::Frames(int count) {
    for (int i = 0; i < count; ++i) Frame::Advance(1.0f / 60);
}

void Play::Steps(int count) {
    for (int i = 0; i < count; ++i) Frame::Advance(Time::Step() / Time::Scale());
}

void Play::Run(float seconds) { Frames(int(std::ceil(seconds * 60 - 0.01f))); }

bool Play::RunUntil(const std::function<bool()>& condition, float seconds) {
    for (int frames = int(seconds * 60); frames > 0 && !condition(); --frames) Frames();
    return condition();
}

void Play::CountDown() {
    if (!RunUntil(Fight::IsGamePlay)) throw std::runtime_error("the countdown doesn't end in \"" + Scenes::Active().Name() + "\"");
}

SceneObject& Play::MakeObject(std::string_view path, Vec3 position, float yaw) {
    const SceneObject* original = Templates::Find(path);
    if (!original) Missing(path, "template");
    return Templates::Copy(*original, Pose{position, Quat::Euler(0, yaw, 0)});
}

SceneObject& Play::Find(std::string_view name) { return Need(Scenes::FindObject(name), name); }

void Play::Press(std::string_view button, float seconds) {
    if (!Pointers::Press(button)) {
        ADD_FAILURE() << "A player can't press \"" << button << "\" now.";
        return;
    }
    Frames(2); // a finger goes down in one frame and up in the next
    Run(seconds);
}

std::string Play::PressAny(std::mt19937& rng, std::initializer_list<std::string_view> without) {
    std::vector<SceneObject*> buttons;
    for (const Button* button : Scenes::FindAll<Button>()) buttons.push_back(&button->Object());
    std::shuffle(buttons.begin(), buttons.end(), rng);
    const auto isWanted = [&](SceneObject* button) { return std::ranges::find(without, button->Name()) == without.end(); };
    const auto pressed = std::ranges::find_if(buttons, [&](SceneObject* button) { return isWanted(button) && Pointers::Press(*button); });
    return pressed == buttons.end() ? "" : (*pressed)->Name();
}

void Play::Key(std::string_view key, float seconds) {
    Input::PressKey(key);
    Run(std::max(seconds, 1.0f / 60));
    Input::ReleaseKey(key);
    Frames();
}

void Play::Missing(std::string_view where, const std::string& what) {
    throw std::runtime_error("\"" + std::string(where) + "\": there is no " + what);
}

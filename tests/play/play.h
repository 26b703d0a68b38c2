#pragma once

#include "engine/core/math.h"
#include "engine/scene/scenes.h"

#include <functional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

/// Plays a scene headless on virtual time, so that a test runs the same way every time. Its destructor fails the test for every
/// logged error that the test didn't expect, since exceptions in hooks are only logged.
///
///     Play play("flat");
///     auto& crate = play.Make<Body>("things/crate", {0, 5, 0});
///     play.Run(2);
///     play.Press("PauseButton");
class Play {
public:
    /// Opens a scene or level, as `./play NAME` does.
    explicit Play(const std::string& scene = "flat");
    ~Play();
    Play(const Play&) = delete;
    Play& operator=(const Play&) = delete;

    /// Runs frames of 1/60 s.
    void Frames(int count = 1);
    /// Runs frames with exactly one physics step each.
    void Steps(int count = 1);
    /// Runs 60 frames for each second, whatever the time scale.
    void Run(float seconds);
    /// Runs frames until the condition is met. Returns false if it isn't within the given time.
    bool RunUntil(const std::function<bool()>& condition, float seconds = 10);
    /// Runs until the countdown of a level is over. Throws after ten seconds, which fails the test.
    void CountDown();
    /// Replaces the scene with another one and runs its first frame.
    void Open(const std::string& scene);

    /// Creates a copy of a template, rotated by `yaw` degrees. `Make` returns its first component of type `T`.
    template<class T> T& Make(std::string_view path, Vec3 position = {}, float yaw = 0) {
        return Need(MakeObject(path, position, yaw).GetInChildren<T>(), path);
    }
    SceneObject& MakeObject(std::string_view path, Vec3 position = {}, float yaw = 0);
    /// Creates an object with a single component.
    template<class T> T& Add(std::string name, Vec3 position = {}) {
        SceneObject& object = SceneObject::Create(std::move(name));
        object.GetTransform().SetPosition(position);
        return object.Add<T>();
    }
    /// Returns the first active object with this name, or its component. Throws if there is none, which fails the test.
    SceneObject& Find(std::string_view name);
    template<class T> T& Find(std::string_view name) { return Need(Find(name).GetInChildren<T>(), name); }

    /// Taps a button as a player would, then runs for `seconds`. Fails the test if a player couldn't press the button.
    void Press(std::string_view button, float seconds = 0);
    /// Presses a random button that a player could press, except for those given. Returns its name; empty if there was none.
    std::string PressAny(std::mt19937& rng, std::initializer_list<std::string_view> without = {});
    /// Holds a key for `seconds`, but at least for one frame.
    void Key(std::string_view key, float seconds = 0);

    /// Expects an error that contains this text. Fails the test if none was logged.
    void ExpectError(std::string part) { _expected.push_back(std::move(part)); }

private:
    template<class T> static T& Need(T* found, std::string_view where) {
        if (!found) Missing(where, TypeName<T>());
        return *found;
    }
    [[noreturn]] static void Missing(std::string_view where, const std::string& what);

    std::vector<std::string> _expected;
};

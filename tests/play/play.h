#pragma once

#include "engine/core/math.h"
#include "engine/scene/scenes.h"

#include <functional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

/// A scene, played headless on virtual time: the same test gives the same game every time. When it ends, every error in the
/// log that the test didn't expect fails it, since hooks that throw don't end the game.
///
///     Play play("flat");
///     auto& crate = play.Make<Body>("things/crate", {0, 5, 0});
///     play.Run(2);
///     play.Press("ButtonPause");
class Play {
public:
    /// Opens a scene or level, as `./play NAME` does.
    explicit Play(const std::string& scene = "flat");
    ~Play();
    Play(const Play&) = delete;
    Play& operator=(const Play&) = delete;

    /// Frames of 1/60 s.
    void Frames(int count = 1);
    /// Frames with exactly one physics step each.
    void Steps(int count = 1);
    /// Real seconds, also in slow motion.
    void Run(float seconds);
    /// Until it is so; false when it still isn't after so many seconds.
    bool RunUntil(const std::function<bool()>& condition, float seconds = 10);
    /// Until cars drive and weapons hurt. Throws when that takes a level more than ten seconds, which fails the test.
    void CountDown();
    /// Loads another scene in place of this one and lets its first frame pass.
    void Open(const std::string& scene);

    /// A copy of a template, turned by `yaw` degrees, and its first component of that type.
    template<class T> T& Make(std::string_view path, Vec3 position = {}, float yaw = 0) {
        return Need(MakeObject(path, position, yaw).GetInChildren<T>(), path);
    }
    SceneObject& MakeObject(std::string_view path, Vec3 position = {}, float yaw = 0);
    /// A new object with just that component.
    template<class T> T& Add(std::string name, Vec3 position = {}) {
        SceneObject& object = SceneObject::Create(std::move(name));
        object.GetTransform().SetPosition(position);
        return object.Add<T>();
    }
    /// The first active object of that name, and its component. Throws when there is none, which fails the test.
    SceneObject& Find(std::string_view name);
    template<class T> T& Find(std::string_view name) { return Need(Find(name).GetInChildren<T>(), name); }

    /// Taps a button as a player would, lets the tap end, and so many seconds pass. Fails the test when nobody could press it now.
    void Press(std::string_view button, float seconds = 0);
    /// Presses one of all buttons that a player could press now, but none of those names. Returns its name.
    std::string PressAny(std::mt19937& chance, std::initializer_list<std::string_view> without = {});
    /// Holds a key for so many seconds, at least for a frame.
    void Key(std::string_view key, float seconds = 0);

    /// Errors with this text are part of the test; that there was one is checked at the end.
    void ExpectError(std::string part) { _expected.push_back(std::move(part)); }

private:
    template<class T> static T& Need(T* found, std::string_view where) {
        if (!found) Missing(where, TypeName<T>());
        return *found;
    }
    [[noreturn]] static void Missing(std::string_view where, const std::string& what);

    std::vector<std::string> _expected;
};

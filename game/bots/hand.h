#pragma once

#include "engine/core/math.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// A simulated hand: presses only what a finger could press now, scrolls lists to hidden entries, and turns the globe.
class Hand {
public:
    /// Called on each press, with the path of the button.
    std::function<void(const std::string& button)> onPress;
    /// Called when a button can be pressed for the first time.
    std::function<void(const std::string& button)> onMeet;

    /// Continues a drag. True while one is in progress.
    bool Move();
    /// Updates the list of buttons that can be pressed.
    void Look();
    const std::vector<SceneObject*>& Pressable() const { return _pressable; }
    std::string Describe() const; ///< paths of all buttons that can be pressed
    bool CanPress(std::string_view button) const { return Find(button) != nullptr; }
    /// Whether a badge, a flag or the like is visible on the object.
    static bool IsMarked(const SceneObject& object);
    bool IsMarked(std::string_view button) const;

    /// Presses a button, unless it was pressed less than `pause` seconds ago. "Film/But" is a `But` below a `Film`.
    bool Press(std::string_view button, double pause = 0);
    bool PressMarked(std::string_view button, double pause = 0);
    /// Presses a button of that name that hasn't been pressed yet.
    bool PressNew(std::string_view button = "*");
    /// Restores a button that was seen or pressed in an earlier run.
    void Remember(const std::string& button, bool wasPressed);
    /// If the button is hidden in a list, scrolls there first.
    bool Press(SceneObject& object, double pause = 0);
    /// Taps a level on the globe, or turns the globe toward it.
    bool TapLevel(int pack, int level);
    void Drag(Vec2 from, Vec2 to); ///< pixels

private:
    SceneObject* Find(std::string_view button, double pause = 0, bool marked = false) const;
    bool IsDue(const SceneObject& object, double pause) const;
    void Note(const SceneObject& object);

    std::vector<SceneObject*> _pressable;
    std::set<std::string> _met, _known;     // buttons seen so far; buttons pressed so far
    std::map<std::string, double> _pressed; // time of the last press, by path
    Vec2 _at, _step;                        // current position of the drag, and its movement per frame
    int _steps = 0;
};

#pragma once

#include "engine/core/math.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// A hand at the screen. It presses what a finger could press now, scrolls lists to what lies aside, and turns the globe.
class Hand {
public:
    /// Told of each press: the button and what lies around it.
    std::function<void(const std::string& button)> onPress;
    /// Told of each button that can be pressed for the first time.
    std::function<void(const std::string& button)> onMeet;

    /// Moves on with a drag. True while the hand is busy with one.
    bool Move();
    /// Looks what can be pressed.
    void Look();
    const std::vector<SceneObject*>& Free() const { return _free; }
    std::string Describe() const; ///< all of them
    bool IsFree(std::string_view button) const { return Find(button) != nullptr; }
    /// Whether a badge, a flag or the like is seen on it.
    static bool IsMarked(const SceneObject& object);
    bool IsMarked(std::string_view button) const;

    /// The same button again only after so many seconds. "Film/But" is one that lies below a `Film`.
    bool Press(std::string_view button, double pause = 0);
    bool PressMarked(std::string_view button, double pause = 0);
    /// One that he has never pressed before, of those that are called so.
    bool PressNew(std::string_view button = "*");
    /// He did so in an earlier run.
    void Remember(const std::string& button, bool wasPressed);
    /// Where its list hides it, the list is scrolled first.
    bool Press(SceneObject& object, double pause = 0);
    /// Taps a level on the globe, or turns the globe towards it.
    bool TapLevel(int pack, int level);
    void Drag(Vec2 from, Vec2 to); ///< pixels

private:
    SceneObject* Find(std::string_view button, double pause = 0, bool marked = false) const;
    bool IsDue(const SceneObject& object, double pause) const;
    void Note(const SceneObject& object);

    std::vector<SceneObject*> _free;
    std::set<std::string> _met, _known;     // buttons that were seen, and pressed
    std::map<std::string, double> _pressed; // when, by what lies around it
    Vec2 _at, _step;                        // of the drag
    int _steps = 0;
};

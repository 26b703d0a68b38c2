#pragma once

#include "engine/core/math.h"
#include "engine/scene/animatable.h"

#include <string>
#include <string_view>
#include <vector>

/// What a file of `assets/looks` says:
///
///     {"like": "panel",                                        // begins with what that one says
///      "rules": [{"when": "is_ON", "time": 0.2, "back": 0.1, "ease": "out", "set": {"Jaw.rotation": [30, 0, 0]}}],
///      "states": {"bite": {"trigger": "is_BITE", "marker": "bites", "end": "bitten", "loop": false,
///                          "tracks": {"Jaw.scale": [[0, 1], [0.1, 2, "out"], [0.3, 1]]},
///                          "calls": [[0.1, "Snap", "3"]]}}}
///
/// A rule holds while its switch is on ("!is_ON": off), or comes and goes every `pulse` seconds. A trigger, or a switch that
/// goes on, plays the state that names it once. Properties are written `Object.property`, the animator's own object as
/// `.property`: position, rotation and scale come on top of what the object has, and a state's on top of what rules do to it;
/// active, opacity, color, fill, touchable, interactable, fieldOfView and size take its place: later rules win, states win over
/// rules.
///
/// A marker is told when its state begins and ends, the one called `end` when the state's time is over: its `time`, or that
/// of its last key or call. A key says how its value is reached: linear, in, out, back, or smooth, which passes its key without a
/// stop. Two keys at the same time are a cut, and a switch holds until its next key.
struct LookFile {
    enum class Property { Position, Rotation, Scale, Active, Other };
    enum class Ease { Linear, In, Out, Back, Smooth, Hold };

    struct Target {
        std::string object; // empty: the animator's own
        Property property = Property::Other;
        AnimatedProperty other = AnimatedProperty::Opacity;
        bool operator==(const Target&) const = default;

        bool Adds() const { return property == Property::Position || property == Property::Rotation; }
        bool IsSwitch() const;
    };
    struct Setting {
        int target;
        Color value;
    };
    struct Rule {
        uint32_t when = 0;
        bool inverted = false;
        float there = 0.2f, back = 0.2f; // seconds
        float pulse = 0;                 // seconds there and back again, as long as it is on; 0: it stays
        Ease ease = Ease::Out;
        std::vector<Setting> settings;
    };
    struct Key {
        float at;
        Color value;
        Ease ease;
    };
    struct Track {
        int target;
        std::vector<Key> keys;
        Color At(float time) const;

    private:
        float Smooth(size_t next, float share, float Color::*part) const;
    };
    struct Call {
        float at;
        std::string method, argument;
    };
    struct State {
        std::string name, marker, end;
        uint32_t trigger = 0;
        float length = 0;
        bool loops = false;
        std::vector<Track> tracks;
        std::vector<Call> calls;
    };

    std::vector<Target> targets;
    std::vector<Rule> rules;
    std::vector<State> states;

    static float Bend(Ease ease, float t);
    /// Read once and kept. Mistakes are logged, and what they stand in is left out.
    static const LookFile& Get(const std::string& name);
    static const LookFile& Put(const std::string& name, std::string_view json);
};

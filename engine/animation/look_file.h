#pragma once

#include "engine/core/math.h"
#include "engine/scene/animatable.h"

#include <string>
#include <string_view>
#include <vector>

/// A file of `assets/looks`:
///
///     {"like": "panel",                                        // includes all of that look
///      "rules": [{"when": "is_ON", "time": 0.2, "back": 0.1, "ease": "out", "set": {"Jaw.rotation": [30, 0, 0]}}],
///      "states": {"bite": {"trigger": "is_BITE", "marker": "bites", "end": "bitten", "loop": false,
///                          "tracks": {"Jaw.scale": [[0, 1], [0.1, 2, "out"], [0.3, 1]]},
///                          "calls": [[0.1, "Snap", "3"]]}}}
///
/// A rule applies while its parameter is on ("!is_ON": off). It blends in over `time` seconds and out over `back` seconds; with
/// `pulse`, it keeps fading in and out, once every `pulse` seconds. A trigger, or a parameter being turned on, starts the state
/// that names it. Properties are written `Object.property`, or `.property` for the animator's own object; an object that isn't
/// there is ignored, so that different templates can share a look. Position, rotation and scale are applied on top of the object's
/// own values: first those of rules, then those of the state. Other properties (active, opacity, color, fill, touchable,
/// interactable, fieldOfView, size) replace the object's values: later rules override earlier ones, states override rules.
///
/// The event `marker` fires when the state begins and ends, `end` when its time is over: after `time` seconds, or at its last key or
/// call. A key may say how its value is reached: linear, in, out, back (overshoots), or smooth, which passes through the key without
/// stopping. Two keys at the same time make a jump; on/off properties keep their value until the next key.
struct LookFile {
    enum class Property { Position, Rotation, Scale, Active, Other };
    enum class Ease { Linear, In, Out, Back, Smooth, Hold };

    struct Target {
        std::string object; // empty: the animator's own object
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
        float blendIn = 0.2f, blendOut = 0.2f; // seconds to blend in and out
        float pulse = 0;                       // seconds to fade in and out again, repeated while on; 0: no pulsing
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
        float Smooth(size_t next, float fraction, float Color::*part) const;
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

    static float ApplyEase(Ease ease, float t);
    /// Reads a file once and caches it. Errors are logged, and the rule or state concerned is skipped.
    static const LookFile& Get(const std::string& name);
    static const LookFile& Put(const std::string& name, std::string_view json);
};

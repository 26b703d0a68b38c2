#pragma once

#include "engine/core/enums.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What a sound is made of, as `assets/sounds/sounds.json` writes it. Times are seconds, frequencies Hz, loudness dB.

/// A value that moves from point to point and keeps the last one.
struct Curve {
    std::vector<std::pair<float, float>> points; ///< time, value

    float At(float time) const;
    float Log(float time) const; ///< in equal ratios, for frequencies
    float End() const { return points.empty() ? 0 : points.back().first; }
    bool IsConstant() const { return points.size() < 2; }

private:
    template<class Mix> float Between(float time, Mix mix) const;
};

struct Resonance {
    float ratio, db, ring;
};

/// `dust` is clicks by chance, `pulse` a narrow square.
ENUM(Wave, sine, tri, saw, square, pulse, noise, dust, click)

struct Layer {
    Wave wave = Wave::sine;
    Curve pitch;
    std::optional<Curve> vol; ///< none: never ends, in a loop
    float at = 0, db = 0;
    float lfo[3] = {}, drift[3] = {}; ///< Hz, dB, semitones
    float fm[2] = {};
    std::vector<Resonance> body;
    Curve size; ///< Hz of the body
    std::optional<Curve> hp, lp, bp;
    float q = 0.7f, drive = 0;
    float rep[5] = {1, 0, 0, 0, 0}; ///< count, gap, semitones, dB, loose
    bool held = false;
};

struct Instrument {
    float base = 440;
    std::vector<Layer> layers;
};

struct Track {
    std::string instrument, form, stack = "1";
    int octave = 4, tier = 0;
    float db = 0, pan = 0, strum = 0;
    bool free = false;
    std::map<char, std::string> phrases;
};

struct Score {
    float bpm = 120;
    int beats = 4, steps = 4; ///< a bar, a beat
    std::string key = "C";
    std::vector<int> scale = {0, 2, 4, 5, 7, 9, 11};
    std::string chords;
    std::vector<float> groove;
    std::vector<Track> tracks;

    size_t CountSteps() const; ///< as long as its chords, else as its longest track
    float StepSeconds() const { return 60 / bpm / float(steps); }
};

/// What an emitter's parameter changes while it plays, each by the parameter's value in place of the time.
struct LiveParameter {
    std::string name;
    Curve db, st;
    Curve tiers; ///< how many tiers of music join the lowest one
};

/// The mixing desk's lanes; the first folder of an event's path names its lane, and what has none of its own is SFX.
ENUM(SoundBus, Music, Music_Overlay, UI, SFX)

/// One part of a sound; parts start together.
struct Recipe {
    std::vector<Layer> layers;
    std::optional<Score> score;
    float level = -18, loop = 0, vary = 0.7f, far = 35, up = 0;
    int takes = 1, max = 3;
    std::vector<LiveParameter> live;
    std::vector<float> climb;    ///< semitones of one play after the other, when they come in a row; at its end the last two by turns
    std::array<float, 4> duck{}; ///< dB by SoundBus; in its own lane it steps back itself for what has more of it
    float room = 0, roomDb = 0;
};

/// How a place throws sounds back: the slot's gain and the seconds of its decay.
struct Room {
    float decay = 1, gain = 0;
};

/// All recipes, by the path of their event.
class Recipes {
public:
    static const Recipes& Get();
    /// What can't be read is left out, alone.
    explicit Recipes(const std::string& text);
    const std::vector<Recipe>* Find(const std::string& path) const;
    /// The room that comes with an ambience, or null.
    const Room* FindRoom(std::string_view path) const;
    const Instrument* FindInstrument(const std::string& name) const;
    const std::map<std::string, std::vector<Recipe>>& All() const { return _sounds; }

    std::vector<std::string> early; ///< folders that are rendered at the start, in this order
    std::vector<std::string> kept;  ///< folders whose loops never give way to other sounds

private:
    std::map<std::string, std::vector<Recipe>> _sounds;
    std::map<std::string, Instrument> _instruments;
    std::map<std::string, Room, std::less<>> _rooms;
};

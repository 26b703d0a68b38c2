#pragma once

#include "engine/core/enums.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// How sounds are synthesized, as `assets/sounds/sounds.json` describes it. Times are in seconds, frequencies in Hz, loudness in dB.

/// A value interpolated from point to point, constant after the last one.
struct Curve {
    std::vector<std::pair<float, float>> points; ///< time, value

    float At(float time) const;
    float Log(float time) const; ///< interpolates logarithmically, for frequencies
    float End() const { return points.empty() ? 0 : points.back().first; }
    bool IsConstant() const { return points.size() < 2; }

private:
    template<class Mix> float Between(float time, Mix mix) const;
};

struct Resonance {
    float ratio, db, ring;
};

/// `dust` is random clicks, `pulse` a narrow square wave.
ENUM(Wave, sine, tri, saw, square, pulse, noise, dust, click)

struct Layer {
    Wave wave = Wave::sine;
    Curve pitch;
    std::optional<Curve> vol; ///< volume envelope; none: constant volume for the whole loop
    float at = 0, db = 0;
    float lfo[3] = {}, drift[3] = {}; ///< rate in Hz, depth in dB and in semitones
    float fm[2] = {};
    std::vector<Resonance> body;
    Curve size; ///< base frequency of the `body` resonances, in Hz
    std::optional<Curve> hp, lp, bp;
    float q = 0.7f, drive = 0;
    float rep[5] = {1, 0, 0, 0, 0}; ///< repetitions: count, seconds between them, semitones and dB added each time, randomness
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
    int beats = 4, steps = 4; ///< beats per bar, steps per beat
    std::string key = "C";
    std::vector<int> scale = {0, 2, 4, 5, 7, 9, 11};
    std::string chords;
    std::vector<float> groove;
    std::vector<Track> tracks;

    size_t CountSteps() const; ///< length of the chords, or of the longest track if there are none
    float StepSeconds() const { return 60 / bpm / float(steps); }
};

/// Lets a parameter change the volume (`db`), pitch (`st`, in semitones) and music tiers of a sound while it plays. The curves run
/// over the parameter's value instead of time.
struct LiveParameter {
    std::string name;
    Curve db, st;
    Curve tiers; ///< for music: the highest `Track::tier` that is heard; 0: only the basic tracks
};

/// The mixer's buses. An event is on the bus named like the first folder of its path, or on SFX if there is none of that name.
ENUM(SoundBus, Music, Music_Overlay, UI, SFX)

/// The recipe of one part of a sound; all parts start together.
struct Recipe {
    std::vector<Layer> layers;
    std::optional<Score> score;
    float level = -18, loop = 0, vary = 0.7f, far = 35, up = 0;
    int takes = 1, max = 3;
    std::vector<LiveParameter> live;
    std::vector<float> climb;    ///< semitones added to successive plays in a quick series; a longer series alternates between the last two
    std::array<float, 4> duck{}; ///< dB added to each SoundBus while this plays, except to sounds with an equal or stronger `duck`
    float room = 0, roomDb = 0;
};

/// Reverb of an environment: seconds of decay, and the gain of the effect slot.
struct Room {
    float decay = 1, gain = 0;
};

/// All recipes, by the path of their event.
class Recipes {
public:
    static const Recipes& Get();
    /// Entries that can't be read are logged and left out.
    explicit Recipes(const std::string& text);
    const std::vector<Recipe>* Find(const std::string& path) const;
    /// The reverb that belongs to an ambience, or null.
    const Room* FindRoom(std::string_view path) const;
    const Instrument* FindInstrument(const std::string& name) const;
    const std::map<std::string, std::vector<Recipe>>& All() const { return _sounds; }

    std::vector<std::string> early; ///< folders that are rendered at the start, in this order
    std::vector<std::string> kept;  ///< folders whose loops never lose their voice to other sounds

private:
    std::map<std::string, std::vector<Recipe>> _sounds;
    std::map<std::string, Instrument> _instruments;
    std::map<std::string, Room, std::less<>> _rooms;
};

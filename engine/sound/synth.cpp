#include "engine/sound/synth.h"

#include "engine/core/math.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Synth {
namespace {
constexpr size_t Block = 16; // samples between two evaluations of the curves
using Buffer = std::vector<float>;

float Gain(float db) { return std::pow(10.0f, db / 20); }
float Ratio(float semitones) { return std::exp2(semitones / 12); }

/// Random number generator that returns the same numbers for the same seed on every computer.
struct Dice {
    uint32_t state;
    explicit Dice(uint32_t seed) : state(seed * 2654435761u + 12345u) {}
    float Next() { // -1 to 1
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return float(state) / 2147483648.0f - 1;
    }
};

struct Filter {
    float g = 0, k = 1, d = 1, band = 0, low = 0;
    void Tune(float hz, float q) {
        g = std::tan(Pi * std::min(hz / Rate, 0.45f));
        k = 1 / q;
        d = 1 / (1 + g * (g + k));
    }
    float Step(float x, char kind) {
        const float b = d * (band + g * (x - low)), l = low + g * b;
        band = 2 * b - band;
        low = 2 * l - low;
        return kind == 'l' ? l : kind == 'b' ? k * b : x - k * b - l;
    }
};

struct Mode {
    Resonance resonance;
    float c = 0, r2 = 0, in = 0, y1 = 0, y2 = 0;
    void Tune(float hz) {
        const float r = std::pow(10.0f, -3 / (resonance.ring * Rate)), a = 2 * Pi * hz / Rate;
        c = 2 * r * std::cos(a);
        r2 = r * r;
        in = hz < 0.45f * Rate ? Gain(resonance.db) * std::sin(a) : 0;
    }
    float Step(float x) {
        const float y = in * x + c * y1 - r2 * y2;
        y2 = y1;
        return y1 = y;
    }
};

/// Regular or random oscillation from -1 to 1; a loop contains whole cycles of it.
struct Swing {
    float hz = 0;
    std::vector<float> points; // random values, repeated; empty for a sine
    float length = 0;

    Swing(float rate, float loop, bool endless, const uint32_t* seed) : hz(rate) {
        if (endless && hz > 0) hz = std::max(1.0f, std::round(hz * loop)) / loop;
        if (!seed || hz <= 0) return;
        length = endless ? loop : 8;
        Dice dice(*seed + 77);
        points.resize(size_t(std::max(2.0f, std::round(hz * length))));
        for (float& point : points) point = dice.Next();
    }
    float operator()(float t) const {
        if (hz <= 0) return 0;
        if (points.empty()) return std::sin(2 * Pi * hz * t);
        const float position = t * hz, fraction = position - std::floor(position), smooth = fraction * fraction * (3 - 2 * fraction);
        const size_t i = size_t(position) % points.size(), j = (i + 1) % points.size();
        return points[i] + (points[j] - points[i]) * smooth;
    }
};

float Polish(float t, float dt) { // smooths the wave's discontinuity over one sample (PolyBLEP)
    if (dt <= 0) return 0;
    if (t < dt) {
        t /= dt;
        return t + t - t * t - 1;
    }
    if (t > 1 - dt) {
        t = (t - 1) / dt;
        return t * t + t + t + 1;
    }
    return 0;
}

float Sample(Wave wave, double phase, double step, float shift, Dice& dice) {
    const float t = float(phase - std::floor(phase)), dt = float(step);
    switch (wave) {
    case Wave::sine: return std::sin(2 * Pi * t + shift);
    case Wave::tri: return 4 * std::abs(t - 0.5f) - 1;
    case Wave::saw: return 2 * t - 1 - Polish(t, dt);
    case Wave::square:
    case Wave::pulse: {
        const float width = wave == Wave::square ? 0.5f : 0.25f, back = t + 1 - width;
        return (t < width ? 1.0f : -1.0f) + Polish(t, dt) - Polish(back - std::floor(back), dt);
    }
    case Wave::noise: return dice.Next();
    case Wave::dust: return (dice.Next() + 1) / 2 < dt ? dice.Next() : 0;
    case Wave::click: break; // one click per cycle, which the caller adds
    }
    return 0;
}

void ScaleToPeak(Buffer& buffer, float peak) {
    float highest = 0;
    for (const float x : buffer) highest = std::max(highest, std::abs(x));
    if (highest > 1e-9f)
        for (float& x : buffer) x *= peak / highest;
}

Buffer RenderLayer(const Layer& layer, float up, float loop, uint32_t seed, const Curve* ownVol = nullptr) {
    const std::optional<Curve>& vol = layer.vol;
    const bool endless = loop > 0 && !vol, isImpulse = layer.wave == Wave::click || layer.wave == Wave::dust;
    float ring = 0;
    for (const Resonance& resonance : layer.body) ring = std::max(ring, resonance.ring);
    const Curve* volume = ownVol ? ownVol : vol ? &*vol : nullptr;
    const float seconds = endless ? loop : (volume ? volume->End() : 0) + ring;
    Buffer out(size_t(std::lround(double(Rate) * std::min(seconds, 60.0f))));
    if (out.empty()) return out;
    const Swing lfo(layer.lfo[0], loop, endless, nullptr), drift(layer.drift[0], loop, endless, &seed);
    const auto Hz = [&](float t) { return layer.pitch.Log(t) * up * Ratio(layer.lfo[2] * lfo(t) + layer.drift[2] * drift(t)); };
    double turns = 0, fit = 1, second = 0, step = 0;
    double phase = layer.wave == Wave::saw ? 0.5 : 0, lastTurn = -1;
    if (endless) {
        for (size_t i = 0; i < out.size(); i += Block) turns += double(Hz(float(i) / Rate)) * double(std::min(Block, out.size() - i)) / Rate;
        if (turns > 0.5) fit = std::round(turns) / turns; // a loop has to contain whole cycles
    }
    const double fm = endless && turns > 0 ? std::round(turns * fit * layer.fm[0]) / (turns * fit) : layer.fm[0];
    std::vector<Mode> body;
    for (const Resonance& resonance : layer.body) body.push_back({resonance});
    struct Cut {
        const Curve* curve;
        char kind;
        Filter filter;
    };
    std::vector<Cut> cuts;
    if (layer.hp) cuts.push_back({&*layer.hp, 'h', {}});
    if (layer.lp) cuts.push_back({&*layer.lp, 'l', {}});
    if (layer.bp) cuts.push_back({&*layer.bp, 'b', {}});
    float gain = 0, slope = 0, v = 1;
    for (int pass = endless ? 2 : 1; pass--;) { // loops use the second pass, in which the filters have settled
        Dice dice(seed);                        // both passes use the same random numbers
        for (size_t i = 0; i < out.size(); ++i) {
            if (i % Block == 0) {
                const float t = float(i) / Rate;
                step = double(Hz(t)) * fit / Rate;
                v = volume ? volume->At(t) : 1;
                const float next = v * v * v * Gain((layer.lfo[1] * (lfo(t) - 1) + layer.drift[1] * (drift(t) - 1)) / 2);
                if (i == 0 && (endless || isImpulse)) gain = next; // all other sounds fade in
                slope = (next - gain) / float(Block);
                if (i == 0 || !layer.size.IsConstant())
                    for (Mode& mode : body) mode.Tune(mode.resonance.ratio * layer.size.Log(t) * up);
                for (Cut& cut : cuts)
                    if (i == 0 || !cut.curve->IsConstant()) cut.filter.Tune(cut.curve->Log(t) * up, layer.q);
            }
            gain += slope;
            float x = Sample(layer.wave, phase, step, layer.fm[1] * v * std::sin(2 * Pi * float(second - std::floor(second))), dice);
            const double turn = std::floor(phase);
            if (layer.wave == Wave::click && turn > lastTurn) x = 1; // once per cycle, despite rounding errors
            lastTurn = turn;
            x *= gain;
            phase += step;
            second += step * fm;
            if (!body.empty()) {
                float sum = 0;
                for (Mode& mode : body) sum += mode.Step(x);
                x = sum;
            }
            for (Cut& cut : cuts) x = cut.filter.Step(x, cut.kind);
            out[i] = x;
        }
    }
    ScaleToPeak(out, 1);
    if (layer.drive > 0)
        for (float& x : out) x = std::tanh(x * Gain(layer.drive)) / std::tanh(Gain(layer.drive));
    return out;
}

/// Adds `from` to `to`. In a loop, what exceeds the end continues at the start.
void Mix(Buffer& to, const Buffer& from, size_t at, float gain, bool loops) {
    if (!loops && to.size() < at + from.size()) to.resize(at + from.size());
    if (to.empty()) return;
    size_t index = at % to.size();
    for (const float x : from) {
        to[index] += x * gain;
        if (++index == to.size()) index = 0;
    }
}

Buffer MixLayers(const Recipe& recipe, uint32_t seed) {
    Buffer mix(recipe.loop > 0 ? size_t(std::lround(recipe.loop * Rate)) : 0);
    uint32_t number = 0;
    for (const Layer& layer : recipe.layers) {
        Dice dice(seed + 1000 * ++number);
        Buffer same;
        for (int i = 0; i < std::max(1, int(layer.rep[0])); ++i) {
            const float randomness = i > 0 ? layer.rep[4] : 0;
            const float semitones = recipe.up + layer.rep[2] * float(i) + 12 * randomness * dice.Next() * (randomness > 0 ? 1 : 0);
            const bool again = i > 0 && layer.rep[2] == 0 && randomness == 0;
            if (!again) same = RenderLayer(layer, Ratio(semitones), recipe.loop, seed + number * 31 + uint32_t(i) * 7);
            const float at = layer.at + layer.rep[1] * (float(i) + randomness * dice.Next());
            Mix(mix, same, size_t(std::max(0.0f, at) * Rate), Gain(layer.db + layer.rep[3] * float(i) + 6 * randomness * dice.Next()),
                recipe.loop > 0);
        }
    }
    return mix;
}

/// Adds reverb, made of eight delay lines that feed each other.
void AddRoom(Buffer& left, Buffer& right, float seconds, float db, bool loops) {
    static constexpr size_t Lengths[] = {1103, 1321, 1511, 1733, 1999, 2243, 2503, 2833};
    const size_t tail = size_t(seconds * Rate), size = left.size() + (loops ? 0 : tail);
    std::vector<Buffer> lines;
    float soft[8] = {}, fall[8];
    size_t at[8] = {};
    for (int i = 0; i < 8; ++i) {
        lines.emplace_back(Lengths[i]);
        fall[i] = std::pow(10.0f, -3 * float(Lengths[i]) / (seconds * Rate));
    }
    left.resize(size);
    right.resize(size);
    const size_t before = loops ? std::min(size, tail) : 0; // the reverb of a loop's end continues at its start
    const float gain = Gain(db) / 2;
    for (size_t step = 0; step < before + size; ++step) {
        const size_t i = step < before ? size - before + step : step - before;
        const float input = (left[i] + right[i]) * 0.5f;
        float sum = 0, out[8];
        for (int n = 0; n < 8; ++n) {
            soft[n] += 0.55f * (lines[size_t(n)][at[n]] - soft[n]);
            sum += out[n] = soft[n];
        }
        for (int n = 0; n < 8; ++n) {
            lines[size_t(n)][at[n]] = input + (out[n] - sum / 4) * fall[n];
            if (++at[n] == Lengths[n]) at[n] = 0;
        }
        if (step < before) continue;
        left[i] += (out[0] - out[2] + out[4] - out[6]) * gain;
        right[i] += (out[1] - out[3] + out[5] - out[7]) * gain;
    }
}

/// Feeds the end of a buffer into the filter first, since the start of a loop follows its end. One-shots end in silence, so for them
/// this changes nothing.
void Warm(Filter& filter, const Buffer& buffer) {
    for (size_t i = buffer.size() - std::min<size_t>(buffer.size(), 4410); i < buffer.size(); ++i) filter.Step(buffer[i], 'h');
}

void CutRumble(Buffer& buffer) {
    Filter filter;
    filter.Tune(70, 0.7f);
    Warm(filter, buffer);
    for (float& x : buffer) x = filter.Step(x, 'h');
}

int16_t ToSample(float x) {
    const float size = std::abs(x);
    if (size > 0.6f) x = std::copysign(0.6f + 0.35f * std::tanh((size - 0.6f) / 0.35f), x);
    return int16_t(std::lround(x * 32767));
}

Sound Finish(const Buffer& left, const Buffer* right, float gain, bool loops) {
    Sound sound;
    sound.channels = right ? 2 : 1;
    sound.loops = loops;
    size_t end = left.size();
    if (!loops)
        while (end > 64 && std::abs(left[end - 1] * gain) < 0.0003f && (!right || std::abs((*right)[end - 1] * gain) < 0.0003f)) --end;
    sound.samples.reserve(end * size_t(sound.channels));
    for (size_t i = 0; i < end; ++i) {
        sound.samples.push_back(ToSample(left[i] * gain));
        if (right) sound.samples.push_back(ToSample((*right)[i] * gain));
    }
    return sound;
}

float NoteOf(const std::string& key) {
    static constexpr int Steps[] = {9, 11, 0, 2, 4, 5, 7}; // semitones above C, for the notes A to G
    if (key.empty() || key[0] < 'A' || key[0] > 'G') return 0;
    return float(Steps[key[0] - 'A'] + (key.size() > 1 && key[1] == '#' ? 1 : key.size() > 1 && key[1] == 'b' ? -1 : 0));
}

/// Returns the note that a character stands for, in steps of the scale above the root; negative below it.
std::optional<int> DegreeOf(char c) {
    if (c >= '1' && c <= '9') return c - '1';
    if (c >= 'a' && c <= 'g') return c - 'a' - 7;
    if (c >= 'A' && c <= 'G') return c - 'A' + 7; // capitals are an octave above the digits, small letters one below
    return std::nullopt;
}

/// Returns the frequency of the note that is `note` steps of the scale above the tonic.
float HzOf(const Score& score, int octave, int note) {
    const int notes = int(score.scale.size()), octaves = int(std::floor(float(note) / float(notes)));
    const float midi = NoteOf(score.key) + 12 * float(octave + 1 + octaves) + float(score.scale[size_t(note - octaves * notes)]);
    return 440 * Ratio(midi - 69);
}

/// Returns the root of the chord that is played at `step`, counted in notes of the scale from the tonic.
int RootOf(const Score& score, size_t step) {
    if (score.chords.empty()) return 0;
    const int root = score.chords[step / size_t(score.beats * score.steps) % score.chords.size()] - '1';
    return root >= 4 ? root - int(score.scale.size()) : root; // chords "5" to "7" are played below the tonic
}

/// Volume envelope of a note that is held for `seconds`; its last segment is the release.
Curve Held(Curve volume, float seconds) {
    const auto release = volume.points.back();
    volume.points.pop_back();
    const auto last = volume.points.back();
    const float end = std::max(seconds, last.first);
    volume.points.emplace_back(end, last.second);
    volume.points.emplace_back(end + release.first - last.first, release.second);
    return volume;
}

Buffer RenderNote(const Instrument& instrument, float hz, float seconds) {
    Buffer note;
    uint32_t number = 0;
    for (const Layer& layer : instrument.layers) {
        const bool holds = layer.held && layer.vol && layer.vol->points.size() > 1;
        const Curve volume = holds ? Held(*layer.vol, seconds) : Curve();
        Mix(note, RenderLayer(layer, hz / instrument.base, 0, 17 * ++number, holds ? &volume : nullptr), size_t(layer.at * Rate), Gain(layer.db),
            false);
    }
    const float gain = Gain(-20 - Loudness(note));
    for (float& x : note) x *= gain;
    if (note.empty()) note.resize(1);
    return note;
}

void PlayTrack(const Track& track, const Score& score, Buffer& left, Buffer& right, bool loops) {
    const Instrument* instrument = Recipes::Get().FindInstrument(track.instrument);
    std::string line; // one character per step; repeats when it ends
    for (const char phrase : track.form)
        if (track.phrases.contains(phrase)) line += track.phrases.at(phrase);
    if (!instrument || line.empty()) return;
    const size_t length = score.CountSteps();
    const float step = score.StepSeconds(), panLeft = std::cos((track.pan + 1) * Pi / 4), panRight = std::sin((track.pan + 1) * Pi / 4);
    std::map<std::pair<int, int>, Buffer> rendered; // notes rendered so far, by cents from the base pitch and steps held
    for (size_t s = 0; s < length; ++s) {
        const char c = line[s % line.size()];
        const bool isDrum = c == 'x' || c == 'X' || c == 'o';
        const auto degree = isDrum ? std::optional(0) : DegreeOf(c);
        if (!degree) continue;
        int held = 1;
        while (s + size_t(held) < length && line[(s + size_t(held)) % line.size()] == '-') ++held;
        const int root = track.free ? 0 : RootOf(score, s);
        float db = track.db + (c == 'X' ? 3.0f : c == 'o' ? -9.0f : 0.0f);
        if (!score.groove.empty()) db += score.groove[s % score.groove.size()];
        int voice = 0;
        for (const char stacked : isDrum ? std::string("1") : track.stack) {
            const float hz = isDrum ? instrument->base : HzOf(score, track.octave, root + *degree + DegreeOf(stacked).value_or(0));
            Buffer& note = rendered[{int(std::lround(12 * std::log2(hz / instrument->base) * 100)), held}];
            if (note.empty()) note = RenderNote(*instrument, hz, float(held) * step * 0.92f);
            const size_t at = size_t((double(s) * double(step) + double(track.strum) * voice++) * Rate);
            Mix(left, note, at, Gain(db) * panLeft, loops);
            Mix(right, note, at, Gain(db) * panRight, loops);
        }
    }
}
}

float Loudness(const std::vector<float>& samples) {
    Filter filter;
    filter.Tune(100, 0.7f);
    Warm(filter, samples);
    const size_t window = size_t(Rate / 10);
    double sum = 0, loudest = 0;
    std::vector<float> squares(samples.size());
    for (size_t i = 0; i < samples.size(); ++i) {
        const float x = filter.Step(samples[i], 'h');
        sum += squares[i] = x * x;
        if (i >= window) sum -= squares[i - window];
        loudest = std::max(loudest, sum);
    }
    return loudest > 0 ? float(10 * std::log10(loudest / double(window))) : -120;
}

Sound Render(const Recipe& recipe, uint32_t seed) {
    Buffer left = MixLayers(recipe, seed);
    if (left.empty()) return {};
    CutRumble(left);
    const bool loops = recipe.loop > 0;
    if (recipe.room <= 0) return Finish(left, nullptr, Gain(recipe.level - Loudness(left)), loops);
    Buffer right = left;
    AddRoom(left, right, recipe.room, recipe.roomDb, loops);
    return Finish(left, &right, Gain(recipe.level - std::max(Loudness(left), Loudness(right))), loops);
}

std::vector<Sound> RenderScore(const Recipe& recipe) {
    const Score& score = *recipe.score;
    const bool loops = recipe.loop > 0;
    const size_t size = size_t(std::lround(double(score.CountSteps()) * double(score.StepSeconds()) * Rate));
    int tiers = 1;
    for (const Track& track : score.tracks) tiers = std::max(tiers, track.tier + 1);
    std::vector<Buffer> left = std::vector<Buffer>(size_t(tiers), Buffer(size)), right = left;
    for (const Track& track : score.tracks) PlayTrack(track, score, left[size_t(track.tier)], right[size_t(track.tier)], loops);
    Buffer all(size);
    for (size_t t = 0; t < left.size(); ++t) {
        if (!loops) {
            left[t].resize(std::max(left[t].size(), right[t].size()));
            right[t].resize(left[t].size());
            all.resize(std::max(all.size(), left[t].size()));
        }
        if (recipe.room > 0) AddRoom(left[t], right[t], recipe.room, recipe.roomDb, loops);
        CutRumble(left[t]);
        CutRumble(right[t]);
        if (all.size() < left[t].size()) all.resize(left[t].size());
        for (size_t i = 0; i < left[t].size(); ++i) all[i] += (left[t][i] + right[t][i]) * 0.7071f;
    }
    const float gain = Gain(recipe.level - Loudness(all));
    std::vector<Sound> sounds;
    for (size_t t = 0; t < left.size(); ++t) sounds.push_back(Finish(left[t], &right[t], gain, loops));
    return sounds;
}
}

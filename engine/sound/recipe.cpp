#include "engine/sound/recipe.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json_document.h"

#include <algorithm>
#include <cmath>

template<class Mix> float Curve::Between(float time, Mix mix) const {
    if (points.empty()) return 0;
    for (size_t i = 1; i < points.size(); ++i)
        if (time < points[i].first) {
            const auto& [t0, v0] = points[i - 1];
            const auto& [t1, v1] = points[i];
            return mix(v0, v1, t1 > t0 ? (time - t0) / (t1 - t0) : 1);
        }
    return points.back().second;
}
float Curve::At(float time) const {
    return Between(time, [](float from, float to, float fraction) { return from + (to - from) * fraction; });
}
float Curve::Log(float time) const {
    return Between(time, [](float from, float to, float fraction) { return from * std::pow(to / from, fraction); });
}

size_t Score::CountSteps() const {
    size_t length = chords.size() * size_t(beats * steps);
    if (length > 0) return length;
    for (const Track& track : tracks) {
        size_t own = 0;
        for (const char phrase : track.form) own += track.phrases.contains(phrase) ? track.phrases.at(phrase).size() : 0;
        length = std::max(length, own);
    }
    return length;
}

namespace {
using Json::Within;

constexpr float Longest = 60;       // seconds; limit for every time in a recipe
constexpr float Lowest = 0.01f;     // Hz; limit for every frequency
constexpr float LongestPiece = 300; // seconds; limit for a piece of music

float Decibels(const JsonDocument& json) { return Within(-100.0f, 100.0f, json.get<float>()); }
float Semitones(const JsonDocument& json) { return Within(-100.0f, 100.0f, json.get<float>()); }

Curve ReadCurve(const JsonDocument& json, float least = -1e5f, float end = Longest) {
    const auto value = [&](const JsonDocument& number) { return Within(least, 1e5f, number.get<float>()); };
    Curve curve;
    if (json.is_number()) {
        curve.points = {{0.0f, value(json)}};
        return curve;
    }
    curve.points.emplace_back(0.0f, value(json.at(0)));
    for (size_t i = 1; i + 1 < json.size(); i += 2) curve.points.emplace_back(Within(curve.End(), end, json[i].get<float>()), value(json[i + 1]));
    return curve;
}

LiveParameter ReadLive(const std::string& name, const JsonDocument& json) {
    const auto curve = [&](const char* of) { return json.contains(of) ? ReadCurve(json[of], -100, 1e4f) : Curve{}; };
    return {name, curve("db"), curve("st"), curve("tiers")};
}

template<size_t N> void ReadNumbers(const JsonDocument& json, const char* name, float (&numbers)[N]) {
    if (json.contains(name))
        for (size_t i = 0; i < std::min(N, json[name].size()); ++i) numbers[i] = Within(-100.0f, 100.0f, json[name][i].get<float>());
}

Layer ReadLayer(const JsonDocument& json, const JsonDocument& bodies, bool loops) {
    Layer layer;
    layer.wave = Json::Named<Wave>(json.value("wave", "sine"));
    layer.pitch = json.contains("pitch") ? ReadCurve(json["pitch"], Lowest) : Curve{{{0.0f, layer.wave == Wave::click ? 1.0f : 440.0f}}};
    if (json.contains("vol")) {
        layer.vol = ReadCurve(json["vol"]);
        if (json["vol"].is_number()) layer.vol = Curve{{{0.0f, 1.0f}, {Within(0.0f, Longest, json["vol"].get<float>()), 0.0f}}};
    } else if (!loops) {
        layer.vol = Curve{{{0.0f, 1.0f}, {0.01f, 0.0f}}};
    }
    layer.at = Within(0.0f, Longest, json.value("at", 0.0f));
    layer.db = Decibels(json.value("db", 0.0f));
    ReadNumbers(json, "lfo", layer.lfo);
    ReadNumbers(json, "drift", layer.drift);
    ReadNumbers(json, "fm", layer.fm);
    ReadNumbers(json, "rep", layer.rep);
    if (json.contains("body")) {
        for (const auto& mode : bodies.at(json["body"].at(0).get<std::string>()))
            layer.body.push_back(
                {Within(Lowest, 1000.0f, mode.at(0).get<float>()), Decibels(mode.at(1)), Within(0.001f, Longest, mode.at(2).get<float>())});
        layer.size = ReadCurve(json["body"].at(1), Lowest);
    }
    for (const auto& [name, filter] : {std::pair("hp", &layer.hp), std::pair("lp", &layer.lp), std::pair("bp", &layer.bp)})
        if (json.contains(name)) *filter = ReadCurve(json[name], Lowest);
    layer.q = Within(0.01f, 100.0f, json.value("q", 0.7f));
    layer.drive = Decibels(json.value("drive", 0.0f));
    layer.held = json.value("held", false);
    return layer;
}

Score ReadScore(const JsonDocument& json) {
    Score score;
    score.bpm = Within(10.0f, 1000.0f, json.value("bpm", 120.0f));
    if (json.contains("grid")) {
        score.beats = Within(1, 16, json["grid"].at(0).get<int>());
        score.steps = Within(1, 16, json["grid"].at(1).get<int>());
    }
    score.key = json.value("key", "C");
    if (json.contains("scale")) score.scale = json["scale"].get<std::vector<int>>();
    Within<size_t>(1, 12, score.scale.size());
    score.chords = json.value("chords", "");
    std::erase(score.chords, ' ');
    if (json.contains("groove")) score.groove = json["groove"].get<std::vector<float>>();
    for (const auto& each : json.at("tracks")) {
        Track track;
        track.instrument = each.at("ins").get<std::string>();
        track.form = each.value("form", "a");
        track.stack = each.value("stack", "1");
        Within<size_t>(0, 12, track.stack.size());
        track.octave = Within(0, 9, each.value("oct", 4));
        track.tier = Within(0, 7, each.value("tier", 0));
        track.db = Decibels(each.value("db", 0.0f));
        track.pan = Within(-1.0f, 1.0f, each.value("pan", 0.0f));
        track.strum = Within(0.0f, 1.0f, each.value("strum", 0.0f));
        track.free = each.value("free", false);
        for (const auto& [name, phrase] : each.items())
            if (name.size() == 1) {
                std::string steps = phrase.get<std::string>();
                std::erase(steps, ' ');
                track.phrases[name[0]] = steps;
            }
        score.tracks.push_back(std::move(track));
    }
    Within(0.0f, LongestPiece, float(score.CountSteps()) * score.StepSeconds());
    return score;
}

Recipe ReadRecipe(const JsonDocument& json, const JsonDocument& bodies, bool isFlat) {
    Recipe recipe;
    recipe.loop = Within(0.0f, Longest, json.value("loop", 0.0f));
    recipe.level = Decibels(json.value("level", isFlat ? -24.0f : -18.0f));
    recipe.vary = Semitones(json.value("vary", isFlat ? 0.0f : 0.7f));
    recipe.far = isFlat ? 0 : Within(0.0f, 1e4f, json.value("far", 35.0f));
    recipe.up = Semitones(json.value("up", 0.0f));
    recipe.takes = Within(1, 16, json.value("takes", 1));
    recipe.max = Within(1, 100, json.value("max", 3));
    if (json.contains("layers"))
        for (const auto& layer : json["layers"]) recipe.layers.push_back(ReadLayer(layer, bodies, recipe.loop > 0));
    if (json.contains("score")) recipe.score = ReadScore(json["score"]);
    if (json.contains("live"))
        for (const auto& [name, live] : json["live"].items()) recipe.live.push_back(ReadLive(name, live));
    if (json.contains("climb")) recipe.climb = json["climb"].get<std::vector<float>>();
    if (json.contains("duck"))
        for (size_t i = 0; i < json["duck"].size(); i += 2)
            recipe.duck.at(size_t(Json::Named<SoundBus>(json["duck"].at(i)))) = Decibels(json["duck"].at(i + 1));
    if (json.contains("room")) {
        recipe.room = Within(0.0f, Longest, json["room"].at(0).get<float>());
        recipe.roomDb = Decibels(json["room"].at(1));
    }
    return recipe;
}
}

Recipes::Recipes(const std::string& text) {
    std::string reason;
    const JsonDocument file = Json::Parse(text, &reason);
    if (!file.is_object()) {
        Log::Error("sounds/sounds.json can't be read, the game stays silent: {}", reason);
        return;
    }
    const auto table = [&](const char* name) { return file.value(name, JsonDocument::object()); };
    const JsonDocument bodies = table("bodies"), sounds = table("sounds"), instruments = table("instruments"), rooms = table("rooms");
    // An error only drops the entry that contains it.
    const auto forEach = [](const JsonDocument& rows, const auto& read) {
        for (const auto& [name, json] : rows.items()) {
            try {
                read(name, json);
            } catch (const std::exception& error) {
                Log::Error("sounds/sounds.json, \"{}\": {}", name, error.what());
            }
        }
    };
    forEach(instruments, [&](const std::string& name, const JsonDocument& json) {
        Instrument instrument;
        instrument.base = Within(1.0f, 1e5f, json.value("base", 440.0f));
        for (const auto& layer : json.at("layers")) instrument.layers.push_back(ReadLayer(layer, bodies, false));
        _instruments[name] = std::move(instrument);
    });
    forEach(rooms, [&](const std::string& path, const JsonDocument& room) {
        _rooms["event:/" + path] = {Within(0.0f, Longest, room.at(0).get<float>()), Within(0.0f, 1.0f, room.at(1).get<float>())};
    });
    for (const auto& [name, folders] : {std::pair{"early", &early}, {"kept", &kept}})
        forEach(table(name),
                [&](const std::string&, const JsonDocument& folder) { folders->push_back("event:/" + folder.get<std::string>() + "/"); });
    // A sound with "like" copies the parts of another sound. Its own fields replace those of each copied part, except `up`, which is added.
    const auto resolve = [&](const auto& self, const JsonDocument& sound, int depth) -> JsonDocument {
        JsonDocument parts = sound.is_array() ? sound : JsonDocument::array({sound});
        if (sound.is_array() || !sound.contains("like") || depth > 8) return parts;
        const std::string like = sound["like"].get<std::string>();
        JsonDocument base = self(self, sounds.at(like.starts_with("event:/") ? like : "event:/" + like), depth + 1);
        for (auto& part : base) {
            const float up = part.value("up", 0.0f) + sound.value("up", 0.0f);
            for (const auto& [name, value] : sound.items())
                if (name != "like") part[name] = value;
            part["up"] = up;
        }
        return base;
    };
    forEach(sounds, [&](const std::string& path, const JsonDocument& sound) {
        const bool isFlat = path.starts_with("event:/UI") || path.starts_with("event:/Music");
        std::vector<Recipe> parts;
        for (const auto& part : resolve(resolve, sound, 0)) parts.push_back(ReadRecipe(part, bodies, isFlat));
        if (!parts.empty()) _sounds[path] = std::move(parts);
    });
}

const Recipes& Recipes::Get() {
    static const Recipes recipes(Files::Read(Files::Assets() / "sounds" / "sounds.json").value_or(""));
    return recipes;
}

const std::vector<Recipe>* Recipes::Find(const std::string& path) const {
    const auto found = _sounds.find(path);
    return found == _sounds.end() ? nullptr : &found->second;
}

const Room* Recipes::FindRoom(std::string_view path) const {
    const auto found = _rooms.find(path);
    return found == _rooms.end() ? nullptr : &found->second;
}

const Instrument* Recipes::FindInstrument(const std::string& name) const {
    const auto found = _instruments.find(name);
    return found == _instruments.end() ? nullptr : &found->second;
}

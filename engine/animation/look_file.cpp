#include "engine/animation/look_file.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json_document.h"

#include <algorithm>
#include <map>

namespace {
using Ease = LookFile::Ease;

float NumberOf(const JsonDocument& json) { return Json::Within(-1e6f, 1e6f, json.get<float>()); }
float SecondsOf(const JsonDocument& json) { return Json::Within(0.0f, 1e6f, json.get<float>()); }

Color ValueOf(const JsonDocument& json) {
    if (json.is_boolean()) return {json.get<bool>() ? 1.0f : 0.0f, 0, 0, 0};
    if (json.is_number()) return {NumberOf(json), NumberOf(json), NumberOf(json), 0};
    Color color;
    if (json.is_string() && ParseValue(color, json.get<std::string>())) return color;
    if (json.is_array() && json.size() >= 2 && json.size() <= 4) {
        float n[4] = {};
        for (size_t i = 0; i < json.size(); ++i) n[i] = NumberOf(json[i]);
        return {n[0], n[1], n[2], n[3]};
    }
    throw std::runtime_error(json.dump() + " is no value");
}

Ease EaseOf(const std::string& name) {
    static constexpr std::pair<std::string_view, Ease> eases[] = {
        {"linear", Ease::Linear}, {"in", Ease::In}, {"out", Ease::Out}, {"back", Ease::Back}, {"smooth", Ease::Smooth}};
    for (const auto& [known, ease] : eases)
        if (known == name) return ease;
    throw std::runtime_error("there is no ease \"" + name + "\"");
}

/// Reads one file into a look.
class Reader {
public:
    Reader(const std::string& name, LookFile& look) : _name(name), _look(look) {}

    void Read(const JsonDocument& json) {
        if (json.contains("like")) _look = LookFile::Get(json["like"].get<std::string>());
        int number = 0;
        for (const auto& each : json.value("rules", JsonDocument::array()))
            Piece("rule " + std::to_string(++number), [&] { _look.rules.push_back(Rule(each)); });
        const JsonDocument states = json.value("states", JsonDocument::object());
        for (const auto& [name, each] : states.items())
            Piece("state \"" + name + "\"", [&] {
                LookFile::State state = State(name, each);
                std::erase_if(_look.states, [&](const LookFile::State& old) { return old.name == state.name; });
                _look.states.push_back(std::move(state));
            });
    }

private:
    template<class Work> void Piece(const std::string& what, Work work) {
        try {
            work();
        } catch (const std::exception& error) {
            Log::Error("looks/{}.json, {}: {}", _name, what, error.what());
        }
    }

    LookFile::Rule Rule(const JsonDocument& json) {
        const std::string when = json.at("when").get<std::string>();
        LookFile::Rule rule;
        rule.inverted = when.starts_with('!');
        rule.when = NameId(rule.inverted ? when.substr(1) : when);
        rule.blendIn = SecondsOf(json.value("time", rule.blendIn));
        rule.blendOut = SecondsOf(json.value("back", rule.blendIn));
        rule.pulse = SecondsOf(json.value("pulse", 0.0f));
        rule.ease = EaseOf(json.value("ease", "out"));
        for (const auto& [path, value] : json.at("set").items()) rule.settings.push_back({Target(path), ValueOf(value)});
        return rule;
    }

    LookFile::State State(const std::string& name, const JsonDocument& json) {
        LookFile::State state;
        state.name = name;
        state.marker = json.value("marker", "");
        state.end = json.value("end", "");
        if (json.contains("trigger")) state.trigger = NameId(json["trigger"].get<std::string>());
        state.loops = json.value("loop", false);
        const JsonDocument tracks = json.value("tracks", JsonDocument::object());
        for (const auto& [path, keys] : tracks.items()) {
            LookFile::Track track{Target(path), {}};
            for (const auto& key : keys) // [time, value] or [time, value, ease]
                track.keys.push_back({SecondsOf(key.at(0)), ValueOf(key.at(1)), key.size() > 2 ? EaseOf(key[2].get<std::string>()) : Ease::Linear});
            if (_look.targets[size_t(track.target)].IsSwitch())
                for (LookFile::Key& key : track.keys) key.ease = Ease::Hold;
            if (track.keys.empty()) throw std::runtime_error("\"" + path + "\" has no keys");
            if (!std::ranges::is_sorted(track.keys, {}, &LookFile::Key::at))
                throw std::runtime_error("the keys of \"" + path + "\" are out of order");
            state.length = std::max(state.length, track.keys.back().at);
            state.tracks.push_back(std::move(track));
        }
        for (const auto& call : json.value("calls", JsonDocument::array())) {
            state.calls.push_back({SecondsOf(call.at(0)), call.at(1).get<std::string>(), call.size() > 2 ? call[2].get<std::string>() : ""});
            state.length = std::max(state.length, state.calls.back().at);
        }
        state.length = SecondsOf(json.value("time", state.length));
        return state;
    }

    int Target(const std::string& path) {
        const auto point = path.rfind('.');
        std::string name = point == std::string::npos ? path : path.substr(point + 1);
        LookFile::Target target;
        if (point != std::string::npos) target.object = path.substr(0, point);
        if (!name.empty()) name[0] = char(std::toupper(name[0]));
        static constexpr std::pair<std::string_view, LookFile::Property> own[] = {{"Position", LookFile::Property::Position},
                                                                                  {"Rotation", LookFile::Property::Rotation},
                                                                                  {"Scale", LookFile::Property::Scale},
                                                                                  {"Active", LookFile::Property::Active}};
        const auto found = std::ranges::find(own, std::string_view(name), &std::pair<std::string_view, LookFile::Property>::first);
        if (found != std::end(own)) target.property = found->second;
        else if (const auto other = ParseEnum<AnimatedProperty>(name)) target.other = *other;
        else throw std::runtime_error("there is no property \"" + path + "\"");

        const auto known = std::ranges::find(_look.targets, target);
        if (known != _look.targets.end()) return int(known - _look.targets.begin());
        _look.targets.push_back(target);
        return int(_look.targets.size()) - 1;
    }

    const std::string& _name;
    LookFile& _look;
};

std::map<std::string, LookFile>& Known() {
    static std::map<std::string, LookFile> known;
    return known;
}
}

bool LookFile::Target::IsSwitch() const {
    if (property != Property::Other) return property == Property::Active;
    return other == AnimatedProperty::Touchable || other == AnimatedProperty::Interactable;
}

float LookFile::ApplyEase(Ease ease, float t) {
    switch (ease) {
    case Ease::In: return t * t * t;
    case Ease::Out: return 1 - (1 - t) * (1 - t) * (1 - t);
    case Ease::Back: return 1 + 2.7f * (t - 1) * (t - 1) * (t - 1) + 1.7f * (t - 1) * (t - 1);
    case Ease::Linear:
    case Ease::Smooth:
    case Ease::Hold: break;
    }
    return t;
}

Color LookFile::Track::At(float time) const {
    size_t next = 0;
    while (next < keys.size() && keys[next].at <= time) ++next;
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    const Key &a = keys[next - 1], &b = keys[next];
    if (b.ease == Ease::Hold) return a.value;
    const float fraction = (time - a.at) / std::max(1e-6f, b.at - a.at);
    if (b.ease == Ease::Smooth)
        return {Smooth(next, fraction, &Color::r), Smooth(next, fraction, &Color::g), Smooth(next, fraction, &Color::b),
                Smooth(next, fraction, &Color::a)};
    const float t = ApplyEase(b.ease, fraction);
    const auto mix = [t](float from, float to) { return from + (to - from) * t; };
    return {mix(a.value.r, b.value.r), mix(a.value.g, b.value.g), mix(a.value.b, b.value.b), mix(a.value.a, b.value.a)};
}

/// Interpolates toward a smooth key. At keys between two smooth segments, the slope is that of the line through both neighbors; at all
/// other keys it's 0.
float LookFile::Track::Smooth(size_t next, float t, float Color::*part) const {
    const auto value = [&](size_t i) { return keys[i].value.*part; };
    const auto speed = [&](size_t i) { // slope at key `i`, relative to this segment's duration
        const bool passes = i > 0 && i + 1 < keys.size() && keys[i].ease == Ease::Smooth && keys[i + 1].ease == Ease::Smooth;
        return passes ? (value(i + 1) - value(i - 1)) / (keys[i + 1].at - keys[i - 1].at) * (keys[next].at - keys[next - 1].at) : 0;
    };
    const float from = value(next - 1), to = value(next), begin = speed(next - 1), end = speed(next);
    return from + t * (begin + t * (3 * (to - from) - 2 * begin - end + t * (2 * (from - to) + begin + end)));
}

const LookFile& LookFile::Get(const std::string& name) {
    const auto found = Known().find(name);
    if (found != Known().end()) return found->second;
    const auto text = Files::Read(Files::Assets() / "looks" / (name + ".json"));
    if (!text) Log::Error("There is no look \"{}\"", name);
    return Put(name, text ? *text : "{}");
}

const LookFile& LookFile::Put(const std::string& name, std::string_view json) {
    Known()[name] = {}; // empty for now, in case the look includes itself
    LookFile look;
    try {
        std::string reason;
        const JsonDocument document = Json::Parse(json, &reason);
        if (document.is_discarded()) throw std::runtime_error(reason);
        Reader(name, look).Read(document);
    } catch (const std::exception& error) {
        Log::Error("looks/{}.json: {}", name, error.what());
    }
    return Known()[name] = std::move(look);
}

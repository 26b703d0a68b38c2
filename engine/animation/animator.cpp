#include "engine/animation/animator.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/scene/animatable.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"
#include "engine/store/json_document.h"

#include <algorithm>
#include <map>

COMPONENT(Animator)
INTERFACE(IRunsInRealTime)

namespace {
/// What can be changed. The first three come on top of what the object has: shifts and turns add, scales multiply.
enum class Property { Position, Rotation, Scale, Active, Other };

enum class Ease { Linear, In, Out, Back };

float Bend(Ease ease, float t) {
    switch (ease) {
    case Ease::In: return t * t * t;
    case Ease::Out: return 1 - (1 - t) * (1 - t) * (1 - t);
    case Ease::Back: return 1 + 2.7f * (t - 1) * (t - 1) * (t - 1) + 1.7f * (t - 1) * (t - 1);
    default: return t;
    }
}

struct Target {
    std::string object; // empty: the animator's own
    Property property;
    AnimatedProperty other;
    bool operator==(const Target&) const = default;
};
}

struct LookFile {
    struct Setting {
        int target;
        Color value;
    };
    struct Rule {
        uint32_t when;
        bool inverted;
        float there, back;
        float pulse; // seconds there and back again, as long as it is on; 0: it stays
        Ease ease;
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
    };
    struct Call {
        float at;
        std::string method, argument;
    };
    struct State {
        std::string name, marker;
        uint32_t trigger = 0; // plays it once; so does a switch that goes on
        float length = 0;
        bool loops = false;
        std::vector<Track> tracks;
        std::vector<Call> calls;
    };

    std::vector<Target> targets;
    std::vector<Rule> rules;
    std::vector<State> states;

    int TargetOf(const std::string& path) {
        const auto point = path.rfind('.');
        Target target{path.substr(0, point), Property::Other, AnimatedProperty::Opacity};
        const std::string name = point == std::string::npos ? path : path.substr(point + 1);
        static const std::map<std::string, Property> own = {{"position", Property::Position}, {"rotation", Property::Rotation}, {"scale", Property::Scale}, {"active", Property::Active}};
        if (const auto found = own.find(name); found != own.end()) target.property = found->second;
        else {
            std::string upper = name;
            if (!upper.empty()) upper[0] = char(std::toupper(upper[0]));
            const auto property = ParseEnum<AnimatedProperty>(upper);
            if (!property) throw std::runtime_error("nothing is called \"" + path + "\"");
            target.other = *property;
        }
        const auto found = std::ranges::find(targets, target);
        if (found != targets.end()) return int(found - targets.begin());
        targets.push_back(target);
        return int(targets.size()) - 1;
    }

    static Color ValueOf(const JsonDocument& json) {
        if (json.is_boolean()) return {json.get<bool>() ? 1.0f : 0.0f, 0, 0, 0};
        if (json.is_number()) return {json.get<float>(), json.get<float>(), json.get<float>(), 0};
        Color color;
        if (json.is_string() && ParseValue(color, json.get<std::string>())) return color;
        if (json.is_array() && json.size() >= 2 && json.size() <= 4) {
            float n[4] = {};
            for (size_t i = 0; i < json.size(); ++i) n[i] = json[i].get<float>();
            return {n[0], n[1], n[2], n[3]};
        }
        throw std::runtime_error(json.dump() + " is no value");
    }

    static Ease EaseOf(const JsonDocument& json, const char* otherwise) {
        const std::string name = json.is_object() ? json.value("ease", otherwise) : otherwise;
        return name == "in" ? Ease::In : name == "out" ? Ease::Out : name == "back" ? Ease::Back : Ease::Linear;
    }

    void Read(const JsonDocument& json) {
        if (json.contains("like")) {
            const LookFile& other = Get(json["like"].get<std::string>());
            targets = other.targets;
            rules = other.rules;
            states = other.states;
        }
        for (const auto& each : json.value("rules", JsonDocument::array())) {
            std::string when = each.at("when").get<std::string>();
            Rule rule{0, when.starts_with('!'), each.value("time", 0.2f), 0, each.value("pulse", 0.0f), EaseOf(each, "out"), {}};
            rule.back = each.value("back", rule.there);
            rule.when = NameId(rule.inverted ? when.substr(1) : when);
            for (const auto& [path, value] : each.at("set").items()) rule.settings.push_back({TargetOf(path), ValueOf(value)});
            rules.push_back(std::move(rule));
        }
        const JsonDocument written = json.value("states", JsonDocument::object());
        for (const auto& [name, each] : written.items()) {
            State state;
            state.name = name;
            state.marker = each.value("marker", "");
            if (each.contains("trigger")) state.trigger = NameId(each["trigger"].get<std::string>());
            state.loops = each.value("loop", false);
            const JsonDocument tracks = each.value("tracks", JsonDocument::object());
            for (const auto& [path, keys] : tracks.items()) {
                Track track{TargetOf(path), {}};
                for (const auto& key : keys) { // [time, value] or [time, value, ease]
                    track.keys.push_back({key.at(0).get<float>(), ValueOf(key.at(1)), Ease::Linear});
                    if (key.size() > 2) track.keys.back().ease = EaseOf({{"ease", key[2]}}, "out");
                    state.length = std::max(state.length, track.keys.back().at);
                }
                state.tracks.push_back(std::move(track));
            }
            for (const auto& call : each.value("calls", JsonDocument::array())) {
                state.calls.push_back({call.at(0).get<float>(), call.at(1).get<std::string>(), call.size() > 2 ? call[2].get<std::string>() : ""});
                state.length = std::max(state.length, state.calls.back().at);
            }
            state.length = each.value("time", state.length);
            std::erase_if(states, [&](const State& old) { return old.name == state.name; });
            states.push_back(std::move(state));
        }
    }

    static std::map<std::string, LookFile>& Known() {
        static std::map<std::string, LookFile> known;
        return known;
    }

    static const LookFile& Get(const std::string& name) {
        const auto found = Known().find(name);
        if (found != Known().end()) return found->second;
        const auto text = Files::Read(Files::Assets() / "looks" / (name + ".json"));
        if (!text) Log::Error("There is no look \"{}\"", name);
        return Put(name, text ? *text : "{}");
    }

    static const LookFile& Put(const std::string& name, std::string_view text) {
        LookFile file;
        try {
            file.Read(JsonDocument::parse(text, nullptr, true, true));
        } catch (const std::exception& error) {
            Log::Error("looks/{}.json: {}", name, error.what());
        }
        return Known()[name] = std::move(file);
    }
};

/// A look as it hangs on the objects of one animator.
struct LookPlan {
    struct Slot {
        Ref<SceneObject> object;
        Ref<IAnimatable> component;
        Color base, shown;
        bool isRead = false;
    };
    const LookFile* file;
    std::vector<Slot> slots;
    std::vector<float> weights; // of the rules, before they are bent
    std::vector<float> turns;   // of those that pulse, 0 to 1
};

class Animators {
public:
    static std::vector<Ref<Animator>>& Awake() {
        static auto& awake = *new std::vector<Ref<Animator>>();
        return awake;
    }
    static void Run() {
        auto& awake = Awake();
        for (size_t i = 0; i < awake.size(); ++i) {
            const Ref<Animator> animator = awake[i];
            if (!animator || !animator->IsRunning()) continue;
            const float time = (animator->_isRealTime ? Time::RealDelta() : Time::Delta()) * animator->_speed;
            Guarded(*animator, [&] {
                animator->_isAwake = animator->Advance(time);
                if (animator) animator->Apply();
            });
        }
        std::erase_if(awake, [](const Ref<Animator>& animator) {
            if (animator && animator->IsRunning() && animator->_isAwake) return false;
            if (animator) animator->_isAwake = false;
            return true;
        });
    }
    static void Wake(Animator& animator) {
        static const bool joined = [] {
            Frame::On(Frame::Stage::Animate, Run);
            return true;
        }();
        (void)joined;
        if (animator._isAwake || !animator.IsRunning()) return;
        animator._isAwake = true;
        Awake().push_back(&animator);
    }
};

void Animator::PutLook(const std::string& name, std::string_view json) { LookFile::Put(name, json); }

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetLook(std::string look) {
    _look = std::move(look);
    _plan.reset();
    if (IsRunning()) OnEnabled();
}

float Animator::Value(uint32_t id) const {
    for (const Parameter& parameter : _parameters)
        if (parameter.id == id) return parameter.value;
    return 0;
}

void Animator::Write(uint32_t id, float value, bool isTrigger) {
    const auto found = std::ranges::find(_parameters, id, &Parameter::id);
    if (found == _parameters.end()) _parameters.push_back({id, value, isTrigger});
    else *found = {id, value, isTrigger, found->wasOn};
    // A state that was jumped to gives way to the parameters, once its own play is over.
    if (_stateIndex >= 0 && !_isOneShot && !isTrigger) LeaveState();
    Animators::Wake(*this);
}

void Animator::SetBool(uint32_t parameter, bool value) { Write(parameter, value ? 1 : 0, false); }
bool Animator::GetBool(uint32_t parameter) const { return Value(parameter) != 0; }
void Animator::SetTrigger(uint32_t parameter) { Write(parameter, 1, true); }
void Animator::ResetTrigger(uint32_t parameter) { Write(parameter, 0, true); }
void Animator::SetFloat(uint32_t parameter, float value) { Write(parameter, value, false); }
float Animator::GetFloat(uint32_t parameter) const { return Value(parameter); }

void Animator::OnEnabled() {
    _isRealTime = GetInParents<IRunsInRealTime>() != nullptr;
    Prepare();
    if (!_keepsState) {
        // It starts as it looks with every switch off, and glides from there to what was written meanwhile.
        for (size_t i = 0; i < _plan->weights.size(); ++i) _plan->weights[i] = _plan->file->rules[i].inverted && _plan->file->rules[i].pulse == 0 ? 1 : 0;
    }
    Apply();
    Animators::Wake(*this);
}

void Animator::OnDisabled() {
    if (_keepsState) return;
    if (_stateIndex >= 0) LeaveState();
    _parameters.clear();
}

void Animator::Prepare() {
    if (_plan) return;
    _plan = std::make_unique<LookPlan>();
    _plan->file = &LookFile::Get(_look);
    for (const Target& target : _plan->file->targets) {
        LookPlan::Slot slot;
        slot.object = target.object.empty() ? &Object() : Object().Find(target.object);
        if (slot.object && target.property == Property::Other) {
            Color value;
            for (const auto& component : slot.object->Components())
                if (auto* animatable = dynamic_cast<IAnimatable*>(component.get()); animatable && animatable->GetAnimated(target.other, value)) {
                    slot.component = animatable;
                    break;
                }
        }
        _plan->slots.push_back(std::move(slot));
    }
    _plan->weights.resize(_plan->file->rules.size());
    _plan->turns.resize(_plan->file->rules.size());
}

void Animator::Play(std::string_view state) {
    Prepare();
    const auto& states = _plan->file->states;
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].name == state) {
            EnterState(int(i), false);
            Animators::Wake(*this);
            return;
        }
}

void Animator::EnterState(int state, bool isOneShot) {
    if (_stateIndex >= 0) LeaveState();
    _stateIndex = state;
    _isOneShot = isOneShot;
    _stateTime = -1e-6f; // so that calls at 0 are due
    const auto& entered = _plan->file->states[size_t(state)];
    _state = entered.name;
    if (!entered.marker.empty()) Marker(entered.marker).onEnter();
}

void Animator::LeaveState() {
    const std::string marker = _plan->file->states[size_t(_stateIndex)].marker;
    _stateIndex = -1;
    _isOneShot = false;
    _state.clear();
    if (!marker.empty()) Marker(marker).onExit();
}

AnimatorMarker& Animator::Marker(std::string_view name) {
    for (const auto& [known, marker] : _markers)
        if (known == name) return *marker;
    _markers.emplace_back(std::string(name), std::make_unique<AnimatorMarker>());
    return *_markers.back().second;
}

float Animator::NormalizedTime() const {
    if (_stateIndex < 0) return 1;
    const float length = _plan->file->states[size_t(_stateIndex)].length;
    return length > 0 ? Clamp01(_stateTime / length) : 1;
}

bool Animator::Advance(float time) {
    const LookFile& file = *_plan->file;
    for (size_t i = 0; i < _parameters.size(); ++i) {
        const bool isOn = _parameters[i].value != 0, wasOn = std::exchange(_parameters[i].wasOn, isOn && !_parameters[i].isTrigger);
        if (!isOn || wasOn) continue;
        if (_parameters[i].isTrigger) _parameters[i].value = 0;
        for (size_t s = 0; s < file.states.size(); ++s)
            if (file.states[s].trigger == _parameters[i].id) EnterState(int(s), true);
    }
    bool moves = false;
    for (size_t i = 0; i < file.rules.size(); ++i) {
        const auto& rule = file.rules[i];
        const float wanted = (Value(rule.when) != 0) != rule.inverted ? 1 : 0, length = wanted > 0 ? rule.there : rule.back;
        float& weight = _plan->weights[i];
        if (rule.pulse > 0 && wanted > 0) {
            _plan->turns[i] = std::fmod(_plan->turns[i] + time / rule.pulse, 1.0f);
            weight = 1 - std::abs(2 * _plan->turns[i] - 1);
            moves = true;
            continue;
        }
        _plan->turns[i] = 0;
        if (weight == wanted) continue;
        weight = length > 0 ? MoveTowards(weight, wanted, time / length) : wanted;
        moves |= weight != wanted;
    }
    if (_stateIndex < 0) return moves;
    const int state = _stateIndex;
    const auto& playing = file.states[size_t(state)];
    const float before = _stateTime, now = before + time;
    const Ref<Animator> self = this;
    _stateTime = now;
    for (const auto& call : playing.calls) {
        if (call.at <= before || call.at > now) continue;
        bool heard = false;
        for (SceneObject* object = &Object(); object && !heard; object = object->Parent())
            for (size_t c = 0; c < object->Components().size() && !heard; ++c) heard = object->Components()[c]->Call(call.method, call.argument);
        if (!heard) Log::Error("\"{}\": nobody above has a method \"{}\"", Name(), call.method);
        if (!self || _stateIndex != state || _stateTime != now) return self ? true : false; // the call changed the state
    }
    if (now < playing.length) return true;
    if (playing.loops) {
        _stateTime = playing.length > 0 ? std::fmod(now, playing.length) : 0;
        return true;
    }
    _stateTime = playing.length;
    if (_isOneShot) {
        LeaveState();
        return true; // once more, to show what lies below it
    }
    return moves;
}

void Animator::Apply() {
    const LookFile& file = *_plan->file;
    for (size_t s = 0; s < _plan->slots.size(); ++s) {
        LookPlan::Slot& slot = _plan->slots[s];
        const Target& target = file.targets[s];
        if (!slot.object || (target.property == Property::Other && !slot.component)) continue;
        Transform& transform = slot.object->GetTransform();
        const auto pack = [](Vec3 v) { return Color{v.x, v.y, v.z, 0}; };
        if (!slot.isRead) {
            slot.isRead = true;
            switch (target.property) {
            case Property::Position: slot.base = pack(transform.LocalPosition()); break;
            case Property::Rotation: slot.base = pack(transform.LocalEulerAngles()); break;
            case Property::Scale: slot.base = pack(transform.LocalScale()); break;
            case Property::Active: slot.base = {float(slot.object->ActiveSelf()), 0, 0, 0}; break;
            case Property::Other: slot.component->GetAnimated(target.other, slot.base); break;
            }
            slot.shown = slot.base;
        }
        Color value = slot.base;
        const auto put = [&](const Color& setting, float weight) {
            const auto each = [&](auto mix) { value = {mix(value.r, setting.r), mix(value.g, setting.g), mix(value.b, setting.b), mix(value.a, setting.a)}; };
            if (target.property == Property::Position || target.property == Property::Rotation) each([&](float v, float s) { return v + s * weight; });
            else if (target.property == Property::Scale) each([&](float v, float s) { return v * (1 + (s - 1) * weight); });
            else if (target.property == Property::Active || target.other == AnimatedProperty::Touchable || target.other == AnimatedProperty::Interactable) {
                // Comes on at once and goes off at the end.
                if (setting.r > 0.5f ? weight > 0 : weight >= 1) value = setting;
            } else each([&](float v, float s) { return v + (s - v) * weight; });
        };
        for (size_t r = 0; r < file.rules.size(); ++r)
            for (const auto& setting : file.rules[r].settings)
                if (setting.target == int(s) && _plan->weights[r] > 0) put(setting.value, Bend(file.rules[r].ease, _plan->weights[r]));
        if (_stateIndex >= 0)
            for (const auto& track : file.states[size_t(_stateIndex)].tracks) {
                if (track.target != int(s) || track.keys.empty()) continue;
                size_t next = 0;
                while (next < track.keys.size() && track.keys[next].at <= _stateTime) ++next;
                Color at = track.keys[next > 0 ? next - 1 : 0].value;
                if (next > 0 && next < track.keys.size()) {
                    const auto &a = track.keys[next - 1], &b = track.keys[next];
                    const float t = Bend(b.ease, (_stateTime - a.at) / std::max(1e-6f, b.at - a.at));
                    at = {a.value.r + (b.value.r - a.value.r) * t, a.value.g + (b.value.g - a.value.g) * t, a.value.b + (b.value.b - a.value.b) * t,
                          a.value.a + (b.value.a - a.value.a) * t};
                }
                put(at, 1);
            }
        if (value == slot.shown) continue;
        slot.shown = value;
        const Vec3 vector{value.r, value.g, value.b};
        switch (target.property) {
        case Property::Position: transform.SetLocalPosition(vector); break;
        case Property::Rotation: transform.SetLocalEulerAngles(vector); break;
        case Property::Scale: transform.SetLocalScale(vector); break;
        case Property::Active: slot.object->SetActive(value.r > 0.5f); break;
        case Property::Other: slot.component->SetAnimated(target.other, value); break;
        }
        if (!_plan) return; // switching something off may have ended this very animator
    }
}

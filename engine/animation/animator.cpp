#include "engine/animation/animator.h"

#include "engine/animation/look_file.h"
#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"

#include <algorithm>

COMPONENT(Animator)
INTERFACE(IRunsInRealTime)

/// The animations in a `LookFile`, bound to the objects of one animator.
struct LookPlan {
    struct Slot {
        Ref<SceneObject> object;
        Ref<IAnimatable> component;
        Color base, shown;
        bool isRead = false;
    };
    const LookFile* file;
    std::vector<Slot> slots;        // one per entry of `file->targets`
    std::vector<float> weights;     // one per rule, before easing
    std::vector<float> pulsePhases; // one per rule, 0 to 1

    static Color Read(const LookFile::Target& target, const Slot& slot) {
        const Transform& transform = slot.object->GetTransform();
        const auto pack = [](Vec3 v) { return Color{v.x, v.y, v.z, 0}; };
        AnimatedValue value;
        switch (target.property) {
        case LookFile::Property::Position: return pack(transform.LocalPosition());
        case LookFile::Property::Rotation: return pack(transform.LocalEulerAngles());
        case LookFile::Property::Scale: return pack(transform.LocalScale());
        case LookFile::Property::Active: return {slot.object->ActiveSelf() ? 1.0f : 0.0f, 0, 0, 0};
        case LookFile::Property::Other: slot.component->Animate(target.other, value); break;
        }
        return value.Get();
    }

    static void Write(const LookFile::Target& target, const Slot& slot, const Color& value) {
        Transform& transform = slot.object->GetTransform();
        const Vec3 vector{value.r, value.g, value.b};
        AnimatedValue written(value);
        switch (target.property) {
        case LookFile::Property::Position: transform.SetLocalPosition(vector); break;
        case LookFile::Property::Rotation: transform.SetLocalEulerAngles(vector); break;
        case LookFile::Property::Scale: transform.SetLocalScale(vector); break;
        case LookFile::Property::Active: slot.object->SetActive(value.r > 0.5f); break;
        case LookFile::Property::Other: slot.component->Animate(target.other, written); break;
        }
    }

    /// Blends a setting into a value.
    static void Lay(const LookFile::Target& target, Color& value, const Color& setting, float weight) {
        const auto each = [&](auto mix) {
            value = {mix(value.r, setting.r), mix(value.g, setting.g), mix(value.b, setting.b), mix(value.a, setting.a)};
        };
        if (target.Adds()) each([&](float v, float s) { return v + s * weight; });
        else if (target.property == LookFile::Property::Scale)
            each([&](float v, float s) { return v * std::max(0.0f, 1 + (s - 1) * weight); }); // never negative, even if the easing overshoots
        else if (!target.IsSwitch()) each([&](float v, float s) { return v + (s - v) * weight; });
        else if (setting.r > 0.5f ? weight > 0 : weight >= 1) value = setting; // a flag is set when the blend starts, but cleared only at its end
    }
};

/// The animators that have to be updated in the next frame.
class Animators {
public:
    static void Wake(Animator& animator) {
        Frame::AddCallback(Frame::Stage::Animate, Run);
        if (animator._isAwake || !animator.IsRunning()) return;
        animator._isAwake = true;
        Awake().push_back(&animator);
    }

private:
    static std::vector<Ref<Animator>>& Awake() {
        static auto& awake = *new std::vector<Ref<Animator>>();
        return awake;
    }
    static void Run() {
        auto& awake = Awake();
        static auto& next = *new std::vector<Ref<Animator>>();
        const size_t count = awake.size();
        for (size_t i = 0; i < awake.size(); ++i) { // an animator may wake others, which are then updated in the same frame
            const Ref<Animator> animator = awake[i];
            if (!animator) continue;
            const auto here = awake.begin() + std::ptrdiff_t(i);
            if (i >= count && std::find(awake.begin(), here, animator) != here) { // woken again after its update: has to wait for the next frame
                next.push_back(animator);
                continue;
            }
            animator->_isAwake = false;
            if (!animator->IsRunning()) continue;
            const float time = (animator->_isRealTime ? Time::RealDelta() : Time::Delta()) * animator->_speed;
            bool moves = true;
            Guarded(*animator, [&] {
                moves = animator->Advance(time);
                if (animator) animator->Apply();
            });
            if (!animator || !moves || animator->_isAwake) continue;
            animator->_isAwake = true;
            next.push_back(animator);
        }
        std::swap(awake, next);
        next.clear();
    }
};

void Animator::PutLook(const std::string& name, std::string_view json) { LookFile::Put(name, json); }

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetLook(std::string look) {
    if (_state >= 0) LeaveState();
    if (_plan)
        for (size_t i = 0; i < _plan->slots.size(); ++i)
            if (auto& slot = _plan->slots[i]; slot.isRead && slot.object) LookPlan::Write(_plan->file->targets[i], slot, slot.base);
    _look = std::move(look);
    _plan.reset();
    _state = -1; // a callback that ran above may have entered another state
    _isFresh = true;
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
    // Writing a parameter ends a state started by `Play`.
    if (_state >= 0 && !_isOneShot && !isTrigger) LeaveState();
    Animators::Wake(*this);
}

void Animator::SetBool(uint32_t parameter, bool value) { Write(parameter, value ? 1 : 0, false); }
bool Animator::GetBool(uint32_t parameter) const { return Value(parameter) != 0; }
void Animator::SetTrigger(uint32_t parameter) { Write(parameter, 1, true); }
void Animator::SetFloat(uint32_t parameter, float value) { Write(parameter, value, false); }
float Animator::GetFloat(uint32_t parameter) const { return Value(parameter); }

void Animator::OnEnabled() {
    _isRealTime = GetInParents<IRunsInRealTime>() != nullptr;
    Prepare();
    if (std::exchange(_isFresh, false))
        // Starts as if all parameters were off, then blends to their values. They may have been set before the object became active.
        for (size_t i = 0; i < _plan->weights.size(); ++i) {
            const LookFile::Rule& rule = _plan->file->rules[i];
            _plan->weights[i] = rule.inverted && rule.pulse == 0 ? 1 : 0;
        }
    Apply();
    Animators::Wake(*this);
}

void Animator::OnDisabled() {
    if (_keepsState || Object().IsActive()) return; // only the component was disabled, not its object: the animation pauses
    if (_state >= 0) LeaveState();
    _parameters.clear();
    _isFresh = true;
}

void Animator::Prepare() {
    if (_plan) return;
    _plan = std::make_unique<LookPlan>();
    _plan->file = &LookFile::Get(_look);
    for (const LookFile::Target& target : _plan->file->targets) {
        LookPlan::Slot slot;
        slot.object = target.object.empty() ? &Object() : Object().Find(target.object);
        if (slot.object && target.property == LookFile::Property::Other) {
            AnimatedValue value;
            for (const auto& component : slot.object->Components())
                if (auto* animatable = dynamic_cast<IAnimatable*>(component.get()); animatable && animatable->Animate(target.other, value)) {
                    slot.component = animatable;
                    break;
                }
            if (!slot.component) slot.object = nullptr;
        }
        _plan->slots.push_back(std::move(slot));
    }
    _plan->weights.resize(_plan->file->rules.size());
    _plan->pulsePhases.resize(_plan->file->rules.size());
}

void Animator::Play(std::string_view state) {
    Prepare();
    const auto& states = _plan->file->states;
    const auto found = std::ranges::find(states, state, &LookFile::State::name);
    if (found == states.end()) return;
    EnterState(int(found - states.begin()), false);
    Animators::Wake(*this);
}

void Animator::EnterState(int state, bool isOneShot) {
    const LookFile* file = _plan->file;
    if (_state >= 0) LeaveState();
    if (!_plan || _plan->file != file) return; // a callback has changed the look
    _state = state;
    ++_entries;
    _isOneShot = isOneShot;
    _isOver = false;
    _stateTime = 0;
    _calledUpTo = -1;
    const std::string& marker = _plan->file->states[size_t(state)].marker;
    if (!marker.empty()) Marker(marker).onEnter();
}

void Animator::LeaveState() {
    const std::string& marker = _plan->file->states[size_t(_state)].marker;
    _state = -1;
    _isOneShot = false;
    if (!marker.empty()) Marker(marker).onExit();
}

const std::string& Animator::CurrentState() const {
    static const std::string none;
    return _state < 0 ? none : _plan->file->states[size_t(_state)].name;
}

void Animator::SetNormalizedTime(float fraction) {
    if (_state < 0) return;
    _stateTime = Clamp01(fraction) * _plan->file->states[size_t(_state)].length;
    _calledUpTo = std::nextafter(_stateTime, -1.0f); // just before `_stateTime`, so that calls at exactly that time are still made
    _isOver = false;
    Animators::Wake(*this);
}

void Animator::SkipBlends() {
    if (!_plan) return;
    AdvanceRules(1000); // seconds; longer than any blend
    Apply();
}

AnimatorMarker& Animator::Marker(std::string_view name) {
    for (const auto& [known, marker] : _markers)
        if (known == name) return *marker;
    _markers.emplace_back(std::string(name), std::make_unique<AnimatorMarker>());
    return *_markers.back().second;
}

bool Animator::Advance(float time) {
    const Ref<Animator> self = this;
    ApplyWrites();
    if (!self || !_plan) return false;
    const bool rulesMove = AdvanceRules(time);
    return (_state >= 0 && AdvanceState(time)) || rulesMove;
}

void Animator::ApplyWrites() {
    const Ref<Animator> self = this;
    for (size_t i = 0; self && _plan && i < _parameters.size(); ++i) {
        Parameter& parameter = _parameters[i];
        const bool isOn = parameter.value != 0, wasOn = std::exchange(parameter.wasOn, isOn && !parameter.isTrigger);
        if (!isOn || wasOn) continue;
        if (parameter.isTrigger) parameter.value = 0;
        const std::vector<LookFile::State>& states = _plan->file->states;
        const auto played = std::ranges::find(states, parameter.id, &LookFile::State::trigger);
        if (played != states.end()) EnterState(int(played - states.begin()), true);
    }
}

bool Animator::AdvanceRules(float time) {
    bool moves = false;
    for (size_t i = 0; i < _plan->weights.size(); ++i) {
        const LookFile::Rule& rule = _plan->file->rules[i];
        const float wanted = (Value(rule.when) != 0) != rule.inverted ? 1 : 0, length = wanted > 0 ? rule.blendIn : rule.blendOut;
        float &weight = _plan->weights[i], &phase = _plan->pulsePhases[i];
        if (rule.pulse > 0 && wanted > 0) {
            phase = std::fmod(phase + time / rule.pulse, 1.0f);
            weight = 1 - std::abs(2 * phase - 1);
            moves = true;
            continue;
        }
        phase = 0;
        if (weight == wanted) continue;
        weight = length > 0 ? MoveTowards(weight, wanted, time / length) : wanted;
        moves |= weight != wanted;
    }
    return moves;
}

bool Animator::AdvanceState(float time) {
    const LookFile::State& state = _plan->file->states[size_t(_state)];
    _stateTime += time;
    if (!MakeCalls()) return true;
    if (_stateTime < state.length) return true;
    if (state.loops) {
        _stateTime = state.length > 0 ? std::fmod(_stateTime, state.length) : 0;
        _calledUpTo = -1;
        MakeCalls();
        return true;
    }
    _stateTime = state.length;
    if (!std::exchange(_isOver, true) && !state.end.empty()) {
        const Ref<Animator> self = this;
        const int entry = _entries;
        Marker(state.end).onEnter();
        if (!self || _state < 0 || _entries != entry || !_isOver) return true;
    }
    if (!_isOneShot) return false;
    LeaveState();
    return true; // one more update, to show the look without this state
}

bool Animator::MakeCalls() {
    const Ref<Animator> self = this;
    const int entry = _entries;
    const float from = std::exchange(_calledUpTo, _stateTime), to = _stateTime;
    if (_isSilent) return true;
    for (const LookFile::Call& call : _plan->file->states[size_t(_state)].calls) {
        if (call.at <= from || call.at > to) continue;
        bool isHeard = false;
        for (SceneObject* object = &Object(); object && !isHeard; object = object->Parent())
            for (size_t i = 0; i < object->Components().size() && !isHeard; ++i) isHeard = object->Components()[i]->Call(call.method, call.argument);
        if (!isHeard) Log::Error("\"{}\": nobody above has a method \"{}\"", Name(), call.method);
        if (!self || _state < 0 || _entries != entry) return false;
    }
    return true;
}

void Animator::Apply() {
    if (!_plan) return; // a callback has removed the look
    const LookFile& file = *_plan->file;
    const Ref<Animator> self = this;
    for (size_t s = 0; s < _plan->slots.size(); ++s) {
        LookPlan::Slot& slot = _plan->slots[s];
        const LookFile::Target& target = file.targets[s];
        if (!slot.object || (target.property == LookFile::Property::Other && !slot.component)) continue;
        if (!std::exchange(slot.isRead, true)) slot.base = slot.shown = LookPlan::Read(target, slot);
        Color value = slot.base;
        for (size_t r = 0; r < file.rules.size(); ++r)
            for (const LookFile::Setting& setting : file.rules[r].settings)
                if (setting.target == int(s) && _plan->weights[r] > 0)
                    LookPlan::Lay(target, value, setting.value, LookFile::ApplyEase(file.rules[r].ease, _plan->weights[r]));
        if (_state >= 0)
            for (const LookFile::Track& track : file.states[size_t(_state)].tracks)
                if (track.target == int(s)) LookPlan::Lay(target, value, track.At(_stateTime), 1);
        if (value == slot.shown) continue;
        slot.shown = value;
        LookPlan::Write(target, slot, value);
        if (!self || !_plan || _plan->file != &file) return; // deactivating an object may destroy this animator or change its look
    }
}

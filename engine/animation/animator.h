#pragma once

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct LookPlan;

/// A pair of events with a name. If a state's `marker` is this name, `onEnter` fires when the state begins, and `onExit` when it ends.
/// If a state's `end` is this name, `onEnter` fires when the state's time is over.
class AnimatorMarker : public Tracked {
public:
    Event<> onEnter, onExit;
};

/// Animates its object and the objects below it, as described in a file of `assets/looks` (format: look_file.h). Setting a bool
/// parameter blends its changes in, clearing it blends them out. A trigger plays a state once. `Play` jumps to a state, which holds
/// until a parameter is written. Parameters are identified by the hash of their name (`NameId`); unknown ones are ignored.
/// Deactivating the object resets all parameters to off; values written while it is inactive apply once it is active.
class Animator : public Component {
public:
    Animator();
    ~Animator() override;

    void SetBool(uint32_t parameter, bool value);
    bool GetBool(uint32_t parameter) const;
    void SetTrigger(uint32_t parameter);
    void SetFloat(uint32_t parameter, float value);
    float GetFloat(uint32_t parameter) const;
    void SetBool(std::string_view parameter, bool value) { SetBool(NameId(parameter), value); }
    bool GetBool(std::string_view parameter) const { return GetBool(NameId(parameter)); }
    void SetTrigger(std::string_view parameter) { SetTrigger(NameId(parameter)); }

    /// Jumps to a state and restarts it. Does nothing if the look has no such state.
    void Play(std::string_view state);
    /// Returns the name of the current state; empty if there is none, for example after a triggered state has ended.
    const std::string& CurrentState() const;
    /// Jumps to a fraction of the current state's length, 0 to 1, without calling the methods that the state calls before that point.
    void SetNormalizedTime(float fraction);
    /// Ends all blends, so that the parameters take full effect at once.
    void SkipBlends();
    /// Keeps parameters and state while the object is inactive.
    void SetKeepsState(bool keeps) { _keepsState = keeps; }
    /// Stops states from calling methods; markers still fire.
    void SetSilent(bool silent) { _isSilent = silent; }
    /// Returns the events of a marker named in the look's file.
    AnimatorMarker& Marker(std::string_view name);
    void SetLook(std::string look);
    const std::string& Look() const { return _look; }
    /// Registers a look that has no file. Call this before any animator uses the look.
    static void PutLook(const std::string& name, std::string_view json);

    FIELDS_OF(Component, _look, _speed, _keepsState, _isSilent)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Animators;
    struct Parameter {
        uint32_t id;
        float value;
        bool isTrigger;
        bool wasOn = false; // whether the value was nonzero in the last frame; stays false for triggers
    };

    float Value(uint32_t id) const;
    void Write(uint32_t id, float value, bool isTrigger);
    void Prepare();
    bool Advance(float time); ///< false when nothing is moving any more
    void ApplyWrites();
    bool AdvanceRules(float time);
    bool AdvanceState(float time);
    bool MakeCalls(); ///< false if a call changed the state or destroyed the animator
    void Apply();
    void EnterState(int state, bool isOneShot);
    void LeaveState();

    std::string _look = "panel";
    float _speed = 1;
    bool _keepsState = false, _isSilent = false;

    std::vector<Parameter> _parameters;
    std::unique_ptr<LookPlan> _plan;
    int _state = -1;  // index in the look's states; -1: none
    int _entries = 0; // number of states entered so far
    float _stateTime = 0, _calledUpTo = -1;
    bool _isOneShot = false, _isOver = false, _isRealTime = false, _isAwake = false;
    bool _isFresh = true; // when next enabled, starts as if all parameters were off
    std::vector<std::pair<std::string, std::unique_ptr<AnimatorMarker>>> _markers;
};

/// Marks a component, such as a canvas, that keeps the animators below it running while the game is paused.
class IRunsInRealTime {
public:
    virtual ~IRunsInRealTime() = default;
};

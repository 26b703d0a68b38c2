#pragma once

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct LookPlan;

/// A place in a look at which code can wait: told when its state is entered and left. One that stands for the end of a state
/// is only entered.
class AnimatorMarker : public Tracked {
public:
    Event<> onEnter, onExit;
};

/// Changes the looks of its object and of what lies below, as a file of `assets/looks` says (notation: look_file.h). Switches
/// glide there and back, triggers play once, named states are jumped to and hold until a parameter is written again.
/// Parameters go by the hash of their name (`NameId`); unknown ones are harmless. All parameters return to off when the
/// object is switched off; what is written while it is off holds when it comes on.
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

    /// Jumps to a state and starts it again. Nothing happens when the look has no such state.
    void Play(std::string_view state);
    /// The state that was jumped to, or the trigger's that plays; empty when switches alone decide.
    const std::string& CurrentState() const;
    /// Puts the current state there, 0 to 1 of its length; what it would have called on the way is left out.
    void SetNormalizedTime(float share);
    /// Keeps parameters and state while the object is off.
    void SetKeepsState(bool keeps) { _keepsState = keeps; }
    /// Moves things without calling anybody; markers are told all the same.
    void SetSilent(bool silent) { _isSilent = silent; }
    /// Events of a marker written in the file.
    AnimatorMarker& Marker(std::string_view name);
    void SetLook(std::string look);
    const std::string& Look() const { return _look; }
    /// A look that has no file. To be put there before anybody wears it.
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
        bool wasOn = false; // in the last frame, of a switch
    };

    float Value(uint32_t id) const;
    void Write(uint32_t id, float value, bool isTrigger);
    void Prepare();
    bool Advance(float time); ///< false when nothing moves any more
    void TakeWrites();
    bool TurnRules(float time);
    bool TurnState(float time);
    bool MakeCalls(); ///< false when one of them changed the state or ended the animator
    void Apply();
    void EnterState(int state, bool isOneShot);
    void LeaveState();

    std::string _look = "panel";
    float _speed = 1;
    bool _keepsState = false, _isSilent = false;

    std::vector<Parameter> _parameters;
    std::unique_ptr<LookPlan> _plan;
    int _state = -1;  // of the look
    int _entries = 0; // how often a state was entered
    float _stateTime = 0, _calledUpTo = -1;
    bool _isOneShot = false, _isOver = false, _isRealTime = false, _isAwake = false;
    bool _isFresh = true; // begins with every switch off
    std::vector<std::pair<std::string, std::unique_ptr<AnimatorMarker>>> _markers;
};

/// A scene branch whose animators run on while the game stands still: canvases.
class IRunsInRealTime {
public:
    virtual ~IRunsInRealTime() = default;
};

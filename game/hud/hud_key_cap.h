#pragma once

#include "game/hud/hud_controlls.h"

/// Names a key, or the first one of the pad that it lies on, as long as nobody plays with his fingers.
class HUD_KeyCap : public Component {
public:
    FIELDS_OF(Component, _label, _key)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    Ref<Text> _label;
    std::string _key; ///< empty: the pad's
};

/// What stands along the lower edge in place of the pads while one drives with keys: the road stays free. The mouse or a finger
/// brings the pads back, and presses them where they were.
class HUD_Keys : public Component {
public:
    void Init(const HUD_Controlls& pads, const Car_Player& car);
    /// Somebody points at the pads.
    void KeepPads(bool keep) { _keepsPads = keep; }
    FIELDS_OF(Component, _animator, _turbo, _bomb, _bombCount)

protected:
    void OnFrame() override;

private:
    Ref<Animator> _animator;
    Ref<Bar> _turbo;
    Ref<SceneObject> _bomb;
    Ref<Text> _bombCount;
    Ref<const HUD_Controlls> _pads;
    Ref<const Car_Player> _car;
    bool _keepsPads = false;
};

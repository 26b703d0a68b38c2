#pragma once

#include "game/hud/hud_controlls.h"

class Text;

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

/// What drives the car for everybody but fingers: caps along the lower edge that name their keys and can be clicked. The road stays
/// free. A finger brings the pads back.
class HUD_Keys : public Component {
public:
    void Init(HUD_Controlls& pads, const Car_Player& car);
    /// Somebody points at the pads.
    void KeepPads(bool keep) { _keepsPads = keep; }

    void LeftButton(bool press) { _pads->LeftButton(press); }
    void RightButton(bool press) { _pads->RightButton(press); }
    void BackButton(bool press) { _pads->BackButton(press); }
    void TurboButton(bool press) { _pads->TurboButton(press); }
    void BombButton(bool press) { _pads->BombButton(press); }

    FIELDS_OF(Component, _animator, _turbo, _bomb, _bombPicture, _bombCount)
    METHODS_OF(Component, LeftButton, RightButton, BackButton, TurboButton, BombButton)

protected:
    void OnEnabled() override { OnFrame(); } // the first picture has all of it
    void OnFrame() override;

private:
    Ref<Animator> _animator;
    Ref<Bar> _turbo;
    Ref<SceneObject> _bomb;
    Ref<Image> _bombPicture; // grows until the next one can be dropped
    Ref<Text> _bombCount;
    Ref<HUD_Controlls> _pads;
    Ref<const Car_Player> _car;
    bool _keepsPads = false;
};

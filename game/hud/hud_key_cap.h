#pragma once

#include "game/hud/hud_controlls.h"

class Text;

/// Shows the name of a key: `_key`, or the key of the touch button that contains this label. Hidden while the player uses touch.
class HUD_KeyCap : public Component {
public:
    FIELDS_OF(Component, _label, _key)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    Ref<Text> _label;
    std::string _key; ///< the key to show; if empty, the first key of the touch button that contains this label
};

/// Replaces the touch buttons for players with keyboard or mouse: key hints along the lower edge, which can be clicked as well. Leaves
/// the road visible. The first touch brings the touch buttons back.
class HUD_Keys : public Component {
public:
    void Init(HUD_Controlls& touchButtons, const Car_Player& car);
    /// Keeps the touch buttons visible while the tutorial points at them.
    void KeepTouchButtons(bool keep) { _keepsTouchButtons = keep; }

    void LeftButton(bool press) { _touchButtons->LeftButton(press); }
    void RightButton(bool press) { _touchButtons->RightButton(press); }
    void BackButton(bool press) { _touchButtons->BackButton(press); }
    void TurboButton(bool press) { _touchButtons->TurboButton(press); }
    void BombButton(bool press) { _touchButtons->BombButton(press); }

    FIELDS_OF(Component, _animator, _turbo, _bomb, _bombPicture, _bombCount)
    METHODS_OF(Component, LeftButton, RightButton, BackButton, TurboButton, BombButton)

protected:
    void OnEnabled() override { OnFrame(); } // updates immediately, for the first frame
    void OnFrame() override;

private:
    Ref<Animator> _animator;
    Ref<Bar> _turbo;
    Ref<SceneObject> _bomb;
    Ref<Image> _bombPicture; // icon that grows until the next bomb can be dropped
    Ref<Text> _bombCount;
    Ref<HUD_Controlls> _touchButtons;
    Ref<const Car_Player> _car;
    bool _keepsTouchButtons = false;
};

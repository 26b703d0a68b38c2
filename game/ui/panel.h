#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"
#include "game/contracts/panels.h"
#include "game/ui/screen.h"

/// Parameters that many animators share.
namespace AnimatorParams {
constexpr uint32_t IsOn = NameId("is_ON");
constexpr uint32_t Remind = NameId("Remind");
}

/// A part of a screen that can be shown and hidden.
class AbstractPanel : public Component, public virtual IPanel {
public:
    void SwitchTo(bool state) override { state ? Show() : Hide(); }
    void Show() override;
    void Hide() override;
    Event<>& onShow() override { return _onShow; }
    Event<>& onHide() override { return _onHide; }
    bool IsShowed() const override { return _isShowed; }

    FIELDS_OF(Component)

private:
    Event<> _onShow, _onHide;
    bool _isShowed = false;
};

/// Opens and closes by setting a flag of its animator.
class AnimPanel : public AbstractPanel {
public:
    void Show() override;
    void Hide() override;
    virtual uint32_t ANIM_HASH_SHOW() const { return AnimatorParams::IsOn; }
    virtual bool ANIM_PARAM_VALUE_TO_SHOW() const { return true; }

    FIELDS_OF(AbstractPanel, _animator)
    METHODS_OF(AbstractPanel, Show, Hide)

protected:
    Ref<Animator> _animator;

private:
    void Switch(bool shown);
};

/// Opens and closes by activating and deactivating an object.
class Panel : public AbstractPanel {
public:
    void Show() override;
    void Hide() override;
    virtual SceneObject& PanelObject() { return Object(); }

    FIELDS_OF(AbstractPanel)
    METHODS_OF(AbstractPanel, Show, Hide)
};

/// A panel that is a screen while it's shown. It closes when the player goes back, or when something covers the whole scene. A large
/// one also closes when another large one opens.
class ScreenPanel : public AnimPanel, public Screen {
public:
    void Show() override;
    void Hide() override;
    void Back() override { Hide(); }
    void OnCovered(Cover) override;

    FIELDS_OF(AnimPanel)
};

/// A screen that shows another object's panel, with a button that closes it.
class AbstractModal : public Component, public virtual IPanel, public Screen {
public:
    void Back() override { Hide(); }
    void OnCovered(Cover cover) override;
    void SwitchTo(bool state) override { state ? Show() : Hide(); }
    void Show() override;
    void Hide() override;
    Event<>& onShow() override { return _panel->onShow(); }
    Event<>& onHide() override { return _panel->onHide(); }
    bool IsShowed() const override { return _panel->IsShowed(); }

    FIELDS_OF(Component, _btnClose, _panel)
    METHODS_OF(Component, Show, Hide)

protected:
    void OnEnabled() override;
    void OnDisabled() override { _close.End(); }

    Ref<Button> _btnClose;
    Ref<AbstractPanel> _panel;

private:
    Subscription _close;
};

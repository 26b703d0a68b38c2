#pragma once

#include "engine/ui/visuals.h"

#include <vector>

/// Base class of visuals that change while the player is a VIP.
class UI_VIP_ChangerAbstract : public Component {
public:
    virtual void ReInit() {}
    FIELDS_OF(Component)
};

/// Changes the edge color of the `Box` on the same object while the player is a VIP.
class UI_VIP_ChangerSpriteAndColor : public UI_VIP_ChangerAbstract {
public:
    void ReInit() override;
    FIELDS_OF(UI_VIP_ChangerAbstract, clrVIP)

protected:
    void OnCreated() override { _clrDefault = Get<Box>()->edgeColor; }

private:
    Color clrVIP = Color::Hex(0x38C6F4);
    std::optional<Color> _clrDefault;
};

/// All VIP-dependent visuals of a screen. Updates them when the player buys VIP.
class UI_VIP_VisualManager : public Component {
public:
    void ReInit();
    FIELDS_OF(Component, arrUI_VIP_Abstaracts)

protected:
    void OnFirstFrame() override;

private:
    std::vector<Ref<UI_VIP_ChangerAbstract>> arrUI_VIP_Abstaracts;
};

#pragma once

#include "game/hud/hud_missions.h"

/// What a defeat tells: how far the mission was, and who ended it.
class HUD_Defeat : public Component {
public:
    FIELDS_OF(Component, _mission, _culprit, _say)

protected:
    void OnEnabled() override;

private:
    Ref<HUD_Mission_Item> _mission;
    Ref<Image> _culprit;
    Ref<Text> _say;
};

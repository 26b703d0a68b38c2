#pragma once

#include "game/data/level_tally.h"
#include "game/hud/hud_missions.h"

/// Explains a defeat: the mission's progress, and who or what wrecked the car.
class HUD_Defeat : public Component {
public:
    void Show(const LevelTally& tally, const Mission& mission);
    FIELDS_OF(Component, _mission, _culprit, _say)

private:
    Ref<HUD_Mission_Item> _mission;
    Ref<Image> _culprit;
    Ref<Text> _say;
};

#pragma once

#include "engine/scene/scene_object.h"

/// Draws the line around the models below in the colour of a tier, and lets them stand in its glow.
class MeshsesTierOutliner : public Component {
public:
    void Do(int tier);
    FIELDS_OF(Component)
};

#pragma once

#include "engine/scene/scene_object.h"

/// Outlines the models below in the colour of a tier, and adds its glow.
class MeshsesTierOutliner : public Component {
public:
    void Do(int tier);
    FIELDS_OF(Component)
};

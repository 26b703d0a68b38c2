#pragma once

#include "engine/scene/scene_object.h"

/// Outlines the models of its child objects in the color of a tier, and adds the tier's glow.
class MeshsesTierOutliner : public Component {
public:
    void Do(int tier);
    FIELDS_OF(Component)
};

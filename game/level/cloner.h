#pragma once

#include "engine/scene/scene_object.h"

/// Fills a rectangle with copies of its object: `Height` of them along x and `Width` along z.
class Cloner : public Component {
public:
    FIELDS_OF(Component, Height, Width, Offset, IsClone)

protected:
    void OnCreated() override;

private:
    int Height = 1, Width = 1;
    float Offset = 1;
    bool IsClone = false;
};

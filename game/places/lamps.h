#pragma once

#include "engine/scene/scene_object.h"

class LineRenderer;

/// Lamps: its object is there only in places that are dark, those that light what moves by itself.
class OnlyInTheDark : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
};

/// A beam that ends at the first wall.
class Headlight : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<LineRenderer> _beam;
    Vec3 _end;
    float _width = 0; // there
};

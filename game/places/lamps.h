#pragma once

#include "engine/scene/scene_object.h"

class LineRenderer;

/// Deactivates its object, a lamp, unless the environment is dark. Dark environments are those with a separate light for dynamic
/// objects.
class OnlyInTheDark : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
};

/// A headlight's beam, which ends at the first wall.
class Headlight : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<LineRenderer> _beam;
    Vec3 _end;
    float _width = 0; // width of the beam at `_end`
};

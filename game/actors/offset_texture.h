#pragma once

#include "engine/scene/scene_object.h"

/// An endless tread: moves by up to one link, then jumps back, which isn't visible.
class OffsetTexture : public Component {
public:
    void IsActive(bool active) { _isActive = active; }
    /// Sets the fraction of the full speed; negative runs backward.
    void SetPercent(float percent) { _percent = percent; }

    float speed = 0.3f; ///< links per frame at full speed; from 0.5 on, the tread would seem to run backward
    float link = 0.24f; ///< length of a link, in units
    FIELDS_OF(Component, speed, link)

protected:
    void OnCreated() override { _start = GetTransform().LocalPosition(); }
    void OnEnabled() override { _isActive = true; }
    void OnFrame() override;

private:
    Vec3 _start;
    float _offsetX = 0, _percent = 1;
    bool _isActive = false;
};

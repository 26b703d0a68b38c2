#pragma once

#include "engine/scene/scene_object.h"

/// A belt that runs on: it moves until each link is where the next one was, and begins again.
class OffsetTexture : public Component {
public:
    void IsActive(bool active) { _isActive = active; }
    /// Share of its full speed, backwards below 0.
    void SetPercent(float percent) { _percent = percent; }

    float speed = 0.3f; ///< links a frame at full pace; half a link or more would look as if it ran back
    float link = 0.24f; ///< units from one to the next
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

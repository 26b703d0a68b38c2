#pragma once

#include "engine/scene/scene_object.h"

/// Base of components that apply one of the player's settings to the scene.
class AbstractSetting : public Component {
public:
    /// Applies the setting; called at creation and after every change.
    virtual void ReInit() {}

protected:
    void OnCreated() override { ReInit(); }

    FIELDS_OF(Component)
};

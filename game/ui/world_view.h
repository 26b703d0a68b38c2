#pragma once

#include "engine/ui/effects.h"

/// A window into a small world of its own: a template with a camera and its light, which is only there while the window is.
class WorldView : public ModelView {
public:
    FIELDS_OF(ModelView, world)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string world; ///< the template's path
    Ref<SceneObject> _made;
};

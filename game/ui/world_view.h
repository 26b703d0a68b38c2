#pragma once

#include "engine/ui/effects.h"

/// A view of a small world of its own: a template with a camera and light, which exists only while the view is enabled.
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

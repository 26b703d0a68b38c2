#pragma once

#include "game/ui/panel.h"

/// A screen with so much on it that it is only there while it can be seen. To be authored with that part switched off.
class RestingPanel : public AnimPanel {
public:
    void Show() override;
    void Hide() override;
    FIELDS_OF(AnimPanel, _restingPart)

private:
    Routine Rest();

    Ref<SceneObject> _restingPart;
    RoutineHandle _rest;
};

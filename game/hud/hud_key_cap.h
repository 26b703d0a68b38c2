#pragma once

#include "engine/ui/visuals.h"

/// Names the key of the pad that it lies on, as long as nobody plays with his fingers.
class HUD_KeyCap : public Component {
public:
    FIELDS_OF(Component, _label)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    Ref<Text> _label;
};

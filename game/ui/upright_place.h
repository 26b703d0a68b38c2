#pragma once

#include "engine/ui/widget.h"

/// Where its widget hangs in an upright window, which has room below.
class UprightPlace : public Component {
public:
    FIELDS_OF(Component, _anchor, _offset)

protected:
    void OnFrame() override;

private:
    Anchor _anchor = Anchor::TL; // while the window is upright, those of any other
    Vec2 _offset;
    bool _isUpright = false;
};

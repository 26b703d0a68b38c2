#pragma once

#include "engine/ui/widget.h"

/// Gives its widget another position in a portrait window, which has more room below, and another size if one is set.
class UprightPlace : public Component {
public:
    FIELDS_OF(Component, _anchor, _offset, _size)

protected:
    void OnEnabled() override { OnFrame(); } // in place before anything scrolls or measures the screen in its first frame
    void OnFrame() override;

private:
    Anchor _anchor = Anchor::TL; // anchor for the other window shape; swapped with the widget's own when the shape changes
    Vec2 _offset, _size;
    bool _isUpright = false;
};

#pragma once

#include "engine/ui/widget.h"

/// Gives its widget another position in a portrait window, which has more room below, and another size if one is set. A grid can also
/// get other cells or columns, and a text, which is small there, another font size.
class UprightPlace : public Component {
public:
    FIELDS_OF(Component, _anchor, _offset, _size, _cell, _columns, _fontSize)

protected:
    void OnEnabled() override { OnFrame(); } // in place before anything scrolls or measures the screen in its first frame
    void OnFrame() override;

private:
    Anchor _anchor = Anchor::TL; // anchor for the other window shape; swapped with the widget's own when the shape changes
    Vec2 _offset, _size, _cell;
    int _columns = 0;
    float _fontSize = 0;
    bool _isUpright = false;
};

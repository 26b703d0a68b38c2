#pragma once

#include "engine/ui/widget.h"

/// Arranges widgets from top to bottom, and starts another column where the next one wouldn't fit. In a low widget, that makes a row.
/// With `fitsWidth`, the widget's `size` has to say its height, even if it is stretched.
class Flow : public Group {
public:
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group)
};

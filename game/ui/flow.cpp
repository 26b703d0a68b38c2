#include "game/ui/flow.h"

#include "engine/ui/canvas_roles.h"

#include <algorithm>

COMPONENT(Flow)

Vec2 Flow::Arrange(float, float height, bool place) const {
    const float bottom = (height > 0 ? height : Get<Widget>()->size.y) - margin.y;
    float x = margin.x, y = margin.y, column = 0;
    ForEachWidget(Object(), [&](Widget& child) {
        const Vec2 size = child.PreferredSize(0);
        if (y > margin.y && y + size.y > bottom) {
            x += column + gap;
            y = margin.y;
            column = 0;
        }
        if (place) Put(child, x, y, size);
        y += size.y + gap;
        column = std::max(column, size.x);
    });
    return {x + column + margin.x, bottom + margin.y};
}

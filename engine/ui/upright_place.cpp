#include "engine/ui/upright_place.h"

#include "engine/render/renderer.h"
#include "engine/ui/text_widget.h"

#include <utility>

COMPONENT(UprightPlace)

void UprightPlace::OnFrame() {
    const bool isUpright = Renderer::Height() > Renderer::Width();
    if (std::exchange(_isUpright, isUpright) == isUpright) return;
    auto& widget = *Get<Widget>();
    std::swap(widget.anchor, _anchor);
    std::swap(widget.offset, _offset);
    if (_size.x > 0) std::swap(widget.size, _size);
    if (_cell.x > 0) std::swap(Get<Grid>()->cell, _cell);
    if (_columns > 0) std::swap(Get<Grid>()->columns, _columns);
    if (_fontSize > 0) std::swap(Get<Text>()->fontSize, _fontSize);
}

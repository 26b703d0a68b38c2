#include "game/ui/backdrop.h"

#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/visuals.h"

#include <algorithm>

COMPONENT(Backdrop)

bool Backdrop::IsDrawn() const { return Get<Image>()->IsDrawn() && _car->IsDrawn(); }

void Backdrop::OnFirstFrame() {
    _height = _car->offset.y;
    _shadowHeight = _shadow->offset.y;
}
void Backdrop::OnLateFrame() {
    const Vec2 screen = Canvas::FromPixels({float(Renderer::Width()), float(Renderer::Height())}), size = Get<Widget>()->size;
    const float scale = std::max({1.0f, screen.x / size.x, screen.y / size.y});
    const float car = std::min(scale, 1.9f);  // a larger car wouldn't fit
    const float wheels = 0.3f * _car->size.y; // distance from the center of the car down to its wheels
    GetTransform().SetLocalScale({scale, scale, 1});
    _car->GetTransform().SetLocalScale({car, car, 1});
    _car->offset.y = scale * (_height - wheels) + car * wheels;
    _shadow->Object().SetActive(_car->Object().IsActive());
    _shadow->GetTransform().SetLocalScale({car, 0.1f * car, 1});
    _shadow->offset.y = _car->offset.y + car * (_shadowHeight - _height);
}

#include "game/ui/scrolls.h"

#include "engine/core/text.h"
#include "engine/ui/canvas.h"
#include "game/shell/game_funcs.h"
#include "game/ui/panel.h"

COMPONENT(ScrollSystem)
COMPONENT(ScrollSystemOld)

void ScrollSystem::OnCreated() {
    _scroll->onBeginDrag.Add(*this, [this] { OnBeginDrag(); });
}
float ScrollSystem::ViewHeight() const { return _scroll->Get<Widget>()->Height(); }

void ScrollSystem::ScrollTo(const Widget& target, Pivot toPivotTarger, ScrollingType scrollingType, float offsetY) {
    if (scrollingType != ScrollingType::Vertical) throw std::logic_error("only vertical lists scroll to an entry");
    Canvas::LayoutNow(); // new entries have no position yet
    const float hidden = ContentHeight() - ViewHeight();
    if (hidden <= 0) {
        SetVerticalNormalizedPosition(1); // a list that needs no scrolling stays at its top
        return;
    }
    const Widget& content = *_scroll->Content();
    const Vec2 top = content.CanvasTransform().Inverse() * (target.CanvasTransform() * Vec2{0, target.Height()});
    const float from = content.Height() - top.y + GetVerticalOffsetByPivot(target, toPivotTarger) + offsetY;
    SetVerticalNormalizedPosition(Clamp01(1 - from / hidden));
}
float ScrollSystem::GetVerticalOffsetByPivot(const Widget& target, Pivot pivot) {
    switch (pivot) {
    case Pivot::Top: return 0;
    case Pivot::Center: return target.Height() / 2;
    case Pivot::Bottom: return target.Height();
    }
    throw std::logic_error(Format("Pivot type: {}", int(pivot)));
}

void ScrollSystemOld::ScrollTo(float percent) {
    _gliding.Stop();
    _gliding = Start(Glide(Clamp01(percent)));
}
Routine ScrollSystemOld::Glide(float target) {
    const auto position = [this] { return scrollRect->NormalizedPosition(); };
    while (scrollRect->Range() > 0 && std::abs(position() - target) > 1e-4f) {
        scrollRect->SetNormalizedPosition(GameFuncs::ChangeValToByStep(position(), target, step));
        co_await NextFrame();
    }
}

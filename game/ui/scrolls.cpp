#include "game/ui/scrolls.h"

#include "engine/app/app.h"
#include "engine/animation/animator.h"
#include "engine/ui/canvas.h"
#include "game/shell/game_funcs.h"
#include "game/ui/panel.h"

COMPONENT(ScrollSystem)
COMPONENT(ScrollSystemOld)
COMPONENT(ChangeScaleByAspectRatio)
COMPONENT(ChangeLayoutElementWidthByTextContent)
COMPONENT(BluredBGSystem)

void ScrollSystem::OnEnabled() {
    _drag = _scroll->onBeginDrag.Add(*this, [this] { OnBeginDrag(); });
}
float ScrollSystem::ViewHeight() const { return _scroll->Get<Widget>()->Height(); }

void ScrollSystem::ScrollTo(const Widget& target, Pivot toPivotTarger, ScrollingType scrollingType, float offsetY) {
    if (scrollingType != ScrollingType::Vertical) throw std::logic_error("only vertical lists scroll to an entry");
    const float hidden = ContentHeight() - ViewHeight();
    if (hidden <= 0) {
        SetVerticalNormalizedPosition(1); // a short list lies at its top
        return;
    }
    const Widget& content = *_scroll->Content();
    const Vec2 top = content.Place().Inverse() * (target.Place() * Vec2{0, target.Height()});
    const float share = toPivotTarger == Pivot::Top ? 0 : toPivotTarger == Pivot::Center ? 0.5f : 1;
    const float from = content.Height() - top.y + target.Height() * share + offsetY;
    SetVerticalNormalizedPosition(Clamp01(1 - from / hidden));
}

void ScrollSystemOld::ScrollTo(float percent) {
    _gliding.Stop();
    _gliding = Start(Glide(Clamp01(percent)));
}
Routine ScrollSystemOld::Glide(float target) {
    while (scrollBar->Value() != target) {
        scrollBar->SetValue(GameFuncs::ChangeValToByStep(scrollBar->Value(), target, step));
        co_await NextFrame();
    }
}

AspectRations ChangeScaleByAspectRatio::GetAspectRation(int width, int height) {
    if (height / 9 == width / 16) return AspectRations::Ration_16_9;
    if (width / 5 == height / 3) return AspectRations::Ration_5_3;
    return height / 3 == width / 4 ? AspectRations::Ration_4_3 : AspectRations::Undefine;
}
void ChangeScaleByAspectRatio::OnCreated() {
    const auto* canvas = GetInParents<Canvas>();
    if (!canvas) return;
    const Vec2 pixels = Vec2{canvas->Width(), canvas->Height()} * Canvas::Scale();
    if (const auto* pair = _mathes.GetInspectorKeyValuePairByKey(GetAspectRation(int(pixels.x), int(pixels.y)))) GetTransform().SetLocalScale(pair->_value);
}

void ChangeLayoutElementWidthByTextContent::OnEnabled() {
    _changed = _txt->onChanage.Add(*this, [this](const std::string& text) { Follow(text); });
    Follow(_txt->GetText());
}
void ChangeLayoutElementWidthByTextContent::Follow(const std::string& text) {
    const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; });
    GameFuncs::Instance().DoActionAfterOneFrame([self = Ref(this), letters] {
        if (self) self->ChangeWidthByTextLength(int(letters));
    });
}
void ChangeLayoutElementWidthByTextContent::ChangeWidthByTextLength(int length) {
    _layoutElement->minSize.x = float(std::max(_startWidth, std::min(_maxWidth, _startWidth + length * _additionWidthByOneCharacter)));
}

void BluredBGSystem::Show() { _controller->SetBool(AnimatorParams::IsOn, true); }
void BluredBGSystem::Hide() { _controller->SetBool(AnimatorParams::IsOn, false); }

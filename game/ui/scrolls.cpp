#include "game/ui/scrolls.h"

#include "engine/app/app.h"
#include "engine/animation/animator.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/panel.h"
#include "game/ui/pictures.h"

COMPONENT(ScrollSystem)
COMPONENT(ScrollSystemOld)
COMPONENT(ChangeScaleByAspectRatio)
COMPONENT(ChangeLayoutElementWidthByTextContent)
COMPONENT(BluredBGSystem)
COMPONENT(UI_MoveElementSystem)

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

void UI_MoveElementSystem::OnEnabled() { objMove->Object().SetActive(false); }
void UI_MoveElementSystem::Init(const std::string& picture, Vec2 destination, Vec2 origin) {
    _from = origin;
    _to = destination;
    Pictures::Show(*Ico, picture);
    _flight.Stop();
}
void UI_MoveElementSystem::StartMove() {
    if (Game::currentGameScene == Game::Scenes::Map) return;
    _flight.Stop();
    _flight = Start(Fly());
}
Routine UI_MoveElementSystem::Fly() {
    co_await NextFrame();
    objMove->Object().SetActive(true);
    for (float t = 0; t < timeMove; t += Time::Delta()) {
        const float share = t / timeMove, eased = share * share * (3 - 2 * share);
        const Vec2 place{Lerp(_from.x, _to.x, share), Lerp(_from.y, _to.y, eased)};
        objMove->GetTransform().SetLocalPosition({place.x, place.y, 0});
        objMove->GetTransform().SetLocalScale(Vec3::One() * (1 + 0.5f * std::sin(share * Pi)));
        co_await NextFrame();
    }
    objMove->Object().SetActive(false);
}

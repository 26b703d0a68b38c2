#include "game/shop/shop_navigation.h"

#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/shop.h"
#include "game/shop/shop_sections.h"

COMPONENT(Map_PremiumShop_BotNavigation_Button)
COMPONENT(Map_PremiumShop_BotNavigation)
COMPONENT(PremiumShopScrollSystem)
COMPONENT(ScalerForPremiumShop)
COMPONENT(Map_PremiumShop_NoRubiesWindow)

using Sections = PremiumShopSections;

namespace {
bool IsPortraitWindow() { return Renderer::Height() > Renderer::Width(); }
}

void Map_PremiumShop_BotNavigation_Button::Init(std::function<void(Sections)> onPress, bool free, bool isNew) {
    OnPress = std::move(onPress);
    markerFree->SetActive(free);
    markerNew->SetActive(isNew && !free);
}

void Map_PremiumShop_BotNavigation_Button::Selected(bool selected) {
    using States = ButtonStateManager::States;
    customButton->StateManager().SwitchState(selected ? States::Selected : States::Normal);
    if (selected) markerNew->SetActive(false);
}

void Map_PremiumShop_BotNavigation::ReInit() {
    const auto& shop = Progress::premShop();
    // The section of the cars also has equipment, which remains once the player has all cars.
    const bool hasCars = Scenes::FindFirst<Map_PremiumShop_Category_Cars>();
    for (const auto& button : Buttons) {
        const bool isCards = button->Section == Sections::cards, isGoods = button->Section == Sections::resourcesByRuby;
        button->Object().SetActive(isCards ? PremiumShopGoods::HasCards() : button->Section != Sections::cars || button->isForCars == hasCars);
        button->Init([this](Sections section) { Section_OnPress(section); }, isGoods && !shop.FreeResources_Buyed,
                     (isCards && shop.NeedMarkerNewCard) || (isGoods && shop.NeedMarkerNewRuby));
    }
}

void Map_PremiumShop_BotNavigation::Section_OnPress(Sections section) {
    if (OnPress) OnPress(section);
    Mark(section);
    for (const auto& button : Buttons)
        if (button->Section == section) button->SetInteractable(false);
}

void Map_PremiumShop_BotNavigation::Section_OnPressWithoutAciton(Sections section) {
    Mark(section);
    ReleaseButtons();
}

void Map_PremiumShop_BotNavigation::ReleaseButtons() {
    for (const auto& button : Buttons) button->SetInteractable(true);
}

void Map_PremiumShop_BotNavigation::Mark(Sections section) {
    auto& shop = Progress::premShop();
    if (section == Sections::cards) shop.NeedMarkerNewCard = false;
    if (section == Sections::resourcesByRuby) shop.NeedMarkerNewRuby = false;
    for (const auto& button : Buttons) button->Selected(button->Section == section);
}

void PremiumShopScrollSystem::Init(Map_PremiumShop_BotNavigation& bar) {
    _bar = &bar;
    scrollRect->onBeginDrag.Add(*this, [this] {
        Stop();
        _isMovedByPlayer = true;
    });
}

void PremiumShopScrollSystem::Stop() {
    _scrolling.Stop();
    _bar->ReleaseButtons();
}

void PremiumShopScrollSystem::ScrollToIndex(Sections section) {
    Stop();
    _isMovedByPlayer = false;
    _scrolling = Start(GoTo(section));
}

Routine PremiumShopScrollSystem::GoTo(Sections section) {
    co_await NextFrame();
    // Computed again in each frame, since tiles may still be added.
    const auto target = [&] { return std::clamp(LeftEdgeOf(section) - margin, 0.0f, std::max(0.0f, scrollRect->Range())); };
    if (scrollRect->Get<Widget>()->ShownOpacity() < 0.1f) scrollRect->SetOffset(target()); // jumps there while the page is still invisible
    for (float time = 0; time < 1;) {
        time += Time::RealDelta();
        const float offset = scrollRect->Offset();
        scrollRect->SetOffset(offset + (target() - offset) * Clamp01(time));
        co_await NextFrame();
    }
    scrollRect->SetOffset(target());
    _bar->ReleaseButtons();
}

void PremiumShopScrollSystem::KeepScrollPosition(const std::function<void()>& change) {
    const Sections seen = Seen();
    const float left = LeftEdgeOf(seen);
    change();
    Canvas::LayoutNow();
    scrollRect->SetOffset(scrollRect->Offset() + LeftEdgeOf(seen) - left);
}

void PremiumShopScrollSystem::JumpTo(Sections section, float position) {
    Stop();
    Canvas::LayoutNow();
    scrollRect->SetOffset(std::clamp(LeftEdgeOf(section) + position, 0.0f, std::max(0.0f, scrollRect->Range())));
}

float PremiumShopScrollSystem::LeftEdgeOf(Sections section) const {
    for (const auto& group : arrayGroupRectTransforms)
        if (group.sections == section && group.rectTransform->Object().IsActive())
            return (scrollRect->Content()->CanvasTransform().Inverse() * (group.rectTransform->CanvasTransform() * Vec2{})).x;
    return -1;
}

Sections PremiumShopScrollSystem::Seen() const {
    Sections seen = Sections::none;
    const bool isAtEnd = scrollRect->Offset() >= scrollRect->Range() - 1;
    for (const auto& group : arrayGroupRectTransforms) {
        const float left = LeftEdgeOf(group.sections);
        if (left >= 0 && (isAtEnd || seen == Sections::none || left - scrollRect->Offset() <= seenAt)) seen = group.sections;
    }
    return seen;
}

void PremiumShopScrollSystem::OnEnabled() { _isUpright = IsPortraitWindow(); }

void PremiumShopScrollSystem::OnFrame() {
    const bool wasUpright = std::exchange(_isUpright, IsPortraitWindow());
    if (wasUpright != _isUpright) return ScrollToIndex(Seen()); // all tiles are about to move
    if (!_isMovedByPlayer || std::exchange(_offset, scrollRect->Offset()) == scrollRect->Offset()) return;
    _bar->Section_OnPressWithoutAciton(Seen());
}

void ScalerForPremiumShop::OnLateFrame() {
    const Vec2 room{rectTransformInfo->Width(), rectTransformInfo->Height()};
    const float scale =
        IsPortraitWindow() ? std::max(_minS, std::min(room.x / _uprightPage.x, room.y / _uprightPage.y)) : std::clamp(room.y * _coef, _minS, _maxS);
    rectTransformChanged->Enlarge(scale);
    rectTransformChanged->offset.x = std::floor(room.x * (1 - 1 / scale) / 2);
}

void Map_PremiumShop_NoRubiesWindow::ShowDelayer() {
    _showing.Stop();
    _showing = Start(ShowFor(3));
}
Routine Map_PremiumShop_NoRubiesWindow::ShowFor(float seconds) {
    ShowAnimator->SetBool(AnimatorParams::IsOn, true);
    co_await Seconds(seconds);
    ShowAnimator->SetBool(AnimatorParams::IsOn, false);
}
void Map_PremiumShop_NoRubiesWindow::Press() {
    _showing.Stop();
    ShowAnimator->SetBool(AnimatorParams::IsOn, false);
}

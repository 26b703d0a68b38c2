#pragma once

#include "game/contracts/shop.h"
#include "game/ui/custom_button.h"
#include "game/ui/scrolls.h"

using PremiumShopSections = IPremiumShop::Sections;

/// A tab of the shop's bar.
class Map_PremiumShop_BotNavigation_Button : public Component {
public:
    PremiumShopSections Section{};

    void Init(std::function<void(PremiumShopSections)> onPress, bool free, bool isNew);
    void Selected(bool selected);
    void SetInteractable(bool interactable) { customButton->Button().SetInteractable(interactable); }
    void Press() { OnPress(Section); }

    bool isForCars = true; ///< false: replaces the tab of the cars once the player has all of them
    FIELDS_OF(Component, Section, customButton, markerNew, markerFree, isForCars)
    METHODS_OF(Component, Press)

private:
    Ref<CustomButton> customButton;
    Ref<SceneObject> markerNew, markerFree;
    std::function<void(PremiumShopSections)> OnPress;
};

/// The navigation bar below the shop's page.
class Map_PremiumShop_BotNavigation : public Component {
public:
    std::function<void(PremiumShopSections)> OnPress; ///< scrolls the page to the section

    void ReInit();
    void Section_OnPress(PremiumShopSections section);
    /// Selects the tab of a section to which the player has scrolled.
    void Section_OnPressWithoutAciton(PremiumShopSections section);
    /// Enables all tabs again. The selected one is disabled while the page scrolls to its section.
    void ReleaseButtons();

    FIELDS_OF(Component, Buttons)

private:
    void Mark(PremiumShopSections section);
    std::vector<Ref<Map_PremiumShop_BotNavigation_Button>> Buttons;
};

struct PremiumShopGroup {
    PremiumShopSections sections{};
    Ref<Widget> rectTransform;
    FIELDS(sections, rectTransform)
};

/// Scrolls the page to a section, and selects the tab of the section in view.
class PremiumShopScrollSystem : public ScrollSystemOld {
public:
    void Init(Map_PremiumShop_BotNavigation& bar);
    void ScrollToIndex(PremiumShopSections section);
    /// Runs `change`, which may add or remove tiles, without moving what the player sees.
    void KeepScrollPosition(const std::function<void()>& change);
    /// The current scroll position, relative to the section's left edge.
    float PositionIn(PremiumShopSections section) const { return scrollRect->Offset() - LeftEdgeOf(section); }
    /// Jumps to a position returned by `PositionIn`.
    void JumpTo(PremiumShopSections section, float position);

    FIELDS_OF(ScrollSystemOld, arrayGroupRectTransforms, margin, seenAt)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    Routine GoTo(PremiumShopSections section);
    void Stop();
    /// Left edge of a section on the page; -1 if the section is hidden.
    float LeftEdgeOf(PremiumShopSections section) const;
    PremiumShopSections Seen() const;

    std::vector<PremiumShopGroup> arrayGroupRectTransforms; ///< from left to right
    float margin = 40;
    float seenAt = 400; ///< the section this far from the left edge of the visible area counts as in view
    Ref<Map_PremiumShop_BotNavigation> _bar;
    RoutineHandle _scrolling;
    bool _isMovedByPlayer = false, _isUpright = false;
    float _offset = 0;
};

/// Enlarges a page of the shop or the cinema to fill the extra height of squarer screens. Portrait windows have room for tiles below
/// each other.
class ScalerForPremiumShop : public Component {
public:
    FIELDS_OF(Component, rectTransformChanged, rectTransformInfo, _minS, _maxS, _uprightPage, _coef)

protected:
    void OnLateFrame() override;

private:
    Ref<Widget> rectTransformChanged, rectTransformInfo;
    float _minS = 1, _maxS = 1.4f;
    Vec2 _uprightPage = {976, 1508}; // units that a portrait window shows: in the shop, a wide tile with its margins, and two tall ones
    float _coef = 1 / 734.0f;
};

/// Shows for a while that the player doesn't have enough rubies.
class Map_PremiumShop_NoRubiesWindow : public Component {
public:
    void ShowDelayer();
    void Press();
    FIELDS_OF(Component, ShowAnimator)
    METHODS_OF(Component, Press)

private:
    Routine ShowFor(float seconds);
    Ref<Animator> ShowAnimator; // setting its flag `is_ON` shows the window
    RoutineHandle _showing;
};

#pragma once

#include "game/map/recurring/gift_tile.h"
#include "game/ui/move_element.h"
#include "game/ui/panel.h"

/// A large screen over the map or the garage. Most of it is in `_restingPart`, which is only active while the screen is visible, and
/// has to be inactive in the template.
class MapScreen : public ScreenPanel {
public:
    void Show() override;
    void Hide() override;
    Cover Covers() const override { return Cover::Panels; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.button = TopBarParts::Button::Back, .shop = true}; }
    FIELDS_OF(ScreenPanel, _restingPart, UI_MoveElement, finishMove)

protected:
    /// Called when the screen opens, and when the player's VIP status changes.
    virtual void Fill() = 0;
    /// Called when the screen opens, then every second.
    virtual void Tick() = 0;
    /// Shows the screen again after a presentation of rewards.
    virtual void Reopen() { Show(); }
    /// Presents rewards that were just given, then shows this screen again. Gift boxes aren't presented, since the player opens them
    /// later. Instead, `tile` shows that its reward was taken, and a message says where it is. If the screen has a `UI_MoveElement`,
    /// an icon also flies there.
    void ShowTaken(std::span<const Reward> rewards, Reward::BoxType from, GiftTile& tile);

private:
    Routine Run();
    Routine Rest();

    Ref<SceneObject> _restingPart;
    Ref<UI_MoveElementSystem> UI_MoveElement;
    Ref<Widget> finishMove;
    RoutineHandle _clock, _rest;
};

#pragma once

#include "game/map/recurring/gift_tile.h"
#include "game/ui/move_element.h"
#include "game/ui/panel.h"

/// A large screen over map or garage. The greater part of it is only there while it can be seen; that part is authored switched off.
class MapScreen : public ScreenPanel {
public:
    void Show() override;
    void Hide() override;
    Cover Covers() const override { return Cover::Panels; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.way = TopBarParts::Way::Back, .shop = true}; }
    FIELDS_OF(ScreenPanel, _restingPart, UI_MoveElement, finishMove)

protected:
    /// It opens, or the player's VIP status has changed.
    virtual void Fill() = 0;
    /// When it opens, and each second while it is shown.
    virtual void Tick() = 0;
    /// Presents what was given to the player, and comes back. A gift box, which nobody presents, pops in its tile, and off the map it
    /// flies to where boxes are kept.
    void ShowTaken(std::span<const Reward> rewards, Reward::BoxType from, GiftTile& tile);

private:
    Routine Run();
    Routine Rest();

    Ref<SceneObject> _restingPart;
    Ref<UI_MoveElementSystem> UI_MoveElement;
    Ref<Widget> finishMove;
    RoutineHandle _clock, _rest;
};

#pragma once

#include "game/contracts/game_states.h"
#include "game/map/launch_pad_ship.h"
#include "game/map/new_content.h"
#include "game/map/top_bar.h"
#include "game/ui/buttons_categories.h"

namespace LaunchPad {
ENUM(Categories, None = -1, ControlRoom, SpaceShip)
}

/// The launch pad's tabs: rebuild the ship, or view all of it.
class LaunchPadCategories : public AbstractButtonsCategories<LaunchPad::Categories> {
public:
    using Categories = LaunchPad::Categories;

    Categories Current() const override { return _current; }
    void SetCurrent(Categories category) override { _current = category; }
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(AbstractButtonsCategories<LaunchPad::Categories>, _panel)

private:
    Ref<AbstractPanel> _panel;
    Categories _current = Categories::None;
};

/// Shows how many parts are installed.
class LaunchPad_UI_LaunchControlls : public AnimPanel {
public:
    void Show() override;
    FIELDS_OF(AnimPanel, TxtParts)

private:
    Ref<Text> TxtParts;
};

/// Shown when the ship is complete: offers a gift box.
class SpaceshipRestoreCompletedPanel : public AnimPanel {
public:
    FIELDS_OF(AnimPanel, btnTakeReward)

protected:
    void OnCreated() override;

private:
    Ref<Button> btnTakeReward;
};

class LaunchPad_UI_Controller : public Component {
public:
    Ref<LaunchPad_UI_Display> Display;
    Ref<LaunchPad_UI_LaunchControlls> LaunchControlls;
    Ref<LaunchPadCategories> Categories;
    Ref<SpaceshipRestoreCompletedPanel> CompletedPanel;
    Ref<AbstractPanel> NoTouchPanel;

    FIELDS_OF(Component, Display, LaunchControlls, Categories, CompletedPanel, NoTouchPanel)
};

/// The scene where the player rebuilds the ship from parts found in the levels.
class LaunchPad_Controller : public Component, public Screen {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::LaunchPad; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.button = TopBarParts::Button::Back, .leftPanel = true}; }
    void OnTop() override;
    void OnCovered(Cover cover) override;
    void Back() override; ///< returns to the map

    FIELDS_OF(Component, UI, Platform, _camera, secondsDelayToShowCompletedPanel)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    using Categories = LaunchPadCategories::Categories;

    /// Called at the start and after each reward.
    void Init();
    void OnChangingCategory(Categories category);
    void InstallPress(int id);
    void FindPress(int rocketPartID);
    Routine CheckRewardForRestoreCompletedRocket();

    Ref<LaunchPad_UI_Controller> UI;
    Ref<LaunchPad_Platform> Platform;
    Ref<Animator> _camera; // its flag is_LAUNCH shows the whole ship
    float secondsDelayToShowCompletedPanel = 1.2f;
};

#pragma once

#include "game/contracts/game_states.h"
#include "game/map/map_screen.h"
#include "game/map/recurring/daily_calendar.h"
#include "game/map/recurring/gift_tile.h"

#include <vector>

class Text;

/// One day of the calendar.
class UI_ItemDailyBonus : public GiftTile {
public:
    void Init(int dayNumber, std::function<void(int, UI_ItemDailyBonus&)> onPress, bool active);
    void Press();

    FIELDS_OF(GiftTile, TxtDayNumber)
    METHODS_OF(GiftTile, Press)

private:
    Ref<Text> TxtDayNumber;
    int _dayNumber = 0;
    std::function<void(int, UI_ItemDailyBonus&)> _onPress;
};

/// The calendar of daily rewards. Without a connection it doesn't open.
class UI_DailyBonus : public MapScreen {
public:
    void Show() override;

    std::function<void()> ReInitTutorial; ///< called when a day's reward has been given

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::DailyBonus; }

    FIELDS_OF(MapScreen, txtTimeLeft, TimeLeftGO)

protected:
    void Fill() override;
    void Tick() override;

private:
    void OnPress_Day(int day, UI_ItemDailyBonus& item);

    Ref<Text> txtTimeLeft;
    Ref<SceneObject> TimeLeftGO;
};

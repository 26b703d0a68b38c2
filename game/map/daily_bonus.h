#pragma once

#include "game/map/recurring/daily_calendar.h"
#include "game/map/recurring/gift_tile.h"
#include "game/map/resting_panel.h"

#include <vector>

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
class UI_DailyBonus : public RestingPanel {
public:
    void Show() override;
    void Hide() override;

    std::function<void()> ReInitTutorial; ///< a day's reward was handed over

    FIELDS_OF(RestingPanel, txtTimeLeft, TimeLeftGO, btnShade)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Open();
    void ReInit();
    void OnPress_Day(int day, UI_ItemDailyBonus& item);
    Routine CountDown();

    Ref<Text> txtTimeLeft;
    Ref<SceneObject> TimeLeftGO;
    Ref<Button> btnShade;
    RoutineHandle _timer;
};

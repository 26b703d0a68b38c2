#pragma once

#include "game/data/level_tally.h"
#include "game/ui/panel.h"

class Mission;

/// The tiles of a result: first what was found in the level, then the rewards of each star. Display only; everything has been credited
/// before.
class HUD_SetResources_Result : public Component {
public:
    using Rewards = LevelTally::Rewards;
    void DisableAllRewards();
    Routine SetResourcesCollected(LevelTally found);
    Routine SetResources(Rewards rewards);
    /// Adds `rewardCurrency` minus `lastCountRuby` to the ruby tile, which counts up to its new value.
    void SetCurrency(int rewardCurrency, int lastCountRuby);

    FIELDS_OF(Component, _pattern)

private:
    struct Row {
        std::string key;
        Ref<SceneObject> object;
        int count = 0, shown = 0;
        RoutineHandle counting;
    };
    Row& Find(const std::string& key, const std::string& picture);
    Routine UpdateData(std::string key, std::string picture, int add, bool hasNumber = true);
    Routine UpdateEquipment(EquipmentType type, int id, int tier, int count);
    Routine UpdateCards(int idCar, int count);
    void Count(Row& row);
    Routine CountUp(Row& row);

    Ref<SceneObject> _pattern;
    std::vector<std::unique_ptr<Row>> _rows;
};

class HUD_Results : public Component {
public:
    CLASS_ENUM(FuncEvents, GoToGarage, GoToMap, Restart, Arena_Lobby = 100, Arena_GetLoot)
    using OnFuncEvent = std::function<void(FuncEvents)>;
    struct ArenaModel; ///< see hud_results_arena.h

    /// After a defeat, shows the progress of `mission`.
    void Show(Ref<const LevelTally> tally, const Mission* mission, int multiplier, std::function<void(int)> onTakeReward, OnFuncEvent onFuncEvent);
    bool IsShown() const { return _isShown; }
    void OnClickGoToGarage() { Notify(FuncEvents::GoToGarage); }
    void OnClickGoToMap() { Notify(FuncEvents::GoToMap); }
    void OnClickRestart() { Notify(FuncEvents::Restart); }
    void OnClickTakeByVIP() { TakeReward(); }
    void OnClickTakeByWatchWideo();
    Event<> onTakedRewardFromRewardedAd;

    FIELDS_OF(Component, _panel, _showAnimator, Resources, _starsAnimator, _stars, _story, _title, _jaw, LevelNum, TimeSpent_Text, NewRecordObject,
              AliansKilled_Text, _extra, _extraCount, _extraWatch, _extraVip, _garageBtn, _mapBtn, _restartBtn)
    METHODS_OF(Component, OnClickGoToGarage, OnClickGoToMap, OnClickRestart, OnClickTakeByVIP, OnClickTakeByWatchWideo)

protected:
    void OnFirstFrame() override;

private:
    void Notify(FuncEvents event) {
        if (_onFuncEvent) _onFuncEvent(event);
    }
    void TakeReward();
    void Report() const;
    Routine PresentResults();
    Routine TimeShower();
    Routine KilledShower();
    Routine ExtraShower();
    Routine Remind();

    Ref<SceneObject> _panel, _stars, _story, NewRecordObject, _extra, _extraWatch, _extraVip, _garageBtn, _mapBtn, _restartBtn;
    Ref<Animator> _showAnimator;
    Ref<HUD_SetResources_Result> Resources;
    std::vector<Ref<Animator>> _starsAnimator;
    Ref<Text> _title, LevelNum, TimeSpent_Text, AliansKilled_Text, _extraCount;
    Ref<Box> _jaw;
    std::function<void(int)> _onTakeReward;
    OnFuncEvent _onFuncEvent;
    Ref<const LevelTally> _tally;
    bool _isShown = false, _isFirstLevelComplete = false;
    int _rewardCurrency = 0, _multiplier = 1, _rewardAddDelta = 0;
};

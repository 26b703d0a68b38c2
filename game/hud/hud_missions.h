#pragma once

#include "game/actors/car.h"
#include "game/level/missions/mission.h"
#include "game/ui/panel.h"

/// One mission with its count, or a boss with its hit points.
class HUD_Mission_Item : public Component {
public:
    void Init(const Mission& mission);
    void CounterCheng(float current);
    void Show() { Switch(true); }
    void Hide() { Switch(false); }

    Mission::Type MissionType{};
    FIELDS_OF(Component, Ico, Description, CurrentText, ProgressBar, ShowAnimator, CompleateAnimator)

protected:
    void OnFrame() override;

private:
    void Switch(bool on);
    void ShowHitPoints();

    Ref<Image> Ico;
    Ref<Text> Description, CurrentText;
    Ref<Bar> ProgressBar;
    Ref<Animator> ShowAnimator, CompleateAnimator;
    float _targetCount = 1;
    bool _isForBoss = false, _isCompleate = false;
    Ref<Car> _boss; // null until the boss appears
    int _hitPoints = -1, _lostThirds = 0;
};

class HUD_Missions : public Component {
public:
    void Init(const std::vector<std::shared_ptr<Mission>>& missions);
    /// The mission that wins the level; null in an arena match.
    const Mission* Main() const { return _main.Get(); }
    void ShowAllMissions();
    void HideAllMissions();
    void ShowTimeToFinish(int seconds);
    FIELDS_OF(Component, _item, TextTimerForMissionButtonToFinish)

private:
    Ref<HUD_Mission_Item> _item; // copied for each mission
    Ref<Text> TextTimerForMissionButtonToFinish;
    std::vector<Ref<HUD_Mission_Item>> _missions;
    Ref<const Mission> _main;
};

/// Introduces the level's mission during the countdown.
class HUD_MissionReminder : public AnimPanel {
public:
    void Init(const Mission& mission);
    void TutorialOff();
    FIELDS_OF(AnimPanel, Ico, Description_Text, Current_Text)

private:
    Ref<Image> Ico;
    Ref<Text> Description_Text, Current_Text;
    bool _tutorialOff = false;
};

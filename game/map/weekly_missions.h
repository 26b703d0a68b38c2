#pragma once

#include "game/contracts/game_states.h"
#include "game/contracts/missions.h"
#include "game/data/progress/weekly.h"
#include "game/foundation/inspector_map.h"
#include "game/map/map_screen.h"
#include "game/map/recurring/gift_tile.h"
#include "game/map/recurring/weekly_missions_manager.h"
#include "game/ui/custom_button.h"

class Map_UI_WeeklyMission;
class Text;

/// A reward on the weekly track.
class Map_UI_WeeklyMission_Reward : public GiftTile {
public:
    void Init(int index, std::function<void(int)> onPressTakeReward);
    /// `points`: how many the player needs for the reward.
    void ReInit(const WeeklyMissionsConfig::Reward& row, int points);
    void Press_TakeReward() { _onPressTakeReward(_index); }

    FIELDS_OF(GiftTile, PointsToReward)
    METHODS_OF(GiftTile, Press_TakeReward)

private:
    Ref<Text> PointsToReward;
    int _index = 0;
    std::function<void(int)> _onPressTakeReward;
};

/// The points of the week and their rewards.
class Map_UI_WeeklyMission_TopRewards : public Component {
public:
    void Init(std::function<void(int)> onCheckReward);
    void ReInitInfo();
    GiftTile& At(int index) const { return *Rewards().at(size_t(index)); }

    FIELDS_OF(Component, PointsCounter, PointsTarget, ProgressWeek)

private:
    std::vector<Map_UI_WeeklyMission_Reward*> Rewards() const { return Object().GetAllInChildren<Map_UI_WeeklyMission_Reward>(); }

    Ref<Text> PointsCounter, PointsTarget;
    Ref<Bar> ProgressWeek;
};

/// The tile of one weekly mission. Once its points are taken, it shows the time until the next mission.
class Map_UI_WeeklyMission_Mission : public Component {
public:
    void Init(int index, Map_UI_WeeklyMission& screen);
    /// Updates the tile. Replaces the mission if its cooldown is over.
    void ReInit();

    void TakeReward_Press();
    void Skip_Press();
    void GoTo_Press();

    FIELDS_OF(Component, _animator, Ico, Goto_Btn, Skip_Btn, SkipVIP_Btn, TimerToReload_Text, RewardWeekly_Text, Description_Text, Count,
              Counter_Text, Target_Text, ProgressBar)
    METHODS_OF(Component, TakeReward_Press, Skip_Press, GoTo_Press)

private:
    Progress::WeeklyMission::Mission& Saved() const;

    Ref<Animator> _animator; // flags: is_COMPLETE, is_TAKEN; trigger: is_SWAP
    Ref<Image> Ico;
    Ref<SceneObject> Goto_Btn, Skip_Btn, SkipVIP_Btn, Count;
    Ref<Text> TimerToReload_Text, RewardWeekly_Text, Description_Text, Counter_Text, Target_Text;
    Ref<Bar> ProgressBar;
    int _index = 0;
    Ref<Map_UI_WeeklyMission> _screen;
};

/// The weekly missions, and the reward track for their points.
class Map_UI_WeeklyMission : public MapScreen {
public:
    using Type = WeeklyMissions_Manager::Type;

    void Mission_RewardTake(int index);
    void Mission_Skip(int index);
    /// Leads the player to where missions of this type are completed.
    void GoTo(Type type);
    static bool CanGoTo(Type type);
    const std::string& GetIco(Type type) const { return icons[type]; }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::WeeklyMissions; }

    FIELDS_OF(MapScreen, WeeklyMission_TopRewards, NextMissionIn_Timer, icons)

protected:
    void Fill() override;
    void Tick() override;

private:
    void CheckReward_WeekProgress(int index);

    Ref<Map_UI_WeeklyMission_TopRewards> WeeklyMission_TopRewards;
    Ref<Text> NextMissionIn_Timer;
    InspectorDictionary<Type, std::string> icons;
};

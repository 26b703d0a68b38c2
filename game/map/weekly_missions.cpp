#include "game/map/weekly_missions.h"

#include "engine/core/log.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/garage.h"
#include "game/contracts/markers.h"
#include "game/contracts/missions.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/map/map_controller.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/ui/pictures.h"

#include <algorithm>

COMPONENT(Map_UI_WeeklyMission_Reward)
COMPONENT(Map_UI_WeeklyMission_TopRewards)
COMPONENT(Map_UI_WeeklyMission_Mission)
COMPONENT(Map_UI_WeeklyMission)

using State = Game::GameState;

namespace {
void RefreshMarkers() {
    const auto& markers = MapMarkerSystem() ? MapMarkerSystem() : GarageMarkerSystem();
    markers->ReInit();
}
}

void Map_UI_WeeklyMission_Reward::Init(int index, std::function<void(int)> onPressTakeReward) {
    _index = index;
    _onPressTakeReward = std::move(onPressTakeReward);
}

void Map_UI_WeeklyMission_Reward::ReInit(const WeeklyMissionsConfig::Reward& row, int points) {
    auto& week = Progress::weeklyMission();
    const bool isReached = week.PointsCurrent >= points, isTaken = week.GetRewardByIndex(_index)->IsGated;
    ShowReward(Rewards::From(row), row.RewardCount < 2 ? "" : "×" + std::to_string(row.RewardCount));
    SetState(isTaken ? State::Taken : isReached ? State::Open : State::Closed);
    PointsToReward->SetText(std::to_string(points));
    PointsToReward->color = Color::Hex(isReached ? 0xFFD21F : 0xA8CAC9);
}

void Map_UI_WeeklyMission_TopRewards::Init(std::function<void(int)> onCheckReward) {
    int index = 0;
    for (auto* reward : Rewards()) reward->Init(index++, onCheckReward);
    ReInitInfo();
}

void Map_UI_WeeklyMission_TopRewards::ReInitInfo() {
    const auto& config = WeeklyMissionsConfig::Instance();
    const auto& week = Progress::weeklyMission();
    const int whole = std::max(1, config.WeeklyMission_Points);
    PointsCounter->SetText(std::to_string(week.PointsCurrent));
    PointsTarget->SetText("/" + std::to_string(whole));
    ProgressWeek->SetValue(float(week.PointsCurrent) / float(whole));

    const auto rewards = Rewards();
    const float length = ProgressWeek->size.x;
    for (size_t i = 0; i < rewards.size(); ++i) {
        const bool isLast = i >= config.RewardsLine.size();
        const int last = std::clamp(week.WeekEndReward_Index, 0, int(config.LastRewardsLine.size()) - 1);
        const auto& row = isLast ? config.LastRewardsLine.at(size_t(last)) : config.RewardsLine[i];
        const int points = isLast ? whole : row.PointsToReward;
        rewards[i]->ReInit(row, points);
        if (auto* widget = rewards[i]->Get<Widget>()) widget->offset.x = length * float(points) / float(whole) - widget->size.x / 2;
    }
}

Progress::WeeklyMission::Mission& Map_UI_WeeklyMission_Mission::Saved() const { return *Progress::weeklyMission().Missions.at(size_t(_index)); }

void Map_UI_WeeklyMission_Mission::Init(int index, Map_UI_WeeklyMission& screen) {
    _index = index;
    _screen = &screen;
    ReInit();
}

void Map_UI_WeeklyMission_Mission::ReInit() {
    if (!Saved().Reload && std::exchange(Saved().NeedReInit, false)) {
        WeeklyMissions_Manager::Instance().ReplaceMissions(Saved().Complexity, _index, false);
        _animator->SetTrigger("is_SWAP");
    }
    const auto& mission = Saved();
    const auto& row = WeeklyMissionsConfig::Instance().GetMissionByID(mission.ID);
    const bool isVip = Progress::game().VIP_Active, hasNoCount = row.Type == Map_UI_WeeklyMission::Type::FinishLevelOnTime && !mission.Compleate;
    SkipVIP_Btn->SetActive(isVip);
    Skip_Btn->SetActive(!isVip);
    Goto_Btn->SetActive(Map_UI_WeeklyMission::CanGoTo(row.Type));
    Pictures::Show(*Ico, _screen->GetIco(row.Type));
    RewardWeekly_Text->SetText("+" + std::to_string(row.RewardPoints));
    Description_Text->SetText(Localizator::ByKey(row.Description, std::to_string(mission.Target)));
    const int target = std::max(1, mission.Target), current = mission.Compleate ? target : std::clamp(int(mission.Current), 0, target);
    Count->SetActive(!hasNoCount);
    Counter_Text->SetText(std::to_string(current));
    Target_Text->SetText("/" + std::to_string(target));
    ProgressBar->SetValue(float(current) / float(target));
    ProgressBar->color = Color::Hex(mission.Compleate ? 0x26CF26 : 0xFF6A13);
    _animator->SetBool("is_COMPLETE", mission.Compleate);
    _animator->SetBool("is_TAKEN", mission.Reload);
    TimerToReload_Text->SetText(GetStrTimeLeft(mission.StartTime.AddHours(mission.HoursToOpen) - Game::timeNow()));
}

void Map_UI_WeeklyMission_Mission::TakeReward_Press() {
    if (Saved().Compleate && !Saved().RewardTaken) _screen->Mission_RewardTake(_index);
}

void Map_UI_WeeklyMission_Mission::Skip_Press() {
    if (Saved().Compleate || Saved().Reload) return;
    LabCaveWrapper::Instance().ShowVideo("weekly mission", [self = Ref<Map_UI_WeeklyMission_Mission>(this), id = Saved().ID](bool isWatched) {
        if (!isWatched || !self || self->Saved().ID != id) return;
        using Category = AnalyticsManager::EventCategoty;
        using Action = AnalyticsManager::EventAction;
        AnalyticsManager::LogEvent(Category::video, Action::ads_watched, "skip_mission", -1);
        AnalyticsManager::LogEvent(Category::weekly_missions, Action::weekly_missions, "skip", -1);
        AnalyticsManager::LogEventFA("ad_watch_skip_mission");
        self->_screen->Mission_Skip(self->_index);
    });
}

void Map_UI_WeeklyMission_Mission::GoTo_Press() { _screen->GoTo(WeeklyMissionsConfig::Instance().GetMissionByID(Saved().ID).Type); }

void Map_UI_WeeklyMission::Fill() {
    WeeklyMissions_Manager::Instance().CheckTime();
    const size_t count = Progress::weeklyMission().Missions.size();
    size_t index = 0;
    for (auto* row : Object().GetAllInChildren<Map_UI_WeeklyMission_Mission>()) {
        row->Object().SetActive(index < count);
        if (index < count) row->Init(int(index), *this);
        ++index;
    }
    WeeklyMission_TopRewards->Init([this](int reward) { CheckReward_WeekProgress(reward); });
    RefreshMarkers();
}

void Map_UI_WeeklyMission::Tick() {
    Fill();
    NextMissionIn_Timer->SetText(GetStrTimeLeft(Progress::weeklyMission().TimeStart_Week.AddDays(7) - Game::timeNow()));
}

void Map_UI_WeeklyMission::Mission_RewardTake(int index) {
    WeekRewards::TakeMission(index);
    Sound::PlayOnce("event:/UI/mission_done");
    Fill();
}

void Map_UI_WeeklyMission::Mission_Skip(int index) {
    const Transaction transaction; // saves the new mission, since the player has watched an ad to get it
    WeeklyMissions_Manager::Instance().ReplaceMissions(Progress::weeklyMission().Missions.at(size_t(index))->Complexity, index, false);
    Fill();
}

void Map_UI_WeeklyMission::CheckReward_WeekProgress(int index) {
    const auto taken = WeekRewards::Take(index);
    if (taken.empty()) return;
    WeeklyMission_TopRewards->ReInitInfo();
    RefreshMarkers();
    ShowTaken(taken, Reward::BoxType::Cards, WeeklyMission_TopRewards->At(index));
}

// Where a mission is played

namespace {
enum class Destination { None, Level, Boxes, Cars };

Destination DestinationOf(WeeklyMissions_Manager::Type type) {
    using enum Contracts::WeeklyMissions_Manager::Type;
    switch (type) {
    case none:
    case GoldenBox_Open:
    case SilverBox_Open:
    case MergeItems: return Destination::None;
    case BoxesOpen: return Destination::Boxes;
    case Upgrades: return Destination::Cars;
    default: return Destination::Level;
    }
}

/// Returns the last level played or, after an arena match, the next one to complete.
LevelsConfig::PackAndLevel LevelToPlay() {
    const auto& levels = Progress::levels();
    const auto* last = LevelsConfig::Instance().GetLevelInfo(levels.LastLoad_Pack, levels.LastLoad_Level);
    if (last && last->type != LevelsConfig::LevelClass::Types::Arena) return {levels.LastLoad_Pack, levels.LastLoad_Level};
    std::vector<LevelsConfig::PackAndLevel> skipped;
    const auto next = Map_UI_Brieffing_ButsNextLevel::GetActiveNextLevel(1, 1, skipped);
    return next ? LevelsConfig::PackAndLevel{next->Pack, next->Level} : LevelsConfig::PackAndLevel{1, 1};
}
}

bool Map_UI_WeeklyMission::CanGoTo(Type type) { return DestinationOf(type) != Destination::None; }

void Map_UI_WeeklyMission::GoTo(Type type) {
    if (!CanGoTo(type)) return;
    Log::Info("GoTo_Press {}", EnumName(type));
    Hide();
    const Destination destination = DestinationOf(type);
    if (destination == Destination::Level) {
        const auto level = LevelToPlay();
        if (auto* map = Map_Controller::Instance()) map->GoToLevel(level.Pack, level.Level);
        else Game::OpenMap(Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing, level.Pack, level.Level);
    } else if (GarageCategories()) {
        GarageCategories()->Press(destination == Destination::Boxes ? IGarageCategories::Category::Boxes : IGarageCategories::Category::Cars);
    } else {
        Game::OpenGarage(destination == Destination::Boxes ? Game::OpenAfterLoadGarage::GiftBoxes : Game::OpenAfterLoadGarage::Cars,
                         Progress::game().CurrentCarId);
    }
}

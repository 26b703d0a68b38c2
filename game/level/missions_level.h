#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "game/level/missions/mission.h"

/// The level's mission with its counter, and the star clock: each phase that runs out costs a star, and losing the third star loses
/// the level.
class Missions_Level : public Component {
public:
    using Mission = ::Mission;
    using Type = Mission::Type;

    void Init(int packNum, int levelNum);
    void SetActiveAllMissions();
    /// Subscribes the missions to the events that advance them. Call this when play begins.
    void Begin(Level_Controller& level);
    Mission* GetMission(Type type) const;
    bool IsActive(Type type) const {
        const auto* mission = GetMission(type);
        return mission && mission->IsActive;
    }
    /// Adds to the mission's counter, even if the mission isn't active.
    void AddMissionCounter(Type type, float count);
    Mission& MainMission() const { return *_missions.at(size_t(_mainMissionIndex)); }
    /// True once the level is won.
    bool IsMainCompleted() const { return !_missions.empty() && MainMission().IsCompleted; }
    const std::vector<std::shared_ptr<Mission>>& GetMissions() const { return _missions; }

    int CountFadedStar() const { return _countFadedStar; }
    int getCountStarIHaveIsNow() const { return 3 - _countFadedStar; }
    const std::vector<int>& Timers() const { return timers; }
    /// Counts down the time until the next star is lost, and shows it.
    void AdvanceClock(float seconds);

    Event<> OnCompleteCurrentMission;
    Event<> onNextStep;   ///< the mission continues with another goal, e.g. delivering a canister
    Event<> onNextTarget; ///< the mission continues with the next target of the same kind
    bool MissionCompletedGoFinish = false;

    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    void Complete(Mission& mission);

    std::vector<std::shared_ptr<Mission>> _missions;
    int _mainMissionIndex = 0;
    std::vector<int> timers; // lengths of the star clock's phases, in seconds
    float _timer = 0, _timerVisual = 0, _timerCheker = 0;
    int _countFadedStar = 0;
    static constexpr float _coefForUpdate = 0.25f;
};

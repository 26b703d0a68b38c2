#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "game/level/missions/mission.h"

/// The level's mission with its counter, and the clock of three stars: each phase that runs out fades one, and with the third the
/// level is lost.
class Missions_Level : public Component {
public:
    using Mission = ::Mission;
    using Type = Mission::Type;

    void Init(int packNum, int levelNum);
    void SetActiveAllMissions();
    /// The level begins.
    void Begin(Level_Controller& level);
    Mission* GetMission(Type type) const;
    bool IsActive(Type type) const {
        const auto* mission = GetMission(type);
        return mission && mission->IsActive;
    }
    /// Doesn't ask whether the mission is active.
    void AddMissionCounter(Type type, float count);
    Mission& MainMission() const { return *_missions.at(size_t(_mainMissionIndex)); }
    /// The level is won.
    bool IsMainCompleted() const { return !_missions.empty() && MainMission().IsCompleted; }
    const std::vector<std::shared_ptr<Mission>>& GetMissions() const { return _missions; }

    int CountFadedStar() const { return _countFadedStar; }
    int getCountStarIHaveIsNow() const { return 3 - _countFadedStar; }
    const std::vector<int>& Timers() const { return timers; }
    /// One frame of the clock.
    void PassTime(float seconds);

    Event<> OnCompleteCurrentMission;
    Event<> onNextStep;   ///< the same mission wants something else now: what was fetched has to be brought
    Event<> onNextTarget; ///< the next one of the same
    bool MissionCompletedGoFinish = false;

    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    void Complete(Mission& mission);

    std::vector<std::shared_ptr<Mission>> _missions;
    int _mainMissionIndex = 0;
    std::vector<int> timers; // seconds of the phases
    float _timer = 0, _timerVisual = 0, _timerCheker = 0;
    int _countFadedStar = 0;
    static constexpr float _coefForUpdate = 0.25f;
};

#pragma once

#include "engine/core/event.h"
#include "engine/core/tracked.h"
#include "game/contracts/actors.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class Car_Player;
class Mission;
struct LevelTally;

/// The buttons on the screen that drive the player's car: true when one goes down, false when it comes up.
class AbstractHUDController {
public:
    virtual ~AbstractHUDController() = default;

    Event<bool> onPressTurnLeft, onPressTurnRight, onPressUseBomb, onPressUseTurbo;
};

/// The player chooses between several sets of buttons; one counts at a time.
class IControlsOwner {
public:
    virtual ~IControlsOwner() = default;
    virtual Event<AbstractHUDController*>& onChengedControlls() = 0;
    virtual AbstractHUDController* GetCurrentControls() const = 0; ///< may be null
};

/// What a level shows on the screen while it is played. It is there before the level's rules are.
class IHUD_Facade {
public:
    virtual ~IHUD_Facade() = default;
    virtual IControlsOwner& Controls() = 0;
    virtual void TurnOnCanvas() = 0;
    /// Lets the player choose how to steer; `onChosen` gets its number.
    virtual void ChooseControls(std::function<void(int)> onChosen) = 0;
    /// Counts down, then calls `startLevel`.
    virtual void Init(Car_Player& player, std::function<void()> startLevel) = 0;
    virtual void StartLevel() = 0;
    virtual void PauseOpen() = 0;

    virtual void ChengTurbo(float current) = 0;
    virtual void ChengBombCounter(int count) = 0;
    virtual void AddPickingCollectibleToShowList(Contracts::CollectibleObject::Types type, int count) = 0;
    virtual void ChangeBombsFill(float timeToNextBomb) = 0;
    virtual void Show_NoBombs() = 0;
    virtual void ShowHidenKill() = 0;
    virtual void ShowTurboBite() = 0;
    virtual void ShowSecretPlace() = 0;
    virtual void ShowMultiKill(int kills) = 0;

    virtual void InitMissions(const std::vector<std::shared_ptr<Mission>>& missions) = 0;
    virtual void HideAllMissions() = 0;
    /// So many seconds are left to reach the finish; 0 hides it.
    virtual void ShowTimeToFinish(int seconds) = 0;
    /// Seconds left of a star's phase, its length, how many stars are lost.
    virtual void UpdateStarTime(int seconds, float phase, int countFadedStar) = 0;

    /// The player comes back, doesn't for now, or gives up.
    virtual void ShowRevive(std::function<void()> revive, std::function<void()> refuse, std::function<void()> giveUp) = 0;
    virtual void SetReviveTime(const std::string& text) = 0;
    virtual void HideRevive() = 0;

    /// The letterbox of a cut scene, with a button that skips it when there is a way to. The name is for the statistics.
    virtual void SetTutorialCinematicLines(bool activeState, std::function<void()> onSkip, const std::string& strNameCinema) = 0;

    /// The controls rest: the level is won.
    virtual void DisableControls() = 0;
    /// The level's end, after so many seconds. What still rolls to the car until then is shown as well.
    virtual void Result(Ref<const LevelTally> tally, float timeToShow) = 0;
};

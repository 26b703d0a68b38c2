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

/// The on-screen buttons that drive the player's car. Each event passes true when its button is pressed, and false when it's released.
class AbstractHUDController {
public:
    virtual ~AbstractHUDController() = default;

    Event<bool> onPressTurnLeft, onPressTurnRight, onPressUseBomb, onPressUseTurbo;
};

/// Gives access to the on-screen buttons. The player can choose between several sets, of which only one is active.
class IControlsOwner {
public:
    virtual ~IControlsOwner() = default;
    virtual Event<AbstractHUDController*>& onChengedControlls() = 0;
    virtual AbstractHUDController* GetCurrentControls() const = 0; ///< may be null
};

/// The HUD of a level. It exists before the level's controller starts.
class IHUD_Facade {
public:
    virtual ~IHUD_Facade() = default;
    virtual IControlsOwner& Controls() = 0;
    virtual void TurnOnCanvas() = 0;
    /// Lets the player choose the controls. `onChosen` is called with the number of the chosen set.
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
    /// Shows the seconds left to reach the finish; 0 hides them.
    virtual void ShowTimeToFinish(int seconds) = 0;
    /// Announces that the player didn't reach the finish in time.
    virtual void ShowTooLate() = 0;
    /// Updates the star clock: seconds until the next star is lost, the length of that countdown, and the number of stars lost so far.
    virtual void UpdateStarTime(int seconds, float phase, int countFadedStar) = 0;

    /// Offers to revive the player's car. `refuse` is called when an ad failed, `giveUp` when the player gives up.
    virtual void ShowRevive(std::function<void()> revive, std::function<void()> refuse, std::function<void()> giveUp) = 0;
    virtual void SetReviveTime(const std::string& text) = 0;
    virtual void HideRevive(float delay = 0) = 0;

    /// Shows or hides the letterbox of a cut scene, with a skip button if `onSkip` is set. The name is for analytics.
    virtual void SetTutorialCinematicLines(bool activeState, std::function<void()> onSkip, const std::string& strNameCinema) = 0;

    /// Disables the controls after a win.
    virtual void DisableControls() = 0;
    /// Shows the level's result after `timeToShow` seconds. The result includes what the player collects until then.
    virtual void Result(Ref<const LevelTally> tally, float timeToShow) = 0;
};

#pragma once

#include "game/hud/hud_controller.h"
#include "game/hud/hud_pause.h"
#include "game/hud/hud_pvp.h"
#include "game/hud/hud_results.h"
#include "game/hud/hud_revive.h"

class HUD_NewResultsArena;

/// The complete UI of a level, from the countdown to the result.
class HUD_Facade : public Component, public virtual IHUD_Facade, public Screen {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Level; }
    void Back() override { PauseOpen(); }
    IControlsOwner& Controls() override { return *HUD; }
    void TurnOnCanvas() override;
    void ChooseControls(std::function<void(int)> onChosen) override { HUD->TutorialControlls->ChengControlls(std::move(onChosen)); }
    void Init(Car_Player& player, std::function<void()> startLevel) override;
    void StartLevel() override { HUD->Show(); }
    void PauseOpen() override;
    void PauseResume();
    void PauseRetreate();
    void PauseRestart();

    void ChengTurbo(float current) override { HUD->ChengTurbo(current); }
    void ChengBombCounter(int count) override { HUD->ChengBombCounter(count); }
    void AddPickingCollectibleToShowList(Contracts::CollectibleObject::Types type, int count) override {
        HUD->PickingBoosters->AddPickingCollectibleToShowList(type, count);
    }
    void ChangeBombsFill(float timeToNextBomb) override;
    void Show_NoBombs() override { HUD->Shauts->ShowNoBombs(); }
    void ShowHidenKill() override { HUD->Shauts->ShowHidenKill(); }
    void ShowTurboBite() override { HUD->Shauts->ShowTurboBite(); }
    void ShowSecretPlace() override { HUD->Shauts->ShowSecretPlace(); }
    void ShowMultiKill(int kills) override {
        if (!Fight::IsOver()) HUD->Shauts->DoubleKill(kills); // called with a delay, when the victory fanfare may already be playing
    }
    void InitMissions(const std::vector<std::shared_ptr<Mission>>& missions) override { HUD->Missions->Init(missions); }
    void HideAllMissions() override { HUD->Missions->HideAllMissions(); }
    void ShowTimeToFinish(int seconds) override { HUD->Missions->ShowTimeToFinish(seconds); }
    void ShowTooLate() override { HUD->Shauts->ShowTooLate(); }
    void UpdateStarTime(int seconds, float phase, int countFadedStar) override {
        HUD->ProgressBarForLevels->UpdateVisual(seconds, phase, countFadedStar);
    }
    void ShowRevive(std::function<void()> revive, std::function<void()> refuse, std::function<void()> giveUp) override {
        Revive->Show(std::move(revive), std::move(refuse), std::move(giveUp));
    }
    void SetReviveTime(const std::string& text) override { Revive->SetTxtTimer(text); }
    void HideRevive(float delay) override { Revive->Hide(delay); }
    void SetTutorialCinematicLines(bool activeState, std::function<void()> onSkip, const std::string& strNameCinema) override {
        HUD->SetTutorialCinematicLines(activeState, std::move(onSkip), strNameCinema);
    }
    void DisableControls() override;
    void Result(Ref<const LevelTally> tally, float timeToShow) override;
    void ResultArena(bool isWin, const HUD_Results::ArenaModel& arenaModel);
    void OnClickFuncButton(HUD_Results::FuncEvents funcEvents);

    HUD_Controller& Hud() const { return *HUD; }
    HUD_Results& ResultsScreen() const { return *Results; }
    HUD_Pause_v2& PausePanel() const { return *Pause; }

    HUD_PVP& PVP() const { return *hudPVP; }
    HUD_NewResultsArena* ArenaResults() const { return _arenaResults.Get(); }

    FIELDS_OF(Component, canvas, HUD, StartCounter, Revive, Results, Pause, hudPVP)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    Routine ShowResults(float timeToShow);
    Routine EndLesson();
    Routine ShowArenaResults(bool isWin, HUD_Results::ArenaModel arenaModel);
    void ShowInterstitial();
    /// Notes the car freed in this level, so that the garage presents it on the player's next visit.
    void NoteFreedCar();

    Ref<SceneObject> canvas;
    Ref<HUD_Controller> HUD;
    Ref<HUD_StartCounter> StartCounter;
    Ref<HUD_Revive> Revive;
    Ref<HUD_Results> Results;
    Ref<HUD_Pause_v2> Pause;
    Ref<HUD_PVP> hudPVP;
    Ref<HUD_NewResultsArena> _arenaResults; // only in a match
    Ref<const LevelTally> _tally;           // null until the level has ended
    bool _isLeaving = false;
    int _rewardAdd = 0;
};

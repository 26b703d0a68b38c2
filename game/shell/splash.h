#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"

class Text;

/// The very first scene: checks that the game can start, shows the title, then loads the start-up scene.
class PreSplash_Controller : public Component {
public:
    FIELDS_OF(Component, _title, _timeDelay)

protected:
    void OnFirstFrame() override { Start(Run()); }

private:
    Routine Run();
    Ref<Animator> _title;
    float _timeDelay = 5.5f; // seconds for which the title is shown
};

/// Asks the player for consent to personalized ads, then calls `onHide`.
class IConcentForm {
public:
    virtual ~IConcentForm() = default;
    virtual void Show(std::function<void()> onHide) = 0;
};

/// Runs start-up in stages while a progress bar fills, then loads the first scene. Runs again whenever the saved game is replaced.
class Splash_Controller : public Component {
public:
    void SetPerc(float val);
    FIELDS_OF(Component, _sliderProgressBar, _txtPerc, _txtVersion, _concentForm, _loadScene)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { Start(Run()); }

private:
    Routine Run();
    Routine Percent(float from, float to);
    Routine SignIn();
    /// Tells the player what a corrupt saved game has lost, and offers the copy in their account.
    Routine ReportLosses();
    /// Warns the player that the saved game was used by a newer version, in case they started an old one by mistake.
    Routine WarnOfUnknownContent();
    /// Fills the bar, asks for consent if the player hasn't answered yet, then loads `scene`.
    Routine Leave(Game::Scenes scene);
    void NextStage();
    static void OnGameQuit();

    Ref<Bar> _sliderProgressBar;
    Ref<Text> _txtPerc, _txtVersion;
    Ref<IConcentForm> _concentForm;
    Game::Scenes _loadScene = Game::Scenes::Map;
};

#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"

class Text;

/// The very first scene: the question of consent is settled, then the start-up begins.
class PreSplash_Controller : public Component {
public:
    FIELDS_OF(Component, _title, _timeDelay)

protected:
    void OnFirstFrame() override { Start(Run()); }

private:
    Routine Run();
    Ref<Animator> _title;
    float _timeDelay = 5.5f; // seconds
};

/// Asks once whether adverts may follow the player, then does what was waiting.
class IConcentForm {
public:
    virtual ~IConcentForm() = default;
    virtual void Show(std::function<void()> onHide) = 0;
};

/// Starts the game in stages behind a bar, and chooses the first scene. Runs anew whenever the saved game was replaced.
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
    /// What became of a damaged saved game, and the choice of the one that the player's account keeps.
    Routine TellLosses();
    /// An older game was started again, perhaps by mistake.
    Routine TellOfNewerThings();
    /// Fills the bar, and asks for consent if nobody has.
    Routine Leave(Game::Scenes scene);
    void NextStage();
    static void OnGameQuit();

    Ref<Bar> _sliderProgressBar;
    Ref<Text> _txtPerc, _txtVersion;
    Ref<IConcentForm> _concentForm;
    Game::Scenes _loadScene = Game::Scenes::Map;
};

#pragma once

#include "game/map/consent_form.h"
#include "game/services/follow_us.h"
#include "game/ui/settings_panes.h"

class Text;

/// Lets the player choose a language. All labels change immediately.
class Map_UI_Settings_Language : public Component {
public:
    Event<> OnChangeLanguage;
    void Init();
    void Left() { Move(-1); }
    void Right() { Move(1); }
    FIELDS_OF(Component, Name, Dots)
    METHODS_OF(Component, Left, Right)

private:
    void Move(int step);
    Ref<Text> Name;
    Ref<SceneObject> Dots;
};

/// Resets the game, after a confirmation that appears in place of the button.
class Map_UI_Settings_ResetGame : public Component {
public:
    void SetResetState() { ShowConfirmation(false); }
    void Reset_Press() { ShowConfirmation(true); }
    void No_Press() { ShowConfirmation(false); }
    void Yes_Press();
    FIELDS_OF(Component, ResetBut_Container, Confirm_Window)
    METHODS_OF(Component, Reset_Press, No_Press, Yes_Press)

private:
    void ShowConfirmation(bool isShown);
    Ref<SceneObject> ResetBut_Container, Confirm_Window;
};

/// The settings outside of levels: those of the pause menu, and some that only make sense here.
class Map_UI_Settings : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Settings; }
    Cover Covers() const override { return Cover::Panels; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.button = TopBarParts::Button::Back}; }
    void Show() override;
    void Hide() override;

    void PrivacyPolicy_Press();
    void TermsOfUse_Press();
    void SaveInCloud_Press();
    void LoadSave();
    void Achievements_Press();
    void Leaderbords_Press();
    void FollowUs_Press() { followUs->Show(); }
    void Credits_Press();
    void ConcentForm_Press();

    FIELDS_OF(ScreenPanel, Version_Text, SoundMusic, Languages, Controlls, Quality, ServicesConnect, ResetGame, busy, followUs, concentForm,
              needServices)
    METHODS_OF(ScreenPanel, PrivacyPolicy_Press, TermsOfUse_Press, SaveInCloud_Press, LoadSave, Achievements_Press, Leaderbords_Press, FollowUs_Press,
               Credits_Press, ConcentForm_Press)

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    Routine SaveInCloud();

    Ref<Text> Version_Text;
    Ref<Map_UI_Settings_SoundMusic> SoundMusic;
    Ref<Map_UI_Settings_Language> Languages;
    Ref<Map_UI_Settings_Controlls> Controlls;
    Ref<Map_UI_Settings_Quality> Quality;
    Ref<Toggle> ServicesConnect;
    Ref<Map_UI_Settings_ResetGame> ResetGame;
    Ref<SceneObject> busy;
    Ref<UI_FollowUs> followUs;
    Ref<Map_UI_ConcentForm> concentForm;
    std::vector<Ref<Button>> needServices; ///< disabled while the game services are off
    Ref<IPanel> _windowLoadSave;
    int _activeControlls = 1;
};

/// The credits, scrolling in an endless loop.
class Map_UI_Credits : public Panel, public Screen {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Credits; }
    Cover Covers() const override { return Cover::Scene; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.button = TopBarParts::Button::Back, .leftPanel = true}; }
    void Show() override;
    void Hide() override;
    void Back() override; ///< returns to the settings
    void OnTop() override;
    void OnCovered(Cover cover) override;
    FIELDS_OF(Panel, Speed, _list, _view)

protected:
    void OnDisabled() override;
    void OnFrame() override;

private:
    float Speed = 0.1f;  ///< fraction of the scroll range per second
    float _position = 1; ///< 1 is the top
    float _rest = 0;     ///< seconds until the list starts to scroll
    Ref<Widget> _list, _view;
};

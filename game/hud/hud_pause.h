#pragma once

#include "engine/ui/effects.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/localized_texts.h"
#include "game/ui/panel.h"
#include "game/ui/settings_panes.h"

#include <functional>

struct LevelTally;

/// Shows what the player has found in the level so far, and the time spent there.
class HUD_SetResources : public Component {
public:
    void SetResources(const LevelTally& found);
    FIELDS_OF(Component, _tiles, _time)

private:
    void Add(const std::string& picture, int count);

    IerarchyItems<UIItemCount> _tiles;
    Ref<Text> _time;
};

/// Asks for confirmation before the player leaves a level.
class HUD_Pause_Confirm_Pane : public AnimPanel {
public:
    void SetTexts(const char* title, const char* words) {
        _title->SetKey(title);
        _words->SetKey(words);
    }
    void Show(std::function<void()> onConfirmed);
    void Yes();
    FIELDS_OF(AnimPanel, _title, _words)
    METHODS_OF(AnimPanel, Yes)

private:
    Ref<Label> _title, _words;
    std::function<void()> _onConfirmed;
};

/// Pauses the level, but not an arena match, and offers to resume, restart or leave. The second page has the settings that matter
/// while driving.
class HUD_Pause_v2 : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Pause; }
    void Back() override { BackPress(); }
    void Init(std::function<void()> onResume, std::function<void()> onRetreate, std::function<void()> onRestart);
    void Show() override;
    void Hide() override;
    void ResumePress();
    void RetreatePress();
    void RestartPress();
    void BackPress();
    void SettingsPress();
    void AskToLeave();
    /// Whether leaving quits the game. It does in the tutorial and, until it is won, in the first level: no other level is open yet.
    static bool LeadsOutOfTheGame();

    FIELDS_OF(ScreenPanel, RestartBut, LevelNum, SoundMusic, Controlls, Quality, _main, _settings, LeaveBut, pause_Confirm_Pane, _found, _sign,
              _shade, _goesOn)
    METHODS_OF(ScreenPanel, ResumePress, RestartPress, BackPress, SettingsPress, AskToLeave)

private:
    void ShowPage(bool settings);

    Ref<SceneObject> RestartBut, LeaveBut, _main, _settings;
    Ref<Text> LevelNum;
    Ref<Map_UI_Settings_SoundMusic> SoundMusic;
    Ref<Map_UI_Settings_Controlls> Controlls;
    Ref<Map_UI_Settings_Quality> Quality;
    Ref<HUD_Pause_Confirm_Pane> pause_Confirm_Pane;
    Ref<HUD_SetResources> _found;
    Ref<Shade> _shade;
    Ref<SceneObject> _goesOn; // says that an arena match isn't paused
    Ref<SceneObject> _sign;   // shown in place of `_found` in an arena match, where nothing is found
    int _activeControlls = 1;
    Fight::Hold _hold;
    std::function<void()> OnResume, OnRetreate, OnRestart;
};

#include "game/ui/settings_panes.h"

#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/progress/profile.h"
#include "game/foundation/abstract_setting.h"
#include "game/foundation/localization.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"

COMPONENT(Map_UI_Settings_SoundMusic)
COMPONENT(Map_UI_Settings_Controlls)
COMPONENT(Map_UI_Settings_Quality)

void ShowDots(SceneObject& row, int count, int shown) {
    Transform& dots = row.GetTransform();
    while (dots.ChildCount() < count) Templates::Copy(dots.Child(0).Object(), &dots);
    for (int i = 0; i < dots.ChildCount(); ++i) {
        dots.Child(i).Object().SetActive(i < count);
        dots.Child(i).Object().Get<Widget>()->opacity = i == shown ? 1 : 0.35f;
    }
}

void Map_UI_Settings_SoundMusic::Init() {
    const auto& settings = Progress::settings();
    Music_Slider->SetValue(settings.musicVolume);
    Sound_Slider->SetValue(settings.soundVolume);
    Music_But->SetOn(settings.IsMusic, false);
    Sound_But->SetOn(settings.IsSound, false);
}
void Map_UI_Settings_SoundMusic::OnCreated() {
    const auto bind = [this](auto& control, auto Progress::Settings::*value) {
        control.onChanged.Add(*this, [value](auto now) {
            Progress::settings().*value = now;
            Game::OnMusic();
        });
    };
    bind(*Music_Slider, &Progress::Settings::musicVolume);
    bind(*Sound_Slider, &Progress::Settings::soundVolume);
    bind(*Music_But, &Progress::Settings::IsMusic);
    bind(*Sound_But, &Progress::Settings::IsSound);
}

void ReportControls(int before) {
    static constexpr const char* Labels[] = {"qvx3", "default", "joystick"};
    const int type = Progress::settings().TypeControll;
    if (type == before || type < 0 || type > 2) return;
    AnalyticsManager::LogEvent("controls", "controls", Labels[type]);
    AnalyticsManager::LogEventFA("controls", "controls", Labels[type]);
}

void Map_UI_Settings_Controlls::Init() { Move(0); }
void Map_UI_Settings_Controlls::Move(int step) {
    static constexpr const char* Names[] = {"CONTROLS_SPLIT", "CONTROLS_DEFAULT", "CONTROLS_JOYSTICK"};
    int& type = Progress::settings().TypeControll;
    type = ((type + step) % 3 + 3) % 3;
    if (step != 0) Progress::tutorial().IsViewedControlTypes = true; // the player has chosen the controls, so no level has to ask for them
    Name->SetText(Localizator::ByKey(Names[type]));
    for (int i = 0; i < int(Panels.size()); ++i) Panels[size_t(i)]->SetActive(i == type);
    ShowDots(*Dots, int(Panels.size()), type);
}

void Map_UI_Settings_Quality::Init() {
    const auto& settings = Progress::settings();
    for (int i = 0; i < int(Levels.size()); ++i) Levels[size_t(i)]->style = i == settings.LevelQuality ? "selected" : "plain";
    Shadow_But->SetOn(settings.ShadowOn, false);
    Outline_But->SetOn(settings.OutlineOn, false);
}
void Map_UI_Settings_Quality::Choose(int level) {
    Progress::settings().LevelQuality = level;
    if (Game::GetIsLevel(Game::currentGameScene)) Game::SetUrpScale(level, false);
    else Game::SetMenuScale();
    Init();
}
void Map_UI_Settings_Quality::OnCreated() {
    const auto bind = [this](Toggle& toggle, bool Progress::Settings::*value) {
        toggle.onChanged.Add(*this, [value](bool on) {
            Progress::settings().*value = on;
            Game::SetShadowsAndOutlines();
            for (auto* setting : Scenes::FindAll<AbstractSetting>(Scenes::Which::All)) setting->ReInit();
        });
    };
    bind(*Shadow_But, &Progress::Settings::ShadowOn);
    bind(*Outline_But, &Progress::Settings::OutlineOn);
}

#include "game/hud/hud_controller.h"

#include "engine/scene/scenes.h"
#include "game/data/progress/profile.h"
#include "game/services/analytics_manager.h"

COMPONENT(HUD_Controller)

void HUD_Controller::Init(Car_Player& player, std::function<void()> onPause) {
    _onPause = std::move(onPause);
    ProgressBarForLevels->Init();
    ReInitControlls(player);
}
void HUD_Controller::ReInitControlls(Car_Player& player) {
    for (const auto& set : {Controlls, ControllsQVX3, ControllsJoystick}) {
        set->OnControll(false);
        set->Object().SetActive(false);
    }
    Joistick->Object().SetActive(false);
    const int type = Progress::settings().TypeControll;
    if (type < 0 || type > 2) return;
    _current = type == 2 ? ControllsJoystick : type == 1 ? Controlls : ControllsQVX3;
    _current->Object().SetActive(true);
    _current->Init(player);
    _current->OnControll(true);
    if (type == 2) {
        Joistick->Object().SetActive(true);
        Joistick->SetEnabled(true);
        Joistick->Init(*_current, player);
    }
    _keys->Init(*_current, player);
    _pointing->Init(*_current, player);
    _onChengedControlls(_current.Get());
}
void HUD_Controller::ChengTurbo(float current) {
    if (_current) _current->ChengTurbo(current);
}
void HUD_Controller::ChengBombCounter(int count) {
    if (_current) _current->ChengBomb(count);
}
void HUD_Controller::PausePress() {
    if (_onPause) _onPause();
}
void HUD_Controller::InitTutorial() {
    SceneObject* made = Templates::Make("tutorial_HUD", &GetTransform());
    if (!made) return;
    made->GetTransform().SetSiblingIndex(0); // draws the tutorial's highlights behind the touch buttons and their key hints
    Tutorial_Controller = made->Get<HUD_Tutorial>();
}
void HUD_Controller::DisableJoysticControll() { Joistick->SetEnabled(false); }

void HUD_Controller::SetTutorialCinematicLines(bool activeState, std::function<void()> onSkip, const std::string& strNameCinema) {
    if (!activeState) return CinematicLines->Hide();
    Hide();
    Missions->HideAllMissions();
    if (!onSkip) return CinematicLines->Show({});
    CinematicLines->Show([onSkip = std::move(onSkip), strNameCinema] {
        if (!strNameCinema.empty()) AnalyticsManager::LogEvent("cinematics", "skip_new", strNameCinema);
        onSkip();
    });
}

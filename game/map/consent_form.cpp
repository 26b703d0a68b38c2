#include "game/map/consent_form.h"

#include "engine/core/log.h"
#include "engine/store/preferences.h"
#include "game/data/progress/profile.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"

COMPONENT(Map_UI_ConcentForm)

void Map_UI_ConcentForm::OnCreated() {
    Yes_But->onClick.Add(*this, [this] { Answer(true); });
    No_But->onClick.Add(*this, [this] { Answer(false); });
}

void Map_UI_ConcentForm::Show(std::function<void()> onPress) {
    if (IsShowed()) return;
    _onPress = std::move(onPress);
    ScreenPanel::Show();
}

void Map_UI_ConcentForm::Hide() {
    if (!IsShowed()) return;
    if (const auto onPress = std::exchange(_onPress, {})) onPress();
    ScreenPanel::Hide();
}

void Map_UI_ConcentForm::Back() {
    if (!_onPress) Hide();
}

void Map_UI_ConcentForm::Answer(bool yes) {
    Progress::settings().GDPRads = yes ? '1' : '0';
    const std::string answer = yes ? "yes" : "no";
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::gdpr, AnalyticsManager::EventAction::gdpr, answer);
    AnalyticsManager::LogEventFA("gdpr", "gdpr", answer);
    if (!std::exchange(Progress::settings().ShowGDPRads, true)) Preferences::SetInt("showGDPRads", 1);
    LabCaveWrapper::PassConsentOn();
    Hide();
}

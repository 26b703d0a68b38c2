#include "game/cinematics/tutorial_cinematics.h"

#include "engine/scene/scenes.h"
#include "game/data/progress/game_section.h"
#include "game/services/analytics_manager.h"

COMPONENT(Tutorial_CoconCinematic)

using Category = AnalyticsManager::EventCategoty;
using Action = AnalyticsManager::EventAction;

namespace {
/// A step of the story, told to both services the first time.
void LogStep(const std::string& name) {
    AnalyticsManager::TryLogEventIfUnique(Category::tutorial_flow_new, Action::tutorial_flow_new, name);
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_" + name);
}
}

// The cocoon

void Tutorial_CoconCinematic::Play(std::function<void()> onCinematicEnd) {
    LogStep("06_cinematc_cocoon_start");
    _light = Scenes::FindFirst<Atmosphere>();
    if (_light) _startStrange = std::exchange(_light->GetPlace().shadowStrength, 0.5f);
    LevelCinematic::Play(std::move(onCinematicEnd));
}

void Tutorial_CoconCinematic::Skip() {
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_cinematic_cocoon_skip");
    OnCinematicEnd();
}

void Tutorial_CoconCinematic::OnCinematicEnd() {
    if (IsEndCinematic()) return;
    if (_light) _light->GetPlace().shadowStrength = _startStrange;
    Progress::game().Tutorial_Cocoon_Cinematic_Compleate = true;
    LogStep("07_cinematic_cocoon_finish");
    LevelCinematic::OnCinematicEnd();
}

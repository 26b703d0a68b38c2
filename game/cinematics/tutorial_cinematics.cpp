#include "game/cinematics/tutorial_cinematics.h"

#include "engine/scene/scenes.h"
#include "game/contracts/game_states.h"
#include "game/data/progress/game_section.h"
#include "game/services/story_steps.h"
#include "game/shell/game.h"

COMPONENT(Tutorial_CoconCinematic)
COMPONENT(InvasionCinematic)
COMPONENT(Tutorial_PlayersUFO_Cinematic)

bool Tutorial_CoconCinematic::HasBeenSeen() const { return Progress::game().Tutorial_Cocoon_Cinematic_Compleate; }
void Tutorial_CoconCinematic::Play(std::function<void()> onCinematicEnd) {
    LogStoryStep("06_cinematc_cocoon_start");
    const Ref<Atmosphere> light = Scenes::FindFirst<Atmosphere>();
    const float shadows = light ? std::exchange(light->GetPlace().shadowStrength, 0.5f) : 1;
    LevelCinematic::Play([=, onCinematicEnd = std::move(onCinematicEnd)] {
        if (light) light->GetPlace().shadowStrength = shadows;
        Progress::game().Tutorial_Cocoon_Cinematic_Compleate = true;
        LogStoryStep("07_cinematic_cocoon_finish");
        onCinematicEnd();
    });
}
void Tutorial_CoconCinematic::Skip() {
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_cinematic_cocoon_skip");
    LevelCinematic::Skip();
}

void InvasionCinematic::Play(std::function<void()> onCinematicEnd) {
    LogStoryStep("03_cinematic_invasion_start");
    LevelCinematic::Play([onCinematicEnd = std::move(onCinematicEnd)] {
        LogStoryStep("04_cinematic_invasion_finish");
        onCinematicEnd();
    });
}
void InvasionCinematic::Skip() {
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_cinematic_invasion_skip");
    LevelCinematic::Skip();
}

void Tutorial_PlayersUFO_Cinematic::OnFirstFrame() {
    Progress::game().Tutorial_Players_CinematicShowed = true;
    LogStoryStep("12_cinematic_kidnapping_start");
    _letterbox->Show([this] { Skip(); });
    _scene->Init([this] { EndAnimation(); });
}
void Tutorial_PlayersUFO_Cinematic::Skip() {
    AnalyticsManager::LogEvent("cinematics", "skip_new", "cinematic_kidnapping_skip");
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_cinematic_kidnapping_skip");
    FallSilent(_scene->Object());
    _scene->OnCinematicEnd();
}
void Tutorial_PlayersUFO_Cinematic::EndAnimation() {
    LogStoryStep("13_cinematic_kidnapping_finish");
    Game::LoadScene(Game::Scenes::Map);
}

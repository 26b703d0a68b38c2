#include "game/shell/known_lessons.h"

#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"

void TakeLessonsAsLearned() {
    auto& game = Progress::game();
    game.Tutorial_StartLevel_Compleate = game.Tutorial_Cocoon_Cinematic_Compleate = game.Tutorial_Players_CinematicShowed = true;
    Progress::tutorial().IsViewedControlTypes = true;
}

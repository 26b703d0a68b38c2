#include "engine/app/app.h"
#include "game/data/progress/levels.h"
#include "game/shell/game.h"
#include "game/shell/known_lessons.h"

// A level that is asked for by its name ("1_4") comes with its rules and its screen, without the way there.
static const bool opens = (App::Opener() = [](const std::string& name) {
    int pack = 0, level = 0;
    if (std::sscanf(name.c_str(), "%d_%d", &pack, &level) != 2 || !Scenes::Exists(name)) return false;
    TakeLessonsAsLearned();
    Progress::levels().LastLoad_Pack = pack;
    Progress::levels().LastLoad_Level = level;
    Game::currentGameScene = Game::Scenes::Level;
    Game::OnStateChange(Game::GameState::Level);
    Scenes::Load(name);
    for (const char* part : {"HUD_v1", "Level_System"}) Scenes::Load(part, LoadMode::OnTop);
    return true;
}, true);

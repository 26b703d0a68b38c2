#include "engine/app/app.h"
#include "engine/core/log.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/cinematics.h"
#include "game/contracts/game_states.h"
#include "game/data/config/level_name.h"
#include "game/data/config/recurring.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/services/addressables_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

#include <algorithm>

namespace {
/// Marks the story so far as seen, for a level that is opened by name.
void TakeStoryAsSeen() {
    auto& game = Progress::game();
    game.Tutorial_StartLevel_Compleate = game.Tutorial_Cocoon_Cinematic_Compleate = true;
    game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = true;
    Progress::tutorial().IsViewedControlTypes = true;
}
void Open(const std::string& name) {
    Scenes::Load(name);
    for (const char* part : {"HUD_v1", Game::IsArena() ? "Arena_Level_System" : "Level_System"}) Scenes::Load(part, LoadMode::Additive);
}
Routine BeginFilm() {
    co_await NextFrame();
    if (auto* film = Scenes::FindFirst<IReplay>()) film->Init([] {}); // does nothing at the end, so that the last frame stays on screen
}
/// Loads a cut scene and plays it.
void PlayFilm(const std::string& name) {
    Scenes::Load(name);
    GameFuncs::Instance().Start(BeginFilm());
}

using Opening = void (*)(const std::string& name);
Routine Fetch(std::string name, AddressablesWrapper::Groups groups, Opening open) {
    const auto transfer = Content::Download(std::move(groups));
    while (!transfer->isDone) co_await NextFrame();
    if (Scenes::Exists(name)) open(name);
    else Log::Error("The place of {} can't be fetched", name);
}
/// Calls `open` when the scene exists, after a download if necessary.
void OpenWith(const std::string& name, const AddressablesWrapper::Groups& groups, Opening open) {
    if (Scenes::Exists(name)) open(name);
    else Content::Start([=](const std::string&) { GameFuncs::Instance().Start(Fetch(name, groups, open)); });
}
}

// Opens a scene by its name from the command line. A level ("1_4") starts with its rules and HUD, as if chosen in the menus; a cut
// scene starts to play.
static bool OpenByName(const std::string& name) {
    if (name == Game::GetSceneName(Game::Scenes::ArenaLobby)) { // the lobby needs a league
        Game::InitCars();
        Progress::Game::ModifyProgressByConfigs();
        RestartBackgroundHandlers();
        return false;
    }
    const auto* cinema = CinemaConfig::Find(); // if the table is missing, the first scene reports it
    if (cinema && std::ranges::count(cinema->cinematics, name, &CinemaConfig::Cinematic::sceneName) > 0) {
        OpenWith(name, AddressablesWrapper::GetAllGroupsName(), PlayFilm);
        return true;
    }
    const auto level = LevelName::Parse(name);
    const auto* row = level ? LevelsConfig::Instance().GetLevelInfo(level->first, level->second) : nullptr;
    if (!row) return false;
    Game::Instance(); // creates the object that handles the back key
    Game::InitLevels();
    Game::InitCars();
    TakeStoryAsSeen();
    Progress::Game::ModifyProgressByConfigs();
    Progress::levels().LastLoad_Pack = level->first;
    Progress::levels().LastLoad_Level = level->second;
    Game::SetUrpScale(Progress::settings().LevelQuality, false);
    Game::SetShadowsAndOutlines();
    Game::currentGameScene = row->type == LevelsConfig::LevelClass::Types::Arena ? Game::Scenes::Arena : Game::Scenes::Level;
    Game::OnStateChange(Game::GameState::Level);
    if (Game::IsArena()) { // a match needs a league
        Progress::arena().isAlreadyOpenArena = true;
        RestartBackgroundHandlers();
    }
    OpenWith(name, AddressablesWrapper::GetDownloadGroupsFromPack(level->first), Open);
    return true;
}
static const bool opens = bool(App::SceneOpener() = OpenByName);

#include "engine/app/app.h"
#include "engine/core/log.h"
#include "game/contracts/background.h"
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
/// Whoever asks for a level by its name has what comes before it behind him.
void TakeStoryAsSeen() {
    auto& game = Progress::game();
    game.Tutorial_StartLevel_Compleate = game.Tutorial_Cocoon_Cinematic_Compleate = true;
    game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = true;
    Progress::tutorial().IsViewedControlTypes = true;
}
void Open(const std::string& name) {
    Scenes::Load(name);
    for (const char* part : {"HUD_v1", Game::IsArena() ? "Arena_Level_System" : "Level_System"}) Scenes::Load(part, LoadMode::OnTop);
}
Routine BeginFilm() {
    co_await NextFrame();
    if (auto* film = Scenes::FindFirst<IReplay>()) film->Init([] {}); // its last picture stays
}
/// On the map it is the cinema that starts a film.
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
/// Once its place is there.
void OpenWith(const std::string& name, const AddressablesWrapper::Groups& groups, Opening open) {
    if (Scenes::Exists(name)) open(name);
    else Content::Start([=](const std::string&) { GameFuncs::Instance().Start(Fetch(name, groups, open)); });
}
}

// A level that is asked for by its name ("1_4") comes with its rules and its screen, without the way there. A film begins.
static bool OpenByName(const std::string& name) {
    if (name == Game::GetSceneName(Game::Scenes::ArenaLobby)) { // it has no league without them
        Game::InitCars();
        Progress::Game::ModifyProgressByConfigs();
        RestartBackgroundHandlers();
        return false;
    }
    const auto* cinema = CinemaConfig::Find(); // the first scene tells when it is missing
    if (cinema && std::ranges::count(cinema->cinematics, name, &CinemaConfig::Cinematic::sceneName) > 0) {
        OpenWith(name, AddressablesWrapper::GetAllGroupsName(), PlayFilm);
        return true;
    }
    const auto level = LevelName::Parse(name);
    const auto* row = level ? LevelsConfig::Instance().GetLevelInfo(level->first, level->second) : nullptr;
    if (!row) return false;
    Game::Instance(); // hears the back key
    Game::InitLevels();
    Game::InitCars();
    TakeStoryAsSeen();
    Progress::Game::ModifyProgressByConfigs();
    Progress::levels().LastLoad_Pack = level->first;
    Progress::levels().LastLoad_Level = level->second;
    Game::SetUrpScale(Progress::settings().LevelQuality, false);
    Game::SetOutlines();
    Game::currentGameScene = row->type == LevelsConfig::LevelClass::Types::Arena ? Game::Scenes::Arena : Game::Scenes::Level;
    Game::OnStateChange(Game::GameState::Level);
    if (Game::IsArena()) { // there is no match without a league
        Progress::arena().isAlreadyOpenArena = true;
        RestartBackgroundHandlers();
    }
    OpenWith(name, AddressablesWrapper::GetDownloadGroupsFromPack(level->first), Open);
    return true;
}
static const bool opens = bool(App::Opener() = OpenByName);

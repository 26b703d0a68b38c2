#include "engine/core/log.h"
#include "engine/device/tracking.h"
#include "engine/scene/frame.h"
#include "game/contracts/game_states.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/leagues.h"
#include "game/data/config/level_name.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/shell/scene_jaws.h"
#include "game/shell/scene_parameters.h"

#include <array>

Event<>& Game::onSceneLoad() {
    static Event<> event;
    return event;
}

bool Game::GetIsArena(Scenes scene) { return scene == Scenes::Arena || scene == Scenes::Arena2; }
bool Game::GetIsLevel(Scenes scene) { return scene == Scenes::Level || scene == Scenes::LevelTutorial || GetIsArena(scene); }
std::string Game::GetSceneName(Scenes scene) {
    switch (scene) {
    case Scenes::Lobby: return "Lobby";
    case Scenes::Level_Test: return "Level_TEST";
    case Scenes::Garage: return "garage_v6";
    case Scenes::Map: return "map_v3";
    case Scenes::TestRoom: return "testRoom_v2";
    case Scenes::gator_ufo: return "gator_ufo_cinematic";
    case Scenes::LaunchPad: return "launchPad_v1";
    case Scenes::LevelTutorial: return "0_0";
    case Scenes::Splash: return "Splash";
    case Scenes::Library: return "library";
    case Scenes::ExitScene: return "ExitScene";
    case Scenes::ArenaPlayerLoot: return "arena_playerLoot";
    case Scenes::ArenaLobby: return "arenaLobby_scene";
    case Scenes::Arena: {
        const auto* league = LeaguesConfig::Instance().TryGetById(Progress::arena().currentLeagueId);
        return league ? league->levelName : "";
    }
    default: return "";
    }
}

std::string Game::GetLocation() {
    if (CurrentState() == GameState::PremiumShop) return "prem_shop";
    switch (currentGameScene) {
    case Scenes::Level_Test:
    case Scenes::Level:
    case Scenes::LevelTutorial: return "level";
    case Scenes::Garage: return "garage";
    case Scenes::Map: return "map";
    default: return "undefined";
    }
}

void Game::Enter(Scenes scene) {
    _prevScene = currentGameScene;
    currentGameScene = scene;
}

bool Game::CanPreload(const std::string& name) { return !_isPreloading && EnsureSceneExists(name); }
bool Game::EnsureSceneExists(const std::string& name) {
    if (::Scenes::Exists(name)) return true;
    // Never leave the player stuck: a scene that doesn't exist leads to the map.
    Log::Error("{} scene doesn't exists!", name);
    if (const std::string map = GetSceneName(Scenes::Map); name != map && !::Scenes::Find(map)) LoadScene(Scenes::Map);
    return false;
}

void Game::LoadLevel(int pack, int level, Scenes sceneType) {
    const std::string name = LevelName::Of(pack, level);
    if (!CanPreload(name)) return;
    GameFuncs::Instance().StopAllActions();
    Progress::levels().LastLoad_Pack = pack;
    Progress::levels().LastLoad_Level = level;
    currentGameScene = sceneType;
    SceneParameters::Instance().openAfterLoadScene_Map = OpenAfterLoadMap::None; // set by an earlier win; this time the player may lose
    Instance().Start(Instance().Preload(name, sceneType));
}

void Game::LoadMapOrCutScene() {
    Scenes scene;
    LoadScene(TryGetSceneNeedLoad(scene) ? scene : Scenes::Map);
}

void Game::LoadScene(Scenes scene) {
    const std::string name = GetSceneName(scene);
    if (scene == Scenes::Arena2) {
        LoadLevel(1, 999, Scenes::Arena);
    } else if (scene == Scenes::Arena) {
        if (const auto level = LevelName::Parse(name)) LoadLevel(level->first, level->second, Scenes::Arena);
        else Log::Error("The league's level \"{}\" can't be loaded", name);
    } else if (CanPreload(name)) {
        GameFuncs::Instance().StopAllActions();
        Enter(scene);
        Instance().Start(Instance().Preload(name, scene));
    }
}
void Game::OpenGarage(OpenAfterLoadGarage opens, int carId) {
    auto& parameters = SceneParameters::Instance();
    parameters.openAfterLoadScene_Garage = opens;
    parameters.selectCarAfterLoadGarage = carId;
    parameters.isPresentsCar = false; // the garage needn't present a new car: the player has seen it, or wants something else
    LoadScene(Scenes::Garage);
}
void Game::OpenMap(OpenAfterLoadMap opens, int pack, int level) {
    auto& parameters = SceneParameters::Instance();
    parameters.openAfterLoadScene_Map = opens;
    parameters.openAfterLoadScene_Map_Pack = pack;
    parameters.openAfterLoadScene_Map_Level = level;
    LoadScene(Scenes::Map);
}

void Game::LoadSceneAtOnce(Scenes scene, LoadMode mode) {
    const std::string name = GetSceneName(scene);
    if (!EnsureSceneExists(name)) return;
    Enter(scene);
    if (mode == LoadMode::Single) Replace(name);
    else Load(name, mode);
}
std::shared_ptr<SceneLoad> Game::LoadSceneAsync(const std::string& nextScene, Scenes scene) {
    currentGameScene = scene;
    OnStateChange(GetIsLevel(scene) ? GameState::Level : GameState::None);
    return Load(nextScene, LoadMode::Single);
}
void Game::Replace(const std::string& name) {
    OnStateChange(GameState::None);
    SetMenuScale();
    Load(name, LoadMode::Single);
}
std::shared_ptr<SceneLoad> Game::Load(const std::string& name, LoadMode mode) {
    GameFuncs::Instance().StopAllActions();
    SceneJaws::Watch();
    Telemetry::Begin("load " + name);
    return ::Scenes::LoadAsync(name, mode);
}

Routine Game::Preload(std::string name, Scenes scene) {
    struct Busy { // its destructor also runs when the routine is stopped
        Busy() { _isPreloading = true; }
        ~Busy() {
            _isPreloading = false;
            SceneJaws::Open();
        }
    } busy;
    const float wait = GameConstants::Instance().TimeShowPreloader;
    loadingScene = scene;
    onSceneLoad()();
    // If another scene is loaded in the meantime, for example to quit or restart, this routine gives up.
    const Ref<::Scene> old = &::Scenes::Active();
    Fight::Hold jaws({.timeScale = 0}); // nothing may be won or lost while the jaws hide the screen
    SceneJaws::Close();
    co_await Until([&] { return !old || SceneJaws::AreShut(); });
    if (!old) co_return;
    const auto opening = LoadSceneAsync("Preloader", scene);
    co_await Until([&] { return opening->IsDone(); });
    jaws.Release(); // not before the old scene is destroyed: its sounds would resume for a moment
    const Ref<::Scene> screen = ::Scenes::Find("Preloader");
    if (GetIsLevel(scene)) co_await Seconds(wait);
    else co_await Start(CloseAfter(wait));
    co_await NextFrame();
    if (!screen) co_return;
    if (!GetIsLevel(scene)) {
        Replace(name);
        co_await NextFrame();
        co_return;
    }
    SetUrpScale(Progress::settings().LevelQuality, true);
    OnStateChange(GameState::Level);
    const std::array parts = {name, std::string("HUD_v1"), std::string(GetIsArena(scene) ? "Arena_Level_System" : "Level_System")};
    for (const std::string& part : parts) {
        const auto loading = Load(part, LoadMode::Additive);
        co_await Until([&] { return loading->IsDone(); });
        if (!screen) co_return;
        if (loading->HasFailed()) { // a level needs all of its scenes
            LoadSceneAtOnce(Scenes::Map);
            co_return;
        }
        if (&part == &parts.front()) ::Scenes::SetActive(*::Scenes::Find(name));
    }
    co_await Start(CloseAfter(wait / 2));
    ::Scenes::Unload("Preloader");
    co_await Until([] { return !::Scenes::Find("Preloader"); });
}

Routine Game::CloseAfter(float seconds) {
    const float closing = std::min(seconds, SceneJaws::CloseTime);
    co_await Seconds(seconds - closing);
    if (!::Scenes::Find("Preloader")) co_return;
    SceneJaws::Close();
    co_await Seconds(closing);
}

namespace LoadScenesLogger {
namespace {
std::map<Game::Scenes, int>& Logs() {
    static std::map<Game::Scenes, int> logs;
    return logs;
}
}
void Log(Game::Scenes scene) { ++Logs()[scene]; }
int Count(Game::Scenes scene) { return Logs()[scene]; }
}

static const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] {
    Game::currentGameScene = Game::loadingScene = Game::Scenes::none;
    SceneParameters::Instance() = {};
    LoadScenesLogger::Logs().clear();
});

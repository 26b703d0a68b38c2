#include "game/debug/lobby.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/data/config/level_name.h"
#include "game/data/config/levels.h"
#include "game/data/progress/profile.h"
#include "game/debug/game_cheats.h"
#include "game/services/addressables_wrapper.h"
#include "game/shell/game.h"

COMPONENT(Lobby_Controller)
COMPONENT(Level_Item)

namespace {
/// Starts a level as the map does, but downloads missing content without asking.
void StartLevel(int pack, int level) {
    const auto load = [pack, level](bool) { Game::LoadLevel(pack, level, Game::Scenes::Level); };
    auto& content = AddressablesWrapper::Instance();
    if (Scenes::Exists(LevelName::Of(pack, level))) load(true);
    else content.Start(content.DownloadAsset(AddressablesWrapper::GetDownloadGroupsFromPack(pack), {}, load, {}));
}
}

void Lobby_Controller::OnFirstFrame() {
    GameCheats::Wire();
    Game::Instance().countPressedOnBeetlee = 10; // unlocks the developer tools, like ten taps on the toy car in the garage
    Version->SetText("Version: " + Game::Version);
    if (!_levelButton) return;
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels) {
            if (level.type != LevelsConfig::LevelClass::Types::Level) continue;
            SceneObject& button = Templates::Copy(*_levelButton, _levelButton->GetTransform().Parent());
            auto& item = *button.Get<Level_Item>();
            item.Pack = pack.Pack;
            item.Level = level.Level;
            button.SetActive(true);
        }
}
void Lobby_Controller::LevelPress(const std::string& scene) {
    if (const auto level = LevelName::Parse(scene)) StartLevel(level->first, level->second);
    else Log::Error("{} is no level", scene);
}
void Lobby_Controller::ScenePress(const std::string& scene) { Scenes::Load(scene); }
void Lobby_Controller::GUI(int num) { Progress::settings().TypeControll = num; }
void Lobby_Controller::Panel(int num) {
    for (int i = 0; i < int(Panels.size()); ++i) Panels[size_t(i)]->SetActive(i == num - 1);
}
void Lobby_Controller::SetTurbo(int num) {
    Game::Instance().CurrentTurbo = num;
    Log::Info("{}", num);
}
void Lobby_Controller::SetCar(int num) { Game::Instance().CurrentCar = num; }
void Lobby_Controller::SetCamEffect(int num) { Game::Instance().CurrentCamEffect = num; }

void Level_Item::OnFirstFrame() {
    if (Pack != 0 && Level != 0) LevelText->SetText(LevelName::Of(Pack, Level));
}
void Level_Item::PressButton() { StartLevel(Pack, Level); }
void Level_Item::LoadSceneByName(const std::string& name) {
    if (!name.empty()) Scenes::Load(name);
}

#include "game/shell/preloader.h"

#include "engine/core/random.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/cars.h"
#include "game/data/config/leagues.h"
#include "game/data/config/levels.h"
#include "game/data/config/missions.h"
#include "game/data/level_title.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(Preloader)

void Preloader::Init(Game::Scenes scene) {
    using Scene = Game::Scenes;
    using State = Game::GameState;
    LocationText->Object().SetActive(false);
    std::string tip;
    const auto show = [this](State state, const char* title) {
        Pictures::Show(*Ico, MissionsConfig::Instance().GetIco_Preloader(state));
        LevelText->SetText(Localizator::ByKey(title));
    };
    switch (scene) {
    case Scene::Garage: show(State::Garage, "GARAGE"); break;
    case Scene::Level: tip = ShowLevel(); break;
    case Scene::gator_ufo: show(State::Map, "LOCATION 1"); break;
    case Scene::LaunchPad: show(State::LaunchPad, "LAUNCHPAD"); break;
    case Scene::LevelTutorial: show(State::Map, "TUTORIAL"); break;
    case Scene::Library: show(State::Library, "LIBRARY"); break;
    case Scene::ArenaLobby:
    case Scene::Arena:
        show(State::ArenaLobby, "ARENA");
        Pictures::Show(*BackGround, LeaguesConfig::Instance().GetRandomPreloaderBackground());
        Pictures::Show(*CarImg, CarsData::Instance().GetCarPreloaderIcoById(Progress::game().CurrentCarId));
        _tip.clear();
        TipText->SetText("");
        return;
    default: show(State::Map, "MAP"); break;
    }
    ChooseScreen(tip);
}

std::string Preloader::ShowLevel() {
    const int pack = Progress::levels().LastLoad_Pack, number = Progress::levels().LastLoad_Level;
    auto& config = LevelsConfig::Instance();
    const auto* level = config.GetLevelInfo(pack, number);
    if (!level) return "";
    const auto& mission = level->LevelMission;
    Pictures::Show(*Ico, MissionsConfig::Instance().GetIco(mission.MissionType, mission.BossType));
    if (Ico->IsModel()) Ico->color = Color::Hex(0xFFFFFF); // a boss keeps its own colors
    LevelText->SetText(LevelTitle(pack, number));
    if (pack == 0 && number == 0) return "";
    LocationText->SetText(Localizator::ByKey(config.GetPack(pack)->Name));
    LocationText->Object().SetActive(true);
    return level->IsBossLevel() ? "TIP_" + EnumName(mission.BossType) : "";
}

void Preloader::ChooseScreen(const std::string& tip) {
    auto screens = PreloaderConfig::Instance().GetSpecPreloaders();
    for (const std::string& picture : LevelsConfig::Instance().GetListBackGroundSpriteByPack(Progress::levels().LastLoad_Pack))
        screens.push_back({{}, "", picture, true, 50}); // gets a tip once it is chosen
    float total = 0, passed = 0;
    for (const auto& screen : screens) total += screen.percentShow;
    const float drawn = Random::Range(0.0f, total);
    for (const auto& screen : screens) {
        passed += screen.percentShow;
        if (passed < drawn) continue;
        ConfItem = screen;
        break;
    }
    if (!tip.empty()) ConfItem.localization = Localizator::ByKey(tip);
    else if (ConfItem.localization.empty()) ConfItem.localization = Localizator::ByKey(TipsConfig::Instance().GetRandomTipsKey());
    Pictures::Show(*BackGround, ConfItem.spr);
    _tip = ConfItem.localization;
    TipText->SetText(Tip());
    CarImg->Object().SetActive(ConfItem.needCar);
    if (ConfItem.needCar) Pictures::Show(*CarImg, CarsData::Instance().GetRandomCarPreloaderIco());
}

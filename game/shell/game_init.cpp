#include "engine/core/log.h"
#include "engine/input/input.h"
#include "game/contracts/outside.h"
#include "game/data/config/config.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"

void Game::Init(const std::string& version) {
    if (const auto missing = Configs::LoadAll(); !missing.empty()) {
        // Without its tables the game would take the player's things for rubbish.
        std::string names;
        for (const std::string& name : missing) names += " " + name;
        throw MissingConfig("The game can't start without its tables:" + names);
    }
    InitLevels();
    InitCars();
    static_cast<SceneErrands&>(Instance()) = {}; // which runs the clock from now on
    Version = version;
    if (!isInited) Outside::Get().onStartServices();
    LabCaveWrapper::PassConsentOn(); // a restored game, with which the start-up runs again, brings its own answer
    Progress::Game::ModifyProgressByConfigs();
    CheckValidBuyedCar_Bug();
    CheckValidProgress_CarsUpgrades();
    CheckValidProgress_CinematicsCount();
    CheckValidProgressOffers();
    Input::SetMultiTouch(false);
    Outside::Get().onCheckWeek();
    OnMusic();
    SetOutlines();
    for (const auto& record : Progress::game().LocalNotifications)
        Log::Info("{}   {}   {}   {}", record->id, record->idChanel.value_or(""), record->Text.value_or(""), record->Title.value_or(""));
    Outside::Get().cancelNotifications();
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) slot->RenewNotification(); // it tells of boxes whenever they come
    isInited = true;
}

#include "engine/core/log.h"
#include "engine/input/input.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/config.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"

void Game::Init(const std::string& version) {
    if (const auto missing = Configs::LoadAll(); !missing.empty()) {
        // Don't start: without a table, the game would treat the player's items as unknown and remove them.
        std::string names;
        for (const std::string& name : missing) names += " " + name;
        throw MissingConfig("The game can't start without its tables:" + names);
    }
    InitLevels();
    InitCars();
    Instance(); // creates the object that runs the game clock
    SceneParameters::Instance() = {};
    Version = version;
    if (!isInited) ServiceHooks::Get().onStartServices();
    LabCaveWrapper::PassConsentOn(); // the player's answer about personalized ads is part of the saved game, which may have been replaced
    Progress::Game::ModifyProgressByConfigs();
    CheckValidBuyedCar_Bug();
    CheckValidProgress_CarsUpgrades();
    CheckValidProgress_CinematicsCount();
    CheckValidProgressOffers();
    Input::SetMultiTouch(false);
    ServiceHooks::Get().onCheckWeek();
    OnMusic();
    SetShadowsAndOutlines();
    for (const auto& record : Progress::game().LocalNotifications)
        Log::Info("{}   {}   {}   {}", record->id, record->idChanel.value_or(""), record->Text.value_or(""), record->Title.value_or(""));
    ServiceHooks::Get().cancelNotifications();
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots)
        slot->RenewNotification(); // all notifications were just canceled, but those of gift boxes are still needed
    isInited = true;
}

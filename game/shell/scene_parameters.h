#pragma once

#include "game/contracts/enum_forwards.h"

/// Parameters that one scene sets for the next, which reads and then resets them. Start-up resets them all; it also runs when the
/// saved game has been replaced.
struct SceneParameters {
    static SceneParameters& Instance() {
        static SceneParameters parameters;
        return parameters;
    }

    Contracts::Game::OpenAfterLoadGarage openAfterLoadScene_Garage{};
    EquipmentType selectFilerAfterLoadSceneGarage{};
    int selectCarAfterLoadGarage = -1;
    bool isPresentsCar = false;
    Contracts::Game::OpenAfterLoadMap openAfterLoadScene_Map{};
    int openAfterLoadScene_Map_Pack = -1, openAfterLoadScene_Map_Level = -1;
    bool isLevelChosen = false; // the player's car is at a level that the player has chosen on the map, not at the last one played
    bool isShowRocketAfterLevelCinematicWithGator = false;
    EquipmentType TestRoomSelectedGadgetType{};
    int TestRoomSelectedDeviceId = 1, testRoomSelectedEqupmentTier = 1;
};

#pragma once

#include "engine/core/enums.h"

namespace Contracts::Game {
/// The screens and modes of the game. Existing values must never change; unused numbers are free. `Panel` stands for all screens that
/// no code needs to name.
ENUM(GameState, None, Splash, Lobby, Level, Results, Pause, Garage, Map, TestRoom, Credits, Settings, DailyBonus, WeeklyMissions, Cinema, PremiumShop,
     LaunchPad, FollowUs, Cinematics, Unboxing, Cars, SlotsBoxUnlocking = 21, Merge = 28, Briffing = 50, ConcentForm, NoBombsEquiped, Exit = 60,
     CarsSlots = 62, Library, PlayerSettings, UpgradeCarModal = 100, PickingBoxModal, UnlockingBoxModal, ArenaLobby, LeagueEnded, SearchOpponent,
     NoInternet, LeagueInfo, Panel)

ENUM(Scenes, none, Lobby, Level_Test, Garage, Map, TestRoom, Level, gator_ufo, LaunchPad, LevelTutorial, Splash, Library, ExitScene,
     ArenaPlayerLoot = 198, ArenaLobby, Arena, Arena2)

ENUM(OpenAfterLoadGarage, None, Cars = 3, GiftBoxes, Equipments)
ENUM(OpenAfterLoadMap, None, DailyBonus, WeeklyMission, RotateToLevel, RotateToLevelAndShowBrieffing, RotateToLevelAfterWinLevel)
ENUM(GarageState, None, Cars, TuningCar, GiftBoxes, Library, Minigames, Slots, Equipments, Merge, Upgrade, DailyBonus)
}

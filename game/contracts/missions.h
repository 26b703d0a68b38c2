#pragma once

#include "engine/core/enums.h"

namespace Contracts::Missions_Level {
ENUM(Type, none, Ruby, EnemyKilled, CheckPoint, ObjMoveDestroy, DestructObject, CivilKilled, FindKey, ButtonToFinish, HelpFriend, BossKilled,
     FindBox_onLevel, SubMission_GoToHelicopter, FinishInTime)
}
namespace Contracts::TrainDrop_Controller {
ENUM(Type, none, bonus_box_bombs, bonus_box_turbo, bonus_box_armor, bonus_box_rubies, enemy_01_01 = 11, enemy_01_01_minion, Alien_turret_01 = 21,
     trap_acid = 31, trap_exp, giftBox_basic = 41, giftBox_bronze, giftBox_silver, giftBox_golden, silver_key_box = 51, gold_key_box)
}
namespace Contracts::WeeklyMissions_Manager {
ENUM(Type, none, DestroyObstacles, KillEnemies, WinStages, KillCivils, StarsCollect, ResourcesCollect, FlyOnCar, BoxesOpen, Upgrades, BombKills,
     EatsKills, BoostersCollect, FinishLevelOnTime, DoubleKills, NoDamageLevel, DontUseBomb, NoKillLevel, GoldenBox_Open, SilverBox_Open,
     MergeItems = 100)
ENUM(Complexity, none, Easy, Medium, Hard)
ENUM(Reward, none, GoldBox, SilverBox, Car, Gadget, Ram, Turret, Drone, Bomb, UpgradeCar, BasicBox, PlatinumBox, BigBox, RocketBox, BronzeBox)
}

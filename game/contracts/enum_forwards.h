#pragma once

// Forward declarations of enums, for headers that only pass them on. Code that uses a member includes the enum's own header, so that a
// new product, enemy or screen rebuilds only the files that need it.

enum class ResourcesType : int; // items.h
enum class Keys : int;
enum class Cars : int;             // cars.h
enum class CarStats : int;         // game_constants.h
enum class GadgetUnlockType : int; // equipment.h

namespace Contracts {
namespace AbstractEquipment {
enum class EquipmentType : int;
enum class Rarity : int;
}
namespace AbstractReward {
enum class Type : int;
}
namespace GiftBoxesConfig {
enum class GiftBox_Type : int;
}
namespace ResourcesCollectibles_Controller {
enum class Type : int;
}
namespace Missions_Level { // missions.h
enum class Type : int;
}
namespace TrainDrop_Controller {
enum class Type : int;
}
namespace WeeklyMissions_Manager {
enum class Type : int;
enum class Complexity : int;
enum class Reward : int;
}
namespace Purchaser_v2 { // purchases.h
enum class Type : int;
}
namespace Game { // game_states.h
enum class GameState : int;
enum class Scenes : int;
enum class OpenAfterLoadGarage : int;
enum class OpenAfterLoadMap : int;
enum class GarageState : int;
}
}

using EquipmentType = Contracts::AbstractEquipment::EquipmentType;

namespace Pool { // pool_keys.h
enum class BulletType : int;
enum class Enemy : int;
enum class Bomb : int;
enum class Exp : int;
enum class GFXs : int;
enum class Trap : int;
enum class ProjectilesImpacts : int;
enum class Bonus : int;
enum class FlamesOnCar : int;
}

#pragma once

#include "engine/core/enums.h"
#include "game/contracts/enum_forwards.h"

ENUM(ResourcesType, Ruby, Alloy, Chem, Electronic, Energycell)
ENUM(Keys, Golden, Silver, None)

namespace Contracts::AbstractEquipment {
ENUM(EquipmentType, None, Bomb, Drone, Gadget, Turret, Ram)
ENUM(Rarity, Common = 1, Arena, Epic, Legendary)
}
namespace Contracts::AbstractReward {
ENUM(Type, Ruby, Alloy, Chems, Electronics, Energycell, GoldenKeys, SilverKeys, Card_UPG_Car = 20, Ticket, Revive = 30, PremiumAccount = 40, Car = 50,
     Equipment = 60)
}
namespace Contracts::GiftBoxesConfig {
ENUM(GiftBox_Type, Golden, Silver, Resources, none, Basic, Platinum, Big, Video, Cards, Bronze, Rocket, Arena1, Arena2, Arena3, Arena4, Arena5)
}
namespace Contracts::ResourcesCollectibles_Controller {
ENUM(Type, none, Turbo, Alloy, Chems, Electronics, Energycell, GoldKey_Box, SilverKey_Box, Rubies)
}

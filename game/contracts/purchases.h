#pragma once

#include "engine/core/enums.h"

namespace Contracts::Purchaser_v2 {
/// Everything that the shop and its offers sell. Stored by name.
ENUM(Type, none, Rubies1, Rubies2, Rubies3, Rubies4, Rubies5, Energycell, Electronics, Alloy, Chems, Key_Gold, Key_Silver, Card_Gator, Card_Harvester,
     Card_Beetlee, Card_Bus, Card_Bigfoot, Card_Tankominator, Card_Megalodon, Card_Archiver, Card_Berserker, Card_Locomachina, Card_Compactor,
     Car_Megalodon, Car_Compactor, Ram_Dragonbreathe, Turret_Megablaster, Drone_Swarm, Bomb_Blackhole, VIP, Starter_Pack, Mega_Pack, Car_Harvester,
     Extra_Pack, VIP_discount, Starter_Pack_discount, Mega_Pack_discount, Car_Harvester_discount, Extra_Pack_discount, gadgets_pack,
     gadgets_pack_discount, keys_pack, keys_pack_discount, harvester_pack = 100, beetlee_Pack, bus_pack, bigfoot_pack, tankominator_pack,
     megalodon_pack, archiver_pack, berserker_pack, locomachina_pack, compactor_pack, gator_pack, hubert_pack, max_pack, trucktimus_pack, donut_pack,
     harvester_pack_discount = 200, beetlee_pack_discount, bus_pack_discount, bigfoot_pack_discount, tankominator_pack_discount,
     megalodon_pack_discount, archiver_pack_discount, berserker_pack_discount, locomachina_pack_discount, compactor_pack_discount,
     gator_pack_discount, hubert_pack_discount, max_pack_discount, trucktimus_pack_discount, donut_pack_discount, megalodon_carpack = 300,
     compactor_carpack, hubert_carpack, donut_carpack, trucktimus_carpack, max_carpack, harvester_carpack, megalodon_carpack_discount = 400,
     compactor_carpack_discount, road_repair_2_11 = 500, road_repair_2_6, road_repair_1_9, road_repair_2_16, road_repair_1_20, road_repair_3_15,
     Car_Hubert = 1000, Car_Trucktimus, Car_Donut, Car_Max, Tickets = 1200, Card_Hubert = 2000, Card_Max, Card_Trucktimus, Card_Donut)
}

#pragma once

#include "game/data/config/leagues.h"
#include "game/data/player_models.h"

/// An opponent's car and its equipment.
struct PlayerCarData {
    std::shared_ptr<ICarData> CarData;
    EquipmentSlots EquipmentsSlots;
};

/// Generates cars and equipment for a match's opponents from the tables of its league.
namespace ArenaPlayerDataGenerator {
/// Throws when the league has no cars.
PlayerCarData Generate(const LeaguesConfig::Data& league);
/// Unlocks the first `count` slots; 0 unlocks all.
void UnlockSlots(const EquipmentSlots& slots, int count);
/// Puts the item into the first free slot of its kind. False if there is none.
bool TryEquip(const EquipmentSlots& slots, const EquipmentData& item);
}

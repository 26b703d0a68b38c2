#pragma once

#include "game/data/config/leagues.h"
#include "game/data/player_models.h"

/// What an opponent drives, with what on it.
struct PlayerCarData {
    std::shared_ptr<ICarData> CarData;
    EquipmentSlots EquipmentsSlots;
};

/// Cars and items for the opponents of a match, by the tables of its league.
namespace ArenaPlayerDataGenerator {
/// Throws when the league has no cars.
PlayerCarData Generate(const LeaguesConfig::Data& league);
/// Opens the first `count`, but at least one; 0 opens all.
void UnlockSlots(const EquipmentSlots& slots, int count);
/// Into the first open and empty slot of its kind; false when there is none.
bool TryEquip(const EquipmentSlots& slots, const EquipmentData& item);
}

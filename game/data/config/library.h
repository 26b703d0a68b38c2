#pragma once

#include "game/contracts/items.h"
#include "game/data/config/config.h"

/// When an entry of the encyclopaedia opens, and what it pays once.
class ConfigLibrary : public NamedConfig<ConfigLibrary> {
public:
    static constexpr const char* ISNSettingsAssetName = "Config_Library";
    /// Entries are items of a kind, or enemies, which are of none.
    using Kind = EquipmentType;
    static constexpr Kind Enemies = Kind::None;

    struct LibrariItem {
        int id = 0, countForOpen = 1;
        Contracts::AbstractReward::Type typeReward{};
        int countReward = 1;
        FIELDS(id, countForOpen, typeReward, countReward)
    };
    struct ListItems {
        std::vector<LibrariItem> items;
        FIELDS(items)
    };
    const LibrariItem& GetItemFromTypeAndId(Kind type, int id) const;

    LibrariItem usual; ///< for whoever has no row of his own
    ListItems EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG;
    FIELDS(usual, EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG)
};

#pragma once

#include "game/contracts/items.h"
#include "game/data/config/config.h"

/// For each entry of the encyclopedia: when it unlocks, and its one-time reward.
class ConfigLibrary : public NamedConfig<ConfigLibrary> {
public:
    static constexpr const char* ISNSettingsAssetName = "Config_Library";
    /// Entries are equipment of a certain kind, or enemies, which use `Kind::None`.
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

    LibrariItem usual; ///< for entries without a row of their own
    ListItems EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG;
    FIELDS(usual, EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG)
};

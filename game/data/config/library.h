#pragma once

#include "game/data/config/equipment.h"

/// When an entry of the encyclopaedia opens, and what it pays once.
class ConfigLibrary : public NamedConfig<ConfigLibrary> {
public:
    static constexpr const char* ISNSettingsAssetName = "Config_Library";
    using Kind = Contracts::Garage_UI_Library::GarageLibraryVisualizeType;
    CLASS_ENUM(Type, Ruby, Alloy, Chems, Electronics, Energycell, GoldenKeys, SilverKeys)

    struct LibrariItem {
        int id = 0, countForOpen = 1;
        Type typeReward{};
        int countReward = 1;
        FIELDS(id, countForOpen, typeReward, countReward)
    };
    struct ListItems {
        std::vector<LibrariItem> items;
        FIELDS(items)
    };
    LibrariItem* GetItemFromTypeAndId(Kind type, int id);

    ListItems EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG;
    FIELDS(EnemyCFG, GadgetsCFG, BombsCFG, TurretsCFG, RamsCFG, DronesCFG)
};

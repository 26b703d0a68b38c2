#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"

#include <optional>
#include <string>
#include <vector>

/// Road blocks on the world map, and what it takes to clear them.
class BlockLevels : public NamedConfig<BlockLevels> {
public:
    static constexpr const char* ISNSettingsAssetName = "BlockLevels_Config";

    struct BlockLevel {
        struct ResourceToUnlock {
            CLASS_ENUM(ResourceTypeToUnlock, Alloy, Chems, Electronics, Energycell, Ruby, Stars)
            ResourceTypeToUnlock ResourceType{};
            int Count = 0;
            FIELDS(ResourceType, Count)

            /// The resource that has to be paid. Empty for stars, which aren't spent.
            std::optional<ResourcesType> Resource() const;
            bool IsMet() const;
        };
        int ID = 0;
        std::string Description;
        std::vector<ResourceToUnlock> ResourceToUnlocks;
        FIELDS(ID, Description, ResourceToUnlocks)
    };
    BlockLevel* GetBlockLevelByID(int id);
    bool GetCanByuBlockById(int id);

    std::vector<BlockLevel> LevelsBlockers;
    FIELDS(LevelsBlockers)
};

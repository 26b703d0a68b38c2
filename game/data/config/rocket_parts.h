#pragma once

#include "game/data/config/config.h"

#include <string>
#include <vector>

class RocketPartsConfig : public NamedConfig<RocketPartsConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "RocketParts_Config";

    struct Part {
        int ID = 0;
        std::string PathPart, Ico;
        FIELDS(ID, PathPart, Ico)
    };
    Part* GetPart(int id);

    std::vector<Part> Parts;
    FIELDS(Parts)
};

#pragma once

#include "game/data/config/config.h"

#include <string>
#include <vector>

class MusicsConfig : public AbstractConfig<MusicsConfig> {
public:
    struct Data {
        std::string refSound;
        FIELDS(refSound)
    };
    const std::vector<Data>& Datas() const { return _datas; }
    std::vector<Data> _datas;
    FIELDS(_datas)
};

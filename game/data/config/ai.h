#pragma once

#include "game/data/config/config.h"

#include <string>
#include <vector>

/// AI settings of the arena's opponents, by id.
class AIConfig : public AbstractConfig<AIConfig> {
public:
    struct Data {
        int id = 0;
        std::string coreBT;              ///< file of the behavior tree
        std::string configValuesManager; ///< file with the behavior tree's parameters
        FIELDS(id, coreBT, configValuesManager)
    };
    const std::vector<Data>& Datas() const { return _datas; }
    bool TryGetById(int id, Data& data) const {
        const Data* found = FindRow(_datas, [&](const Data& row) { return row.id == id; });
        data = found ? *found : Data{};
        return found != nullptr;
    }

    std::vector<Data> _datas;
    FIELDS(_datas)
};

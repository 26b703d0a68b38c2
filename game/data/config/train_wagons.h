#pragma once

#include "engine/core/enums.h"
#include "game/data/config/config.h"

#include <string>
#include <vector>

class TrainWagonsConfig : public AbstractConfig<TrainWagonsConfig> {
public:
    struct Wagon {
        CLASS_ENUM(Type, none, Train_Civil_01_Wagon_01, Train_Civil_01_Wagon_02, Train_Civil_01_Wagon_03, Train_Civil_01_Wagon_04)
        Type type{};
        std::string prefab;
        FIELDS(type, prefab)
    };
    Wagon* GetByType(Wagon::Type type) {
        return FindRow(wagons, [&](const Wagon& wagon) { return wagon.type == type; });
    }

    std::vector<Wagon> wagons;
    FIELDS(wagons)
};

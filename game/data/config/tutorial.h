#pragma once

#include "engine/core/enums.h"
#include "game/data/config/config.h"

#include <string>
#include <vector>

class TutorialConfig : public AbstractConfig<TutorialConfig> {
public:
    struct Pattern {
        CLASS_ENUM(Type, Map_StartLevel_A1, Garage_Boxes, Garage_Equip_Equipment, Garage_Merge_Equipment, Garage_UpgradeCar)
        Type type{};
        std::string name;
        FIELDS(type, name)
    };
    const std::vector<Pattern>& Patterns() const { return _patterns; }
    const Pattern* FindBy(Pattern::Type type) const {
        return FindRow(_patterns, [&](const Pattern& pattern) { return pattern.type == type; });
    }
    bool IsExist(Pattern::Type type) const { return FindBy(type) != nullptr; }

    std::vector<Pattern> _patterns;
    FIELDS(_patterns)
};

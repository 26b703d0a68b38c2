#pragma once

#include "game/data/config/recurring.h"
#include "game/foundation/multy_enums.h"

#include <string>
#include <vector>

class IconsResources : public NamedConfig<IconsResources> {
public:
    static constexpr const char* ISNSettingsAssetName = "IconsResources_Config";
    using Bonus = DailyBonusConfig::DailyBonusByDay::Type;
    struct Ico {
        Bonus Type{};
        std::string Icon;
        FIELDS(Type, Icon)
    };
    const std::string& GetIco(Bonus type) const;

    std::vector<Ico> Icons;
    FIELDS(Icons)
};

class ResourcesConfig : public AbstractConfig<ResourcesConfig> {
public:
    struct Resource {
        ResourcesType type{};
        std::string ico, prefab;
        FIELDS(type, ico, prefab)
    };
    Resource* GetResourceByType(ResourcesType type) {
        return FindRow(resources, [&](const Resource& row) { return row.type == type; });
    }
    std::vector<Resource> resources;
    FIELDS(resources)
};

/// Finds the icon of anything that can be a reward.
namespace ProxyEnumData {
std::string GetSpriteBy(const SerializedEnum& enumType, int id);
template<NamedEnum T> std::string GetSpriteBy(T value, int id = 0) { return GetSpriteBy(SerializedEnum::GenerateBy(value), id); }
}

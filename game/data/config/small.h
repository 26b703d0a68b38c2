#pragma once

#include "game/data/config/recurring.h"
#include "engine/core/text.h"
#include "game/data/config/shop.h"
#include "game/foundation/multy_enums.h"

/// What the loading screen shows.
class PreloaderConfig : public NamedConfig<PreloaderConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Preloader_Config";
    CLASS_ENUM(Preloader, Arena, Library, Cinema, Launch)

    struct SpecPreloader {
        Preloader type{};
        std::string localization; ///< a text key; the text itself in copies
        std::string spr;
        bool needCar = false;
        float percentShow = 10; ///< a weight
        FIELDS(type, localization, spr, needCar, percentShow)
    };
    /// Copies of the screens on places that the player has been shown.
    std::vector<SpecPreloader> GetSpecPreloaders() const;

    std::vector<SpecPreloader> SpecPreloaders;
    FIELDS(SpecPreloaders)
};

class TipsConfig : public AbstractConfig<TipsConfig> {
public:
    const std::string& GetRandomTipsKey() const;
    std::vector<std::string> TipsKeys;
    int drivingTips = 0; ///< so many at the beginning are about driving
    FIELDS(TipsKeys, drivingTips)
};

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

/// The tiers that equipment can reach, and their colours.
class TiersConfig : public AbstractConfig<TiersConfig> {
public:
    static constexpr int MIN_TIER = 1;
    struct Tier {
        Color colorOutline{}, colorGlow{}, colorLineShaderMask{}, colorGlowShaderMask{};
        FIELDS(colorOutline, colorGlow, colorLineShaderMask, colorGlowShaderMask)
    };
    int MaxTier() const { return int(tiers.size()); }
    const Tier& GetTierByLevel(int level) const {
        if (level < MIN_TIER || level > MaxTier()) throw std::out_of_range(Format("Tier: {}", level));
        return tiers[size_t(level - 1)];
    }
    std::vector<Tier> tiers;
    std::string objGlowInChest;
    FIELDS(tiers, objGlowInChest)
};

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

/// The icon of whatever a reward can be.
namespace ProxyEnumData {
std::string GetSpriteBy(const SerializedEnum& enumType, int id);
template<NamedEnum T> std::string GetSpriteBy(T value, int id = 0) { return GetSpriteBy(SerializedEnum::GenerateBy(value), id); }
}

#pragma once

#include "engine/core/enums.h"
#include "game/data/config/config.h"

#include <string>
#include <vector>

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
    int drivingTips = 0;  ///< so many at the beginning are about driving
    std::string mouseTip; ///< the first one stands in for it for whoever uses none
    FIELDS(TipsKeys, drivingTips, mouseTip)
};

#pragma once

#include "engine/core/enums.h"
#include "game/data/config/config.h"

#include <string>
#include <vector>

/// The pictures and texts of the loading screen, each about a feature of the game.
class PreloaderConfig : public NamedConfig<PreloaderConfig> {
public:
    static constexpr const char* ISNSettingsAssetName = "Preloader_Config";
    CLASS_ENUM(Preloader, Arena, Library, Cinema, Launch)

    struct SpecPreloader {
        Preloader type{};
        std::string localization; ///< a text key; in the copies from `GetSpecPreloaders`, the localized text
        std::string spr;
        bool needCar = false;
        float percentShow = 10; ///< relative weight
        FIELDS(type, localization, spr, needCar, percentShow)
    };
    /// Returns localized copies of the screens for features that the player has already discovered.
    std::vector<SpecPreloader> GetSpecPreloaders() const;

    std::vector<SpecPreloader> SpecPreloaders;
    FIELDS(SpecPreloaders)
};

class TipsConfig : public AbstractConfig<TipsConfig> {
public:
    /// Returns a random tip that suits the player. None is repeated until all of them have been returned.
    std::string GetRandomTipsKey() const;
    std::vector<std::string> TipsKeys;
    int firstTips = 0;              ///< number of tips that new players understand; they come first in the list
    std::string mouseTip, arenaTip; ///< only for players who use a mouse, or know the arena
    FIELDS(TipsKeys, firstTips, mouseTip, arenaTip)

private:
    std::vector<std::string> UsefulTips() const;
};

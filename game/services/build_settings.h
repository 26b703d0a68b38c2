#pragma once

#include "engine/core/fields.h"

#include <string>

/// Settings that differ between published builds, from `assets/config/build.json`.
struct BuildSettings {
    std::string adsApplication, pushApplication; ///< the game's ids at the ad and push services
    std::string storePage, youTubePage, faceBookPage, instagramPage;
    std::string site; ///< the developer's web site; empty: pages served by the game itself

    static const BuildSettings& Get();

    FIELDS(adsApplication, pushApplication, storePage, youTubePage, faceBookPage, instagramPage, site)
};

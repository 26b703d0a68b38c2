#pragma once

#include "engine/core/fields.h"

#include <string>

/// What differs from one published build to the next; stands in `assets/config/build.json`.
struct BuildSettings {
    std::string advertsApplication, pushApplication; ///< the game's names at these services
    std::string storePage, youTubePage, faceBookPage, instagramPage;
    std::string site; ///< of the makers; empty: the game's own

    static const BuildSettings& Get();

    FIELDS(advertsApplication, pushApplication, storePage, youTubePage, faceBookPage, instagramPage, site)
};

#pragma once

#include "engine/core/math.h"
#include "engine/core/text.h"
#include "game/data/config/config.h"

#include <stdexcept>
#include <string>
#include <vector>

/// The tiers that equipment can reach, and their colors.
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

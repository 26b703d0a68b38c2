#include "game/data/config/game_constants.h"

#include "game/data/progress/game_section.h"
#include "game/foundation/multy_enums.h"

#include <ranges>

ENUM_TYPE(GameConstants::StarEnum, "GameConstants+StarEnum")

const GameConstants::MultiplieReward* GameConstants::GetCurrentMultiplieReward() const {
    const int stars = Progress::game().AllStars();
    for (const auto& step : MultiplieRewardsFromGiftBoxes | std::views::reverse)
        if (step.NeedStars <= stars) return &step;
    return MultiplieRewardsFromGiftBoxes.empty() ? nullptr : &MultiplieRewardsFromGiftBoxes.front();
}

float GameConstants::GetCarStatKoefBy(CarStats stat) const {
    switch (stat) {
    case CarStats::Health: return KoefArmor;
    case CarStats::Turbo: return KoefTurbo;
    case CarStats::Handling: return KoefHandling;
    case CarStats::EatDamage: return KoefDamage;
    }
    throw std::invalid_argument("Undefine Car stat type");
}

const std::string& GameConstants::GetIco(StarEnum starEnum) const {
    return starEnum == StarEnum::Secret ? secretIcoSprite : starEnum == StarEnum::Rocket ? rocketIcoSprite : starSprite;
}

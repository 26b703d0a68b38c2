#include "game/data/config/preloader.h"

#include "engine/core/random.h"
#include "engine/input/input.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"

std::vector<PreloaderConfig::SpecPreloader> PreloaderConfig::GetSpecPreloaders() const {
    const Progress::Settings& settings = Progress::settings();
    const auto isShown = [&](Preloader type) {
        switch (type) {
        case Preloader::Arena: return settings.arenaNewContentShowed;
        case Preloader::Library: return settings.libraryNewContentShowed;
        case Preloader::Cinema: return settings.cinemaNewContentShowed;
        case Preloader::Launch: return settings.launchpadNewContentShowed;
        }
        return false;
    };
    std::vector<SpecPreloader> shown;
    for (const SpecPreloader& row : SpecPreloaders)
        if (isShown(row.type)) shown.push_back({row.type, Localizator::ByKey(row.localization), row.spr, row.needCar, 10});
    return shown;
}

const std::string& TipsConfig::GetRandomTipsKey() const {
    const bool isNewPlayer = Progress::game().AllStars() == 0; // hasn't seen equipment or gift boxes yet
    const size_t count = isNewPlayer && drivingTips > 0 ? std::min(size_t(drivingTips), TipsKeys.size()) : TipsKeys.size();
    const std::string& key = TipsKeys.at(size_t(Random::Range(0, int(count))));
    return key == mouseTip && (Input::HasFingers() || !Input::HasMouse()) ? TipsKeys.front() : key;
}

#include "game/data/config/preloader.h"

#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/scene/frame.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"

#include <algorithm>

namespace {
std::vector<std::string> shownTips; // keys of the tips shown in this round, which ends when all have been shown
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { shownTips.clear(); });
}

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

std::vector<std::string> TipsConfig::UsefulTips() const {
    std::vector<std::string> useful = TipsKeys;
    const bool isNewPlayer = Progress::game().AllStars() == 0; // hasn't seen equipment or gift boxes yet
    if (isNewPlayer && firstTips > 0) useful.resize(std::min(size_t(firstTips), useful.size()));
    if (Input::HasFingers() || !Input::HasMouse()) std::erase(useful, mouseTip);
    if (!Progress::settings().arenaNewContentShowed) std::erase(useful, arenaTip);
    return useful;
}
std::string TipsConfig::GetRandomTipsKey() const {
    std::vector<std::string> left = UsefulTips();
    const auto wasShown = [](const std::string& key) { return std::ranges::find(shownTips, key) != shownTips.end(); };
    if (left.size() > 1) {
        if (std::ranges::all_of(left, wasShown)) shownTips = {shownTips.back()}; // the next round; it doesn't begin with the last tip
        std::erase_if(left, wasShown);
    }
    return shownTips.emplace_back(left.at(size_t(Random::Range(0, int(left.size())))));
}

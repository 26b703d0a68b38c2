#include "game/contracts/markers.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/time_left.h"
#include "game/map/map_buildings.h"
#include "game/map/map_controller.h"
#include "game/services/game_center.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"

// What happens when the player arrives on the map, in order

using State = Game::GameState;

namespace {
bool HasRoom() { return !Screens::IsSceneCovered(); }
}

LevelsConfig::PackAndLevel Map_Controller::NextOnTheWayTo(LevelsConfig::PackAndLevel level) {
    for (;;) {
        const auto saved = Progress::levels().GetLevel(level.Pack, level.Level);
        const auto openers = LevelsConfig::Instance().GetPackLevelsWhichOpenedPackLevel(level.Pack, level.Level);
        if (!saved || !saved->Locked || openers.empty()) return level;
        level = openers.front();
    }
}

Routine Map_Controller::Begin() {
    FollowBriefing(); // first, since the player may press a level right away
    CreatePlayerCarOnMap();
    const auto& parameters = SceneParameters::Instance();
    if (parameters.openAfterLoadScene_Map == Game::OpenAfterLoadMap::RotateToLevel ||
        parameters.openAfterLoadScene_Map == Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing)
        Planet->FastRotateTo(parameters.openAfterLoadScene_Map_Pack, parameters.openAfterLoadScene_Map_Level);
    co_await _cinematics->Start(_cinematics->PlayDue());
    if (_cinematics->IsLeaving()) co_return;
    auto* cinema = Planet->GetPlace(Place::Cinema);
    cinema->Start(cinema->CinemaAnimShow());
    co_await NextFrame();
    co_await Start(ShowOffers());
    co_await Until(HasRoom);
    if (const Ref<Pane_NewContent> news = OpenNewContent()) co_await Until([&] { return !news->IsShowed(); });

    co_await Seconds(0.5f);
    Progress::levels().TryGenerateGiftBoxOnLevel();
    MapMarkerSystem()->ReInit();
    SubmitScores();
    AskForRating();
    co_await Until([this] { return !UI->RateUsPanel()->IsShowed(); });
    Start(GoOnFromLastLevel());
}

Routine Map_Controller::ShowOffers() {
    if (IsActiveTutorial()) co_return;
    PremiumShopGoods::CheckSpecialOffers();
    for (const auto show : {&IMapOffers::TryShowNewSpecOffers, &IMapOffers::TryShowAgainSpecOffers, &IMapOffers::TryShowSpecOffersBeforeRemove}) {
        co_await Until(HasRoom); // the shop may have opened its window for an offer that has just been added
        (MapOffers().Get()->*show)();
    }
}

Pane_NewContent* Map_Controller::OpenNewContent() {
    using Kind = Pane_NewContent::NewContent;
    auto& settings = Progress::settings();
    const std::tuple<Place, bool&, Kind> places[] = {{Place::Library, settings.libraryNewContentShowed, Kind::Library},
                                                     {Place::Cinema, settings.cinemaNewContentShowed, Kind::Cinema},
                                                     {Place::Arena, settings.arenaNewContentShowed, Kind::Arena},
                                                     {Place::Rocket, settings.launchpadNewContentShowed, Kind::Launchpad}};
    for (const auto& [place, isShowed, kind] : places) {
        if (isShowed || !Map_PlaceMarker::IsOpen(place)) continue;
        auto* pane = Pane_NewContent::Load(UI->GetTransform());
        if (!pane) break;
        isShowed = true;
        pane->Show(kind);
        return pane;
    }
    return nullptr;
}

Routine Map_Controller::GoOnFromLastLevel() {
    using Open = Game::OpenAfterLoadMap;
    auto& levels = Progress::levels();
    auto& parameters = SceneParameters::Instance();
    const int pack = levels.LastLoad_Pack, level = levels.LastLoad_Level;
    const auto last = levels.GetLevel(pack, level);
    if (last && last->LevelNextAnim) Start(NextLevel_Animation());
    else Start(NextLevels_AnimationIfBug());
    levels.BoxOnLevel_AnimationNeedShow = false;

    const int openPack = parameters.openAfterLoadScene_Map_Pack, openLevel = parameters.openAfterLoadScene_Map_Level;
    switch (parameters.openAfterLoadScene_Map) {
    case Open::RotateToLevel: {
        parameters.openAfterLoadScene_Map = Open::None; // cleared before the wait: if the player leaves the map, the next visit mustn't open a level
        if (_isUntouched && IsIdle()) Planet->RotateTo(openPack, openLevel);
        const LevelsConfig::PackAndLevel next = NextOnTheWayTo({openPack, openLevel});
        if (next.Pack == openPack && next.Level == openLevel) break;
        if (_isUntouched && IsIdle()) TellToWin(next);
        co_await Seconds(_timeToGoToNextLevel);
        if (_isUntouched && IsIdle()) GoToLevel(next.Pack, next.Level);
        break;
    }
    case Open::RotateToLevelAndShowBrieffing:
        parameters.openAfterLoadScene_Map = Open::None; // cleared for the same reason
        co_await Until([this] { return IsIdle() || _currentPack > 0; });
        if (_currentPack > 0) break; // the player has already chosen a level
        GoToLevel(openPack, openLevel);
        break;
    case Open::RotateToLevelAfterWinLevel:
        co_await Seconds(last && last->Complate ? _timeToGoToNextLevel : _timeWaitShowingCompleteLevel);
        if (!last || last->StarsCurrent <= 0) break;
        co_await Until([this] { return IsIdle(); });
        if (OpenNextLevel()) co_await Seconds(1);
        break;
    default: break;
    }
    parameters.openAfterLoadScene_Map = Open::None;
    if (Game::CurrentState() == State::Map) MapOffers()->TryShow();
    co_await NextFrame();
    PremiumShopGoods::CheckCountPlayLevelsEventCurrentCar();
}

bool Map_Controller::OpenNextLevel() {
    const auto& levels = Progress::levels();
    const int pack = levels.LastLoad_Pack, level = levels.LastLoad_Level;
    const auto last = levels.GetLevel(pack, level);
    return _isUntouched && !SceneParameters::Instance().isLevelChosen && last && last->StarsCurrent > 0 &&
           UI->Brieffing->ButsNextLevel().TryGoToNextLevel(pack, level);
}

Routine Map_Controller::NextLevel_Animation() {
    auto& levels = Progress::levels();
    auto* item = Planet->GetLevel_ItemByPackAndLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    levels.GetCurrentLevel()->LevelNextAnim = false;
    if (!item) co_return;
    const Ref<Map_Level_Item> done = item;
    co_await Seconds(0.5f);
    Templates::Make("GFX_confeti", &done->CarConnector());
    done->ReInit();
    co_await NextFrame();
    Start(NextLevels_AnimationIfBug());
    done->SetLevelNext_Animator();
}

Routine Map_Controller::NextLevels_AnimationIfBug() {
    co_await NextFrame();
    for (const auto& [pack, level] : Progress::levels().PackLevelPairsEnurable()) {
        if (!std::exchange(level->LevelNextAnim, false)) continue;
        const auto* config = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(pack->Pack, level->Level);
        if (auto* item = config ? Planet->GetLevel_ItemByPackAndLevel(pack->Pack, config->Level) : nullptr) item->ReInit();
        co_await NextFrame();
    }
}

void Map_Controller::AskForRating() {
    auto& game = Progress::game();
    const auto third = Progress::levels().GetLevel(1, 3);
    if (!third || third->StarsCurrent <= 0) return;
    // Players aren't asked for a rating while they're busy, or if they came to the map for a certain level. They'll be asked on a
    // later visit.
    const bool wantsLevel = SceneParameters::Instance().openAfterLoadScene_Map == Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing;
    if (!IsIdle() || wantsLevel) return;
    // The store asks first. From the next day on, the game does, at most once a day.
    if (game.RateUs_Shows <= 0) {
        ++game.RateUs_Shows;
        WrapperForNewAndroidRateUs::instance().Show();
    } else if (!game.isClickedRateUs && IsTimeUp(game.dateTimeEndToShowRateUs - Game::timeNow())) UI->RateUsPanel()->Show();
    else return;
    game.dateTimeEndToShowRateUs = Game::timeNow().AddDays(1);
}

void Map_Controller::SubmitScores() {
    auto& game = Progress::game();
    const auto submit = [](int score, int& submitted, void (*send)(int)) {
        if (score <= submitted) return;
        send(score);
        submitted = score;
    };
    submit(game.EnemiesKilled, game.LastSubmitedEnemiesKilled, &GameCenter::SubmitScore_EnemiesKilled);
    submit(game.CivilsKilled, game.LastSubmitedCivilsKilled, &GameCenter::SubmitScore_CivilsKilled);
    submit(game.ResourcesCollected, game.LastSubmitedResourcesCollected, &GameCenter::SubmitScore_ResourcesCollected);
    submit(game.RubiesCollected, game.LastSubmitedRubiesCollected, &GameCenter::SubmitScore_RubiesCollected);
}

#include "game/cinematics/map_cinematic.h"

#include "game/data/progress/game_section.h"
#include "game/services/story_steps.h"

COMPONENT(Tutorial_Map_Cinematic)

void Tutorial_Map_Cinematic::OnCreated() {
    FriendsDrop() = this;
    mapCarsGO->SetActive(Progress::game().Tutorial_Players_CinematicAtMapShowed);
    mapCarsCinematicGO->SetActive(false);
}

bool Tutorial_Map_Cinematic::TryStartCinema() {
    const auto& game = Progress::game();
    if (!game.Tutorial_Players_CinematicShowed || game.Tutorial_Players_CinematicAtMapShowed) return false;
    _isPlaying = true;
    MapCinematics()->BeginCinematic([this] { SkipCinemaMapFriendDrops(); });
    _scene = Start(Play());
    return true;
}

Routine Tutorial_Map_Cinematic::Play() {
    LogStoryStep("14_cinematic_map_start");
    mapCarsCinematicGO->SetActive(true);
    co_await Seconds(2);
    for (auto* car : mapCarsCinematicGO->GetAllInChildren<Animator>()) {
        const Ref<Animator> friendly = car;
        MapCinematics()->TurnTo(friendly->Object().Find("View")->GetTransform());
        co_await Seconds(0.5f);
        friendly->Play("drop");
        CameraAnimator->SetBool("is_ZOOM", true);
        co_await Seconds(3);
        CameraAnimator->SetBool("is_ZOOM", false);
        co_await Seconds(1);
    }
    MapCinematics()->TurnToCar();
    co_await Seconds(2);
    SkipCinemaMapFriendDrops(); // analytics get the same event, whether the player skips the scene or watches it to the end
}

void Tutorial_Map_Cinematic::SkipCinemaMapFriendDrops() {
    AnalyticsManager::TryLogEventIfUnique(AnalyticsManager::EventCategoty::cinematics, AnalyticsManager::EventAction::skip_new, "cinematic_map_skip");
    AnalyticsManager::TryLogEventIfUniqueFA("tutorial_cinematic_map_skip");
    CompleteCinemaMapFriendDrops();
}

void Tutorial_Map_Cinematic::CompleteCinemaMapFriendDrops() {
    LogStoryStep("15_cinematic_map_finish");
    Progress::game().Tutorial_Players_CinematicAtMapShowed = true;
    CameraAnimator->SetBool("is_ZOOM", false);
    mapCarsCinematicGO->SetActive(false);
    mapCarsGO->SetActive(true);
    MapCinematics()->EndCinematic();
    MapCinematics()->TurnToCar();
    MapCinematics()->ReinitAllItmLevels();
    _isPlaying = false;
    _scene.Stop(); // must be last: this function may be running inside the routine `_scene`
}

#include "game/map/map_cinematics.h"

#include "game/data/progress/game_section.h"
#include "game/map/launch_pad_cinematic.h"
#include "game/map/map_camera.h"
#include "game/map/map_controller.h"
#include "game/map/map_planet.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"

COMPONENT(Map_Cinematics)

using State = Game::GameState;

namespace {
struct Fall {
    int pack, level;
    Map_Level_Item::AnimFallRocketPartType animation;
};
constexpr Fall Falls[] = {{2, 3, Map_Level_Item::AnimFallRocketPartType::fall_02},
                          {2, 11, Map_Level_Item::AnimFallRocketPartType::fall_01},
                          {2, 8, Map_Level_Item::AnimFallRocketPartType::fall_01},
                          {1, 7, Map_Level_Item::AnimFallRocketPartType::fall_03}};
}

// The letterbox

void Map_Cinematics::BeginCinematic(std::function<void()> onSkip) {
    UI->CinematicLines->Show(std::move(onSkip));
    if (std::exchange(_isPlaying, true)) return;
    Screens::Open(*this);
    Planet->MapCameraRotator->SetLockRotate_bySwipe(true);
}

void Map_Cinematics::EndCinematic() {
    if (!std::exchange(_isPlaying, false)) return;
    Planet->MapCameraRotator->SetLockRotate_bySwipe(false);
    Screens::Close(*this);
    UI->CinematicLines->Hide();
}

void Map_Cinematics::TurnTo(const Transform& target) { Planet->MapCameraRotator->RotateToTargetRot(target.Rotation()); }
void Map_Cinematics::TurnToCar() { Map_Controller::Instance()->TurnToCar(); }
bool Map_Cinematics::IsTurning() const { return Planet->MapCameraRotator->AngleLeft() > 2; }
void Map_Cinematics::ReinitAllItmLevels() { Planet->ReinitAllItmLevels(); }

// Pending cut scenes

void Map_Cinematics::Play(Routine scene, std::function<void()> end) {
    _end = std::move(end);
    BeginCinematic([this] {
        _isSkipped = true;
        Finish();
    });
    _scene = Start(std::move(scene));
}

void Map_Cinematics::Finish() {
    const auto end = std::exchange(_end, {});
    if (!end) return;
    if (!_isLeaving) {
        EndCinematic();
        TurnToCar(); // a skipped scene may leave the camera far away
    }
    end();
    _scene.Stop(); // last: this function may be running inside that routine
}

Routine Map_Cinematics::PlayDue() {
    const bool showsRocket = std::exchange(SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator, false);
    const Ref<Map_UFOBlock> saucer = Planet->DueUFOBlock();
    const auto sendAway = [saucer] {
        if (saucer) saucer->RemoveForGood();
    };
    if (showsRocket || (saucer && !IsRocketToBeDestroyed())) {
        Play(ShowTheWay(showsRocket, saucer), sendAway);
        co_await _scene;
        Finish();
        if (showsRocket && _isSkipped) co_return; // skipping the rocket skips all later cut scenes, too
    }
    if (IsRocketToBeDestroyed()) {
        _isLeaving = true;
        Play(DestroyRocket(), [] {
            auto& game = Progress::game();
            if (const auto first = game.GetRocketPart(1)) {
                first->IsFound = first->IsAnimateOnMap = true;
                first->IsInstalled = false;
            }
            game.Tutorial_RocketDestroy_Cinematic_Compleate = true;
            Game::LoadScene(Game::Scenes::LaunchPad);
        });
        co_await _scene;
        Finish();
        co_return;
    }
    if (!FriendsDrop()->TryStartCinema()) co_return;
    co_await Until([] { return !FriendsDrop()->IsPlayingCinema(); });
    EndCinematic();
}

Routine Map_Cinematics::ShowTheWay(bool toRocket, Ref<Map_UFOBlock> saucer) {
    const auto arrived = [this] { return !IsTurning(); };
    if (toRocket) {
        Planet->FastRotateToCurrentSelectedPackAndLevel();
        co_await Seconds(1.5f);
        TurnTo(Planet->GetPlace(Map_PlaceMarker::Place::Rocket)->GetTransform());
        co_await Until(arrived);
        co_await Seconds(3);
    } else {
        TurnToCar();
        co_await Until(arrived);
        co_await Seconds(0.5f);
    }
    if (saucer) {
        BeginCinematic([this] { Finish(); }); // from here on, the skip button ends only this cut scene
        TurnTo(saucer->Level().GetTransform());
        co_await Until(arrived);
        saucer->FlyAway();
        co_await Seconds(1.5f);
    }
    TurnToCar();
    co_await Until(arrived);
    co_await Seconds(saucer ? 0.5f : 1.5f);
}

bool Map_Cinematics::IsRocketToBeDestroyed() {
    const auto trigger = Progress::levels().GetLevel(2, 6);
    return trigger && trigger->StarsCurrent > 0 && !Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate;
}

Routine Map_Cinematics::DestroyRocket() {
    const auto load = Scenes::LoadAsync("launchPad_cinematic", LoadMode::Additive);
    co_await Until([&] { return load->IsDone(); });
    const Ref<LaunchPad_Controller_forVideo> pad = Scenes::FindFirst<LaunchPad_Controller_forVideo>();
    const auto isOver = [&pad] { return !pad->IsPlaying(); };
    pad->PlayCinema_RocketDestroy();
    co_await Until(isOver);
    pad->Object().SetActive(false); // the globe is visible again
    for (const Fall& fall : Falls) {
        const Ref<Map_Level_Item> below = Planet->GetLevel_ItemByPackAndLevel(fall.pack, fall.level);
        TurnTo(below->GetTransform());
        co_await Until([this] { return !IsTurning(); });
        co_await Seconds(0.3f);
        below->PlayAnimFallRocketPart(fall.animation);
        co_await Seconds(2);
    }
    co_await Seconds(1);
    pad->Object().SetActive(true);
    pad->PlayCinema_RocketDestroy_Scrap();
    co_await Until(isOver);
    co_await Seconds(1);
}

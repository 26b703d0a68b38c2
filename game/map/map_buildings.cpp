#include "game/map/map_buildings.h"

#include "engine/render/camera.h"
#include "engine/sound/sound.h"
#include "game/data/config/leagues.h"
#include "game/data/level_title.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/library.h"
#include "game/data/progress/weekly.h"
#include "game/foundation/localization.h"
#include "game/shell/game_funcs.h"
#include "game/ui/panel.h"

COMPONENT(Map_PlaceMarker)
COMPONENT(Map_LaunchPad)

namespace {
/// Returns the level whose first star opens a building, or no level for the rocket, which the story opens.
LevelsConfig::PackAndLevel OpenedBy(Map_PlaceMarker::Place place) {
    const auto& leagues = LeaguesConfig::Instance();
    switch (place) {
    case Map_PlaceMarker::Place::Cinema: return {1, 5};
    case Map_PlaceMarker::Place::Arena: return {leagues.PackOpenArena, leagues.LevelOpenArena};
    case Map_PlaceMarker::Place::Library: return {1, 4};
    case Map_PlaceMarker::Place::Rocket: break;
    }
    return {};
}
}

void TellToWin(LevelsConfig::PackAndLevel level) {
    if (level.Pack > 0) GameFuncs::ShowMessage(Localizator::ByKey("WIN FIRST *", LevelCaption(level.Pack, level.Level)));
}

void Map_PlaceMarker::OnCreated() { GetTransform().SetLocalRotation(Facing(_place)); }

void Map_PlaceMarker::OnFrame() {
    // Hides the sign near the globe's rim, where it would float in the sky, far from its roof.
    constexpr float Aside = 0.15f; // cosine of the angle between the building's up axis and the direction to the camera
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vec3 sign = _marker->GetTransform().Parent()->Position(), up = -GetTransform().Forward();
    _marker->Object().SetActive(Dot(up, (camera->GetTransform().Position() - sign).Normalized()) > Aside);
}

void Map_PlaceMarker::Press() {
    const bool isOpen = IsOpen(_kind);
    Sound::PlayOnce(isOpen ? "event:/UI/ui_press" : "event:/UI/ui_refuse");
    if (isOpen) return _button->Click();
    _base->SetTrigger("is_REFUSED");
    TellToWin(OpenedBy(_kind));
}

bool Map_PlaceMarker::IsOpen(Place place) {
    if (place == Place::Cinema) return Progress::game().IsUnlockedCinemaOnMap();
    if (place == Place::Rocket) return Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate;
    const auto level = OpenedBy(place);
    const auto saved = Progress::levels().GetLevel(level.Pack, level.Level);
    return saved && saved->StarsCurrent > 0;
}

bool Map_PlaceMarker::IsAnythingWaiting(Place place) {
    switch (place) {
    case Place::Cinema: return Progress::cinema().IsLineNeedReload() || Progress::cinema().IsPaneTimeEnd(); // the first reward of a new track is open
    case Place::Arena: return Progress::arena().tickets.count > 0;
    case Place::Library: return Progress::libraryProgressManager().IsHaveNottakenElement();
    case Place::Rocket: return Progress::game().IsNotInstalletPresent();
    }
    return false;
}

void Map_PlaceMarker::ReInitMarker() {
    MeshMaterial material = _building->Material();
    material.tint = IsOpen(_kind) || _kind == Place::Rocket ? Color{1, 1, 1, 1} : Color::Hex(0x737C99);
    if (material != _building->Material()) _building->SetMaterial(material);
    _marker->SetBool(AnimatorParams::IsOn, IsOpen(_kind) && IsAnythingWaiting(_kind));
}

Routine Map_PlaceMarker::CinemaAnimShow() {
    ReInitMarker();
    if (!_marker->GetBool(AnimatorParams::IsOn)) co_return;
    co_await Seconds(5);
    _marker->SetTrigger(AnimatorParams::Remind);
}

void Map_LaunchPad::OnEnabled() {
    const auto& game = Progress::game();
    const bool isWhole = !game.Tutorial_RocketDestroy_Cinematic_Compleate || game.IsRocketRestored();
    restoredRocketGO->SetActive(isWhole);
    destroyedRocketGO->SetActive(!isWhole);
    for (const Part& part : parts) {
        const auto saved = game.GetRocketPart(part.id);
        part.partGO->SetActive(!isWhole && saved && saved->IsInstalled);
    }
}

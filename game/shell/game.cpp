#include "game/shell/game.h"

#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/device/notifications.h"
#include "engine/device/tracking.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/ui/pointers.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/service_hooks.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/config/cars.h"
#include "game/data/config/levels.h"
#include "game/data/level_tally.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/shop.h"
#include "game/foundation/localization.h"
#include "game/shell/game_funcs.h"
#include "game/shell/picture_stages.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"

COMPONENT(Game)

namespace {
Ref<Game> theGame;

/// Notes what the map has to show after a level.
void NoteWin(const LevelTally& tally) {
    if (auto* level = Game::GetLevel(tally.Pack, tally.Level))
        for (const size_t star : tally.newStars) level->stars.at(star).isNeedAnimAtMap = true;
    if (tally.isWon && Progress::tutorial().IsCompleteLevel1())
        SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
}
const Subscription connected = LevelTally::onEnd().AddForever(NoteWin);
}

Game& Game::Instance() {
    if (!theGame) {
        SceneObject& object = SceneObject::Create("_gameManager");
        ::Scenes::MakePersistent(object);
        theGame = &object.Add<Game>();
    }
    return *theGame;
}

void Game::OnCreated() {
    _prevScene = Scenes::none;
    // Uses the device's time until the time server has answered.
    if (!GameClock::Value()) SetTimeNow(DateTime::UtcNow());
    // The game clock falls behind the device's while scenes load, so what a notification announces might not be ready yet.
    Notifications::onReceived.Add(*this, [](const auto&) { UpdateTimeFromServer(); });
    PictureStages::Register();
    Preferences::onCantWrite().Add(
        *this, [] { GameFuncs::ShowMessage(Localizator::ByKey(Preferences::IsFileReplaced() ? "CANT SAVE_OTHER" : "CANT SAVE")); });
    ServiceHooks::Get().onSlotUnlocked.Add(*this, [](int carId, EquipmentType type, int index) {
        Car* car = GetCar(carId);
        if (car && index < int(car->GetSlotsBy(type).size())) car->GetSlotsBy(type)[size_t(index)].isNeedAnimatingUnlock = true;
    });
}

bool Game::IsPause() { return CurrentState() == GameState::Pause; }

void Game::OnStep() { SetTimeNow(timeNow() + TimeSpan::FromSeconds(Time::Step())); }

void Game::OnFrame() {
    constexpr float Long = 5; // seconds; after a longer pause the game asks for the time again
    if (Time::Scale() == 0) _secondsPaused += Time::RealDelta();
    else if (std::exchange(_secondsPaused, 0.0f) > Long) UpdateTimeFromServer(); // the game clock stopped during the pause
    if (Input::KeyUp("Escape") && !Pointers::HasTaken("Escape")) OnBack();
}

void Game::OnBack() {
    if (Pointers::Press("CinematicSkip_But")) return; // skips a running cut scene
    if (IsActiveTutorial() || _isPreloading) return;
    Screens::Back();
}

void Game::OnPause(bool paused) {
    Log::Info("OnApplicationPause {}", paused ? "True" : "False");
    if (!paused) return UpdateTimeFromServer();
    Telemetry::Begin("warm start");
    if (CurrentState() == GameState::Level) Screens::Back(); // pauses the level
}

void Game::OnFocus(bool focused) {
    if (focused) {
        Telemetry::End("warm start");
        return UpdateTimeFromServer();
    }
    if (CurrentState() == GameState::Level) Screens::Back(); // pauses the level; if it's still loading, it pauses itself at its start
}

void Game::UpdateTimeFromServer() {
    const auto take = [](DateTime time) {
        SetTimeNow(time);
        FixFutureDates();
        isTimeKnown = true;
    };
    isTimeKnown = false;
    ServiceHooks::Get().loadTime(
        [take](DateTime time) {
            Instance()._deviceIsBehind = time - DateTime::UtcNow();
            take(time);
        },
        [take] { take(DateTime::UtcNow() + Instance()._deviceIsBehind); });
}

bool Game::IsNeedReloadPremShop() { return timeNow() >= Progress::premShop().StartTime.AddHours(PremiumShopConfig::Instance().HoursToResetCommons); }

bool Game::IsCanShowInvadersUFOCinematic() {
    using ModifierProgressForTutorial::IsCompleted, ModifierProgressForTutorial::Pattern;
    return !Progress::game().Tutorial_Players_CinematicShowed && IsCompleted(Pattern::Map_StartLevel_A1) && IsCompleted(Pattern::Garage_Boxes);
}
bool Game::TryGetSceneNeedLoad(Scenes& scene) {
    scene = IsCanShowInvadersUFOCinematic() ? Scenes::gator_ufo : Scenes::none;
    return scene != Scenes::none;
}

std::vector<Game::Car::Slot>& Game::Car::GetSlotsBy(EquipmentType type) {
    for (auto& [kind, list] : slots)
        if (kind == type) return list;
    throw std::out_of_range("a car has no slots for " + EnumName(type));
}

void Game::InitCars() {
    _cars.clear();
    for (const auto& row : CarsData::Instance().Cars) {
        auto car = std::make_shared<Car>();
        car->id = row.ID;
        const std::pair<EquipmentType, int> counts[] = {{EquipmentType::Bomb, 1},
                                                        {EquipmentType::Drone, row.DronesSlotsNum},
                                                        {EquipmentType::Gadget, row.GadgetsSlotsNum},
                                                        {EquipmentType::Ram, row.RamsSlotsNum},
                                                        {EquipmentType::Turret, row.TurretsSlotsNum}};
        for (const auto& [type, count] : counts) car->slots.emplace_back(type, std::vector<Car::Slot>(size_t(std::max(0, count))));
        _cars.push_back(std::move(car));
    }
}
void Game::InitLevels() {
    _mapLevels.clear();
    const auto& packs = LevelsConfig::Instance().Packs;
    for (size_t pack = 0; pack < packs.size(); ++pack)
        for (const auto& row : packs[pack].Levels) {
            auto level = std::make_shared<Level>();
            level->pack = int(pack);
            level->level = row.Level;
            level->stars.resize(row.Stages.size());
            _mapLevels.push_back(std::move(level));
        }
}
Game::Car* Game::GetCar(int id) {
    for (const auto& car : _cars)
        if (car->id == id) return car.get();
    return nullptr;
}
Game::Level* Game::GetLevel(int pack, int level) {
    for (const auto& each : _mapLevels)
        if (each->pack == pack && each->level == level) return each.get();
    return nullptr;
}

namespace {
void SetVolumes(float music, float sound) {
    Sound::SetBusVolume("bus:/Music", music);
    Sound::SetBusVolume("bus:/Music_Overlay", music);
    Sound::SetBusVolume("bus:/SFX", sound);
    Sound::SetBusVolume("bus:/UI", sound);
}
}
void Game::OffMusic() { SetVolumes(0, 0); }
void Game::OnMusic() {
    const auto& settings = Progress::settings();
    SetVolumes(settings.IsMusic ? settings.musicVolume : 0, settings.IsSound ? settings.soundVolume : 0);
}

void Game::SetUrpScale(int levelQuality, bool changeQualityInProgress) {
    if (changeQualityInProgress) Progress::settings().LevelQuality = levelQuality;
    if (levelQuality == 0) Renderer::SetScale(0.55f, Renderer::Priority::Speed);
    else if (levelQuality == 1) Renderer::SetScale(0.75f);
    else Renderer::SetScale(0.9f, Renderer::Priority::Detail);
}

void Game::SetMenuScale() {
    using enum Renderer::Priority;
    const int quality = Progress::settings().LevelQuality + (currentGameScene == Scenes::Map ? 0 : 1); // the globe takes longest to draw
    Renderer::SetScale(0.9f, quality == 0 ? Speed : quality == 1 ? Balance : Detail);
}

void Game::SetShadowsAndOutlines() {
    Renderer::SetShadows(Progress::settings().ShadowOn);
    Renderer::SetInk(Progress::settings().OutlineOn);
}

std::vector<std::shared_ptr<IUserData>>& Game::ResetUsersForArena() {
    usersArena.clear();
    for (int i = 0; i < 3; ++i) {
        std::vector<int> ids;
        for (const auto& user : usersArena) ids.push_back(user->Id());
        if (auto user = ServiceHooks::Get().generateUser(ids)) usersArena.push_back(std::move(user));
    }
    return usersArena;
}
void Game::SetElementUser(std::shared_ptr<IUserData> user) {
    for (auto& each : usersArena)
        if (each->Id() == user->Id()) each = user;
}

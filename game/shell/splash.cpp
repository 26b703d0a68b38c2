#include "game/shell/splash.h"

#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "engine/store/preferences.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/repair.h"
#include "game/foundation/localization.h"
#include "game/services/cloud_save_manager.h"
#include "game/services/game_cloud_save_wrapper.h"
#include "game/shell/every_frame_checker.h"
#include "game/shell/scene_jaws.h"
#include "game/ui/notice.h"

COMPONENT(PreSplash_Controller)
COMPONENT(Splash_Controller)
INTERFACE(IConcentForm)

namespace {
/// Title and text of the problem that keeps the game from starting, if there is one.
std::optional<std::pair<std::string, std::string>> FindStartProblem() {
    if (const std::string file = Preferences::UnreadableFile(); !file.empty())
        return {{Localizator::ByKey("SAVED GAME"), Localizator::ByKey("SAVED GAME_UNREADABLE") + "\n" + file}};
    if (const auto missing = Configs::LoadAll(); !missing.empty())
        return {{Localizator::ByKey("GAME DAMAGED"), Localizator::ByKey("GAME DAMAGED_INFO") + "\n" + missing.front() + ".json"}};
    return std::nullopt;
}
}

Routine PreSplash_Controller::Run() {
    co_await NextFrame();
    if (const auto reason = FindStartProblem()) {
        const auto notice = Notice::Show(reason->first, reason->second);
        co_await Until([&] { return !notice; });
        App::Quit();
        co_return;
    }
    Game::OnMusic(); // applies the player's volume before the first sound
    ServiceHooks::Get().onStartSession();
    // This preference is only for the log. Whether the player is asked for consent depends on the saved game.
    Preferences::SetInt("showGDPRads", Progress::settings().ShowGDPRads);
    Log::Info("showGDPRads {}", Preferences::GetInt("showGDPRads"));
    _title->Play("show");
    co_await Seconds(_timeDelay - SceneJaws::CloseTime);
    SceneJaws::Close();
    co_await Seconds(SceneJaws::CloseTime);
    Game::Instance(); // registers the pictures that the next scene shows
    Game::LoadSceneAsync("Splash", Game::Scenes::Splash);
}

void Splash_Controller::OnCreated() {
    _txtVersion->SetText("v1.0-" + GameConstants::Instance().version);
    LoadScenesLogger::Log(Game::Scenes::Splash);
    Game::OnStateChange(Game::GameState::Splash); // after a restart, screens may still be open
    SetPerc(0);
}

void Splash_Controller::SetPerc(float val) {
    _sliderProgressBar->SetValue(val);
    _txtPerc->SetText(Format("{} %", int(std::nearbyint(Clamp01(val) * 100))));
}

Routine Splash_Controller::Percent(float from, float to) {
    for (float at = from; at < to; co_await NextFrame()) SetPerc(at = std::clamp(at + Time::Delta(), from, to));
}

void Splash_Controller::OnGameQuit() {
    for (const auto& handler : BackgroundHandlers())
        if (handler.isRunned()) handler.stop();
}

Routine Splash_Controller::Run() {
    co_await NextFrame();
    OnApplicationQuitChecker::onQuit().Remove(Game::Instance());
    OnApplicationQuitChecker::onQuit().Add(Game::Instance(), [] { OnGameQuit(); });
    ServiceHooks::Get().onFetchOffers();
    co_await Start(Percent(0.1f, 0.3f));

    // Gets the time before the saved game is checked: with a wrong clock, the check could end the weekly missions and unlock gift
    // boxes too early.
    Game::UpdateTimeFromServer();
    const auto isFetched = std::make_shared<bool>(false);
    ServiceHooks::Get().fetchConstants([isFetched] { *isFetched = true; });
    const double latest = Time::RealNow() + double(GameConstants::Instance().MaxTimeLoadServerConfig);
    co_await Until([&] { return (*isFetched && Game::isTimeKnown) || Time::RealNow() > latest; });
    co_await Start(Percent(0.3f, 0.4f));

    Log::Info("Splash => Stage 1");
    Game::Init("v1.0-" + GameConstants::Instance().version);
    co_await NextFrame();

    Log::Info("Splash => Stage 2");
    EveryFrameChecker::Instance().Run();
    co_await Start(Percent(0.4f, 0.5f));
    RestartBackgroundHandlers();
    Log::Info("Splash => Stage 4");
    co_await NextFrame();

    AdaptProgressToNewVersion::Do();
    ServiceHooks::Get().onStartContent();
    co_await Start(Percent(0.5f, 0.6f));
    Log::Info("Splash => Stage 5");

    ModifierProgressForTutorial::Modify();
    Game::Scenes lesson;
    if (ModifierProgressForTutorial::TryGetSceneForTutorial(lesson)) _loadScene = lesson;
    ServiceHooks::Get().onCheckWeek();
    Log::Info("Splash => Stage 6");
    co_await NextFrame();

    if (!std::exchange(Game::isTryConnectedToGameCenter, true)) co_await Start(SignIn());
    co_await Start(ReportLosses());
    co_await Start(WarnOfUnknownContent());
    Log::Info("Splash => Stage 7");
    Time::SetStep(0.02f);
    co_await Start(Percent(0.6f, 0.66f));
    co_await Seconds(0.2f);
    NextStage();
}

Routine Splash_Controller::SignIn() {
    co_await RealSeconds(1);
    Log::Info("GP_SHOW_START {}", Preferences::GetInt("GP_SHOW_START", 2));
    ServiceHooks::Get().onSignIn();
}

namespace {
/// Returns a line like "Lost: cars, levels and other things" or "Lost: some things"; empty if nothing was lost.
std::string Line(const char* key, const std::vector<std::string>& sections) {
    static constexpr std::pair<std::string_view, const char*> Names[] = {
        {"Levels", "LEVELS"}, {"Cars", "CARS"},     {"Equipments", "EQUIPMENT"}, {"Game", "RESOURCES"}, {"IdentifiedGiftBoxesManeger", "GIFT BOXES"},
        {"Arena", "ARENA"},   {"User", "LOST NAME"}};
    if (sections.empty()) return "";
    std::string names;
    size_t named = 0;
    for (const auto& [section, name] : Names)
        if (std::ranges::count(sections, section) > 0) names += (named++ ? ", " : "") + Localizator::ByKey(name);
    if (!named) names = Localizator::ByKey("SAVED GAME_SOME");
    else if (named < sections.size()) names += " " + Localizator::ByKey("SAVED GAME_OTHERS");
    return Format("\n{} {}", Localizator::ByKey(key), names);
}
}

Routine Splash_Controller::ReportLosses() {
    auto& losses = Progress::instance().losses;
    if (losses.IsEmpty()) co_return;
    if (!losses.isTold) {
        const auto notice =
            Notice::Show(Localizator::ByKey("SAVED GAME"), Localizator::ByKey("SAVED GAME_DAMAGED") + Line("SAVED GAME_OLDER", losses.older) +
                                                               Line("SAVED GAME_PARTLY", losses.partly) + Line("SAVED GAME_GONE", losses.gone));
        co_await Until([&] { return !notice; });
        losses.isTold = true;
    }
    // Waits briefly for the cloud save. If it arrives later, it's offered at the next start.
    const double latest = Time::RealNow() + 5;
    co_await Until([&] { return !CloudSaveManager::IsAwaited() || Time::RealNow() > latest; });
    CloudSaveManager::ConnectTo(*_sliderProgressBar->GetTransform().Parent());
    const bool isAsked = CloudSaveManager::TryShowCloudSave();
    if (isAsked) co_await Until([&] { return losses.IsEmpty(); }); // cleared when the player chooses the local or the cloud save
    CloudSaveManager::UnConnect();
    if (isAsked)
        co_await Until([] { return !GameCloudSaveWrapper::Instance().IsLoaded(); }); // if the cloud save was chosen, waits here for the restart
}

Routine Splash_Controller::WarnOfUnknownContent() {
    static bool isTold = false; // shown only once per run
    if (!HasUnknownContent() || std::exchange(isTold, true)) co_return;
    const auto notice = Notice::Show(Localizator::ByKey("SAVED GAME"), Localizator::ByKey("SAVED GAME_NEWER"));
    co_await Until([&] { return !notice; });
}

void Splash_Controller::NextStage() {
    Log::Info("Splash => Stage 8");
    ServiceHooks::Get().onFetchShop();
    Log::Info("Splash => Stage 9");
    Game::Scenes scene;
    if (!Progress::game().Tutorial_StartLevel_Compleate) {
        Progress::levels().LastLoad_Pack = Progress::levels().LastLoad_Level = 0;
        Start(Leave(Game::Scenes::LevelTutorial));
    } else if (Game::TryGetSceneNeedLoad(scene) && Scenes::Exists(Game::GetSceneName(scene))) {
        Game::LoadScene(scene);
    } else {
        Start(Leave(_loadScene));
    }
}

Routine Splash_Controller::Leave(Game::Scenes scene) {
    for (float at = 2; at < 3; co_await NextFrame()) SetPerc((at = std::min(at + Time::Delta(), 3.0f)) / 3);
    const auto load = [scene] { Game::LoadScene(scene); };
    if (Progress::settings().ShowGDPRads) load();
    else _concentForm->Show(load);
}

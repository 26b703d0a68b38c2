#include "game/services/game_cloud_save_wrapper.h"

#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/render/renderer.h"
#include "engine/scene/future.h"
#include "engine/store/xml.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/shell/game_funcs.h"

COMPONENT(GameCloudSaveWrapper)

namespace {
constexpr const char* SavedGameName = "QVX3D";
constexpr int MostFailures = 3; // failed writes in a row before the game stops trying
constexpr int CoverWidth = 1024, CoverHeight = 700;

template<class... Arguments> void WriteLog(std::string_view pattern, const Arguments&... arguments) {
    Log::Info("$%$%$#$ TARVOLO_CLOUD_SAVE: {}", Format(pattern, arguments...));
}

int StarsOf(const GameCloudSaveWrapper::CloudProgress& progress) { return progress.levels ? Progress::Game::AllStarsFunc(*progress.levels) : 0; }

/// Returns false for games in which the player hasn't completed the driving tutorial. The player isn't asked to choose between such a
/// game and another.
bool IsBegun(const GameCloudSaveWrapper::CloudProgress& progress) {
    return progress.levels && (StarsOf(progress) > 0 || !progress.game || progress.game->Tutorial_StartLevel_Compleate);
}

/// Passes `done` the lower left part of the screen as a PNG, or an empty text when nothing is drawn.
void TakeCover(std::function<void(std::string)> done) {
    Renderer::CaptureNextFrame([done = std::move(done)](const std::vector<uint8_t>& screen, int width, int height) {
        if (screen.empty()) return done({});
        const auto png = std::make_shared<std::string>();
        const auto draw = [png, screen, width, height] {
            const int rows = std::min({height, CoverHeight, width * CoverHeight / CoverWidth}), columns = std::min(width, CoverWidth);
            std::vector<uint8_t> cover(size_t(CoverWidth) * CoverHeight * 3);
            for (int y = 0; y < rows; ++y)
                for (int x = 0; x < columns; ++x)
                    std::copy_n(&screen[size_t(y * width + x) * 4], 3, &cover[size_t((CoverHeight - 1 - y) * CoverWidth + x) * 3]);
            *png = Renderer::ToPng(cover, CoverWidth, CoverHeight);
        };
        Workers::Run(draw, [png, done] { done(std::move(*png)); });
    });
}

const Subscription mirrored = ServiceHooks::Get().onCloudSaveNeeded.AddForever([] {
    if (GameServices::IsSignedIn()) GameCloudSaveWrapper::Instance().SaveGameSave();
});
}

GameCloudSaveWrapper::CloudProgress::CloudProgress(bool fromProgress) : Sections(fromProgress ? Progress::sections() : Sections()) {}

void GameCloudSaveWrapper::CloudProgress::ReplaceLocalSave() const {
    struct LogMissing : FieldVisitor {
        void Field(const char*, void* value, const Type& type) override {
            if (!type.inner(value)) Log::Error("GameCloudSaveWrapper => not overrided Progress::{} but is null", type.name);
        }
    } logMissing;
    CloudProgress(*this).VisitFields(logMissing);
    Progress::Replace(*this);
}

bool GameCloudSaveWrapper::TryLoadGameSaves(AfterLoad actAfterLoad, SceneObject* objLoadr) {
    if (!GameServices::IsSignedIn()) return false;
    _afterLoad = std::move(actAfterLoad);
    WriteLog("LoadGameSaves");
    if (objLoadr) {
        _loader = objLoadr;
        objLoadr->SetActive(true);
    }
    Start(Read());
    return true;
}

Routine GameCloudSaveWrapper::Read() {
    WriteLog("OpenSavedGame {}", SavedGameName);
    // Hides only the loader: a late answer is still used.
    RoutineHandle timeout = GameFuncs::Instance().DoActionAfterTime(timeOutSecOpenSavedGame, [this] { HideLoader(); });
    Future<GameServices::SavedGameHandle> game;
    GameServices::Open(SavedGameName, game.Callback());
    co_await game;
    timeout.Stop();
    if (!*game) {
        WriteLog("OnSavedGameOpened_Error");
        HideLoader();
        co_return;
    }
    WriteLog("OnSavedGameOpened_Success {} {}", (*game)->name, (*game)->isOpen);

    Future<std::optional<std::string>> bytes;
    GameServices::Read(*game, bytes.Callback());
    co_await bytes;
    if (!*bytes) {
        WriteLog("OnSavedGameDataRead_Error");
    } else if ((*bytes)->empty()) {
        _storedStars = 0;
        Progress::settings().ShowCloudWindow = true;
    } else if (Receive(**bytes, (*game)->modified)) {
        co_return;
    }
    HideLoader();
}

bool GameCloudSaveWrapper::Receive(const std::string& text, DateTime timeChange) {
    CloudProgress progress;
    std::string reason;
    if (!Xml::Read(text, progress, reason)) Log::Error("The platform's copy of the saved game is damaged: {}", reason);
    const bool isBegun = IsBegun(progress);
    _storedStars = isBegun ? StarsOf(progress) : 0;
    if (isBegun) ShowCloudProgressWindow(std::move(progress), timeChange);
    return isBegun;
}

void GameCloudSaveWrapper::ShowCloudProgressWindow(CloudProgress progres, DateTime timeChange) {
    _loadedCloudProgress = std::make_shared<CloudProgress>(std::move(progres));
    _timeChange = timeChange;
    if (const auto afterLoad = std::exchange(_afterLoad, {})) afterLoad(*_loadedCloudProgress, timeChange);
}

void GameCloudSaveWrapper::HideLoader() {
    if (_loader) _loader->SetActive(false);
}

void GameCloudSaveWrapper::SaveGameSave() {
    _isWriteWanted = true;
    if (GameServices::IsSignedIn() && !_write.IsRunning()) _write = Start(Write());
}

void GameCloudSaveWrapper::OverwriteCloudSave() {
    Progress::instance().losses = {};
    _storedStars = 0;
    _loadedCloudProgress.reset(); // there is nothing to choose any more
    SaveGameSave();
}

Routine GameCloudSaveWrapper::Write() {
    WriteLog("SaveGameSave");
    // Reads the cloud save first: after a reinstallation, a new game must not overwrite it before the player could restore it.
    if (_storedStars < 0) co_await Start(Read());
    if (_storedStars < 0) co_return;
    for (int failures = 0; _isWriteWanted && failures < MostFailures;) {
        co_await NextFrame(); // waits for all other changes of this frame, to include them
        const bool isPoorer = StarsOf(CloudProgress(true)) < _storedStars || (_storedStars > 0 && !Progress::instance().losses.IsEmpty());
        if (isPoorer) {
            WriteLog("The stored game has {} stars and waits for the player's choice", _storedStars);
            co_return;
        }
        if (!_written) {
            Future<GameServices::SavedGameHandle> game;
            GameServices::Open(SavedGameName, game.Callback());
            co_await game;
            WriteLog(*game ? "OnSavedGameOpened_Success" : "OnSavedGameOpened_Error");
            if (!*game) co_return;
            _written = *game;
        }
        Future<std::string> cover;
        TakeCover(cover.Callback());
        co_await cover;

        _isWriteWanted = false;
        const CloudProgress progress(true);
        const int stars = StarsOf(progress);
        const DateTime now = DateTime::Now();
        // Of two saved games, the platform keeps the one with the longer playing time. Passes the current time instead, so that the
        // latest game wins.
        const std::string description =
            Format("Saved game at {} {}:{}{}", StringTable::ShortDate(now), now.Hour(), now.Minute() / 10, now.Minute() % 10);
        const GameServices::SavedGameUpdate update{TimeSpan{DateTime::UtcNow().Ticks()}, description, *cover};
        Future<bool> isWritten;
        GameServices::Commit(_written, update, Xml::Write(progress), isWritten.Callback());
        co_await isWritten;
        if (*isWritten) {
            WriteLog("OnSavedGameWritten_Success");
            _storedStars = stars;
            Progress::instance().losses = {}; // the copy that could have replaced the lost parts has just been overwritten
            failures = 0;
        } else {
            WriteLog("OnSavedGameWritten_Error");
            _written = nullptr;
            _isWriteWanted = true;
            ++failures;
        }
    }
}

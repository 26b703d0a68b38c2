#pragma once

#include "engine/device/game_services.h"
#include "game/data/progress/progress.h"
#include "game/foundation/instances.h"

#include <functional>
#include <memory>

/// Mirrors the whole saved game to the one that the platform keeps for its player, and reads it back. What was read replaces
/// nothing before the player says so. Does nothing while nobody is signed in.
class GameCloudSaveWrapper : public DontDestroyOnLoadInstance<GameCloudSaveWrapper> {
public:
    /// All sections of a saved game as one document.
    struct CloudProgress : Progress::Sections {
        CloudProgress() = default;
        /// With true it shares the sections of the game in play, and takes along what waits there for a newer game.
        explicit CloudProgress(bool fromProgress);
        /// Puts the sections in place of the player's; those that are missing stay.
        void ReplaceLocalSave() const;

        using FieldsBase = void;
        void VisitFields(FieldVisitor& visitor) { Visit(visitor, Names::Code); }
    };
    using AfterLoad = std::function<void(const CloudProgress&, DateTime)>;

    /// Reads the stored game. `actAfterLoad` gets it with the time of its last change, if there is one; `objLoadr` is shown
    /// meanwhile, and hidden here only when nothing comes of it. False when nobody is signed in.
    bool TryLoadGameSaves(AfterLoad actAfterLoad, SceneObject* objLoadr);
    /// Writes the game as it is when this frame is over. A stored game with more stars, or whole
    /// while this one isn't, stays until the player has chosen.
    void SaveGameSave();
    /// Writes it in any case.
    void KeepLocalSave();
    bool IsSaving() const { return _write.IsRunning(); }
    /// Whether the last write that was asked for arrived.
    bool IsSaved() const { return !_isWriteWanted; }
    /// As if this game had just been read.
    void ShowCloudProgressWindow(CloudProgress progres, DateTime timeChange);

    /// Whether it is known if there is a stored game.
    bool HasLooked() const { return _storedStars >= 0; }
    /// Whether a stored game was read in this run, and the newest that was.
    bool IsLoaded() const { return _loadedCloudProgress != nullptr; }
    const CloudProgress& CloudProgressData() const { return *_loadedCloudProgress; }
    DateTime TimeChange() const { return _timeChange; }

    FIELDS_OF(DontDestroyOnLoadInstance<GameCloudSaveWrapper>, timeOutSecOpenSavedGame)

private:
    Routine Read();
    Routine Write();
    /// False when it holds no game.
    bool Receive(const std::string& text, DateTime timeChange);
    void HideLoader();

    float timeOutSecOpenSavedGame = 5;
    AfterLoad _afterLoad;
    Ref<SceneObject> _loader;
    std::shared_ptr<const CloudProgress> _loadedCloudProgress;
    DateTime _timeChange;

    GameServices::SavedGameHandle _written; ///< open for writing from the first write on
    RoutineHandle _write;
    bool _isWriteWanted = false; // until it is written
    int _storedStars = -1;       ///< of the stored game; -1 until somebody has looked
};

#pragma once

#include "engine/device/game_services.h"
#include "game/data/progress/progress.h"
#include "game/foundation/instances.h"

#include <functional>
#include <memory>

/// Copies the saved game to the player's account on the platform, and reads it back. A game that was read replaces nothing until the
/// player agrees. Does nothing while no one is signed in.
class GameCloudSaveWrapper : public DontDestroyOnLoadInstance<GameCloudSaveWrapper> {
public:
    /// All sections of a saved game as one document.
    struct CloudProgress : Progress::Sections {
        CloudProgress() = default;
        /// If `fromProgress` is true, shares the sections of the current game, and includes the items, boxes and cars that only a
        /// newer version of the game knows.
        explicit CloudProgress(bool fromProgress);
        /// Replaces sections of the player's saved game with the ones in this copy. Sections that the copy lacks stay as they are.
        void ReplaceLocalSave() const;

        using FieldsBase = void;
        void VisitFields(FieldVisitor& visitor) { Visit(visitor, Names::Code); }
    };
    using AfterLoad = std::function<void(const CloudProgress&, DateTime)>;

    /// Reads the stored game. If there is one, calls `actAfterLoad` with it and the time of its last change. `objLoadr` is shown while
    /// reading, and hidden here only if no game was found. Returns false when no one is signed in.
    bool TryLoadGameSaves(AfterLoad actAfterLoad, SceneObject* objLoadr);
    /// Writes the game at the end of this frame. Waits for the player's choice instead if the stored game has more stars, or if parts
    /// of this game were lost but the stored one is intact.
    void SaveGameSave();
    /// Writes this game in any case, after the player has chosen it.
    void OverwriteCloudSave();
    bool IsSaving() const { return _write.IsRunning(); }
    /// Whether the last requested write has succeeded. Valid when `IsSaving` is false.
    bool IsSaved() const { return !_isWriteWanted; }
    /// Called with the stored game when it has been read: keeps it, and passes it to the callback given to `TryLoadGameSaves`.
    void ShowCloudProgressWindow(CloudProgress progres, DateTime timeChange);

    /// Whether it's already known if there is a stored game.
    bool HasLooked() const { return _storedStars >= 0; }
    /// Whether a stored game has been read. If so, `CloudProgressData` returns it, and `TimeChange` returns the time of its last
    /// change.
    bool IsLoaded() const { return _loadedCloudProgress != nullptr; }
    const CloudProgress& CloudProgressData() const { return *_loadedCloudProgress; }
    DateTime TimeChange() const { return _timeChange; }

    FIELDS_OF(DontDestroyOnLoadInstance<GameCloudSaveWrapper>, timeOutSecOpenSavedGame)

private:
    Routine Read();
    Routine Write();
    /// Returns false when the text contains no game worth restoring.
    bool Receive(const std::string& text, DateTime timeChange);
    void HideLoader();

    float timeOutSecOpenSavedGame = 5;
    AfterLoad _afterLoad;
    Ref<SceneObject> _loader;
    std::shared_ptr<const CloudProgress> _loadedCloudProgress;
    DateTime _timeChange;

    GameServices::SavedGameHandle _written; ///< open for writing since the first write
    RoutineHandle _write;
    bool _isWriteWanted = false; // stays set until a write succeeds
    int _storedStars = -1;       ///< stars in the stored game; -1: not known yet
};

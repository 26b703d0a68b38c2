#pragma once

#include "engine/device/game_services.h"
#include "game/data/progress/progress.h"
#include "game/foundation/instances.h"

#include <functional>
#include <memory>

/// Writes and reads the cloud save, a copy of the saved game in the player's account on the platform. The cloud save replaces the game
/// on this device only if the player agrees. Does nothing while no one is signed in.
class GameCloudSaveWrapper : public DontDestroyOnLoadInstance<GameCloudSaveWrapper> {
public:
    /// All sections of a saved game as one document.
    struct CloudProgress : Progress::Sections {
        CloudProgress() = default;
        /// If `fromProgress` is true, refers to the sections of the current game instead of copying them. Includes the items, boxes
        /// and cars that only a newer version of the game knows.
        explicit CloudProgress(bool fromProgress);
        /// Replaces sections of the player's saved game with the ones in this copy. Sections that the copy lacks stay as they are.
        void ReplaceLocalSave() const;

        using FieldsBase = void;
        void VisitFields(FieldVisitor& visitor) { Visit(visitor, Names::Code); }
    };
    using AfterLoad = std::function<void(const CloudProgress&, DateTime)>;

    /// Reads the cloud save. If there is one, calls `actAfterLoad` with it and the time of its last change. Shows `objLoadr` while
    /// reading, and hides it again if no cloud save was found; otherwise `actAfterLoad` has to hide it. Returns false when no one is
    /// signed in.
    bool TryLoadGameSaves(AfterLoad actAfterLoad, SceneObject* objLoadr);
    /// Copies the game to the cloud save at the end of this frame. Waits for the player's choice instead if the cloud save has more
    /// stars, or if it could replace lost parts of the game on this device.
    void SaveGameSave();
    /// Replaces the cloud save in any case. Call when the player has chosen the game on this device.
    void OverwriteCloudSave();
    bool IsSaving() const { return _write.IsRunning(); }
    /// Whether the last requested write has succeeded. Valid when `IsSaving` is false.
    bool IsSaved() const { return !_isWriteWanted; }
    /// Called with the cloud save when it has been read: keeps it, and passes it to the callback given to `TryLoadGameSaves`.
    void ShowCloudProgressWindow(CloudProgress progres, DateTime timeChange);

    /// Returns false until it's known whether there is a cloud save.
    bool HasLooked() const { return _storedStars >= 0; }
    /// Whether a cloud save has been read. If so, `CloudProgressData` returns it, and `TimeChange` returns the time of its last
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
    int _storedStars = -1;       ///< stars in the cloud save; 0 if there is none, -1 if not known yet
};

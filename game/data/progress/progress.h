#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "game/data/progress/sections.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Stores each of its fields as a separate entry in the preferences, with one set of entries per save slot. Saves everything after
/// each scene load and each transaction, every few seconds between fights, and when the game is suspended or quits. So if the process
/// is killed, the player loses the last few seconds at most, and nothing that they have paid for.
class ProgressBase : public Component {
public:
    /// Writes all entries to the preferences, whose file is written at the end of the frame. An entry that fails doesn't stop the
    /// others.
    void SaveAll();
    /// Calls `SaveAll` at the end of this frame, once for any number of requests.
    void SaveSoon() { _isSaveWanted = true; }
    /// Writes one entry. Also requests an update of the saved game's copy in the player's account.
    void SaveField(std::string_view fieldName);
    /// Resets every field, in memory only.
    void ClearAllFields();
    /// Saves, then loads another slot.
    virtual void ChangeProgress(int newProgressIndex);

    int curProgressSelected = 1; ///< both 0 and 1 mean the first slot

    /// Class names of the entries that couldn't be loaded completely. Saved as well, until the player has chosen between this saved
    /// game and the copy in their account, or there turns out to be no copy.
    struct Losses {
        std::vector<std::string> older; ///< entries loaded from the previous save
        std::vector<std::string> partly, gone;
        bool isTold = false;
        bool IsEmpty() const { return older.empty() && partly.empty() && gone.empty(); }
        FIELDS(older, partly, gone, isTold)
    } losses;

    FIELDS_OF(Component)

protected:
    /// Keeps whatever can be read of a corrupt entry, and stores its original text under its key plus ".bad".
    void LoadAllFields();
    virtual void VisitEntries(FieldVisitor& visitor) = 0;

    void OnCreated() override;
    void OnLateFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    std::string KeyOf(const char* name, const Type& type) const;
    void Write(const char* name, void* value, const Type& type) const;
    void Load(const char* name, void* value, const Type& type);

    bool _isSaveWanted = false;
    double _nextSave = 0; // when to save automatically again, in real seconds
};

/// The player's saved game, in sections with rules of their own. Created and loaded on first use. A section can be replaced as a
/// whole; changes to the old one then have no effect.
class Progress : public ProgressBase {
public:
#define DECLARE(Class, name, entry, cloud) class Class;
    PROGRESS_SECTIONS(DECLARE)
#undef DECLARE

    // Records that several sections use
    struct GiftBox;
    struct SlotBoxUnlocking;
    struct ItemProgress;
    struct DailyBonusArr;
    struct AbstractGadget;

    Progress();
    ~Progress() override;
    static Progress& instance();
    static void Save() { instance().SaveAll(); }

    /// All sections, of the current game or of a copy. Sections that a copy lacks are null.
    struct Sections {
        enum class Names { Entry, Code, Cloud };
        /// Visits the sections. `names` selects which of a section's names the visitor gets; sections without such a name are skipped.
        void Visit(FieldVisitor& visitor, Names names);

#define KEEP(Class, name, entry, cloud) std::shared_ptr<Class> name;
        PROGRESS_SECTIONS(KEEP)
#undef KEEP

        /// XML documents with the items, boxes and cars that only a newer version of the game knows. A document without such records
        /// is empty; if all three are, `newerThings` is null. The copy in the player's account includes these records, and older
        /// versions ignore them.
        struct NewerThings {
            std::string items, boxes, cars;
            FIELDS(items, boxes, cars)
        };
        std::optional<NewerThings> newerThings = NewerThings();
    };
    /// The sections of the current game, shared rather than copied, and the records set aside for a newer version.
    static Sections sections();
    /// Replaces the player's sections with these and saves them immediately. Sections that are null here stay as they are.
    static void Replace(const Sections& sections);

    // Getter and setter of each section. The setter also saves the section immediately, even if it's the same object as before.
#define REACH(Class, name, entry, cloud)                                                                                                             \
    static Class& name() { return *instance()._sections.name; }                                                                                      \
    static void name(std::shared_ptr<Class> section) {                                                                                               \
        instance()._sections.name = std::move(section);                                                                                              \
        instance().SaveField(#entry);                                                                                                                \
    }
    PROGRESS_SECTIONS(REACH)
#undef REACH

    /// Resets the current slot. The stored entries follow with the next full save.
    static void ResetProgress();
    /// Switches to another save slot and restarts from the splash scene.
    void ChangeProgress(int newProgressIndex) override;

    using GiftBoxes = std::vector<std::shared_ptr<GiftBox>>;
    static GiftBoxes GetNotUnlockingBoxes();
    /// Returns the boxes that are in no slot.
    static GiftBoxes FilterNotUnlockingBoxes(const GiftBoxes& giftBoxes);

    void VisitFields(FieldVisitor& visitor);
    using FieldsBase = ProgressBase;

protected:
    void VisitEntries(FieldVisitor& visitor) override { VisitFields(visitor); }

private:
    Sections _sections;
};

/// Returns the first record that passes `test`, or null. Records are shared because screens keep references to them.
template<class T, class Test> std::shared_ptr<T> FindRecord(const std::vector<std::shared_ptr<T>>& records, Test&& test) {
    for (const auto& record : records)
        if (test(*record)) return record;
    return nullptr;
}

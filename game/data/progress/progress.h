#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "game/data/progress/sections.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Keeps each of its fields as an entry of its own in the preferences, one set of entries for each slot. Everything is written
/// whenever a scene has loaded, after each trade, every few seconds between fights, and when the game is put aside or ends: whoever kills
/// it takes the last moments at most, and nothing that was paid for.
class ProgressBase : public Component {
public:
    /// Writes all entries; the file follows at the end of the frame. One that fails doesn't stop the others.
    void SaveAll();
    /// The same when this frame is over, once for all who ask.
    void SaveSoon() { _isSaveWanted = true; }
    /// Also asks for the copy that the player's account keeps.
    void SaveField(std::string_view fieldName);
    /// Every field becomes as new, in memory.
    void ClearAllFields();
    /// Saves, then goes on with what another slot holds.
    virtual void ChangeProgress(int newProgressIndex);

    int curProgressSelected = 1; ///< 0 and 1 are the first slot

    /// What didn't come back whole when the entries were read, by the names of their classes. Saved with them, until the player has chosen
    /// between this game and the copy that his account keeps, or there is none.
    struct Losses {
        std::vector<std::string> older; ///< stand as the save before had them
        std::vector<std::string> partly, gone;
        bool isTold = false;
        bool IsEmpty() const { return older.empty() && partly.empty() && gone.empty(); }
        FIELDS(older, partly, gone, isTold)
    } losses;

    FIELDS_OF(Component)

protected:
    /// Of a damaged entry stays what can be read; its text is set aside under the key with ".bad".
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
    double _nextSave = 0; // real time
};

/// The player's game, in sections that have their own rules. Made and loaded on first use. A section may be replaced as a whole;
/// those who still hold the old one keep a thing that no longer counts.
class Progress : public ProgressBase {
public:
#define DECLARE(Class, name, entry, cloud) class Class;
    PROGRESS_SECTIONS(DECLARE)
#undef DECLARE

    // Records that several sections name
    struct GiftBox;
    struct SlotBoxUnlocking;
    struct ItemProgress;
    struct DailyBonusArr;
    struct AbstractGadget;

    Progress();
    ~Progress() override;
    static Progress& instance();
    static void Save() { instance().SaveAll(); }

    /// All sections, of this game or of a copy. One that is missing there is null.
    struct Sections {
        enum class Names { Entry, Code, Cloud };
        /// Under the names that one of the three places gives them.
        void Visit(FieldVisitor& visitor, Names names);

#define KEEP(Class, name, entry, cloud) std::shared_ptr<Class> name;
        PROGRESS_SECTIONS(KEEP)
#undef KEEP

        /// What a game has put aside for a newer one, in a copy that others may get: one document of each kind, or an empty text. Older
        /// games pass over it. A copy is written without it where nothing waits.
        struct NewerThings {
            std::string items, boxes, cars;
            FIELDS(items, boxes, cars)
        };
        std::optional<NewerThings> newerThings = NewerThings();
    };
    /// The player's game, shared, with what waits there for a newer one.
    static Sections sections();
    /// Puts these in place of the player's, and stores them at once. Those that are missing stay.
    static void Replace(const Sections& sections);

    // Each section, and its replacement, which is stored at once. Giving the section that is already there stores it.
#define REACH(Class, name, entry, cloud)                                                                                                             \
    static Class& name() { return *instance()._sections.name; }                                                                                      \
    static void name(std::shared_ptr<Class> section) {                                                                                               \
        instance()._sections.name = std::move(section);                                                                                              \
        instance().SaveField(#entry);                                                                                                                \
    }
    PROGRESS_SECTIONS(REACH)
#undef REACH

    /// Starts over in this slot. The stored entries follow with the next full save.
    static void ResetProgress();
    /// Another slot begins at the very start of the game.
    void ChangeProgress(int newProgressIndex) override;

    using GiftBoxes = std::vector<std::shared_ptr<GiftBox>>;
    static GiftBoxes GetNotUnlockingBoxes();
    /// Those that no slot holds.
    static GiftBoxes FilterNotUnlockingBoxes(const GiftBoxes& giftBoxes);

    void VisitFields(FieldVisitor& visitor);
    using FieldsBase = ProgressBase;

protected:
    void VisitEntries(FieldVisitor& visitor) override { VisitFields(visitor); }

private:
    Sections _sections;
};

/// The first record that fits, or null. Records are shared, since screens hold on to them.
template<class T, class Test> std::shared_ptr<T> FindRecord(const std::vector<std::shared_ptr<T>>& records, Test&& test) {
    for (const auto& record : records)
        if (test(*record)) return record;
    return nullptr;
}

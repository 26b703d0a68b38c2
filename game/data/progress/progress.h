#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"

#include <memory>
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

    /// What didn't come back whole when the entries were read, by the names of their classes.
    struct Losses {
        std::vector<std::string> older; ///< stand as the save before had them
        std::vector<std::string> partly, gone;
        bool IsEmpty() const { return older.empty() && partly.empty() && gone.empty(); }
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

/// The player's game: 21 sections, each with its own rules. Made and loaded on first use. A section may be replaced as a whole;
/// those who still hold the old one keep a thing that no longer counts.
class Progress : public ProgressBase {
public:
    class Arena;
    class CachedData;
    class IdentifiedGiftBoxesManeger;
    class LibraryProgress;
    class RepeatOffers;
    class SlotsBoxUnlockingManager;
    class Tutorial;
    class User;
    class Game;
    class PremiumShop;
    class WeeklyMission;
    class Cinema;
    class Levels;
    class Cars;
    class Drones;
    class Bombs;
    class Gadgets;
    class Equipments;
    class Achievements;
    class Settings;
    class Analitics;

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

    // Each section, and its replacement, which is stored at once. Giving the section that is already there stores it.
#define SECTION(Class, name, field)                                                                                                                  \
    static Class& name() { return *instance().field; }                                                                                               \
    static std::shared_ptr<Class> name##Shared() { return instance().field; }                                                                        \
    static void name(std::shared_ptr<Class> section) {                                                                                               \
        instance().field = std::move(section);                                                                                                       \
        instance().SaveField(#field);                                                                                                                \
    }
    SECTION(Arena, arena, _arena)
    SECTION(CachedData, cachedData, _cachedData)
    SECTION(IdentifiedGiftBoxesManeger, identifiedGiftBoxesManager, _identifiedGiftBoxesManager)
    SECTION(LibraryProgress, libraryProgressManager, _libraryProgressManager)
    SECTION(RepeatOffers, repeatOffers, _repeatOffers)
    SECTION(SlotsBoxUnlockingManager, slotsBoxUnlockingManager, _slotsBoxUnlockingManager)
    SECTION(Tutorial, tutorial, _tutorial)
    SECTION(User, user, _user)
    SECTION(Game, game, p_game)
    SECTION(PremiumShop, premShop, p_premShop)
    SECTION(WeeklyMission, weeklyMission, p_weeklyMission)
    SECTION(Cinema, cinema, p_cinema)
    SECTION(Levels, levels, p_levels)
    SECTION(Cars, cars, p_cars)
    SECTION(Drones, drones, p_drones)
    SECTION(Bombs, bombs, p_bombs)
    SECTION(Gadgets, gadgets, p_gadgets)
    SECTION(Equipments, equipments, p_equipments)
    SECTION(Achievements, achievements, p_achievements)
    SECTION(Settings, settings, p_settings)
    SECTION(Analitics, analitics, p_analitics)
#undef SECTION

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
    std::shared_ptr<Arena> _arena;
    std::shared_ptr<CachedData> _cachedData;
    std::shared_ptr<IdentifiedGiftBoxesManeger> _identifiedGiftBoxesManager;
    std::shared_ptr<LibraryProgress> _libraryProgressManager;
    std::shared_ptr<RepeatOffers> _repeatOffers;
    std::shared_ptr<SlotsBoxUnlockingManager> _slotsBoxUnlockingManager;
    std::shared_ptr<Tutorial> _tutorial;
    std::shared_ptr<User> _user;
    std::shared_ptr<Game> p_game;
    std::shared_ptr<PremiumShop> p_premShop;
    std::shared_ptr<WeeklyMission> p_weeklyMission;
    std::shared_ptr<Cinema> p_cinema;
    std::shared_ptr<Levels> p_levels;
    std::shared_ptr<Cars> p_cars;
    std::shared_ptr<Drones> p_drones;
    std::shared_ptr<Bombs> p_bombs;
    std::shared_ptr<Gadgets> p_gadgets;
    std::shared_ptr<Equipments> p_equipments;
    std::shared_ptr<Achievements> p_achievements;
    std::shared_ptr<Settings> p_settings;
    std::shared_ptr<Analitics> p_analitics;
};

/// The first record that fits, or null. Records are shared, since screens hold on to them.
template<class T, class Test> std::shared_ptr<T> FindRecord(const std::vector<std::shared_ptr<T>>& records, Test&& test) {
    for (const auto& record : records)
        if (test(*record)) return record;
    return nullptr;
}

#include "game/data/progress/repair.h"

#include "engine/store/preferences.h"
#include "engine/store/xml.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/config/cars.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/leagues.h"
#include "game/data/config/tiers.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"

#include <cmath>

namespace {
void EachInside(void* value, const Type& type, FieldVisitor& visitor) {
    using Kind = Type::Kind;
    if (type.kind == Kind::Object) type.visit(value, visitor);
    if (type.kind == Kind::List)
        for (size_t i = 0; i < type.count(value); ++i) visitor.Field("", type.at(value, i), *type.item);
    if (type.kind == Kind::Pointer || type.kind == Kind::Optional)
        if (void* inner = type.inner(value)) visitor.Field("", inner, *type.item);
}

/// Clamps all integers to a range that is safe to calculate with, and replaces infinite or NaN floats with 0.
struct Tamer : FieldVisitor {
    static constexpr int Most = 1'000'000'000;

    void Field(const char*, void* value, const Type& type) override {
        using Kind = Type::Kind;
        if (type.kind == Kind::Int) {
            int& number = *static_cast<int*>(value);
            number = std::clamp(number, -Most, Most);
        } else if (type.kind == Kind::Float) {
            float& number = *static_cast<float*>(value);
            if (!std::isfinite(number)) number = 0;
        } else EachInside(value, type, *this);
    }
};

/// Gives a new id to each record whose id is below `minimum` or already taken. Returns the largest id.
template<class T> int Distinguish(std::vector<std::shared_ptr<T>>& records, int T::*id, int minimum, int largest) {
    largest = std::max(largest, minimum - 1);
    for (const auto& record : records) largest = std::max(largest, (*record).*id);
    std::set<int> ids;
    for (const auto& record : records)
        if ((*record).*id < minimum || !ids.insert((*record).*id).second) (*record).*id = ++largest;
    return largest;
}

/// Returns the latest start time of any running timer. If that is in the future, the clock was wrong.
DateTime LatestBegin() {
    const auto& shop = Progress::premShop();
    const auto& week = Progress::weeklyMission();
    const auto& cinema = Progress::cinema();
    std::vector<DateTime> begins = {shop.StartTime,
                                    shop.TakeFreeResourcesBox,
                                    week.TimeStart_Week,
                                    cinema.StartTime,
                                    cinema.LastPanel_Time,
                                    Progress::levels().BoxOnLevel_StartTime,
                                    Progress::game().TimeLastCollected_DailyBonus};
    for (const auto& mission : week.Missions) begins.push_back(mission->StartTime);
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) begins.push_back(slot->startTimeToUnlocking);
    for (const auto& league : Progress::arena().leagues)
        for (const auto& user : league->users) begins.push_back(user->dateTimeLastAddedKills);
    return std::ranges::max(begins);
}

/// Moves every future date back by `ahead`, but not into the past. Resets the time of the last daily bonus to midnight.
void MoveBack(DateTime now, TimeSpan ahead) {
    struct : FieldVisitor {
        DateTime now;
        TimeSpan ahead;
        void Field(const char* name, void* value, const Type& type) override {
            if (type.kind != Type::Kind::Date) return EachInside(value, type, *this);
            if (std::string_view(name) == "dateTimeEndLeague") return; // `ShortenWaits` corrects the end of a league
            DateTime& date = *static_cast<DateTime*>(value);
            if (date > now) date = std::max(now.WithKind(date.GetKind()), date - ahead);
        }
    } mover;
    mover.now = now;
    mover.ahead = ahead;
    Progress::instance().VisitFields(mover);
    auto& lastBonus = Progress::game().TimeLastCollected_DailyBonus;
    lastBonus = lastBonus.Date();
    // The shop shows the time left of the VIP offer, which has to end with the VIP status.
    const auto& game = Progress::game();
    const auto offer = Progress::premShop().GetItemVisual_SpecOfferByType(Contracts::Purchaser_v2::Type::VIP);
    if (offer && game.VIP_Active) offer->dateTimeTurnOff = offer->dateTimeToCanNextShow = game.VIP_End();
}

/// Limits waiting times in the arena to those in its tables, in case they were saved with a wrong clock. The end of a league gets a
/// day of tolerance, since the clock may also be some hours behind now.
void ShortenWaits(DateTime now) {
    const auto& constants = GameConstants::Instance();
    auto& tickets = Progress::arena().tickets;
    tickets.dateTimeToNext = std::min(tickets.dateTimeToNext, now.AddMinutes(constants.minutesToNextTicket));
    tickets.dateTimeToNextVideo = std::min(tickets.dateTimeToNextVideo, now.AddMinutes(constants.minutesToNextTicketVideo));
    for (const auto& league : Progress::arena().leagues)
        if (const auto* row = LeaguesConfig::Instance().TryGetById(league->id))
            league->dateTimeEndLeague = std::min(league->dateTimeEndLeague, now.Date().AddDays(row->daysDuration + 1));
}

constexpr const char* NewerThings[] = {"items", "boxes", "cars"};
std::string KeyOfNewer(const char* kind) {
    const int slot = Progress::instance().curProgressSelected;
    return Format("newer {} {}", kind, slot > 1 ? slot : 0); // 0 and 1 are the same slot
}

/// Removes from `list` the records that only a newer version of the game knows, and stores them separately until such a version runs.
/// Such records occur, for example, when two computers share the folder of the saved game. `id` is the member that identifies a
/// record.
template<class Section, class Record, class IsKnown>
void SortOutNewer(const char* kind, Section& section, std::vector<std::shared_ptr<Record>> Section::*list, int Record::*id, IsKnown&& isKnown) {
    const std::string key = KeyOfNewer(kind);
    auto& records = section.*list;
    Section newer;
    std::string reason;
    if (Preferences::Has(key)) Xml::Read(Preferences::GetText(key), newer, reason);
    Tamer().Field("", &newer, TypeOf<Section>());
    bool isBack = false;
    for (const auto& record : newer.*list) { // if the game was killed while saving, a record may be in `records`, too
        if (std::ranges::any_of(records, [&](const auto& each) { return (*each).*id == (*record).*id; })) continue;
        records.push_back(record);
        isBack = isBack || isKnown(*record);
    }
    const auto unknown = std::stable_partition(records.begin(), records.end(), [&](const auto& record) { return isKnown(*record); });
    (newer.*list).assign(unknown, records.end());
    records.erase(unknown, records.end());
    if ((newer.*list).empty()) Preferences::Delete(key);
    else Preferences::SetText(key, Xml::Write(newer));
    if (isBack) Progress::Save(); // the restored records aren't stored anywhere else
}

void MendItemsAndBoxes() {
    auto& items = Progress::equipments();
    std::erase_if(items._elems, [](const auto& item) { return !IsNamed(item->type); });
    SortOutNewer("items", items, &Progress::Equipments::_elems, &Progress::Equipments::EquipmentData::progressElemID,
                 [](const auto& item) { return item.Config() != nullptr; });
    for (const auto& item : items._elems) item->tier = std::clamp(item->tier, TiersConfig::MIN_TIER, std::max(1, TiersConfig::Instance().MaxTier()));
    items._maxId = Distinguish(items._elems, &Progress::Equipments::EquipmentData::progressElemID, 0, items._maxId - 1) + 1;
    auto& boxes = Progress::identifiedGiftBoxesManager();
    const auto isKnown = [&kinds = GiftBoxesConfig::Instance().GiftBoxes](auto type) {
        return std::ranges::find(kinds, type, &GiftBoxesConfig::GiftBox::GiftBoxType) != kinds.end();
    };
    std::erase_if(boxes.giftBoxes, [](const auto& box) { return box->type == GiftBoxesConfig::GiftBox::GiftBox_Type::none; });
    SortOutNewer("boxes", boxes, &Progress::IdentifiedGiftBoxesManeger::giftBoxes, &Progress::GiftBox::progressId,
                 [&](const Progress::GiftBox& box) { return isKnown(box.type); });
    if (auto& onMap = Progress::levels().BoxOnLevel_Type; !isKnown(onMap)) onMap = {};
    boxes.maxId = Distinguish(boxes.giftBoxes, &Progress::GiftBox::progressId, 1, boxes.maxId);
}

void MendCars() {
    auto& cars = Progress::cars().List;
    const auto isKnown = [&catalog = CarsData::Instance().Cars](const Progress::Cars::Car& car) {
        return std::ranges::find(catalog, car.ID, &CarsData::Car::ID) != catalog.end();
    };
    // Drop the records of unknown cars that the player neither owns nor has cards for. They contain nothing: every version saves a
    // record for each of its cars.
    std::erase_if(cars, [&](const auto& car) { return !isKnown(*car) && !car->Buyed && car->UpgradeCards_Count <= 0; });
    SortOutNewer("cars", Progress::cars(), &Progress::Cars::List, &Progress::Cars::Car::ID, isKnown);
    auto& current = Progress::game().CurrentCarId;
    if (!FindRecord(cars, [&](const auto& car) { return car.ID == current; })) current = 0;
    KeepKnown(
        cars, [](const auto& car) { return car.ID; }, [](int) { return true; });
    std::set<int> carried; // a restored car may carry items that are on another car by now
    for (const auto& car : cars)
        for (const auto& [type, slot] : car->GetAllSlots())
            if (slot->IsBusy() && !carried.insert(slot->progressElemID).second) slot->UnEquip();
    for (const auto& car : cars) {
        car->ActiveLevel_Upgrade = std::clamp(car->ActiveLevel_Upgrade, 0, CarsUpgrades::Instance().GetMaxLevelUpgrade(car->ID));
        car->UpgradeCards_Level = std::clamp(car->UpgradeCards_Level, 0, 1000);
    }
}

void MendDays() {
    auto& days = Progress::game().DailyBonusArrs_Indexes;
    const auto& bonuses = DailyBonusConfig::Instance().DailyBonusesList;
    KeepKnown(
        days, [](const auto& day) { return day.DayNumber; }, [&](int day) { return day >= 1 && day <= int(bonuses.size()); });
    for (const auto& day : days) {
        const int last = int(bonuses[size_t(day->DayNumber - 1)].ListProgressiveDailyBonuses.size()) - 1;
        day->LastIndexCollectedBonus = std::clamp(day->LastIndexCollectedBonus, -1, std::max(-1, last));
        day->CurrentIndexBonus = std::clamp(day->CurrentIndexBonus, 0, std::max(0, last));
    }
}
}

bool HasUnknownContent() {
    return std::ranges::any_of(NewerThings, [](const char* kind) { return Preferences::Has(KeyOfNewer(kind)); });
}
Progress::Sections Progress::sections() {
    Sections sections = instance()._sections;
    const auto get = [](const char* kind) { return Preferences::GetText(KeyOfNewer(kind)); };
    if (HasUnknownContent()) sections.newerThings = {get("items"), get("boxes"), get("cars")};
    else sections.newerThings.reset();
    return sections;
}
void StashUnknown(const Progress::Sections& sections) {
    const auto newer = sections.newerThings.value_or(Progress::Sections::NewerThings());
    const auto put = [](const auto& section, const char* kind, const std::string& text) {
        if (!section) return; // a null section isn't replaced, so the records stored for it stay
        if (text.empty()) Preferences::Delete(KeyOfNewer(kind));
        else Preferences::SetText(KeyOfNewer(kind), text);
    };
    put(sections.equipments, "items", newer.items);
    put(sections.identifiedGiftBoxesManager, "boxes", newer.boxes);
    put(sections.cars, "cars", newer.cars);
}

void FixFutureDates() {
    static const DateTime First(2026, 1, 1, 0, 0, 0, DateTime::Kind::Utc); // no correct clock shows an earlier time
    const DateTime latest = LatestBegin();
    if (GameClock::Now() < First) GameClock::Value() = std::max(latest, First); // the device's clock isn't set, e.g. without a battery
    const DateTime now = GameClock::Now();
    if (latest > now.AddMinutes(1)) MoveBack(now, latest - now); // clocks may differ by a few seconds
    ShortenWaits(now);
}

void ClampValues() {
    Tamer tamer;
    Progress::instance().VisitFields(tamer);
    auto& tickets = Progress::arena().tickets.count;
    tickets = std::clamp(tickets, 0, 100); // limited, since the lobby draws every ticket
    auto& step = Progress::game().LevelTimePickLockingGiftBox;
    step = std::max(step, Progress::Game::STARTED_LEVEL_TIME_PICKLOCKING);
    MendItemsAndBoxes();
    MendCars();
    MendDays();
}

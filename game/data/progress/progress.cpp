#include "game/data/progress/progress.h"

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/store/preferences.h"
#include "engine/store/xml.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/fight.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/cars.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"

COMPONENT(Progress)

namespace {
constexpr const char* SavedLosses = "losses";

template<class Call> struct EachField : FieldVisitor {
    explicit EachField(Call call) : call(std::move(call)) {}
    void Field(const char* name, void* value, const Type& type) override { call(name, value, type); }
    Call call;
};
}

std::string ProgressBase::KeyOf(const char* name, const Type& type) const {
    const std::string slot = curProgressSelected > 1 ? std::to_string(curProgressSelected) : "";
    return slot + (type.kind == Type::Kind::Pointer ? "Progress+" + type.name : "System.Int32") + "+" + name;
}

void ProgressBase::Write(const char* name, void* value, const Type& type) const {
    try {
        const bool isSection = type.kind == Type::Kind::Pointer;
        Preferences::SetText(KeyOf(name, type), Xml::Write(isSection ? type.inner(value) : value, isSection ? *type.item : type));
    } catch (const std::exception& error) {
        Log::Error("{} can't be saved: {}", name, error.what());
    }
}

void ProgressBase::Load(const char* name, void* value, const Type& type) {
    const bool isSection = type.kind == Type::Kind::Pointer;
    const auto renew = [&] { return isSection ? type.make(value) : &(*static_cast<int*>(value) = 0); };
    const std::string key = KeyOf(name, type);
    void* fresh = renew();
    const auto& rescue = Preferences::LastRescue();
    if (!Preferences::Has(key)) {
        if (!rescue.file.empty()) losses.gone.push_back(type.name);
        return;
    }
    if (std::ranges::count(rescue.older, key) > 0) losses.older.push_back(type.name);
    const std::string text = Preferences::GetText(key);
    std::string reason;
    if (Xml::Read(text, fresh, isSection ? *type.item : type, reason)) return;
    losses.partly.push_back(type.name);
    Log::Error("{} is damaged; what can be read stays: {}", key, reason);
    if (!Preferences::Has(key + ".bad")) Preferences::SetText(key + ".bad", text);
}

void ProgressBase::SaveAll() {
    constexpr double Often = 8; // seconds from one save to the next automatic one
    _isSaveWanted = false;
    _nextSave = Time::RealNow() + Often;
    EachField each([this](const char* name, void* value, const Type& type) { Write(name, value, type); });
    VisitEntries(each);
    if (losses.IsEmpty()) Preferences::Delete(SavedLosses);
    else Preferences::SetText(SavedLosses, Xml::Write(losses));
    Preferences::FlushSoon();
}

void ProgressBase::SaveField(std::string_view fieldName) {
    ServiceHooks::Get().onCloudSaveNeeded();
    EachField each([&](const char* name, void* value, const Type& type) {
        if (name == fieldName) Write(name, value, type);
    });
    VisitEntries(each);
    Preferences::FlushSoon();
}

void ProgressBase::ClearAllFields() {
    losses = {};
    EachField each([](const char*, void* value, const Type& type) {
        if (type.kind == Type::Kind::Pointer) type.make(value);
        else *static_cast<int*>(value) = 0;
    });
    VisitEntries(each);
}

void ProgressBase::LoadAllFields() {
    losses = {};
    EachField each([this](const char* name, void* value, const Type& type) { Load(name, value, type); });
    VisitEntries(each);
    std::string reason;
    if (losses.IsEmpty() && Preferences::Has(SavedLosses)) Xml::Read(Preferences::GetText(SavedLosses), losses, reason);
}

void ProgressBase::ChangeProgress(int newProgressIndex) {
    SaveAll();
    curProgressSelected = newProgressIndex;
    LoadAllFields();
    curProgressSelected = newProgressIndex;
}

void ProgressBase::OnCreated() {
    Scenes::onLoaded.Add(*this, [this](const Scene&, LoadMode) { SaveAll(); });
}
void ProgressBase::OnLateFrame() {
    if (_isSaveWanted || (Time::RealNow() > _nextSave && !Fight::IsGamePlay())) SaveAll();
}
void ProgressBase::OnPause(bool) { SaveAll(); }
void ProgressBase::OnQuit() {
    SaveAll();
    Preferences::Flush();
}

namespace {
Ref<Progress> theProgress;
}

Progress::Progress() { ClearAllFields(), curProgressSelected = 1; }
Progress::~Progress() = default;

Progress& Progress::instance() {
    if (theProgress) return *theProgress;
    SceneObject& object = SceneObject::Create("_progress");
    Scenes::MakePersistent(object);
    Progress& made = object.Add<Progress>();
    theProgress = &made; // the sections may access each other while they load
    made.LoadAllFields();
    return made;
}

void Progress::Sections::Visit(FieldVisitor& visitor, Names names) {
#define VISIT(Class, name, entry, cloud)                                                                                                             \
    if (const std::string_view called = names == Names::Entry ? #entry : names == Names::Code ? #name : #cloud; !called.empty())                     \
        visitor(called.data(), name);
    PROGRESS_SECTIONS(VISIT)
    if (newerThings && names != Names::Entry) visitor("newerThings", newerThings);
}

void Progress::Replace(const Sections& sections) {
    StashUnknown(sections);
    instance().losses = {};
#define REPLACE(Class, name, entry, cloud)                                                                                                           \
    if (sections.name) name(sections.name);
    PROGRESS_SECTIONS(REPLACE)
    ClampValues(); // the new values may be out of range, and screens use them until the game restarts
}

void Progress::VisitFields(FieldVisitor& visitor) {
    _sections.Visit(visitor, Sections::Names::Entry);
    visitor("curProgressSelected", curProgressSelected); // must be last: it may change the slot that the other fields load from
}

void Progress::ResetProgress() {
    Progress& self = instance();
    const int slot = self.curProgressSelected;
    Preferences::Flush();
    StashUnknown(self._sections); // deletes the records kept for newer versions, since `_sections.newerThings` is empty
    self.ClearAllFields();
    self.curProgressSelected = slot;
}

void Progress::ChangeProgress(int newProgressIndex) {
    ProgressBase::ChangeProgress(newProgressIndex);
    for (const auto& handler : BackgroundHandlers())
        if ((handler.name == "SpecOfferEventUpgradeCarHandler" || handler.name == "RepeatOffersHandler") && handler.isRunned()) handler.stop();
    Scenes::Load("Splash");
}

Progress::GiftBoxes Progress::GetNotUnlockingBoxes() { return FilterNotUnlockingBoxes(identifiedGiftBoxesManager().giftBoxes); }
Progress::GiftBoxes Progress::FilterNotUnlockingBoxes(const GiftBoxes& giftBoxes) {
    GiftBoxes waiting = giftBoxes;
    std::erase_if(waiting, [](const auto& box) {
        return std::ranges::any_of(slotsBoxUnlockingManager().slots, [&](const auto& slot) { return slot->containsBoxId == box->progressId; });
    });
    return waiting;
}

#include "game/debug/cheats.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text_widget.h"
#include "game/arena/arena_controller.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"
#include "game/debug/debug_facade.h"
#include "game/debug/modal_window.h"
#include "game/level/level_controller.h"
#include "game/map/map_buildings.h"
#include "game/map/map_ui.h"
#include "game/map/settings.h"
#include "game/services/addressables_wrapper.h"
#include "game/services/tarvolo_cloud_save_wrapper.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/shell/game.h"

#include <stdexcept>

namespace {
using SavedLevel = Progress::Levels::LevelClass;
using Box = GiftBoxesConfig::GiftBox::GiftBox_Type;

template<int slot> void PlaySlot() { Progress::instance().ChangeProgress(slot); }

void LoadForeignSave() {
    auto* window = Scenes::FindFirst<LoadSaveFromTarvoloServer>();
    if (!window) window = LoadSaveFromTarvoloServer::LoadPrefab();
    if (!window) return;
    if (!window->Object().Parent()) {
        SceneObject& screen = SceneObject::Create("Load save");
        screen.Add<Canvas>().order = 999;
        window->GetTransform().SetParent(&screen.GetTransform(), false);
    }
    window->Show();
}

void SkipLessons() {
    auto& game = Progress::game();
    game.Tutorial_StartLevel_Compleate = game.Tutorial_Cocoon_Cinematic_Compleate = game.Tutorial_Players_CinematicShowed = true;
}

void AddRubies(int count) { Progress::game().Currency += count; }
void AddResources(int count) {
    auto& game = Progress::game();
    for (int* resource : {&game.Alloy, &game.Chems, &game.Electronics, &game.Energycell}) *resource += count;
}

template<class Change> void ForEachLevel(Change&& change) {
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels)
            if (const auto saved = Progress::levels().GetLevel(pack.Pack, level.Level)) change(*saved, level);
}
template<int stars> void OpenLevels() {
    ForEachLevel([](SavedLevel& saved, const LevelsConfig::LevelClass&) {
        saved.Locked = false;
        saved.InUnLockedByCheat = true;
        saved.StageCurrent = saved.StarsCurrent = stars;
    });
}
void CompleteLevels() {
    ForEachLevel([](SavedLevel& saved, const LevelsConfig::LevelClass& level) {
        if (level.IsLocked_ComingSoon) return;
        saved.Locked = false;
        saved.Complate = true;
        saved.StageCurrent = 0;
        saved.StageMax = int(level.Stages.size());
    });
}
void AddStars() {
    int left = 4;
    for (const auto& saved : Progress::levels().LevelsEnurable()) {
        const auto* level = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(saved->GetPack(), saved->Level);
        bool isComplete = false, isAdded = true;
        while (level && isAdded && left > 0 && saved->StarsCurrent < int(level->Stages.size())) {
            saved->SetCompleteCurrentStage(saved->StarsCurrent + 1, isComplete, isAdded);
            left -= isAdded;
        }
    }
}

void BuyCars() {
    for (const auto& car : Progress::cars().List) car->Buyed = true;
}
template<EquipmentType type> void AddItems() {
    for (const AbstractEquipment* item : EquipmentsManager::GetAbstractEquipmentsByType(type))
        if (item->rarity != AbstractEquipment::Rarity::Legendary) Progress::equipments().Add(type, item->ID, 1);
}
template<Box type> void AddBox() { Progress::identifiedGiftBoxesManager().Add(type); }

void BeginAnew() {
    const auto user = Progress::settings().idUser;
    Progress::ResetProgress();
    Progress::settings().idUser = user;
    Scenes::Load("Splash"); // the splash scene sets up the new game; other scenes would find no car and no level
}

void AddOffer(const PremiumShopConfig::SpecOffer& offer) {
    using Visual = PremiumShopConfig::SpecialOfferAndVisualData;
    const Visual* visual = PremiumShopConfig::Instance().GetSpecialOfferAndVisualDataByType(offer.TypeSku);
    if (!visual || visual->typeVisual != Visual::TypeVisual::Always) Progress::premShop().TryAddProgressSpecOffer(offer.TypeSku);
}

void OpenCinema() {
    for (const auto& film : Progress::cinema().cinematics) film->isUnlocked = true;
    if (const auto level = Progress::levels().GetLevel(1, 5)) {
        level->StageCurrent = level->StarsCurrent = 1;
        level->Locked = false;
        level->InUnLockedByCheat = true;
    }
    for (auto* row : Scenes::FindAll<MapBottomFunctionalUI>()) row->ShowOpenPlaces();
    for (auto* building : Scenes::FindAll<Map_PlaceMarker>()) building->ReInitMarker();
}

/// Turns all canvases on or off, except the developer tools: without them, nothing could turn the others back on.
template<bool on> void SwitchCanvases() {
    for (Canvas* canvas : Scenes::FindAll<Canvas>(Scenes::Which::All))
        if (!canvas->Get<DebugFacade>() && !canvas->Get<ModalWindow>()) canvas->SetEnabled(on);
}

struct Crash : Component {
    void OnFirstFrame() override { throw std::runtime_error("A developer wanted to see a crash."); }
    FIELDS_OF(Component)
};

void EndLeague() {
    if (const auto league = Progress::arena().CurrentLeague()) league->dateTimeEndLeague = Game::timeNow();
}
template<int step> void ChangeLeague() {
    const auto league = Progress::arena().CurrentLeague();
    if (!league) return;
    if (LeaguesConfig::Instance().TryGetById(league->id + step)) Progress::arena().nextLeagueIdCanStart = league->id + step;
    EndLeague();
}

constexpr Cheat Cheats[] = {
    {"Progress #1", PlaySlot<1>},
    {"Progress #2", PlaySlot<2>},
    {"Progress #3", PlaySlot<3>},
    {"InitSave", [] { TarvoloCloudSaveWrapper::Instance().Init(); }},
    {"Load Window Load SAVE", LoadForeignSave},
    {"Save Null Id", [] { TarvoloCloudSaveWrapper::Instance().SendCloudSaveDataNull({}, {}, {}); }},
    {"Save Id", [] { TarvoloCloudSaveWrapper::Instance().SendCloudSave({}, {}, {}); }},
    {"delete id", [] { TarvoloCloudSaveWrapper::Instance().DeleteCloud(); }},
    {"load id", [] { TarvoloCloudSaveWrapper::Instance().GetCloudSave({}, {}, {}); }},
    {"OpenALLLIBRARY", [] { Progress::libraryProgressManager().CheatsAddAll(); }},
    {"ClearCache", AddressablesWrapper::clean},
    {"TutorSkip", SkipLessons},
    {"resources",
     [] {
         AddRubies(999999);
         AddResources(999999);
     }},
    {"Levels open", OpenLevels<0>},
    {"Levels Stars", OpenLevels<2>},
    {"Cars Open", BuyCars},
    {"RESET Pr", BeginAnew},
    {"Ruby ADD", [] { AddRubies(9999999); }},
    {"Resources ADD", [] { AddResources(99999); }},
    {"CinemaNewDay", [] { Progress::cinema().StartTime = {}; }},
    {"CinemaNext", [] { Progress::cinema().LastPanel_Time = {}; }},
    {"Week_New", [] { Progress::weeklyMission().TimeStart_Week = {}; }},
    {"Week_DayNext",
     [] {
         for (const auto& mission : Progress::weeklyMission().Missions) mission->StartTime = mission->StartTime.AddHours(-10);
     }},
    {"Week_DayCompleate",
     [] {
         for (const auto& mission : Progress::weeklyMission().Missions) {
             mission->Current = float(mission->Target);
             mission->Compleate = true;
         }
     }},
    {"+ Golden Box", AddBox<Box::Golden>},
    {"+ Silver Box", AddBox<Box::Silver>},
    {"Daily_Next_day",
     [] {
         auto& collected = Progress::game().TimeLastCollected_DailyBonus;
         collected = collected.AddDays(-1);
     }},
    {"SkipTime_Shop", // the shop gets new goods in a minute
     [] { Progress::premShop().StartTime = Game::timeNow().AddHours(-PremiumShopConfig::Instance().HoursToResetCommons).AddMinutes(1); }},
    {"SkipTime_FreeShop",
     [] { Progress::premShop().TakeFreeResourcesBox = Game::timeNow().AddHours(-PremiumShopConfig::Instance().HoursToResetFreeResourcesBox); }},
    {"Show TutLogs", [] { Game::isCanShowTutorialLogs = true; }},
    {"ShowAllOffers",
     [] {
         for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers) AddOffer(offer);
     }},
    {"AddBeatly",
     [] {
         constexpr size_t Beetle = 4;
         const auto& offers = PremiumShopConfig::Instance().SpecialOffers;
         if (offers.size() > Beetle) AddOffer(offers[Beetle]);
     }},
    {"Open Cinema", OpenCinema},
    {"Canvas ON", SwitchCanvases<true>},
    {"Canvas OFF", SwitchCanvases<false>},
    {"+Drones", AddItems<EquipmentType::Drone>},
    {"+Gadgets", AddItems<EquipmentType::Gadget>},
    {"+Rams", AddItems<EquipmentType::Ram>},
    {"+Turrets", AddItems<EquipmentType::Turret>},
    {"+Bombs", AddItems<EquipmentType::Bomb>},
    {"CompleateLvls", CompleteLevels},
    {"WinLevel",
     [] {
         if (auto* level = Level_Controller::Instance(); level && level->Player()) level->OnWinLevel();
     }},
    {"crash", [] { SceneObject::Create("Crash").Add<Crash>(); }},
    {"unlockedBoxSlot0",
     [] {
         if (const auto slot = Progress::slotsBoxUnlockingManager().FindById(0)) slot->endTimeToUnlocked = Game::timeNow();
     }},
    {"+4 Stars", AddStars},
    {"+RocketPards",
     [] {
         for (const auto& part : Progress::game().RocketParts) part->IsFound = part->IsAnimateOnMap = true;
     }},
    {"DEL_SETTINGS",
     [] {
         for (auto* settings : Scenes::FindAll<Map_UI_Settings>()) settings->Object().Destroy();
     }},
    {"DEL_UI_OUTLINES",
     [] {
         for (Text* text : Scenes::FindAll<Text>(Scenes::Which::All)) text->outline = 0;
     }},
    {"Prev League", ChangeLeague<-1>},
    {"Next League", ChangeLeague<1>},
    {"End League", EndLeague},
    {"+1 Ticket", [] { ++Progress::arena().tickets.count; }},
    {"WIN Arena",
     [] {
         if (auto* match = Scenes::FindFirst<ArenaController>(); match && Fight::IsGamePlay()) match->Win();
     }},
    {"URP Scale 0.1", [] { Renderer::SetScale(0.1f); }},
};
}

std::span<const Cheat> AllCheats() { return Cheats; }

#include "game/contracts/game_clock.h"
#include "game/contracts/markers.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/config/tiers.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/weekly.h"
#include "game/garage/garage_controller.h"
#include "game/garage/markers.h"
#include "game/hud/hud_results.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

namespace {
using Kind = EquipmentType;

/// Returns whether a button shows its badge.
bool IsMarked(const char* button) { return Scenes::FindObject(button, Scenes::Which::All)->Get<CustomButton>()->IsShowedMarker(); }

struct Case {
    const char* button;
    const char* what;
    std::function<void()> lights, putsOut;
};

void Check(IMarkerSystem& markers, const std::vector<Case>& cases) {
    for (const auto& [button, what, lights, putsOut] : cases) {
        SCOPED_TRACE(what);
        markers.ReInit();
        EXPECT_FALSE(IsMarked(button));
        lights();
        markers.ReInit();
        EXPECT_TRUE(IsMarked(button));
        putsOut();
        markers.ReInit();
        EXPECT_FALSE(IsMarked(button));
    }
}

/// A new player, with nothing to do in the garage.
class Markers : public testing::Test {
protected:
    Markers() { Progress::arena().tickets.count = 0; }
    static void AddBombs(int tier, int count) {
        for (int i = 0; i < count; ++i) Progress::equipments().Add(Kind::Bomb, 1, tier)->isNew = false;
    }
    static void RemoveAllBut(int count) {
        while (int(Progress::equipments().GetAllElems().size()) > count) Progress::equipments().Remove(Progress::equipments().GetAllElems().back());
    }
    StartedGame play;
};
}

TEST_F(Markers, GarageBadgesShowWhatCanBeDone) {
    play.Open("garage_v6");
    play.Run(2);
    auto& slots = Progress::slotsBoxUnlockingManager();
    const int items = int(Progress::equipments().GetAllElems().size());
    const auto car = Progress::cars().GetCurrentCar();
    Check(*GarageMarkerSystem(),
          {
              {"BtnCars", "resources for the next step", [] { SetResources(100); }, [] { SetResources(0); }},
              {"BtnCars", "cards for the next step", [&] { car->UpgradeCards_Count = 1; }, [&] { car->UpgradeCards_Count = 0; }},
              {"BtnBoxes", "a box for the free slot",
               [] { Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic); },
               [&] { slots.FindFree()->InsertBox(Progress::GetNotUnlockingBoxes().front()->progressId); }},
              {"BtnBoxes", "a box that can be opened", [&] { slots.slots.front()->isUnlockedBox = true; },
               [&] { slots.slots.front()->isUnlockedBox = false; }},
              {"BtnEquipment", "items to merge, and a new one",
               [] {
                   SetResources(100000);
                   AddBombs(1, 2);
                   Progress::equipments().Add(Kind::Gadget, 1);
               },
               [&] {
                   EXPECT_FALSE(play.Find("BtnEquipment").Find("Flag")->IsActive()) << "NEW would cover the badge";
                   SetResources(0);
                   play.Run(1.1f);
                   EXPECT_TRUE(play.Find("BtnEquipment").Find("Flag")->IsActive());
               }},
          });
    RemoveAllBut(items);
    car->gadgetsSlots.push_back(std::make_shared<Progress::Cars::Car::SlotData>());
    for (const auto& slot : car->gadgetsSlots) slot->isUnlocked = true;
    const auto gadget = Progress::equipments().Add(Kind::Gadget, 1);
    EXPECT_EQ(MarkerSystem::GetEquipmentsCanEquip(), MarkerSystem::Items{gadget});
    car->gadgetsSlots[0]->Equip(gadget->progressElemID);
    Progress::equipments().Add(Kind::Gadget, 1);
    EXPECT_TRUE(MarkerSystem::GetEquipmentsCanEquip().empty()) << "a car doesn't carry two of a kind";
    RemoveAllBut(items);
    EXPECT_TRUE(MarkerSystem::GetUniqueEquipmentsCanMerge().empty());
    SetResources(100000);
    AddBombs(1, 2);
    const size_t three = 3; // including the one on the car
    EXPECT_EQ(MarkerSystem::GetUniqueEquipmentsCanMerge().size(), three);
    SetResources(0);
    EXPECT_TRUE(MarkerSystem::GetUniqueEquipmentsCanMerge().empty()) << "not enough resources";
    SetResources(100000);
    RemoveAllBut(items);
    AddBombs(TiersConfig::Instance().MaxTier(), 3);
    EXPECT_TRUE(MarkerSystem::GetUniqueEquipmentsCanMerge().empty()) << "the top tier";
    int legendary = -1;
    for (const auto& gun : Gadgets_GunsConfig::Instance().Guns)
        if (gun.rarity == AbstractEquipment::Rarity::Legendary) legendary = gun.ID;
    for (int i = 0; i < 3; ++i) Progress::equipments().Add(Kind::Turret, legendary, 1);
    EXPECT_TRUE(MarkerSystem::GetUniqueEquipmentsCanMerge().empty()) << "legendary items are at the top from the start";
}

TEST_F(Markers, TheDailyBonusBadgeAppearsWithoutReopeningTheScene) {
    auto& collected = Progress::game().TimeLastCollected_DailyBonus;
    for (const char* scene : {"map_v3", "garage_v6"}) {
        collected = GameClock::Now();
        play.Open(scene);
        play.Run(2);
        EXPECT_FALSE(IsMarked("BtnDailyBonus")) << scene;
        collected = collected.AddDays(-1);
        play.Run(1.2f);
        EXPECT_TRUE(IsMarked("BtnDailyBonus")) << scene;
    }
}

TEST_F(Markers, MapAndResultsShowBadgesWhenSomethingIsWaiting) {
    play.Open("map_v3");
    play.Run(1);
    auto& week = Progress::weeklyMission();
    const auto lookIn = [&] {
        play.Press("BtnWeeklyMissions", 0.5f);
        play.Key("Escape");
        play.Run(0.5f);
    };
    const auto takeMission = [&] {
        auto& taken = *week.Missions.front();
        taken.Reload = taken.NeedReInit = true;
        taken.StartTime = GameClock::Now().AddDays(-3);
    };
    Check(*MapMarkerSystem(),
          {
              {"BtnGarage", "resources for the next step", [] { SetResources(1000); }, [] { SetResources(0); }},
              {"BtnWeeklyMissions", "a reward of the week",
               [&] { week.PointsCurrent = WeeklyMissionsConfig::Instance().RewardsLine[0].PointsToReward; }, [&] { week.PointsCurrent = 0; }},
              {"BtnWeeklyMissions", "the next mission", takeMission, lookIn},
              {"BtnWeeklyMissions", "a new week", [&] { week.TimeStart_Week = GameClock::Now().AddDays(-7); }, lookIn},
              {"BtnArena", "a ticket", [] { Progress::arena().tickets.count = 1; }, [] { Progress::arena().tickets.count = 0; }},
          });
    for (const int resources : {0, 1000}) {
        play.Open("1_2");
        play.Run(1);
        SetResources(resources);
        LevelTally tally;
        tally.isWon = true;
        Scenes::FindFirst<HUD_Results>(Scenes::Which::All)->Show(&tally, nullptr, 1, {}, {});
        play.Run(1);
        EXPECT_EQ(Scenes::FindObject("BtnGarageMarker", Scenes::Which::All)->IsActive(), resources > 0);
    }
}

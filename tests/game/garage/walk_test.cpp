#include "engine/core/log.h"
#include "engine/store/xml.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointers.h"
#include "game/contracts/missions.h"
#include "game/data/car_info_model.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace {
using State = Game::GameState;
using Kind = EquipmentType;

/// Checks that no amount is negative and that every equipped item exists, in one slot only.
void ExpectWhole() {
    const auto& game = Progress::game();
    for (const auto type : Prices::ResourcesTypes) EXPECT_GE(game.GetResourceByType(type), 0) << EnumName(type);
    std::multiset<int> carried;
    for (const auto& car : Progress::cars().List) {
        EXPECT_GE(car->UpgradeCards_Count, 0);
        for (const auto& [kind, slot] : car->GetAllSlots())
            if (slot->IsBusy()) carried.insert(slot->progressElemID);
    }
    for (const int id : carried) {
        EXPECT_EQ(carried.count(id), 1u) << "item " << id << " is in only one slot";
        EXPECT_TRUE(Progress::equipments().IsExist(id)) << "item " << id << " is equipped, so it exists";
    }
}

template<class T> void ExpectSameWhenReadBack(const T& section) {
    T read;
    std::string reason;
    const std::string stored = Xml::Write(section);
    ASSERT_TRUE(Xml::Read(stored, read, reason)) << reason;
    EXPECT_EQ(Xml::Write(read), stored);
}

/// A player who can afford nearly everything.
void MakeRich() {
    SetResources(3000);
    Progress::game().GoldenKeys = Progress::game().SilverKeys = 20;
    for (const int id : {1, 2, 5, 9}) {
        const auto car = Progress::cars().ReturnCar(id);
        car->Buyed = true;
        car->UpgradeCards_Count = 4;
        for (int step = 0; step < 6; ++step) car->Upgrade();
    }
    for (const Kind kind : {Kind::Bomb, Kind::Drone, Kind::Gadget, Kind::Turret, Kind::Ram})
        for (const auto* item : EquipmentsManager::GetAbstractEquipmentsByType(kind))
            for (int i = 0; i < 4; ++i) Progress::equipments().Add(kind, item->ID, 1 + i / 3);
    for (int i = 0; i < 6; ++i) Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic);
}
}

/// Presses random buttons at random intervals.
class GarageWalk : public testing::TestWithParam<unsigned> {};

TEST_P(GarageWalk, NoOrderOfPressesBreaksAnything) {
    StartedGame play;
    MakeRich();
    play.Open("garage_v6");
    play.Run(2);
    std::mt19937 rng(GetParam());
    std::string last;
    for (int press = 0; press < 300 && !testing::Test::HasFailure(); ++press) {
        last += " " + play.PressAny(rng, {"ResetYes", "btnYes"}); // except those that reset or replace the saved game
        play.Frames(6 + int(rng() % 115));
        if (Scenes::Active().Name() != "garage_v6") {
            const auto isAt = [](const char* scene) { return Scenes::Active().Name() == scene && !Scenes::Find("Preloader"); };
            ASSERT_TRUE(play.RunUntil([&] { return isAt("map_v3") || isAt("garage_v6"); }, 20)) << last;
            play.Run(2);
            if (isAt("garage_v6")) continue; // reloaded to show a new car
            EXPECT_EQ(Game::States().front(), State::Map);
            Game::LoadScene(Game::Scenes::Garage);
            ASSERT_TRUE(play.ComesTo("garage_v6")) << last;
        }
        EXPECT_EQ(Game::States().front(), State::Garage);
        ExpectWhole();
        for (const auto& entry : Log::Entries()) EXPECT_NE(entry.level, Log::Level::Error) << entry.text;
        if (press % 50 > 0) continue;
        ExpectSameWhenReadBack(Progress::cars());
        ExpectSameWhenReadBack(Progress::equipments());
        ExpectSameWhenReadBack(Progress::game());
    }
    if (testing::Test::HasFailure()) ADD_FAILURE() << "Pressed:" << last;
}
INSTANTIATE_TEST_SUITE_P(Seeds, GarageWalk, testing::Values(5u, 6u));

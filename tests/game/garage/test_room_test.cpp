#include "engine/scene/time.h"
#include "engine/ui/text_widget.h"
#include "game/actors/car_enemy.h"
#include "game/contracts/items.h"
#include "game/data/progress/equipments.h"
#include "game/garage/test_room/test_room_controller.h"
#include "game/shell/scene_parameters.h"
#include "game/weapons/bomb.h"
#include "game/weapons/drones/dron.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

namespace {
using Kind = EquipmentType;

/// The test room, as the garage opens it for an item.
class Room : public Play {
public:
    Room(Kind type, int id, int tier) : Play("testRoom_v2") {
        Run(0.1f);
        Open(type, id, tier);
    }
    void Open(Kind type, int id, int tier) {
        auto& parameters = SceneParameters::Instance();
        parameters.TestRoomSelectedGadgetType = type;
        parameters.TestRoomSelectedDeviceId = id;
        parameters.testRoomSelectedEqupmentTier = tier;
        TestRoom()->SwitchTo(true);
        Run(0.5f);
    }
    std::string Time() { return Find<Text>("txtTimer").GetText(); }
    TestRoomController& Now() { return Find<TestRoomController>("TestRoom"); }
};
class EachTrial : public testing::TestWithParam<std::pair<Kind, int>> {};
}

TEST_P(EachTrial, DestroysAllTargets) {
    Room room(GetParam().first, GetParam().second, 1); // at its lowest tier
    room.Run(1);
    EXPECT_EQ(room.Time(), "00:00:000");
    room.Press("Start");
    EXPECT_TRUE(room.RunUntil([&] { return !room.Now().IsTargetLeft(); }, 150));
    room.Frames();
    const std::string time = room.Time();
    room.Run(1);
    EXPECT_EQ(room.Time(), time); // the clock has stopped

    room.Press("BtnRefresh");
    EXPECT_LT(room.Time(), "00:01:000");
    EXPECT_TRUE(room.RunUntil([&] { return !room.Now().IsTargetLeft(); }, 150));
    room.Press("BtnStopVisual");
    EXPECT_TRUE(room.Now().IsTargetLeft());
    EXPECT_FALSE(Fight::IsGamePlay());
}
INSTANTIATE_TEST_SUITE_P(, EachTrial,
                         testing::Values(std::pair(Kind::Drone, 1), std::pair(Kind::Drone, 2), std::pair(Kind::Drone, 3), std::pair(Kind::Drone, 4),
                                         std::pair(Kind::Drone, 5), std::pair(Kind::Drone, 7), std::pair(Kind::Turret, 1), std::pair(Kind::Turret, 5),
                                         std::pair(Kind::Bomb, 1), std::pair(Kind::Bomb, 5), std::pair(Kind::Bomb, 9), std::pair(Kind::Bomb, 10),
                                         std::pair(Kind::Ram, 1), std::pair(Kind::Ram, 2), std::pair(Kind::Ram, 6), std::pair(Kind::Ram, 9)));

TEST(TestRoom, OpensFromTheGarageAndLeavesNothingBehind) {
    StartedGame play;
    const auto item = Progress::equipments().Add(Kind::Drone, 8, 1);
    play.Open("garage_v6");
    play.Run(1);
    play.Press("BtnEquipment", 1);
    play.Press("BtnDrones", 0.5f);
    play.Press("Item" + std::to_string(item->progressElemID), 1);
    for (const bool byKey : {false, true}) {
        play.Press("TryOut");
        EXPECT_EQ(Game::CurrentState(), Game::GameState::TestRoom);
        play.Run(0.5f);
        play.Press("Start");
        for (const char* pace : {"X0.5", "X0.25", "X1", "X0.5"}) {
            play.Press("BtnTimeScale");
            EXPECT_EQ(play.Find<Text>("TextTimeScale").GetText(), pace);
        }
        play.Run(2);
        EXPECT_TRUE(Fight::IsGamePlay());
        byKey ? play.Key("Escape") : play.Press("BtnExit");
        play.Run(0.5f);
        EXPECT_FALSE(Fight::IsGamePlay());
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Game::CurrentState(), Game::GameState::CarsSlots);
        EXPECT_TRUE(Scenes::FindAll<Dron>().empty());
    }
}

TEST(TestRoom, LeftoverBombsNeverExplodeInTheGarage) {
    Room room(Kind::Bomb, 1, 1);
    for (const bool leaves : {false, true}) {
        room.Press("Start", 1);
        EXPECT_FALSE(Scenes::FindAll<Bomb>().empty());
        leaves ? TestRoom()->SwitchTo(false) : room.Press("BtnStopVisual");
        room.Frames();
        EXPECT_TRUE(Scenes::FindAll<Bomb>().empty());
    }
}

TEST(TestRoom, RestartingARamsTrialResetsCarAndTarget) {
    Room room(Kind::Ram, 1, 1);
    const Transform& car = room.Find("CarPlace").GetTransform();
    const float start = car.Position().z;
    room.Press("Start");
    ASSERT_TRUE(room.RunUntil([&] { return car.Position().z > 3; }));
    room.Press("BtnRefresh", 0.2f);
    EXPECT_LT(car.Position().z, start + 1);
    const Car& target = room.Find<Car>("Raider");
    EXPECT_EQ(target.CurrentHP(), target.MaxHP());
}

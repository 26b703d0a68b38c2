#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/controls.h"
#include "game/contracts/fight.h"
#include "game/contracts/items.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/profile.h"
#include "game/level/factories.h"
#include "game/level/test_level.h"
#include "game/weapons/bullet.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

TEST(TestScenes, EveryDrawingOptionCanBeSwitchedOffAndOn) {
    StartedGame play;
    play.Open("Test_Drawing");
    play.CountDown();
    play.Run(1);
    const Fight::Hold still({.stopsPlay = true, .timeScale = 0});
    play.Frames(2);
    auto& eye = play.Add<Camera>("Eye", {0, 90, 0}); // sees the whole level
    eye.GetTransform().SetRotation(Quat::Euler(90, 0, 0));
    const auto count = [&] {
        Renderer::Prepare(eye);
        return Renderer::LastCounts().drawCalls;
    };
    const int all = count();
    for (const char* name : {"statObj", "ground", "Bonuses", "Enemy", "CIvil", "outline", "outlineStatic", "outliners", "shadow"}) {
        play.Press(name);
        EXPECT_NE(count(), all) << name;
        play.Press(name);
        EXPECT_EQ(count(), all) << name;
    }
    for (const char* key : {"Q", "E"}) {
        play.Key(key);
        EXPECT_LT(count(), all) << key;
        play.Key(key);
        EXPECT_EQ(count(), all) << key;
    }
}

TEST(TestScenes, FiveHundredBoxesGrowAndShrink) {
    StartedGame play;
    play.Open("Test_Physics");
    for (int i = 0; i < 5; ++i) {
        play.Press("btn1");
        play.Press("btn2");
    }
    const auto boxes = Scenes::FindAll<BoxCollider>();
    ASSERT_EQ(boxes.size(), 500u);
    const auto size = [&](size_t i) { return boxes[i]->GetBounds().Size().x; };
    const float first = size(0), last = size(499);
    play.Run(1);
    EXPECT_NEAR(size(0), first + 5, 0.11f); // 0.1 in each of 50 steps
    EXPECT_NEAR(size(499), last + 5, 0.11f);
    Input::PressKey("S");
    play.Steps(1);
    Input::ReleaseKey("S");
    play.Run(20);
    EXPECT_NEAR(size(0), 0.1f, 0.01f) << "the smallest size";
    EXPECT_NEAR(size(499), 0.1f, 0.01f);
    play.Press("btn3");
    EXPECT_TRUE(Scenes::FindAll<BoxCollider>().empty());
}

TEST(TestScenes, LobbySettingsAndSavedEquipmentApplyToTheNextFight) {
    StartedGame play;
    const auto& car = *Progress::cars().GetCurrentCar();
    car.bombsSlots.front()->Equip(Progress::equipments().Add(EquipmentType::Bomb, 1)->progressElemID);
    play.Open("Lobby");
    play.Press("ToTests");
    play.Press("Joystick");
    play.Press("TurboSwitch");
    EXPECT_EQ(Progress::settings().TypeControll, 2);
    play.Press("Brawl");
    play.CountDown();
    const Car_Player& player = *Scenes::FindFirst<TestLevel>()->Player();
    EXPECT_TRUE(player.hasTurboSwitch);
    EXPECT_EQ(player.BombSystem()->CurrentBombID, 1);
    for (const Car_Player* each : AbstractLevelController::PlayersFactory->GetAll())
        if (each != &player) EXPECT_EQ(each->BombSystem()->CurrentBombID, 3) << "keeps the equipment of the scene";
}

TEST(TestScenes, TurretsShootOnAKey) {
    StartedGame play;
    play.Open("Level_TEST");
    play.CountDown();
    Scenes::FindFirst<TestLevel>()->Equip({{EquipmentType::Turret, 1, 1}});
    play.Frames();
    const size_t before = Scenes::FindAll<Bullet>().size();
    play.Key("R");
    const size_t after = Scenes::FindAll<Bullet>().size();
    EXPECT_GT(after, before);
    play.Key("R");
    EXPECT_GT(Scenes::FindAll<Bullet>().size(), after);
}

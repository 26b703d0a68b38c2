#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "game/map/map_camera.h"
#include "tests/game/data/campaign.h"
#include "tests/game/map/world_map.h"

#include <SDL.h>

TEST_F(WorldMap, EveryLevelCanBeTappedWhereItIsSeen) {
    Open(3);
    const auto& planet = Map().GetCurrentPlanet();
    ASSERT_EQ(int(planet.Levels().size()), CountLevels());
    for (const auto& item : planet.Levels()) {
        SCOPED_TRACE(item->Caption());
        planet.FastRotateTo(item->Pack, item->Level);
        Screen().Frames();
        int presses = 0;
        const Subscription pressed = item->onClick.Add(*item, [&] { ++presses; });
        Tap(item->Top());
        EXPECT_EQ(presses, 1);
        Subscription(pressed).End();
        Briefing().Hide();
        EXPECT_EQ(Game::CurrentState(), State::Map);
    }
}

/// Seen from the side, levels near the edge of the globe cover each other.
TEST_F(WorldMap, EveryLevelCanBeTappedFromTheSide) {
    Open(3);
    const auto& planet = Map().GetCurrentPlanet();
    Transform& rig = planet.MapCameraRotator->GetTransform();
    const Vec2 size{float(Renderer::Width()), float(Renderer::Height())};
    Map_Level_Item* pressed = nullptr;
    for (const auto& each : planet.Levels()) each->onClick.Add(*each, [&pressed, item = each.Get()] { pressed = item; });
    for (const auto& middle : planet.Levels())
        for (const Vec3 turn : {Vec3{-15, 0, 0}, Vec3{15, 0, 0}, Vec3{0, -15, 0}, Vec3{0, 15, 0}})
            for (const auto& item : planet.Levels()) {
                planet.FastRotateTo(middle->Pack, middle->Level);
                rig.SetRotation(rig.Rotation() * Quat::Euler(turn.x, turn.y, 0));
                Screen().Frames();
                const Camera& camera = *Camera::Main();
                const Vec3 position = camera.WorldToScreen(item->Top()), core = camera.WorldToScreen(planet.GetTransform().Position());
                const bool isSeen =
                    position.z < core.z - 3 && position.x > 0.1f * size.x && position.x < 0.9f * size.x && position.y > 0 && position.y < size.y;
                if (!isSeen || Canvas::IsOverCanvas({position.x, position.y})) continue;
                const ScreenRay ray = camera.ScreenToRay({position.x, position.y});
                RayHit first;
                if (Physics::Raycast(ray.from, ray.direction, 100, first) && first.collider->Object().GetInParents<Map_PlaceMarker>()) continue;
                pressed = nullptr;
                Tap(item->Top());
                EXPECT_EQ(pressed, item.Get()) << item->Caption() << " near " << middle->Caption();
                Briefing().Hide();
            }
}

TEST_F(WorldMap, ALevelBehindThePlayersCarCanBeTapped) {
    Open(8);
    const auto& planet = Map().GetCurrentPlanet();
    Map().DriveTo(1, 6);
    Screen().Run(0.5f);
    planet.FastRotateTo(1, 3);
    Screen().Frames();
    const Vec3 top = planet.GetLevel_ItemByPackAndLevel(1, 5)->Top(), position = Camera::Main()->WorldToScreen(top);
    const ScreenRay ray = Camera::Main()->ScreenToRay({position.x, position.y});
    RayHit first;
    ASSERT_TRUE(Physics::Raycast(ray.from, ray.direction, 100, first));
    EXPECT_EQ(first.collider->Object().Name(), "PC_Car_01_beetle_3_DONT_RENAME");
    Tap(top);
    EXPECT_EQ(Map().GetCurrentLevel(), 5);
    EXPECT_TRUE(Briefing().IsShowed());
}

TEST_F(WorldMap, AFingerThatSlipsALittleStillTaps) {
    Open(3);
    const auto& rig = *Map().Planet->MapCameraRotator;
    const Vec3 level = Camera::Main()->WorldToScreen(Map().Planet->GetLevel_ItemByPackAndLevel(1, 3)->Top());
    for (const float slip : {6.0f, 60.0f}) {
        const Quat before = rig.GetTransform().Rotation();
        Input::TouchDown({level.x, level.y});
        Screen().Frames(2);
        Input::TouchMove({level.x + slip, level.y});
        Screen().Frames(2);
        Input::TouchUp();
        Screen().Frames(2);
        EXPECT_EQ(Briefing().IsShowed(), slip < 10) << slip;
        EXPECT_EQ(rig.GetTransform().Rotation() == before, slip < 10) << slip;
    }
}

TEST_F(WorldMap, TheGlobeDoesntJumpAfterAFingerCrossedAButton) {
    Open(3);
    const auto& rig = Map().Planet->MapCameraRotator->GetTransform();
    const auto moveTo = [&](Vec2 position) {
        Input::TouchMove(position);
        Screen().Frames(2);
        return rig.Rotation().ToEuler().y;
    };
    Input::TouchDown({640, 300});
    Screen().Frames(2);
    const float before = moveTo({640, 200});
    ASSERT_TRUE(Canvas::IsOverCanvas({100, 80}));
    EXPECT_EQ(moveTo({100, 80}), before);
    EXPECT_NEAR(moveTo({100, 200}), before, 1);
    Input::TouchUp();
}

TEST_F(WorldMap, TheMouseWheelFollowsTheRoadButNotBehindAWindow) {
    Open(3);
    const auto isSeen = [&](int level) { // near the center of the screen
        const Vec3 position = Camera::Main()->WorldToScreen(Map().Planet->GetLevel_ItemByPackAndLevel(1, level)->Top());
        return std::abs(position.x / float(Renderer::Width()) - 0.5f) < 0.25f;
    };
    const auto turn = [&](float notches) {
        SDL_Event event{};
        event.type = SDL_MOUSEWHEEL;
        event.wheel.preciseY = notches;
        Input::Feed(event);
        Screen().Run(1);
    };
    Map().Planet->FastRotateTo(1, 2);
    Screen().Frames(2);
    EXPECT_FALSE(isSeen(7));
    turn(-5);
    EXPECT_TRUE(isSeen(7));
    turn(5);
    EXPECT_TRUE(isSeen(2));
    Screen().Press("BtnSetting", 1);
    turn(-5);
    EXPECT_TRUE(isSeen(2));
}

/// Two fingers would pull the globe back and forth.
TEST_F(WorldMap, OnlyOneFingerTurnsTheGlobeEvenAfterALevel) {
    for (const char* level : {"1_1", "2_201"}) {
        Begin(3);
        Screen().Open(level);
        Screen().CountDown();
        Screen().Open("map_v3");
        Screen().Run(0.5f);
        Input::TouchDown({500, 300}, 10);
        Input::TouchDown({900, 300}, 11);
        Screen().Frames(2);
        EXPECT_EQ(Input::Touches().size(), 1u) << level;
        Input::TouchUp(10);
        Input::TouchUp(11);
        Screen().Frames(2);
    }
}

TEST_F(WorldMap, ADoubleClickOpensTheLevelThatItHit) {
    Open(7);
    for (const int level : {3, 4, 5, 7}) {
        const auto& planet = Map().GetCurrentPlanet();
        planet.FastRotateTo(1, 6);
        Screen().Run(0.5f);
        const Vec3 position = Camera::Main()->WorldToScreen(planet.GetLevel_ItemByPackAndLevel(1, level)->Top());
        for (int i = 0; i < 2; ++i) {
            Input::TouchDown({position.x, position.y});
            Screen().Frames(2);
            Input::TouchUp();
            Screen().Run(0.2f);
        }
        EXPECT_EQ(Map().GetCurrentLevel(), level);
        EXPECT_TRUE(Briefing().IsShowed()) << level;
        Briefing().Hide();
        Screen().Run(0.5f);
    }
}

TEST_F(WorldMap, TenTapsOnTheCarOpenTheDevelopersTools) {
    Open(3);
    TapCar(9);
    EXPECT_FALSE(Game::Instance().IsAvailableGameCheats());
    Tap(Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(1, 3)->Top()); // other taps in between don't matter
    Briefing().Hide();
    TapCar(1);
    EXPECT_TRUE(Game::Instance().IsAvailableGameCheats());
    EXPECT_FALSE(Briefing().IsShowed());
    Game::Instance().countPressedOnBeetlee = 0;
}

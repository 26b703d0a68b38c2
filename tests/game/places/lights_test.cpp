#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "engine/render/renderer.h"
#include "game/actors/car_player.h"
#include "game/contracts/layers.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/progress.h"
#include "game/level/level_controller.h"
#include "game/places/direction_light_controller.h"
#include "game/places/lamps.h"
#include "game/places/night_vision.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Lights, HeadlightsEndAtWalls) {
    Play play("flat");
    auto& beam = play.Add<LineRenderer>("beam", {0, 0.5f, 40});
    beam.points = {{0, 0, 0}, {0, 0, 8}};
    beam.widthAtEnd = 4;
    beam.Object().Add<Headlight>();
    auto& wall = play.Add<BoxCollider>("wall", {0, 0, 44.5f});
    wall.Object().SetLayer(Layers::Object);
    wall.SetSize({4, 4, 1});
    play.Frames(2);
    EXPECT_NEAR(beam.points.back().z, 4, 0.05f);
    EXPECT_GT(beam.lightAtEnd, 0.4f);
    wall.Object().SetActive(false);
    play.Frames(2);
    EXPECT_NEAR(beam.points.back().z, 8, 0.05f);
    EXPECT_EQ(beam.lightAtEnd, 0);
}

TEST(Lights, AWreckHasNoHeadlights) {
    Play play("2_4"); // at night
    play.CountDown();
    Car_Player& car = *Level_Controller::Instance()->Player();
    const auto beams = [&] {
        const auto shines = [](const LineRenderer* beam) { return beam->isLight && beam->Object().IsActive(); };
        return std::ranges::count_if(car.Object().GetAllInChildren<LineRenderer>(), shines);
    };
    EXPECT_EQ(beams(), 2);
    car.KillCompletely();
    EXPECT_EQ(beams(), 0);
    car.Revive();
    EXPECT_EQ(beams(), 2);
}

TEST(Lights, TheSunCastsShadowsIfEnabledInTheSettings) {
    Play play("flat");
    play.MakeObject("art/beetle");
    auto& sun = play.Add<DirectionLightController>("sun");
    const auto drawCalls = [&] {
        sun.ReInit();
        Renderer::Prepare(*Camera::Main());
        return Renderer::LastCounts().drawCalls;
    };
    const int with = drawCalls();
    Progress::settings().ShadowOn = false;
    EXPECT_LT(drawCalls(), with);
    Progress::settings().ShadowOn = true;
    EXPECT_EQ(drawCalls(), with);
}

TEST(Lights, NightVisionShowsItsTargetAndDarkensTheRest) {
    const Offscreen window(320, 200);
    Play play("night");
    const Vec3 beetle = Camera::Main()->WorldToScreen(play.Find("Beetle").GetTransform().Position());
    play.Frames(2);
    const Pixels picture;
    const uint32_t seen = picture.At(int(beetle.x) + 30, int(beetle.y) - 20);
    EXPECT_GT(seen >> 8 & 255, (seen >> 16) + 50) << "green";
    EXPECT_EQ(picture.At(310, 10), 0u) << "dark outside the goggles' view";
    play.Find<NightVisionImageEffect>("Camera").SetEnabled(false);
    play.Frames();
    EXPECT_NE(Pixels().At(310, 10), 0u);
}

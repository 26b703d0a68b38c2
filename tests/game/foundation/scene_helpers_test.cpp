#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "game/contracts/layers.h"
#include "game/data/config/small.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/progress.h"
#include "game/foundation/scene_helpers.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(SceneHelpers, APrizeWearsTheColourOfItsTier) {
    Play play("flat");
    SceneObject& prize = play.MakeObject("art/magnet");
    auto& outliner = prize.Add<MeshsesTierOutliner>();
    outliner.Do(3);
    const Color blue = TiersConfig::Instance().GetTierByLevel(3).colorOutline;
    EXPECT_EQ(prize.Get<Model>()->Part("body")->Get<MeshRenderer>()->look.ink, blue);
    EXPECT_TRUE(prize.Find("tier_glow"));
    EXPECT_THROW(outliner.Do(6), std::out_of_range);
}

TEST(SceneHelpers, HeadlightsEndAtWalls) {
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

TEST(SceneHelpers, ABeltRunsOneLinkAndBeginsAgain) {
    Play play("flat");
    auto& belt = play.Add<OffsetTexture>("belt", {1, 0, 5});
    const auto at = [&] { return belt.GetTransform().Position().z; };
    belt.SetPercent(0.5f);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 2 * 0.15f * 0.24f, 1e-4f);
    belt.SetPercent(-1);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 0.7f * 0.24f, 1e-4f) << "backwards, from the end of the link";
    belt.IsActive(false);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 0.7f * 0.24f, 1e-4f);
}

TEST(SceneHelpers, TheSunThrowsShadowsIfThePlayerWantsThem) {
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

TEST(SceneHelpers, GogglesKeepTheirObjectInView) {
    const Offscreen window(320, 200);
    Play play("night");
    const Vec3 beetle = Camera::Main()->WorldToScreen(play.Find("Beetle").GetTransform().Position());
    play.Frames(2);
    const Pixels picture;
    const uint32_t seen = picture.At(int(beetle.x) + 30, int(beetle.y) - 20);
    EXPECT_GT(seen >> 8 & 255, (seen >> 16) + 50) << "green";
    EXPECT_EQ(picture.At(310, 10), 0u) << "dark outside of the view";
    play.Find<NightVisionImageEffect>("Camera").SetEnabled(false);
    play.Frames();
    EXPECT_NE(Pixels().At(310, 10), 0u);
}

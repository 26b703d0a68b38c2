#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/marks.h"
#include "engine/store/json_document.h"
#include "game/actors/car_player.h"
#include "game/level/level_controller.h"
#include "game/places/scenery.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Ground, CausewaysCrossTheLakeUpToTheGapToJump) {
    const LevelLayout layout(JsonDocument{{"layout", "crystal"}});
    const Color water = layout.style->paints.at("water");
    const Vec3 causeway{-25, 0, -0.4f}, lake{-25, 0, -9}, gap{1.6f, 0, 16.1f};
    const auto isBlue = [&](Vec3 position) {
        const GroundVertex* nearest = nullptr;
        const auto meshes = Scenery::MakeGround(layout);
        for (const Mesh& mesh : meshes)
            for (const GroundVertex& vertex : mesh->ground)
                if (!nearest || Distance(vertex.position, position) < Distance(nearest->position, position)) nearest = &vertex;
        const uint8_t(&seen)[4] = nearest->edge > 0 ? nearest->inside : nearest->outside;
        return std::abs(seen[0] - int(std::lround(water.r * 255))) < 2 && std::abs(seen[2] - int(std::lround(water.b * 255))) < 2;
    };
    EXPECT_TRUE(isBlue(lake));
    EXPECT_TRUE(isBlue(gap));
    EXPECT_FALSE(isBlue(causeway));
}

TEST(Ground, RoadsHaveTheirFullWidthEverywhere) {
    for (const char* layoutName : {"oldtown", "harbour", "market"}) {
        const LevelLayout layout(JsonDocument{{"layout", layoutName}});
        for (const LevelLayout::Region& region : layout.ground) // in these layouts no region has a ragged edge
            for (size_t i = 1; i < region.points.size(); ++i)
                ASSERT_NEAR(region.Distance((region.points[i - 1] + region.points[i]) * 0.5f), region.half, 1e-3f)
                    << layoutName << ": " << region.kind;
    }
}

TEST(Ground, PaintIsEquallyBrightFromAllSides) {
    for (const char* paint : {"zebra", "grid", "arrow", "mosaic"}) {
        const MeshData& mesh = *Scenery::FindKind(paint)->mesh;
        EXPECT_FALSE(mesh.indices.empty()) << paint;
        for (const uint32_t index : mesh.indices) ASSERT_GT(mesh.vertices[index].normal.y, 0.9f) << paint;
    }
}

TEST(Ground, BlastsStainBridgesButNotWater) {
    Play play("1_5"); // a quay around a basin, with a bridge over its mouth
    const struct {
        const char* what;
        Vec3 blast;
        float height; // of the stain; negative if there is none
        bool isWhole; // false if the stain is smaller than usual
    } cases[] = {{"the road", {-8, 0.5f, -18}, 0, true},
                 {"the bridge", {6.25f, 1.6f, -24.1f}, 1.08f, true},
                 {"beside the water", {-2.1f, 0.5f, -16}, 0, false},
                 {"the water", {6, 0.5f, -16}, -1, false},
                 {"the air", {-8, 3, -18}, -1, false}};
    for (const auto& [what, blast, height, isWhole] : cases) {
        SCOPED_TRACE(what);
        constexpr float Size = 2.1f;
        float radius = Size;
        const auto ground = play.Find<Stains>("Floor").findGround(blast, radius);
        ASSERT_EQ(ground.has_value(), height >= 0);
        if (!ground) continue;
        EXPECT_NEAR(ground->position.y, height, 0.02f);
        EXPECT_EQ(radius == Size, isWhole);
    }
}

TEST(Ground, IsDarkerBehindTheWalls) {
    const LevelLayout layout(JsonDocument{{"layout", "oldtown"}});
    const Vec3 start = layout.Start().position, corner{layout.x0, 0, layout.z0};
    EXPECT_EQ(layout.BehindWalls(start), 0);
    EXPECT_GT(layout.BehindWalls(corner), 3);
    EXPECT_EQ(Scenery::TintAt(layout, start).g, 1);
    EXPECT_LT(Scenery::TintAt(layout, corner).g, 0.9f);
}

TEST(Ground, WallsDontPushCarsIntoTheGround) {
    Play play("1_1");
    play.CountDown();
    Car_Player& car = *Level_Controller::Instance()->Player();
    car.IsImmortal = true;
    std::vector<Vec3> positions;
    for (const auto* solid : Scenes::FindAll<BoxCollider>())
        if (solid->Object().Name() == "Wall") positions.push_back(solid->GetTransform().Position().Flat());
    ASSERT_GT(positions.size(), 20u);
    float lowest = 0;
    for (size_t i = 0; i < positions.size(); i += positions.size() / 20) {
        car.GetTransform().SetPosition(positions[i]); // as if other cars had pushed it into the wall
        car.Rigidbody()->SetVelocity({});
        for (int step = 0; step < 20; ++step, play.Steps()) lowest = std::min(lowest, car.Position().y);
    }
    EXPECT_GT(lowest, -0.3f); // the car sinks in a little where it is squeezed between walls
}

TEST(Scenery, IsCutAwayWhereItHidesThePlayersCar) {
    Play play("1_4");
    play.CountDown();
    Car_Player& car = *Level_Controller::Instance()->Player();
    const Camera& camera = *Camera::Main();
    const auto stand = [&](Vec3 position) {
        car.GetTransform().SetPosition(position);
        car.Rigidbody()->SetVelocity({});
        play.Frames(20);
        return camera.cutawayRadius;
    };
    const Vec3 start = car.Position();
    EXPECT_EQ(stand(start), 0);
    const auto& houses = LevelLayout(JsonDocument{{"layout", "oldtown"}, {"flip", 1}}).houses;
    const auto house = std::ranges::max_element(houses, {}, [](const auto& each) { return each.size.y; });
    const Vec3 toEye = (camera.GetTransform().Position() - car.Position()).Flat().Normalized();
    EXPECT_GT(stand(house->position - toEye * (house->size.x + house->size.z) * 0.4f), 1) << "right behind the house";
    EXPECT_EQ(stand(start), 0);
}

TEST(Ground, TheTimeOfDayChangesSomeOfItsColors) {
    const LevelLayout day(JsonDocument{{"layout", "roadhouse"}, {"light", "day"}}), night(JsonDocument{{"layout", "roadhouse"}, {"light", "night"}});
    EXPECT_NE(night.style->paints.at("road"), day.style->paints.at("road"));
    EXPECT_EQ(night.style->line, day.style->line);
    for (const auto& [at, style] : EnvironmentStyle::All()) // a kind of ground that the base style lacks must be a typo
        for (const auto& [kind, color] : style.paints)
            EXPECT_TRUE(EnvironmentStyle::Of(at.first, "").paints.contains(kind)) << at.second << ": " << kind;
}

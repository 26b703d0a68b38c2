#include "engine/core/random.h"
#include "engine/navigation/navigation.h"

#include <gtest/gtest.h>

namespace {
Navigation::Solid Box(Vec3 center, Vec3 size, bool isGround = false, Vec3 turn = {}) {
    return {Mat4::FromPose({center, Quat::Euler(turn)}), size, isGround};
}
}

TEST(Navigation, FindsTheWayAroundAWall) {
    const std::vector<Navigation::Solid> solids = {Box({0, -0.5f, 0}, {60, 1, 60}, true), Box({0, 1, 0}, {30, 2, 1}), Box({25, 2, 25}, {8, 4, 8})};
    ASSERT_TRUE(Navigation::Bake(solids));
    std::vector<Vec3> corners;
    EXPECT_EQ(Navigation::FindPath({-20, 0, -10}, {-20, 0, 10}, corners), Navigation::PathStatus::Complete);
    EXPECT_EQ(corners.size(), 2u);
    EXPECT_EQ(Navigation::FindPath({0, 5, -5}, {0, 0, 5}, corners), Navigation::PathStatus::Complete);
    ASSERT_GT(corners.size(), 8u);
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) {
        length += Distance(corners[i - 1], corners[i]);
        EXPECT_LT(Distance(corners[i - 1], corners[i]), 4.6f);
    }
    EXPECT_NEAR(length, 34, 3);
    EXPECT_NEAR(Distance(corners.back(), {0, 0, 5}), 0, 0.2f);

    Vec3 point;
    EXPECT_FALSE(Navigation::NearestPoint({25, 0, 25}, 2, point)); // inside a building
    EXPECT_TRUE(Navigation::NearestPoint({25, 0, 25}, 6, point));
    EXPECT_TRUE(Navigation::NearestPoint({3, 20, 3}, 1, point));
    EXPECT_NEAR(point.y, 0, 0.11f);
    Random::Seed(3);
    for (int i = 0; i < 100; ++i) {
        ASSERT_TRUE(Navigation::RandomPoint(point));
        EXPECT_NE(Navigation::FindPath(point, {-20, 0, -10}, corners), Navigation::PathStatus::Partial);
    }
}

TEST(Navigation, BakingAgainFollowsChangesOfTheLevel) {
    std::vector<Navigation::Solid> solids = {Box({0, -0.5f, 0}, {60, 1, 60}, true), Box({0, 1, 0}, {30, 2, 1})};
    std::vector<Vec3> corners;
    const auto countCorners = [&] {
        EXPECT_TRUE(Navigation::Bake(solids));
        EXPECT_EQ(Navigation::FindPath({0, 0, -5}, {0, 0, 5}, corners), Navigation::PathStatus::Complete);
        return corners.size();
    };
    const size_t around = countCorners();
    EXPECT_GT(around, 2u);
    Navigation::Clear();
    EXPECT_FALSE(Navigation::IsReady());
    EXPECT_EQ(Navigation::FindPath({0, 0, -5}, {0, 0, 5}, corners), Navigation::PathStatus::None);
    EXPECT_EQ(countCorners(), around);
    solids.pop_back();
    EXPECT_EQ(countCorners(), 2u) << "the wall is gone";
}

TEST(Navigation, IgnoresGroundOutsideTheWalls) {
    const std::vector<Navigation::Solid> solids = {Box({0, -0.5f, 0}, {60, 1, 60}, true), Box({0, 1, 8}, {17, 2, 1}), Box({0, 1, -8}, {17, 2, 1}),
                                                   Box({8, 1, 0}, {1, 2, 17}), Box({-8, 1, 0}, {1, 2, 17})};
    ASSERT_TRUE(Navigation::Bake(solids));
    Vec3 point;
    EXPECT_TRUE(Navigation::NearestPoint({5, 0, 5}, 1, point));
    EXPECT_FALSE(Navigation::NearestPoint({20, 0, 20}, 5, point)) << "ground outside the walls is ignored";
}

TEST(Navigation, TakesRampsButNoSteps) {
    const std::vector<Navigation::Solid> solids = {Box({0, -0.5f, 0}, {40, 1, 40}, true), Box({10, 0.5f, 0}, {10, 3, 40}, true),
                                                   Box({2.55f, 0.76f, 0}, {5.7f, 0.5f, 6}, true, {0, 0, 22})};
    ASSERT_TRUE(Navigation::Bake(solids));
    std::vector<Vec3> corners;
    EXPECT_EQ(Navigation::FindPath({-15, 0, 15}, {12, 2, 15}, corners), Navigation::PathStatus::Complete);
    float highest = 0;
    for (const Vec3 corner : corners) highest = std::max(highest, corner.y);
    EXPECT_NEAR(highest, 2, 0.15f);
    EXPECT_FALSE(Navigation::Bake({}));
    EXPECT_EQ(Navigation::FindPath({}, {1, 0, 1}, corners), Navigation::PathStatus::None);
}

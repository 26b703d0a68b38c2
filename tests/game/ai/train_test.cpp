#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/ai/drive_train_points.h"
#include "tests/game/ai/obedient_car.h"

#include <gtest/gtest.h>

namespace {
struct Locomotive : Tracked, ObedientCar {
    float MaxSpeedStat() const override { return speed; }
    Vec3 Position() const override { return {}; }
    Vec3 Forward() const override { return {}; }
    Quat Rotation() const override { return {}; }
    float speed = 7;
};

struct Train : testing::Test {
    Train() {
        for (int i = 0; i < 3; ++i) beads.push_back(&SceneObject::Create("bead").GetTransform());
    }

    /// A round track with points 0.1 units apart.
    static std::vector<Vec3> Ring(int count) {
        std::vector<Vec3> points;
        const float radius = float(count) * 0.1f / (2 * Pi);
        for (int i = 0; i < count; ++i) points.push_back(Quat::Euler(0, 360.0f * float(i) / float(count), 0) * Vec3{0, 0, radius});
        return points;
    }

    Locomotive car;
    std::vector<Ref<Transform>> beads;
};
}

TEST_F(Train, KeepsSpeedAndSpacingLapAfterLap) {
    DriveTrainPoints drive(Ring(600), beads, 2.5f, false);
    drive.SetCarMovable(&car);
    drive.Run();
    EXPECT_NEAR(Distance(beads[1]->Position(), beads[2]->Position()), 2.5f, 0.15f) << "wagons are spaced before the train starts";
    for (int step = 0; step < 50; ++step) drive.LogicEveryFrame();
    float distance = 0;
    for (int step = 0; step < 2000; ++step) {
        const Vec3 before = beads[0]->Position();
        drive.LogicEveryFrame();
        distance += Distance(beads[0]->Position(), before);
        ASSERT_LT(Distance(beads[0]->Position(), before), 0.31f);
        ASSERT_NEAR(Distance(beads[1]->Position(), beads[2]->Position()), 2.5f, 0.15f);
        ASSERT_LT(Angle(beads[0]->Forward(), beads[0]->Position() - before), 3);
    }
    EXPECT_NEAR(distance, 2000 * 0.02f * 7, 1);
    drive.Stop();
    const Vec3 end = beads[0]->Position();
    drive.LogicEveryFrame();
    EXPECT_EQ(beads[0]->Position(), end);
}

TEST_F(Train, TurnsBackAtTheEndOfAnOpenTrack) {
    std::vector<Vec3> line;
    for (int i = 0; i <= 100; ++i) line.push_back({float(i) * 0.1f, 0, 0});
    beads.resize(1);
    DriveTrainPoints drive(line, beads, 2.5f, true);
    drive.SetCarMovable(&car);
    drive.Run();
    float farthest = 0, last = 0;
    for (int step = 0; step < 140; ++step) {
        drive.LogicEveryFrame();
        last = beads[0]->Position().x;
        farthest = std::max(farthest, last);
    }
    EXPECT_NEAR(farthest, 10, 0.15f);
    EXPECT_LT(last, 1);
    EXPECT_NEAR(beads[0]->Forward().x, -1, 1e-3f);
}

TEST_F(Train, StandsStillWithoutATrack) {
    Log::Clear();
    for (const auto& track : {std::vector<Vec3>{}, std::vector<Vec3>{{1, 0, 0}, {2, 0, 0}}, std::vector<Vec3>(5)}) {
        DriveTrainPoints drive(track, beads, 2.5f, false);
        drive.SetCarMovable(&car);
        drive.Run();
        drive.LogicEveryFrame();
        EXPECT_EQ(beads[0]->Position(), Vec3());
    }
    EXPECT_TRUE(Log::Contains(Log::Level::Warning, "Zero points"));
}

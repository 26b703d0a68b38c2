#include "engine/core/log.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"

#include <gtest/gtest.h>

namespace {
class Witness : public Component {
public:
    std::string heard;
    float hardest = 0;
    std::function<void()> onEnter;

protected:
    void OnTriggerEnter(Collider& other) override {
        heard += "+" + other.Root().Name() + " ";
        if (onEnter) onEnter();
    }
    void OnTriggerExit(Collider& other) override { heard += "-" + other.Root().Name() + " "; }
    void OnTriggerStay(Collider&) override { ++stays; }
    void OnContactEnter(const Contact& contact) override {
        heard += "!" + contact.other.Name() + " ";
        hardest = std::max(hardest, contact.relativeVelocity.Length());
        normal = contact.normal;
    }

public:
    int stays = 0;
    Vec3 normal;
    FIELDS_OF(Component)
};

struct PhysicsTest : testing::Test {
    void SetUp() override {
        Frame::Reset();
        Log::PrintFrom(Log::Kind::Error);
    }
    void TearDown() override { Frame::Reset(); }

    static void Steps(int count) {
        for (int i = 0; i < count; ++i) Frame::Advance(0.02f);
    }
    static SceneObject& Box(std::string name, Vec3 position, Vec3 size, int layer = 13) {
        SceneObject& object = SceneObject::Create(std::move(name));
        object.SetLayer(layer);
        object.GetTransform().SetPosition(position);
        object.Add<BoxCollider>().SetSize(size);
        return object;
    }
    static Body& Crate(std::string name, Vec3 position, int layer = 9) { return Box(std::move(name), position, {1, 1, 1}, layer).Add<Body>(); }
    static Witness& Volume(std::string name, Vec3 position, Vec3 size, Transform* parent = nullptr) {
        SceneObject& object = SceneObject::Create(std::move(name), parent);
        object.SetLayer(16);
        object.GetTransform().SetLocalPosition(position);
        object.SetActive(false);
        auto& box = object.Add<BoxCollider>();
        box.SetTrigger(true);
        box.SetSize(size);
        return object.Add<Witness>();
    }
};

/// The body of the game's cars: a skid.
std::vector<Vec3> Skid() {
    std::vector<Vec3> points;
    const auto ring = [&](float x, float y, float z) {
        for (const float sx : {-1.0f, 1.0f})
            for (const float sz : {-1.0f, 1.0f}) points.push_back({x * sx, y, z * sz});
    };
    ring(0.38f, 0, 0.75f);
    ring(0.5f, 0.15f, 1.2f);
    ring(0.5f, 0.45f, 1.2f);
    ring(0.4f, 0.6f, 0.7f);
    return points;
}

Body& MakeCar(Vec3 position) {
    SceneObject& car = SceneObject::Create("car");
    car.SetLayer(8);
    car.GetTransform().SetPosition(position);
    auto& hull = car.Add<HullCollider>();
    hull.SetPoints(Skid());
    hull.SetFriction(0.3f);
    auto& body = car.Add<Body>();
    body.SetMass(20);
    body.SetDrag(2);
    body.SetAngularDrag(3);
    body.SetCenterOfMass({0, 0.15f, 0});
    return body;
}
}

TEST_F(PhysicsTest, AVolumeSwitchedOnAroundARestingBodyRaisesEnterOnce) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    Body& crate = Crate("crate", {0, 0.5f, 0});
    Steps(200);
    EXPECT_TRUE(crate.IsSleeping());
    Witness& volume = Volume("volume", {0, 0.5f, 0}, {1, 1, 1});
    volume.Object().SetActive(true);
    Steps(5);
    EXPECT_EQ(volume.heard, "+ground +crate ");
    EXPECT_EQ(volume.stays, 8);
    crate.GetTransform().SetPosition({5, 0.5f, 0});
    Steps(1);
    EXPECT_EQ(volume.heard, "+ground +crate -crate ");
    volume.Object().SetActive(false); // no exit when a side is switched off
    Steps(1);
    EXPECT_EQ(volume.heard, "+ground +crate -crate ");
}

TEST_F(PhysicsTest, AChildVolumeNeverMeetsItsOwnBodyButEverybodyElse) {
    Physics::SetCollide(16, 16, true);
    Body& crate = Crate("crate", {0, 0, 0});
    crate.SetUseGravity(false);
    Witness& jaws = Volume("jaws", {0, 0, 0.5f}, {1, 1, 1}, &crate.GetTransform());
    Witness& ram = Volume("ram", {0, 0, 0.3f}, {1, 1, 1}, &crate.GetTransform());
    jaws.Object().SetActive(true);
    ram.Object().SetActive(true);
    Body& other = Crate("other", {0, 0, 5});
    other.SetUseGravity(false);
    Steps(3);
    EXPECT_EQ(jaws.heard, "");
    crate.GetTransform().SetPosition({0, 0, 3.9f}); // the volume goes along; only it reaches the other crate
    Steps(1);
    EXPECT_EQ(jaws.heard, "+other ");
    Physics::SetCollide(16, 16, false);
}

TEST_F(PhysicsTest, ACallbackMayDestroyEverybodyInvolved) {
    Witness& volume = Volume("volume", {}, {2, 2, 2});
    Body& first = Crate("first", {});
    Crate("second", {0.1f, 0, 0});
    volume.onEnter = [&] {
        first.Object().Destroy();
        volume.Object().Destroy();
    };
    volume.Object().SetActive(true);
    Steps(3);
    EXPECT_EQ(Scenes::FindObject("volume"), nullptr);
}

TEST_F(PhysicsTest, RaysPassWhatTheyStartInAndSeePosesJustWritten) {
    Body& near = Crate("near", {0, 0, 0});
    Crate("far", {0, 0, 5});
    RayHit hit;
    ASSERT_TRUE(Physics::Raycast({0, 0, 0}, Vec3::Forward(), 20, hit));
    EXPECT_EQ(hit.collider->Object().Name(), "far");
    EXPECT_NEAR(hit.distance, 4.5f, 1e-4f);
    EXPECT_NEAR(hit.normal.z, -1, 1e-4f);
    near.GetTransform().SetPosition({0, 0, 3});
    ASSERT_TRUE(Physics::Raycast({0, 0, 0}, Vec3::Forward(), 20, hit));
    EXPECT_EQ(hit.collider->Object().Name(), "near");
    std::array<RayHit, 8> hits;
    EXPECT_EQ(Physics::RaycastAll({0, 0, 0}, Vec3::Forward(), 20, hits), 2);
    EXPECT_LT(hits[0].distance, hits[1].distance);
    EXPECT_FALSE(Physics::Raycast({0, 0, 0}, Vec3::Forward(), 20, hit, Physics::Mask(13)));
    std::array<Collider*, 8> found;
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.6f, found), 2);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.4f, found), 0);
}

TEST_F(PhysicsTest, SwitchingKinematicClearsAllMotion) {
    Body& crate = Crate("crate", {});
    crate.SetUseGravity(false);
    crate.SetVelocity({3, 0, 0});
    crate.AddForce({100, 0, 0}, ForceMode::Impulse);
    crate.SetKinematic(true);
    crate.SetKinematic(false);
    Steps(10);
    EXPECT_EQ(crate.GetTransform().Position(), Vec3());
}

TEST_F(PhysicsTest, AMovingKinematicBodyPushesWhatItMeets) {
    Box("ground", {0, -0.5f, 0}, {50, 1, 50}).Get<Collider>()->SetFriction(0);
    Body& mover = Crate("mover", {0, 0.5f, 0});
    mover.SetKinematic(true);
    Body& crate = Crate("crate", {0, 0.5f, 1.5f});
    for (int i = 0; i < 100; ++i) {
        mover.GetTransform().SetPosition({0, 0.5f, float(i) * 0.04f});
        Steps(1);
    }
    EXPECT_NEAR(crate.Velocity().z, 2, 0.4f);
    EXPECT_GT(crate.GetTransform().Position().z, 4.8f);
}

TEST_F(PhysicsTest, LayersSwitchBothWaysAtRest) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    Body& crate = Crate("crate", {0, 0.5f, 0});
    Steps(200);
    crate.Object().SetLayer(18); // meets the ground, too
    Steps(20);
    EXPECT_NEAR(crate.GetTransform().Position().y, 0.5f, 0.01f);
    crate.Object().SetLayer(1); // meets nothing
    Steps(10);
    EXPECT_LT(crate.GetTransform().Position().y, 0.45f);
    crate.GetTransform().SetPosition({0, 0.5f, 0});
    crate.SetVelocity({});
    crate.Object().SetLayer(9);
    Steps(50);
    EXPECT_NEAR(crate.GetTransform().Position().y, 0.5f, 0.02f);
}

TEST_F(PhysicsTest, AFloorRemovedUnderASleepingCrateLetsItFall) {
    SceneObject& floor = Box("floor", {0, -0.5f, 0}, {5, 1, 5});
    Body& crate = Crate("crate", {0, 0.5f, 0});
    Steps(200);
    ASSERT_TRUE(crate.IsSleeping());
    floor.SetActive(false);
    Steps(20);
    EXPECT_LT(crate.GetTransform().Position().y, 0);
}

TEST_F(PhysicsTest, ForcesActInOneStepAndDragIsAShareASecond) {
    Body& crate = Crate("crate", {});
    crate.SetMass(2);
    crate.SetUseGravity(false);
    crate.AddForce({100, 0, 0});                            // 100 / 2 * 0.02
    crate.AddForce({4, 0, 0}, ForceMode::Impulse);          // 4 / 2
    crate.AddForce({0, 1, 0}, ForceMode::VelocityChange);
    crate.AddForce({0, 0, 50}, ForceMode::Acceleration);    // 50 * 0.02
    Steps(1);
    EXPECT_NEAR(Distance(crate.Velocity(), {3, 1, 1}), 0, 1e-3f);
    Steps(5);
    EXPECT_NEAR(Distance(crate.Velocity(), {3, 1, 1}), 0, 1e-3f);
    crate.SetDrag(2);
    crate.SetUseGravity(true);
    Steps(400);
    EXPECT_NEAR(crate.Velocity().y, -9.81f / 2, 0.1f);
}

TEST_F(PhysicsTest, WhatIsNoNumberIsRefused) {
    Log::PrintFrom(Log::Kind(3));
    Body& crate = Crate("crate", {});
    crate.SetUseGravity(false);
    crate.SetVelocity({NAN, 0, 0});
    crate.AddForce({0, INFINITY, 0});
    crate.GetTransform().SetPosition({NAN, 0, 0});
    Steps(2);
    EXPECT_EQ(crate.GetTransform().Position(), Vec3());
}

TEST_F(PhysicsTest, BodiesBelowBodiesMoveOnTheirOwn) {
    Body& truck = Crate("truck", {});
    truck.SetUseGravity(false);
    SceneObject& load = SceneObject::Create("load", &truck.GetTransform());
    load.GetTransform().SetLocalPosition({0, 3, 0});
    load.Add<BoxCollider>();
    Body& body = load.Add<Body>();
    body.SetUseGravity(false);
    truck.SetVelocity({5, 0, 0});
    Steps(50);
    EXPECT_NEAR(truck.GetTransform().Position().x, 5, 0.2f);
    EXPECT_NEAR(Distance(load.GetTransform().Position(), {0, 3, 0}), 0, 1e-3f);
}

TEST_F(PhysicsTest, FramesSeeBodiesBetweenStepsAndMayPutThemElsewhere) {
    Body& crate = Crate("crate", {});
    crate.SetUseGravity(false);
    crate.SetVelocity({10, 0, 0});
    Steps(2);
    const float x = crate.GetTransform().Position().x;
    Frame::Advance(0.01f);
    const float between = crate.GetTransform().Position().x;
    EXPECT_GT(between, x);
    EXPECT_LT(between, x + 0.2f);
    crate.GetTransform().SetPosition({0, 50, 0});
    Steps(1);
    EXPECT_NEAR(crate.GetTransform().Position().y, 50, 1e-3f);
    EXPECT_NEAR(crate.Velocity().x, 10, 1e-3f);
}

TEST_F(PhysicsTest, ContactsTellHowHardItWas) {
    Witness& ground = Box("ground", {0, -0.5f, 0}, {20, 1, 20}).Add<Witness>();
    Body& crate = Crate("crate", {0, 2, 0});
    auto& witness = crate.Object().Add<Witness>();
    Steps(100);
    EXPECT_EQ(witness.heard, "!ground ");
    EXPECT_EQ(ground.heard, "!crate ");
    EXPECT_NEAR(witness.hardest, std::sqrt(2 * 9.81f * 1.5f), 0.4f);
    EXPECT_NEAR(witness.normal.y, 1, 0.01f);
    EXPECT_NEAR(ground.normal.y, -1, 0.01f);
}

TEST_F(PhysicsTest, ACarCrossesTilesAndSlidesAlongWallPiecesWithoutABump) {
    for (int i = 0; i < 12; ++i) Box("tile", {0, -0.5f, float(i) * 5}, {20, 1, 5}).Get<Collider>()->SetFriction(1);
    for (int i = 0; i < 12; ++i) Box("wall", {3, 1, float(i) * 5}, {1, 2, 5}, 11).Get<Collider>()->SetFriction(0.2f);
    Body& car = MakeCar({1.8f, 0.02f, 0});
    float tilt = 0, slowest = 100;
    for (int i = 0; i < 400 && car.GetTransform().Position().z < 52; ++i) {
        const float speed = car.Velocity().z;
        if (speed < 10) car.AddForce({0, 0, 40 * car.Mass()});
        car.AddForce({3 * car.Mass(), 0, 0}); // leans on the wall
        Steps(1);
        if (i < 40) continue;
        tilt = std::max(tilt, Angle(car.GetTransform().Up(), Vec3::Up()));
        slowest = std::min(slowest, car.Velocity().z);
    }
    EXPECT_GT(car.GetTransform().Position().z, 50);
    EXPECT_LT(tilt, 3);
    EXPECT_GT(slowest, 7);
}

TEST_F(PhysicsTest, ACarTakesAKerb) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 100});
    Box("kerb", {0, 0.1f, 15}, {40, 0.2f, 10}, 11);
    Body& car = MakeCar({0, 0.02f, 0});
    float highest = 0;
    for (int i = 0; i < 250; ++i) {
        if (car.Velocity().z < 10) car.AddForce({0, 0, 40 * car.Mass()});
        Steps(1);
        highest = std::max(highest, car.GetTransform().Position().y);
    }
    EXPECT_GT(car.GetTransform().Position().z, 30);
    EXPECT_LT(highest, 0.5f);
}

TEST_F(PhysicsTest, AMeshIsGroundToo) {
    SceneObject& ground = SceneObject::Create("ground");
    ground.SetLayer(13);
    std::vector<Vec3> corners;
    std::vector<int> indices;
    for (int z = 0; z < 21; ++z)
        for (int x = 0; x < 5; ++x) corners.push_back({float(x) * 3 - 6, 0, float(z) * 3});
    for (int z = 0; z < 20; ++z)
        for (int x = 0; x < 4; ++x) {
            const int a = z * 5 + x;
            indices.insert(indices.end(), {a, a + 5, a + 1, a + 1, a + 5, a + 6});
        }
    ground.Add<MeshCollider>().SetTriangles(corners, indices);
    Body& car = MakeCar({0, 0.1f, 2});
    float tilt = 0;
    for (int i = 0; i < 200; ++i) {
        if (car.Velocity().z < 10) car.AddForce({0, 0, 40 * car.Mass()});
        Steps(1);
        if (i > 30) tilt = std::max(tilt, Angle(car.GetTransform().Up(), Vec3::Up()));
    }
    EXPECT_GT(car.GetTransform().Position().z, 25);
    EXPECT_NEAR(car.GetTransform().Position().y, 0, 0.05f);
    EXPECT_LT(tilt, 3);
}

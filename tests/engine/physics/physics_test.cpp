#include "engine/core/log.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "tests/engine/physics/car.h"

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

class Shuttle : public Component {
    void OnStep() override { GetTransform().Translate({0.5f, 0, 0}); }
    FIELDS_OF(Component)
};

class Steered : public Component {
    void OnStep() override { GetTransform().SetRotation(GetTransform().Rotation() * Quat::Euler(0, 2, 0)); }
    FIELDS_OF(Component)
};

/// Jumps to `place` in its first physics step.
class Moved : public Component {
public:
    Pose place;

protected:
    void OnStep() override {
        if (!std::exchange(_isThere, true)) GetTransform().SetPose(place);
    }

private:
    bool _isThere = false;
    FIELDS_OF(Component)
};

class Shot : public Component {
    void OnEnabled() override { Get<Body>()->SetVelocity({0, 0, 20}); }
    FIELDS_OF(Component)
};

struct PhysicsTest : testing::Test {
    void SetUp() override { Log::SetPrintLevel(Log::Level::Error); }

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
    static Witness& Trigger(std::string name, Vec3 position, Vec3 size, Transform* parent = nullptr) {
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
}

TEST_F(PhysicsTest, ATriggerActivatedAroundASleepingBodyRaisesEnterOnce) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    Body& crate = Crate("crate", {0, 0.5f, 0});
    Steps(200);
    EXPECT_TRUE(crate.IsSleeping());
    Witness& trigger = Trigger("trigger", {0, 0.5f, 0}, {1, 1, 1});
    trigger.Object().SetActive(true);
    Steps(5);
    EXPECT_EQ(trigger.heard, "+ground +crate ");
    EXPECT_EQ(trigger.stays, 8);
    crate.GetTransform().SetPosition({5, 0.5f, 0});
    Steps(1);
    EXPECT_EQ(trigger.heard, "+ground +crate -crate ");
    trigger.Object().SetActive(false); // deactivating a trigger raises no exit event
    Steps(1);
    EXPECT_EQ(trigger.heard, "+ground +crate -crate ");
}

TEST_F(PhysicsTest, AChildTriggerDetectsEveryBodyButItsOwn) {
    Physics::SetCollide(16, 16, true);
    Body& crate = Crate("crate", {0, 0, 0});
    crate.SetUseGravity(false);
    Witness& jaws = Trigger("jaws", {0, 0, 0.5f}, {1, 1, 1}, &crate.GetTransform());
    Witness& ram = Trigger("ram", {0, 0, 0.3f}, {1, 1, 1}, &crate.GetTransform());
    jaws.Object().SetActive(true);
    ram.Object().SetActive(true);
    Body& other = Crate("other", {0, 0, 5});
    other.SetUseGravity(false);
    Steps(3);
    EXPECT_EQ(jaws.heard, "");
    crate.GetTransform().SetPosition({0, 0, 3.9f}); // the jaws of `crate` now touch `other`, but the crates don't touch each other
    Steps(1);
    EXPECT_EQ(jaws.heard, "+other ");
    Physics::SetCollide(16, 16, false);
}

TEST_F(PhysicsTest, EveryColliderFollowsItsObject) {
    // A bomb has its trigger on the same object as its body.
    Body& bomb = Crate("bomb", {});
    bomb.SetUseGravity(false);
    auto& reach = bomb.Object().Add<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(1.5f);
    auto& witness = bomb.Object().Add<Witness>();
    Box("wall", {0, 0, 6}, {4, 4, 1});
    bomb.SetVelocity({0, 0, 5});
    Steps(50);
    EXPECT_EQ(witness.heard.substr(0, 6), "+wall ");

    // Two colliders on one object without a body.
    SceneObject& gate = Box("gate", {20, 0, 0}, {1, 1, 1});
    auto& second = gate.Add<BoxCollider>();
    second.SetCenter({0, 3, 0});
    gate.GetTransform().SetPosition({30, 0, 0});
    std::array<Collider*, 4> found;
    EXPECT_EQ(Physics::OverlapSphere({30, 0, 0}, 0.1f, found), 1);
    EXPECT_EQ(Physics::OverlapSphere({30, 3, 0}, 0.1f, found), 1);
    EXPECT_EQ(Physics::OverlapSphere({20, 3, 0}, 0.1f, found), 0);

    // A new body takes over both colliders at once and scales with its object. When it's destroyed, they stay where they are.
    Body& body = gate.Add<Body>();
    EXPECT_EQ(second.AttachedBody(), &body);
    body.SetUseGravity(false);
    body.SetVelocity({10, 0, 0});
    gate.GetTransform().SetLocalScale({2, 2, 2});
    Steps(50);
    EXPECT_EQ(Physics::OverlapSphere({40, 6.9f, 0}, 0.1f, found), 1);
    body.Destroy();
    Steps(2);
    EXPECT_EQ(second.AttachedBody(), nullptr);
    EXPECT_EQ(Physics::OverlapSphere({40, 6.9f, 0}, 0.1f, found), 1);
}

TEST_F(PhysicsTest, ATriggerOnAMovingBodyCanGrowFromZeroScale) {
    SceneObject& car = Box("Car", {0, 50, 0}, {1, 1, 1});
    car.Add<Body>();
    SceneObject& mount = SceneObject::Create("Mount", &car.GetTransform());
    auto& trigger = SceneObject::Create("Ram", &mount.GetTransform()).Add<BoxCollider>();
    trigger.SetTrigger(true);
    mount.GetTransform().SetLocalScale({});
    Steps(3); // the car falls
    mount.GetTransform().SetLocalScale(Vec3::One());
    Steps(1);
    EXPECT_NEAR(trigger.GetBounds().Size().x, 1, 0.01f);
}

TEST_F(PhysicsTest, ObjectsCreatedInACallbackInheritNoContacts) {
    Witness& trigger = Trigger("trigger", {}, {2, 2, 2});
    Body& first = Crate("first", {});
    first.SetUseGravity(false);
    trigger.onEnter = [&] {
        trigger.onEnter = {};
        first.Object().Destroy();
        Crate("far", {50, 0, 0}).SetUseGravity(false); // may get the index of the destroyed crate
    };
    trigger.Object().SetActive(true);
    Steps(5);
    EXPECT_EQ(trigger.heard, "+first ");
}

TEST_F(PhysicsTest, ACallbackMayDestroyAllObjectsInvolved) {
    Witness& trigger = Trigger("trigger", {}, {2, 2, 2});
    Body& first = Crate("first", {});
    Crate("second", {0.1f, 0, 0});
    trigger.onEnter = [&] {
        first.Object().Destroy();
        trigger.Object().Destroy();
    };
    trigger.Object().SetActive(true);
    Steps(3);
    EXPECT_EQ(Scenes::FindObject("trigger"), nullptr);
}

TEST_F(PhysicsTest, AComponentDestroyedInItsCallbackDoesntBlockTheNext) {
    Witness& first = Trigger("trigger", {}, {2, 2, 2});
    auto& second = first.Object().Add<Witness>();
    std::string heard;
    first.onEnter = [&] {
        heard = first.heard;
        first.Destroy();
    };
    first.Object().SetActive(true);
    Crate("crate", {});
    Steps(1);
    EXPECT_EQ(heard, "+crate ");
    EXPECT_EQ(second.heard, "+crate ");
}

TEST_F(PhysicsTest, AFlatHullCollidesLikeAThinPlate) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    SceneObject& plate = SceneObject::Create("plate");
    plate.SetLayer(9);
    plate.GetTransform().SetPosition({0, 1, 0});
    plate.Add<HullCollider>().SetPoints({{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}});
    plate.Add<Body>();
    Steps(100);
    EXPECT_NEAR(plate.GetTransform().Position().y, 0, 0.05f);
}

TEST_F(PhysicsTest, RaysIgnoreCollidersTheyStartInAndUseCurrentPoses) {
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

TEST_F(PhysicsTest, AMovingKinematicBodyPushesWhatItHits) {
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

TEST_F(PhysicsTest, ANewKinematicBodyHasNoVelocity) {
    Body& crate = Crate("crate", {30, 0, 0});
    crate.SetUseGravity(false);
    Steps(1);
    Crate("cocoon", {29.1f, 0, 0}).SetKinematic(true);
    Steps(10);
    EXPECT_LT(crate.Velocity().Length(), 1);
}

TEST_F(PhysicsTest, ChangingTheLayerOfARestingBodyTakesEffect) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    Body& crate = Crate("crate", {0, 0.5f, 0});
    Steps(200);
    crate.Object().SetLayer(18); // collides with the ground, too
    Steps(20);
    EXPECT_NEAR(crate.GetTransform().Position().y, 0.5f, 0.01f);
    crate.Object().SetLayer(1); // collides with nothing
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

TEST_F(PhysicsTest, ForcesLastOneStepAndDragAppliesPerSecond) {
    Body& crate = Crate("crate", {});
    crate.SetMass(2);
    crate.SetUseGravity(false);
    crate.AddForce({100, 0, 0});                   // force / mass * step: 100 / 2 * 0.02
    crate.AddForce({4, 0, 0}, ForceMode::Impulse); // impulse / mass: 4 / 2
    crate.AddForce({0, 1, 0}, ForceMode::VelocityChange);
    crate.AddForce({0, 0, 50}, ForceMode::Acceleration); // acceleration * step: 50 * 0.02
    Steps(1);
    EXPECT_NEAR(Distance(crate.Velocity(), {3, 1, 1}), 0, 1e-3f);
    Steps(5);
    EXPECT_NEAR(Distance(crate.Velocity(), {3, 1, 1}), 0, 1e-3f);
    crate.SetDrag(2);
    crate.SetUseGravity(true);
    Steps(400);
    EXPECT_NEAR(crate.Velocity().y, -9.81f / 2, 0.1f);
}

TEST_F(PhysicsTest, ManyBlastsAtOnceThrowAsFarAsTheStrongest) {
    Body& crate = Crate("crate", {});
    crate.SetMass(4);
    crate.SetUseGravity(false);
    for (const float force : {1000, 4000, 4000, 2000}) crate.AddExplosionForce(force, {0, -1, 0}, 4);
    Steps(1);
    EXPECT_NEAR(Distance(crate.Velocity(), {0, 15, 0}), 0, 1e-3f); // force * falloff / mass * step: 4000 * 3/4 / 4 * 0.02
    crate.SetVelocity({});
    for (const float side : {-1.0f, 1.0f}) crate.AddExplosionForce(4000, {side, 0, 0}, 4);
    Steps(1);
    EXPECT_NEAR(crate.Velocity().Length(), 0, 1e-3f);
    crate.AddForce({0, 1000, 0}); // an engine's force is added to the blast's
    crate.AddExplosionForce(4000, crate.WorldCenterOfMass() - Vec3::Up(), 4);
    Steps(1);
    EXPECT_NEAR(crate.Velocity().y, 20, 1e-3f);
}

TEST_F(PhysicsTest, NonFiniteValuesAreRejected) {
    Log::SetPrintLevel(Log::Level(3));
    Body& crate = Crate("crate", {});
    crate.SetUseGravity(false);
    crate.SetVelocity({NAN, 0, 0});
    crate.AddForce({0, INFINITY, 0});
    crate.GetTransform().SetPosition({NAN, 0, 0});
    Steps(2);
    EXPECT_EQ(crate.GetTransform().Position(), Vec3());
}

TEST_F(PhysicsTest, ChildBodiesMoveIndependently) {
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

TEST_F(PhysicsTest, PosesAreInterpolatedBetweenStepsAndCanBeSet) {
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

TEST_F(PhysicsTest, TurningACarInAFrameHookKeepsItsSpeed) {
    Body& crate = Crate("crate", {});
    crate.SetUseGravity(false);
    crate.SetVelocity({10, 0, 0});
    for (int i = 0; i < 60; ++i) {
        Frame::Advance(1.0f / 60);
        crate.GetTransform().SetEulerAngles({0, float(i), 0});
    }
    Steps(1);
    EXPECT_NEAR(crate.GetTransform().Position().x, 10, 0.25f);
    EXPECT_NEAR(crate.GetTransform().EulerAngles().y, 59, 0.01f);
}

TEST_F(PhysicsTest, MovementInStepsIsInterpolated) {
    Body& wagon = Crate("wagon", {});
    wagon.SetKinematic(true);
    wagon.Object().Add<Shuttle>();
    Frame::Advance(0.02f);
    float before = wagon.GetTransform().Position().x;
    for (int i = 0; i < 30; ++i) {
        Frame::Advance(0.015f); // some frames have no physics step
        EXPECT_NEAR(wagon.GetTransform().Position().x - before, 0.375f, 0.01f);
        before = wagon.GetTransform().Position().x;
    }
}

TEST_F(PhysicsTest, RotationInStepsIsInterpolated) {
    Body& car = Crate("car", {});
    car.SetUseGravity(false);
    car.SetVelocity({10, 0, 0});
    car.Object().Add<Steered>();
    Frame::Advance(0.04f);
    float before = car.GetTransform().EulerAngles().y;
    for (int i = 0; i < 30; ++i) {
        Frame::Advance(0.015f); // some frames have no physics step
        EXPECT_NEAR(car.GetTransform().EulerAngles().y - before, 1.5f, 0.05f);
        before = car.GetTransform().EulerAngles().y;
    }
}

TEST_F(PhysicsTest, JumpsInAStepAreNotInterpolated) {
    for (const bool isKinematic : {false, true})
        for (const Pose& place : {Pose{{1.5f, 0, 0}, {}}, Pose{{0.2f, 0, 0}, Quat::Euler(0, 170, 0)}}) {
            Body& car = Crate("car", {});
            car.SetUseGravity(false);
            car.SetKinematic(isKinematic);
            car.Object().Add<Moved>().place = place;
            Frame::Advance(0.03f); // ends between two physics steps
            EXPECT_NEAR(car.GetTransform().Position().x, place.position.x, 1e-4f);
            EXPECT_LT(Angle(car.GetTransform().Rotation(), place.rotation), 0.1f);
            Frame::Reset();
        }
}

TEST_F(PhysicsTest, AKinematicBodyThatFlipsAroundPushesNoOne) {
    SceneObject& wagon = Box("wagon", {}, {2, 2, 8}, 9);
    wagon.Add<Body>().SetKinematic(true);
    wagon.Add<Moved>().place = {{}, Quat::Euler(0, 180, 0)};
    Body& car = Crate("car", {1.5f, 0, 3.2f});
    car.SetUseGravity(false);
    Steps(5);
    EXPECT_LT(car.Velocity().Length(), 1);
}

TEST_F(PhysicsTest, VelocitySetBeforeTheBodyIsEnabledIsKept) {
    SceneObject& bullet = SceneObject::Create("bullet");
    bullet.SetActive(false);
    bullet.Add<Shot>();
    auto& body = bullet.Add<Body>();
    body.SetUseGravity(false);
    for (int i = 0; i < 2; ++i) { // reuses the bullet, like a pool
        bullet.GetTransform().SetPosition({});
        bullet.SetActive(true);
        EXPECT_EQ(body.Velocity().z, 20);
        Steps(11);
        EXPECT_NEAR(bullet.GetTransform().Position().z, 4, 0.01f);
        bullet.SetActive(false);
        EXPECT_EQ(body.Velocity().z, 0);
    }
}

TEST_F(PhysicsTest, ContactsReportImpactSpeedAndNormal) {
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

/// Six cars weave over the ground for 10 seconds, turned by their transforms as in the game. Returns their largest deviation from the
/// ground's height, in units, and from its slope, in degrees.
std::pair<float, float> Weave() {
    std::vector<Body*> cars;
    for (int i = 0; i < 6; ++i) cars.push_back(&MakeCar({float(i) * 7 - 18, 0.02f, 0}));
    float height = 0, tilt = 0;
    for (int step = 0; step < 500; ++step) {
        for (size_t i = 0; i < cars.size(); ++i) {
            Transform& place = cars[i]->GetTransform();
            if (cars[i]->Velocity().SqrLength() < 100) cars[i]->AddForce(place.Forward() * 40, ForceMode::Acceleration);
            if ((size_t(step) / 40 + i) % 3) place.SetRotation(Quat::AngleAxis(2, place.Up()) * place.Rotation());
            if (step < 50) continue;
            height = std::max(height, std::abs(place.Position().y));
            tilt = std::max(tilt, Angle(place.Up(), Vec3::Up()));
        }
        Frame::Advance(0.02f);
    }
    return {height, tilt};
}

TEST_F(PhysicsTest, CarsStayLevelOnEveryKindOfGround) {
    for (const float size : {120.0f, 5.0f, -3.0f}) { // ground: one box, tiles, triangles
        Frame::Reset();
        if (size > 0) {
            for (float x = size / 2 - 60; x < 60; x += size)
                for (float z = size / 2 - 60; z < 60; z += size) Box("ground", {x, -0.5f, z}, {size, 1, size}).Get<Collider>()->SetFriction(1);
        } else {
            std::vector<Vec3> corners;
            std::vector<int> indices;
            for (int z = 0; z <= 40; ++z)
                for (int x = 0; x <= 40; ++x) corners.push_back({float(x) * 3 - 60, 0, float(z) * 3 - 60});
            for (int z = 0; z < 40; ++z)
                for (int x = 0; x < 40; ++x)
                    for (const int corner : {0, 41, 1, 1, 41, 42}) indices.push_back(z * 41 + x + corner);
            SceneObject& ground = SceneObject::Create("ground");
            ground.SetLayer(13);
            ground.Add<MeshCollider>().SetTriangles(corners, indices);
        }
        const auto [height, tilt] = Weave();
        EXPECT_LT(height, 0.03f) << size;
        EXPECT_LT(tilt, 1.5f) << size;
    }
}

TEST_F(PhysicsTest, TheSimulationIsDeterministic) {
    Vec3 ends[2];
    for (Vec3& end : ends) {
        Frame::Reset();
        Box("ground", {0, -0.5f, 0}, {60, 1, 60}).Get<Collider>()->SetFriction(1);
        std::vector<Body*> cars;
        for (int i = 0; i < 12; ++i) {
            cars.push_back(&MakeCar({float(i % 4) * 2 - 3, 0.02f, float(i / 4) * 4}));
            Trigger("jaws", {0, 0.3f, 1.45f}, {1, 0.6f, 0.8f}, &cars.back()->GetTransform()).Object().SetActive(true);
        }
        for (int step = 0; step < 800; ++step) {
            for (size_t i = 0; i < cars.size(); ++i) {
                const Vec3 offset = cars[(i + 1) % cars.size()]->GetTransform().Position() - cars[i]->GetTransform().Position();
                cars[i]->AddForce(offset.Normalized() * 40, ForceMode::Acceleration);
            }
            Steps(1);
        }
        end = cars.front()->GetTransform().Position();
    }
    EXPECT_EQ(ends[0], ends[1]);
}

TEST_F(PhysicsTest, ACarDoesntBumpAtSeamsOfGroundAndWalls) {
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

TEST_F(PhysicsTest, ACarClimbsACurb) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 100});
    Box("curb", {0, 0.1f, 15}, {40, 0.2f, 10}, 11);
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

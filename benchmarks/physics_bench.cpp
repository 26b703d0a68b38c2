#include "benchmarks/plain_bullet.h"

#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "tests/engine/physics/car.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <map>

namespace {
class TriggerCounter : public Component {
public:
    int count = 0;

protected:
    void OnTriggerEnter(Collider&) override { ++count; }
    void OnTriggerStay(Collider&) override { ++count; }
    FIELDS_OF(Component)
};

SceneObject& Place(const char* name, int layer, Vec3 position, Transform* parent = nullptr) {
    SceneObject& object = SceneObject::Create(name, parent);
    object.SetLayer(layer);
    object.GetTransform().SetLocalPosition(position);
    return object;
}

Body& MakeCar(Vec3 position, int layer, int triggers) {
    Body& body = MakeCar(position, layer);
    const std::pair<Vec3, Vec3> boxes[] = {
        {{0, 0.3f, 1.45f}, {1, 0.6f, 0.8f}}, {{0, 0, 0}, {0.7f, 0.24f, 1.8f}}, {{0, 0.3f, 2.5f}, {0.8f, 0.3f, 1.5f}}};
    for (int i = 0; i < triggers; ++i) {
        SceneObject& trigger = Place("trigger", 16, boxes[i].first, &body.GetTransform());
        auto& box = trigger.Add<BoxCollider>();
        box.SetTrigger(true);
        box.SetSize(boxes[i].second);
        trigger.Add<TriggerCounter>();
    }
    return body;
}

/// Removes and re-adds all objects of the engine's world, so that it processes them in the same order as the plain Bullet world.
void SortWorld(btDiscreteDynamicsWorld& world) {
    const std::vector<btCollisionObject*> objects(&world.getCollisionObjectArray()[0],
                                                  &world.getCollisionObjectArray()[0] + world.getNumCollisionObjects());
    for (btCollisionObject* object : objects) world.removeCollisionObject(object);
    for (btCollisionObject* object : objects) {
        if (auto* body = btRigidBody::upcast(object)) world.addRigidBody(body, -1, -1);
        else world.addCollisionObject(object, -1, -1);
    }
}

/// What the engine costs on top of plain Bullet: triggers, events, transforms. `ratio` is the engine's time divided by Bullet's. Each
/// step runs first in the engine, then in plain Bullet, with cars that drive the same way.
void Cars(benchmark::State& state, int count, int triggers, bool inAHeap) {
    Frame::Reset();
    Random::Seed(5);
    Place("ground", 13, {0, -0.5f, 0}).Add<BoxCollider>().SetSize({240, 1, 240});
    for (int i = 0; i < 200; ++i)
        Place("block", 11, {Random::Range(-60.0f, 60.0f), 1, Random::Range(10.0f, 60.0f)}).Add<BoxCollider>().SetSize({2, 2, 2});
    std::vector<Body*> cars;
    for (int i = 0; i < count; ++i)
        cars.push_back(&MakeCar({float(i % 8) * (inAHeap ? 3.0f : 12.0f) - 40, 0.05f, float(i / 8) * -(inAHeap ? 4.0f : 12.0f)}, 9, triggers));
    PhysicsWorld& world = PhysicsWorld::Get();
    world.SyncTransforms();
    SortWorld(world.Bullet());
    world.Bullet().getDispatchInfo().m_deterministicOverlappingPairs = true;
    PlainBullet plain(cars);

    const auto targetOf = [&](size_t car, auto&& positionOf) {
        if (inAHeap) return positionOf((car + 1) % cars.size());
        const Vec3 home{float(car % 8) * 12 - 40, 0, float(car / 8) * -12}; // each car circles its own spot
        const Vec3 offset = positionOf(car) - home;
        return home + Quat::Euler(0, 60, 0) * (offset.Flat().Normalized() * 4);
    };
    const auto now = [] { return std::chrono::steady_clock::now(); };
    std::chrono::duration<double, std::milli> engine{}, alone{};
    int steps = 0;
    for (auto _ : state) {
        const bool counts = ++steps > 100;
        for (size_t i = 0; i < cars.size(); ++i) {
            Vec3 force, spin;
            Steer(cars[i]->GetImpl().current, targetOf(i, [&](size_t car) { return cars[car]->GetImpl().current.position; }), force, spin);
            cars[i]->SetAngularVelocity(spin);
            cars[i]->AddForce(force);
        }
        const auto start = now();
        Frame::Advance(0.02f);
        const auto middle = now();
        for (size_t i = 0; i < cars.size(); ++i) plain.Drive(i, targetOf(i, [&](size_t car) { return plain.PoseOf(car).position; }));
        const auto plainStart = now();
        plain.Step(0.02f);
        if (counts) {
            engine += middle - start;
            alone += now() - plainStart;
        }
    }
    float apart = 0;
    for (size_t i = 0; i < cars.size(); ++i) apart = std::max(apart, Distance(cars[i]->GetImpl().current.position, plain.PoseOf(i).position));
    state.counters["library ms"] = alone.count() / std::max(1, steps - 100);
    state.counters["ratio"] = engine / alone;
    state.counters["apart"] = apart;
    Frame::Reset();
}
/// `ratio` should be at most 1.3.
BENCHMARK_CAPTURE(Cars, ApartWithTwoTriggersEach, 60, 2, false)->Unit(benchmark::kMillisecond)->Iterations(3000);
/// `ratio` should be at most 1.6.
BENCHMARK_CAPTURE(Cars, HeapWithThreeTriggersEach, 40, 3, true)->Unit(benchmark::kMillisecond)->Iterations(3000);
}

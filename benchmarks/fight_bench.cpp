#include "benchmarks/plain_bullet.h"

#include "engine/app/app.h"
#include "engine/core/random.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/actors/car.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/data/equipment_slot.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/test_level.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <thread>

namespace {
/// One car's equipment, with items of every type.
const std::vector<EquipmentData> FullSet = {{EquipmentType::Bomb, 3, 2},   {EquipmentType::Turret, 3, 2}, {EquipmentType::Turret, 6, 2},
                                            {EquipmentType::Drone, 3, 2},  {EquipmentType::Drone, 1, 2},  {EquipmentType::Ram, 3, 2},
                                            {EquipmentType::Gadget, 5, 2}, {EquipmentType::Gadget, 6, 2}};

double ProcessorMilliseconds() { // CPU time of this thread; real time would include waiting for other processes
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// A fight that uses everything in the game, the same in every run. The main result is `game ms`: the CPU time of a frame, including
/// its physics step. `times` is how much faster than real time the game runs: at least 20.
///
/// Bullet also runs each step without the engine, from the same transforms and velocities. `contacts` is the number of contacts that
/// the game finds, `alone` the number that Bullet finds alone; they should be about equal. `ratio` is the game's time divided by
/// Bullet's: at most 2. Compare ratios only between fights with similar numbers of contacts. With fewer, Bullet gets faster, but the
/// game's own work per car stays the same.
void FightOf40Cars(benchmark::State& state) {
    Frame::Reset();
    Random::Seed(5);
    Scenes::Load("Level_TEST");
    Frame::Advance(0.02f);
    auto& level = *Scenes::FindFirst<TestLevel>();
    level.civils = 8;
    level.enemies.clear();
    for (int i = 0; i < 30; ++i) level.enemies.push_back(i % 3 ? Pool::Enemy::enemy_01_02 : Pool::Enemy::enemy_02_03);
    for (int i = 0; i < 400 && !Fight::IsGamePlay(); ++i) Frame::Advance(0.02f);
    level.Equip(FullSet);
    std::vector<Body*> cars;
    for (IActor* actor : Fight::GetActors()) {
        if (auto* car = dynamic_cast<Car*>(actor)) car->IsImmortal = true; // keeps every car in the fight
        if (Body* body = actor->Rigidbody()) cars.push_back(body);
    }
    // Cars would knock these away and so destroy shapes that the plain world shares.
    for (ObjectOnCollision* loose : Scenes::FindAll<ObjectOnCollision>()) loose->Object().Destroy();
    PhysicsWorld::Get().SyncTransforms();
    PlainBullet plain(cars);

    double game = 0, alone = 0, contacts = 0, contactsAlone = 0;
    int steps = 0;
    for (auto _ : state) {
        plain.Follow();
        const double start = ProcessorMilliseconds();
        Frame::Advance(0.02f);
        const double middle = ProcessorMilliseconds();
        plain.Step(0.02f);
        if (++steps <= 100) continue;
        game += middle - start;
        alone += ProcessorMilliseconds() - middle;
        contacts += CountContacts(PhysicsWorld::Get().Bullet());
        contactsAlone += CountContacts(plain.World());
    }
    const double counted = std::max(1, steps - 100);
    state.counters["cars"] = double(cars.size());
    state.counters["game ms"] = game / counted;
    state.counters["ratio"] = game / alone;
    state.counters["times"] = 20 * counted / game;
    state.counters["contacts"] = contacts / counted;
    state.counters["alone"] = contactsAlone / counted;
    Frame::Reset();
}
BENCHMARK(FightOf40Cars)->Unit(benchmark::kMillisecond)->Iterations(1500);

/// The longest frame while a level is opening: the loading screen freezes for that long. Budget: 150 ms.
void LoadLevel(benchmark::State& state) {
    int next = 0;
    for (auto _ : state) {
        Frame::Reset();
        App::OpenScene(next++ % 2 ? "1_3" : "1_1"); // alternates between two levels, as the navigation mesh of the last one is cached
        std::chrono::duration<double> longest{};
        for (int i = 0; i < 30; ++i) {
            const auto start = std::chrono::steady_clock::now();
            Frame::Advance(1.0f / 60);
            longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
            std::this_thread::sleep_until(start + std::chrono::milliseconds(16)); // as in the real game, where workers use the rest of the frame
        }
        state.SetIterationTime(longest.count());
    }
    Frame::Reset();
}
BENCHMARK(LoadLevel)->Unit(benchmark::kMillisecond)->Iterations(10)->UseManualTime();
}

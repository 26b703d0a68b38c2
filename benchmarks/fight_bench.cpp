#include "benchmarks/bare.h"

#include "engine/app/app.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/level/test_level.h"
#include "tests/play/full_set.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {
/// A brawl with everything that the game does. The bare library takes each step of it, too, from the same places: `ratio` at
/// most 2. `times` is how much faster than real time it runs, at least 20.
void FortyCars(benchmark::State& state) {
    Frame::Reset();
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
        if (auto* car = dynamic_cast<Car*>(actor)) car->IsImmortal = true; // all of them, all the time
        if (Body* body = actor->Rigidbody()) cars.push_back(body);
    }
    PhysicsWorld::Get().Follow();
    Bare bare(cars);

    const auto now = [] { return std::chrono::steady_clock::now(); };
    std::chrono::duration<double, std::milli> game{}, alone{};
    int steps = 0;
    for (auto _ : state) {
        bare.Follow();
        const auto start = now();
        Frame::Advance(0.02f);
        const auto middle = now();
        bare.Step(0.02f);
        if (++steps <= 100) continue;
        game += middle - start;
        alone += now() - middle;
    }
    state.counters["cars"] = double(cars.size());
    state.counters["game ms"] = game.count() / std::max(1, steps - 100);
    state.counters["ratio"] = game / alone;
    state.counters["times"] = 20 * std::max(1, steps - 100) / game.count();
    Frame::Reset();
}
BENCHMARK(FortyCars)->Unit(benchmark::kMillisecond)->Iterations(1500);

/// The longest frame while a level opens, for which the loading picture stands still. May take 150 ms.
void ALevelOpens(benchmark::State& state) {
    int next = 0;
    for (auto _ : state) {
        Frame::Reset();
        App::Open(next++ % 2 ? "1_3" : "1_1"); // the mesh of the last one is still there
        std::chrono::duration<double> longest{};
        for (int i = 0; i < 30; ++i) {
            const auto start = std::chrono::steady_clock::now();
            Frame::Advance(1.0f / 60);
            longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
        }
        state.SetIterationTime(longest.count());
    }
    Frame::Reset();
}
BENCHMARK(ALevelOpens)->Unit(benchmark::kMillisecond)->Iterations(10)->UseManualTime();
}

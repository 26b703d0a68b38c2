#include "engine/app/app.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/contracts/fight.h"
#include "game/debug/driver.h"
#include "game/level/abstract_level_controller.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {
/// All work of a picture but the calls of the graphics library, while every car moves. The game has 1 ms and 150 draw calls for
/// 3,000 shapes in view.
void PictureOf3000Shapes(benchmark::State& state) {
    Frame::Reset();
    auto& camera = SceneObject::Create("camera").Add<Camera>();
    camera.GetTransform().SetPose({{0, 60, 0}, Quat::Euler(90, 0, 0)});
    std::vector<Transform*> cars;
    do {
        auto& car = SceneObject::Create("car").Add<Model>();
        car.SetFile(std::vector{"beetle", "gator", "raider"}[cars.size() % 3]);
        cars.push_back(&car.GetTransform());
        cars.back()->SetPosition({float(cars.size() % 25) * 3 - 36, 0, float(cars.size() / 25) * 3 - 24});
        Renderer::Prepare(camera);
    } while (Renderer::LastCounts().shapes < 3000);
    for (auto _ : state) {
        for (Transform* car : cars) car->Translate({0, 0.001f, 0});
        Renderer::Prepare(camera);
    }
    state.counters["shapes"] = Renderer::LastCounts().shapes;
    state.counters["draw calls"] = Renderer::LastCounts().drawCalls;
    state.counters["triangles"] = Renderer::LastCounts().triangles;
    Frame::Reset();
}
BENCHMARK(PictureOf3000Shapes)->Unit(benchmark::kMillisecond);

/// What a player sees in the thick of it: six enemies around his car, in each kind of place, drawn whole at 1280 x 720.
/// `fps` is how many such pictures this machine draws a second.
void PictureOfAFight(benchmark::State& state, const char* name) {
    Frame::Reset();
    if (!Renderer::StartOffscreen(1280, 720) || !App::Open(name)) return state.SkipWithError("nothing to draw");
    Renderer::SetDrawing(false);
    for (int i = 0; i < 1500 && !Fight::IsGamePlay(); ++i) Frame::Advance(0.02f);
    const Car* car = Driver::FindCar();
    auto* level = Scenes::FindFirst<AbstractLevelController>();
    if (!car || !level) return state.SkipWithError("nobody drives");
    for (int i = 0; i < 6; ++i) {
        const Quat turn = Quat::Euler(0, float(i) * 60, 0);
        level->AliensFactory->CreateEnemyByType(i % 2 ? Pool::Enemy::enemy_01_02 : Pool::Enemy::enemy_02_03,
                                                car->GetTransform().Position() + turn * Vec3{0, 0, 4}, turn);
    }
    for (int i = 0; i < 25; ++i) Frame::Advance(0.02f);
    Renderer::SetDrawing(true);
    Renderer::SetScale(1);
    Frame::Advance(0.0001f); // sends the meshes
    for (auto _ : state) Frame::Advance(0.0001f);
    state.counters["fps"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["draw calls"] = Renderer::LastCounts().drawCalls;
    state.counters["triangles"] = Renderer::LastCounts().triangles;
    Frame::Reset();
    Renderer::Stop();
}
BENCHMARK_CAPTURE(PictureOfAFight, DownTown, "1_1")->Unit(benchmark::kMillisecond)->Iterations(60)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(PictureOfAFight, Underground, "1_3")->Unit(benchmark::kMillisecond)->Iterations(60)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(PictureOfAFight, Arizona, "2_3")->Unit(benchmark::kMillisecond)->Iterations(60)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(PictureOfAFight, Forest, "3_1")->Unit(benchmark::kMillisecond)->Iterations(60)->MeasureProcessCPUTime()->UseRealTime();
}

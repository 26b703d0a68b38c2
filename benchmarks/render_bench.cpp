#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"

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
}

#include "engine/scene/frame.h"
#include "engine/ui/scroll.h"
#include "game/map/map_camera.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {
void OpenMap() {
    Frame::Reset();
    Game::Init("bench");
    Scenes::Load("map_v3");
    Frame::Advance(1.0f / 60);
    Frame::Advance(1.0f / 60);
}

/// Budget: 0.7 s, including the loading screen.
void LoadMap(benchmark::State& state) {
    for (auto _ : state) OpenMap();
    Frame::Reset();
}
BENCHMARK(LoadMap)->Unit(benchmark::kMillisecond);

/// Budget: 1 ms per frame.
void RotateGlobe(benchmark::State& state) {
    OpenMap();
    for (int i = 0; i < 120; ++i) Frame::Advance(1.0f / 60);
    auto& rig = *Map_Controller::Instance()->GetCurrentPlanet().MapCameraRotator;
    for (auto _ : state) {
        rig.RotateByDir({0.4f, 0.1f});
        Frame::Advance(1.0f / 60);
    }
    Frame::Reset();
}
BENCHMARK(RotateGlobe)->Unit(benchmark::kMillisecond);

/// The frame in which the shop opens for the first time and creates its tiles. Budget: 16 ms.
void OpenShop(benchmark::State& state) {
    for (auto _ : state) {
        OpenMap();
        for (int i = 0; i < 120; ++i) Frame::Advance(1.0f / 60);
        const auto begin = std::chrono::steady_clock::now();
        Shop()->Show();
        Frame::Advance(1.0f / 60);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    }
    Frame::Reset();
}
BENCHMARK(OpenShop)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

/// Budget: 1 ms per frame.
void ScrollShop(benchmark::State& state) {
    OpenMap();
    Shop()->Show();
    for (int i = 0; i < 120; ++i) Frame::Advance(1.0f / 60);
    auto& shelf = *Scenes::FindObject("Shelf")->Get<ScrollView>();
    for (auto _ : state) {
        shelf.SetOffset(shelf.Offset() < shelf.Range() ? shelf.Offset() + 20 : 0);
        Frame::Advance(1.0f / 60);
    }
    Frame::Reset();
}
BENCHMARK(ScrollShop)->Unit(benchmark::kMillisecond);
}

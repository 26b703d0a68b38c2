#include "engine/app/app.h"
#include "engine/app/script.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/render/camera.h"
#include "engine/render/marks.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/actors/car.h"
#include "game/bots/driver.h"
#include "game/contracts/fight.h"
#include "game/contracts/pool_keys.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/factories.h"
#include "game/shell/game.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <vector>

namespace {
/// All the work of a frame except the OpenGL calls, while every car is moving. Budget: 1 ms and 150 draw calls for 3,000 visible
/// shapes.
void Prepare3000Shapes(benchmark::State& state) {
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
BENCHMARK(Prepare3000Shapes)->Unit(benchmark::kMillisecond);

/// CPU time in milliseconds, of this thread or of the whole process.
double TimeOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

/// Cost of frames drawn by the CPU, as for players without a GPU. `ms` is the time of a frame on four cores: the main loop's CPU time
/// plus a quarter of what all other threads take. Both come from the fastest tenth of the frames, so that other load on the computer
/// hardly matters.
void MeasureFrames(benchmark::State& state, float seconds) {
    for (int i = 0; i < 5; ++i) Frame::Advance(seconds); // uploads the meshes and compiles new shaders
    std::vector<double> own, others;
    for (auto _ : state) {
        const double ownBefore = TimeOf(CLOCK_THREAD_CPUTIME_ID), before = TimeOf(CLOCK_PROCESS_CPUTIME_ID);
        Frame::Advance(seconds);
        own.push_back(TimeOf(CLOCK_THREAD_CPUTIME_ID) - ownBefore);
        others.push_back(TimeOf(CLOCK_PROCESS_CPUTIME_ID) - before - own.back());
    }
    const auto best = [](std::vector<double>& times) {
        const auto tenth = times.begin() + ptrdiff_t(times.size() / 10);
        std::ranges::nth_element(times, tenth);
        return *tenth;
    };
    state.counters["own ms"] = best(own);
    state.counters["ms"] = best(own) + best(others) / 4;
    state.counters["draw calls"] = Renderer::LastCounts().drawCalls;
    state.counters["triangles"] = Renderer::LastCounts().triangles;
    Frame::Reset();
    Renderer::Stop();
}

/// The same fight in every run: six enemies around the player, in each kind of environment. Budget: 16 ms at 720p, 25 ms at 1080p.
void DrawFight(benchmark::State& state, const char* name) {
    Frame::Reset();
    Random::Seed(1);
    if (!Renderer::StartOffscreen(int(state.range(0)), int(state.range(0)) * 9 / 16, false) || !App::OpenScene(name))
        return state.SkipWithError("nothing to draw");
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
    Workers::Finish();
    Renderer::SetDrawing(true);
    MeasureFrames(state, 0.0001f);
}
#define FIGHT(place, level) BENCHMARK_CAPTURE(DrawFight, place, level)->Arg(1280)->Arg(1920)->Unit(benchmark::kMillisecond)->Iterations(60)
FIGHT(DownTown, "1_1");
FIGHT(Underground, "1_3");
FIGHT(Arizona, "2_3");
FIGHT(Forest, "3_1");

/// An invisibly small mark that changes in every frame, so that the scene has to be redrawn.
class Speck : public GroundMark {
protected:
    void OnLateFrame() override { radius = radius > 1e-3f ? 5e-4f : 2e-3f; }
};

/// Draws a menu in which something is moving; `script` opens it. Budget: 16 ms per frame. `idle ms` is the time of a frame in which
/// nothing changes.
void DrawMenu(benchmark::State& state, const char* scene, const char* script) {
    Frame::Reset();
    Game::Init("bench");
    if (!Renderer::StartOffscreen(1280, 720, false) || !App::OpenScene(scene)) return state.SkipWithError("nothing to draw");
    const RoutineHandle steps = Routines::Start(nullptr, FollowScript(Format("wait 1; {}; wait 4", script)));
    Renderer::SetDrawing(false);
    while (steps.IsRunning()) Frame::Advance(1.0f / 60);
    Workers::Finish();
    Renderer::SetDrawing(true);
    for (int i = 0; i < 70; ++i) Frame::Advance(1.0f / 60); // the scene behind a menu freezes after a second
    constexpr int Idle = 120;
    const double own = TimeOf(CLOCK_THREAD_CPUTIME_ID), all = TimeOf(CLOCK_PROCESS_CPUTIME_ID);
    for (int i = 0; i < Idle; ++i) Frame::Advance(1.0f / 60);
    const double idle = TimeOf(CLOCK_THREAD_CPUTIME_ID) - own;
    state.counters["idle ms"] = (idle + (TimeOf(CLOCK_PROCESS_CPUTIME_ID) - all - idle) / 4) / Idle;
    SceneObject::Create("speck").Add<Speck>();
    MeasureFrames(state, 1.0f / 60);
}
#define MENU(name, ...) BENCHMARK_CAPTURE(DrawMenu, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->Iterations(60)
MENU(Map, "map_v3", "");
MENU(Settings, "map_v3", "press BtnSetting");
MENU(Missions, "map_v3", "press BtnWeeklyMissions");
MENU(Library, "library", "");
MENU(Shop, "map_v3", "press BtnPremiumShop");
MENU(Garage, "garage_v6", "");
MENU(LaunchPad, "launchPad_v1", "");
MENU(Lobby, "arenaLobby_scene", "");
MENU(Cinema, "map_v3", "cheat Open Cinema; press BtnCinema");
}

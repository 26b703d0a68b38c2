#include "engine/core/random.h"
#include "engine/navigation/navigation.h"

#include <benchmark/benchmark.h>

namespace {
/// A level of 120 by 120 units, with 200 blocks on it.
std::vector<Navigation::Solid> Level() {
    Random::Seed(7);
    std::vector<Navigation::Solid> solids = {{Mat4::FromPose({{0, -0.5f, 0}, {}}), {120, 1, 120}, true}};
    for (int i = 0; i < 200; ++i) {
        const Vec3 position{Random::Range(-58.0f, 58.0f), 1, Random::Range(-58.0f, 58.0f)};
        solids.push_back({Mat4::FromPose({position, Quat::Euler(0, Random::Range(0.0f, 90.0f), 0)}),
                          {Random::Range(1.0f, 8.0f), 2, Random::Range(1.0f, 3.0f)},
                          false});
    }
    return solids;
}

/// Budget: 500 ms, while a level opens.
void BakeNavigationMesh(benchmark::State& state) {
    const auto solids = Level();
    float start = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Navigation::Bake(solids, {start = 1 - start, 0, 0})); // a new start point, since meshes are cached
    Navigation::Clear();
}
BENCHMARK(BakeNavigationMesh)->Unit(benchmark::kMillisecond);

/// Budget: 50 us on average, between random points.
void FindPathAcrossLevel(benchmark::State& state) {
    Navigation::Bake(Level());
    std::vector<Vec3> points(500), corners;
    for (Vec3& point : points) Navigation::RandomPoint(point);
    size_t i = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(Navigation::FindPath(points[i % 500], points[(i * 7 + 3) % 500], corners));
        ++i;
    }
    Navigation::Clear();
}
BENCHMARK(FindPathAcrossLevel)->Unit(benchmark::kMicrosecond);
}

#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"

#include <benchmark/benchmark.h>

namespace {
/// Layout and drawing of a screen full of widgets, without the OpenGL calls.
void LayOutAndPaintWidgets(benchmark::State& state) {
    Frame::Reset();
    Scenes::Load("kit");
    Scenes::Load("kit_2", LoadMode::Additive);
    for (int i = 0; i < 10; ++i) Frame::Advance(1.0f / 60);
    int widgets = 0;
    Scenes::Walk([&](SceneObject& object) {
        widgets += object.Get<Widget>() ? 1 : 0;
        return true;
    });
    for (auto _ : state) {
        Canvas::LayoutNow();
        benchmark::DoNotOptimize(Canvas::Paint());
    }
    state.counters["widgets"] = widgets;
    state.counters["draw calls"] = double(Canvas::Paint().Calls().size());
    state.counters["rectangles"] = double(Canvas::Paint().Quads().size());
    Frame::Reset();
}
BENCHMARK(LayOutAndPaintWidgets)->Unit(benchmark::kMillisecond);
}

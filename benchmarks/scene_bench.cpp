#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"

#include <benchmark/benchmark.h>

namespace {
class Spinner : public Component {
public:
    float angle = 0;
    Ref<Transform> wheel;
    Routine Sleep() {
        for (;;) co_await Seconds(1e6f);
    }

protected:
    void OnFrame() override { angle += 1; }
    FIELDS_OF(Component, angle, wheel)
};
COMPONENT(Spinner)

/// Budget: 0.1 ms per frame.
void FrameHooksOf2000Objects(benchmark::State& state) {
    Frame::Reset();
    for (int i = 0; i < 2000; ++i) SceneObject::Create("spinner").Add<Spinner>();
    Frame::Advance(1.0f / 60);
    for (auto _ : state) Frame::Advance(1.0f / 60);
    Frame::Reset();
}
BENCHMARK(FrameHooksOf2000Objects)->Unit(benchmark::kMillisecond);

/// Budget: 0.05 ms per frame.
void Waiting1000Coroutines(benchmark::State& state) {
    Frame::Reset();
    for (int i = 0; i < 1000; ++i) {
        auto& spinner = SceneObject::Create("sleeper").Add<Spinner>();
        spinner.SetEnabled(false);
        spinner.Start(spinner.Sleep());
    }
    Frame::Advance(1.0f / 60);
    for (auto _ : state) Frame::Advance(1.0f / 60);
    Frame::Reset();
}
BENCHMARK(Waiting1000Coroutines)->Unit(benchmark::kMillisecond);

void EmptyFrame(benchmark::State& state) {
    Frame::Reset();
    for (auto _ : state) Frame::Advance(1.0f / 60);
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMillisecond);

/// Object pools make hundreds of these copies when a level opens.
void CopyTemplateWith20Objects(benchmark::State& state) {
    Frame::Reset();
    auto root = Scenes::MakeRoot("car");
    Transform* parent = &root->GetTransform();
    for (int i = 0; i < 20; ++i) {
        Transform& child = SceneObject::Create("part", parent).GetTransform();
        child.Object().Add<Spinner>().wheel = &root->GetTransform();
        if (i % 5 == 0) parent = &child;
    }
    const SceneObject& original = Templates::Put("bench/car", std::move(root));
    for (auto _ : state) {
        Templates::Copy(original).Destroy();
        Frame::Advance(0);
    }
    Templates::Clear();
    Frame::Reset();
}
BENCHMARK(CopyTemplateWith20Objects)->Unit(benchmark::kMillisecond);
}

#include "engine/core/files.h"
#include "engine/render/compound_mesh.h"
#include "engine/render/model.h"
#include "engine/store/json.h"
#include "game/places/scenery.h"

#include <benchmark/benchmark.h>

// Time to build a car's mesh when it is first seen (on one core), and all visible meshes of a level's environment (on all cores).

namespace {
void BuildCar(benchmark::State& state) {
    const std::vector<Shape> shapes = Models::ReadShapes("beetle");
    size_t vertices = 0;
    for (auto _ : state) {
        MeshData mesh;
        std::vector<int> own;
        for (size_t i = 0; i < shapes.size(); ++i) {
            BuildShape(shapes[i], {0.8f, 0.45f}, mesh);
            own.resize(mesh.vertices.size(), int(i));
        }
        if (state.range(0)) BakeOcclusion(mesh, shapes, own, {});
        vertices = mesh.vertices.size();
    }
    state.counters["vertices"] = double(vertices);
}
BENCHMARK(BuildCar)->ArgName("shade")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void BuildEnvironment(benchmark::State& state) {
    const JsonDocument tables = Json::Parse(Files::Read(Files::Assets() / "levels" / "levels.json").value_or(""));
    const JsonDocument& row = tables["levels"][size_t(state.range(0))];
    const LevelLayout layout(row);
    size_t vertices = 0, meshes = 0;
    for (auto _ : state) {
        vertices = 0;
        const auto ground = Scenery::MakeGround(layout), standing = Scenery::MakeStaticProps(layout).seen;
        meshes = ground.size() + standing.size();
        for (const Mesh& mesh : ground) vertices += mesh->ground.size();
        for (const Mesh& mesh : standing) vertices += mesh->vertices.size();
    }
    state.counters["vertices"] = double(vertices);
    state.counters["meshes"] = double(meshes);
    state.SetLabel(row["id"].get<std::string>() + " " + row["layout"].get<std::string>());
}
BENCHMARK(BuildEnvironment)->Arg(0)->Arg(1)->Arg(2)->Arg(9)->Unit(benchmark::kMillisecond)->UseRealTime();
}

#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/contracts/garage.h"
#include "game/garage/equipment_inventory.h"
#include "game/garage/markers.h"
#include "game/shell/game.h"

#include <benchmark/benchmark.h>

namespace {
using Filter = UIEquipmentsInventory::FilterType;

/// Opens the inventory of a player who has 500 items.
UIEquipmentsInventory& OpenInventory() {
    Frame::Reset();
    Game::Init("bench");
    for (int i = int(Progress::equipments().GetAllElems().size()); i < 500; ++i)
        Progress::equipments().Add(EquipmentType(1 + i % 5), 1 + i / 5 % 8, 1 + i % 4);
    Scenes::Load("garage_v6");
    const auto run = [](int frames) {
        for (int i = 0; i < frames; ++i) Frame::Advance(1.0f / 60);
    };
    run(60);
    GarageCategories()->Press(IGarageCategories::Category::Equipment);
    run(60);
    return *Scenes::FindFirst<UIEquipmentsInventory>();
}

/// Budget: 0.5 ms.
void UpdateMarkers(benchmark::State& state) {
    OpenInventory();
    for (auto _ : state) GarageMarkerSystem()->ReInit();
    Frame::Reset();
}
BENCHMARK(UpdateMarkers)->Unit(benchmark::kMillisecond);

/// Budget: 4 ms for changing the filter, and 8 ms for the next frame.
void FilterInventory(benchmark::State& state) {
    auto& inventory = OpenInventory();
    int turn = 0;
    for (auto _ : state) {
        inventory.ChangeFilter(++turn % 2 ? Filter::Gadget : Filter::Turret);
        state.PauseTiming();
        Frame::Advance(1.0f / 60);
        state.ResumeTiming();
    }
    Frame::Reset();
}
BENCHMARK(FilterInventory)->Unit(benchmark::kMillisecond);

/// Budget: 8 ms per frame.
void InventoryFrame(benchmark::State& state) {
    OpenInventory();
    for (auto _ : state) Frame::Advance(1.0f / 60);
    Frame::Reset();
}
BENCHMARK(InventoryFrame)->Unit(benchmark::kMillisecond);
}

#include "engine/scene/frame.h"
#include "engine/store/preferences.h"
#include "game/contracts/game_clock.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"

#include <benchmark/benchmark.h>

namespace {
/// Creates a saved game in which every level is finished and every car bought.
void FinishTheGame() {
    Frame::Reset();
    Progress::Game::ModifyProgressByConfigs();
    for (const auto& pack : Progress::levels().Packs)
        for (const auto& level : pack->Levels) {
            bool all, added;
            level->SetCompleteCurrentStage(3, all, added);
        }
    for (const auto& car : Progress::cars().List) {
        car->Buyed = true;
        for (int step = 0; step < 20; ++step) car->Upgrade();
    }
    for (int i = 0; i < 150; ++i) Progress::equipments().Add(EquipmentType::Bomb, 1 + i % 10, 1 + i % 5);
    for (int i = 0; i < 30; ++i) Progress::identifiedGiftBoxesManager().Add(GiftBoxesConfig::GiftBox::GiftBox_Type::Bronze);
    for (const auto& league : Progress::arena().leagues) league->GenerateNewUsers(GameClock::Now());
}

/// Saves every section, as happens when a scene is loaded. The player has to wait for this.
void FullSave(benchmark::State& state) {
    FinishTheGame();
    for (auto _ : state) {
        ++Progress::game().Currency;
        Progress::Save();
    }
    Frame::Reset();
}
BENCHMARK(FullSave)->Unit(benchmark::kMillisecond);

/// Like `FullSave`, but also runs the frame that starts to write the data to the disk.
void FullSaveWithFrame(benchmark::State& state) {
    FinishTheGame();
    for (auto _ : state) {
        ++Progress::game().Currency;
        Progress::Save();
        Frame::Advance(1.0f / 60);
    }
    Frame::Reset();
}
BENCHMARK(FullSaveWithFrame)->Unit(benchmark::kMillisecond);
}

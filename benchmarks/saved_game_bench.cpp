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
/// A player who has been everywhere and has everything.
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

/// Every section, at a load of a scene for example: what the player waits for.
void FullSave(benchmark::State& state) {
    FinishTheGame();
    for (auto _ : state) {
        ++Progress::game().Currency;
        Progress::Save();
    }
    Frame::Reset();
}
BENCHMARK(FullSave)->Unit(benchmark::kMillisecond);

/// The same with the frame that brings it to the disk.
void FullSaveAndItsFrame(benchmark::State& state) {
    FinishTheGame();
    for (auto _ : state) {
        ++Progress::game().Currency;
        Progress::Save();
        Frame::Advance(1.0f / 60);
    }
    Frame::Reset();
}
BENCHMARK(FullSaveAndItsFrame)->Unit(benchmark::kMillisecond);
}

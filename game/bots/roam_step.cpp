#include "engine/app/script.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/bots/fan.h"
#include "game/bots/roamer.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/shop.h"

#include <fstream>
#include <malloc.h>
#include <sstream>

//     roam SECONDS [SEED [DATE [FILE]]]    plays at random from that date on. FILE gets a line with what the player owns after
//                                          each frame that changed it. Used by tools/roam.py.

namespace {
constexpr double MemoryEvery = 60; // seconds between two log entries about the memory in use

/// All that a player must never lose, in one line: the wallet, cars with their upgrades and cards, items with their tiers, boxes,
/// purchases and stars.
std::string Belongings() {
    std::string line;
    for (const int count : Fan::Wallet()) line += Format(" {}", count);
    int cars = 0, steps = 0, cards = 0, tiers = 0;
    for (const auto& car : Progress::cars().List) cars += car->Buyed, steps += car->ActiveLevel_Upgrade, cards += car->UpgradeCards_Count;
    const auto& items = Progress::equipments().GetAllElems();
    for (const auto& item : items) tiers += item->tier;
    return line + Format(" | {} {} {} | {} {} | {} | {} | {}", cars, steps, cards, items.size(), tiers,
                         Progress::identifiedGiftBoxesManager().giftBoxes.size(), Progress::premShop().buyedSkus.size(), Progress::game().AllStars());
}

std::ofstream journal;
std::string written;
double lastNote = 0;

/// Writes what the player owns to the journal whenever it has changed. Without changes, writes a line every second to show how much
/// time has passed. Called before the end of each frame, when the frame's changes are saved to disk.
void Note() {
    if (!journal.is_open()) return;
    std::string now = Belongings();
    if (now == written && Roamer::Now() < lastNote + 1) return;
    written = std::move(now);
    lastNote = Roamer::Now();
    journal << lastNote << written << std::endl;
}

Routine Roam(std::string what) {
    std::istringstream words(what);
    double seconds = 0;
    unsigned seed = 1;
    std::string start, file;
    words >> seconds >> seed >> start >> file;
    DateTime date = DateTime::UtcNow();
    if (!start.empty() && !DateTime::ParseIso(start, date)) Log::Error("\"{}\" is no date", start);
    if (!file.empty()) {
        journal.open(file);
        Frame::AddCallback(Frame::Stage::Draw, Note);
        Note();
    }
    Roamer roamer(seed, date);
    double nextMemory = 0;
    for (const double begin = Roamer::Now(); Roamer::Now() < begin + seconds; co_await NextFrame()) {
        if (journal.is_open()) Workers::Finish(); // waits for the disk: the game runs faster than real time
        roamer.Play();
        if (Roamer::Now() < nextMemory) continue;
        nextMemory = Roamer::Now() + MemoryEvery;
        Log::Info("{}: {} KB in use, {} s in {}", DateTime::UtcNow().ToIso(), mallinfo2().uordblks / 1024, int(Roamer::Now()),
                  Scenes::Active().Name());
    }
}
}

static const bool adds = AddScriptStep("roam", Roam);

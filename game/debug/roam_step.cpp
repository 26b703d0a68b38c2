#include "engine/app/script.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "game/debug/roamer.h"

#include <malloc.h>
#include <sstream>

//     roam SECONDS [SEED [DATE]]    does anything at all, from that date on; tools/roam.py asks

namespace {
constexpr double MemoryEvery = 60; // seconds

Routine Roam(std::string what) {
    std::istringstream words(what);
    double seconds = 0;
    unsigned seed = 1;
    std::string start;
    words >> seconds >> seed >> start;
    DateTime date = DateTime::UtcNow();
    if (!start.empty() && !DateTime::ParseIso(start, date)) Log::Error("\"{}\" is no date", start);
    Roamer roamer(seed, date);
    double nextMemory = 0;
    for (const double begin = Roamer::Now(); Roamer::Now() < begin + seconds; co_await NextFrame()) {
        roamer.Play();
        if (Roamer::Now() < nextMemory) continue;
        nextMemory = Roamer::Now() + MemoryEvery;
        Log::Info("{}: {} KB in use, {} s in {}", DateTime::UtcNow().ToIso(), mallinfo2().uordblks / 1024, int(Roamer::Now()), Scenes::Active().Name());
    }
}
}

static const bool adds = (AddScriptStep("roam", Roam), true);

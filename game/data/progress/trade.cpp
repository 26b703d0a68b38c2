#include "game/data/progress/trade.h"

#include "engine/core/log.h"
#include "game/data/progress/progress.h"

#include <vector>

namespace {
int running = 0; // depth: transactions can be nested
std::vector<std::function<void()>> kept;
}

Trade::Trade() { ++running; }
Trade::~Trade() {
    if (--running > 0) return;
    for (const auto& news : std::exchange(kept, {})) {
        try {
            news();
        } catch (const std::exception& error) {
            Log::Error("After a trade: {}", error.what());
        }
    }
    Progress::instance().SaveSoon(); // keeps what was paid for, whatever happens next
}

void Trade::Tell(std::function<void()> news) {
    if (running > 0) kept.push_back(std::move(news));
    else news();
}
void Trade::Tell(const Tracked& owner, std::function<void()> news) {
    Tell([owner = Ref<const Tracked>(&owner), news = std::move(news)] {
        if (owner) news();
    });
}

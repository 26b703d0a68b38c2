#include "game/data/progress/transaction.h"

#include "engine/core/log.h"
#include "game/data/progress/progress.h"

#include <vector>

namespace {
int running = 0; // depth: transactions can be nested
std::vector<std::function<void()>> pending;
}

Transaction::Transaction() { ++running; }
Transaction::~Transaction() {
    if (--running > 0) return;
    for (const auto& callback : std::exchange(pending, {})) {
        try {
            callback();
        } catch (const std::exception& error) {
            Log::Error("After a transaction: {}", error.what());
        }
    }
    Progress::instance().SaveSoon(); // keeps what was paid for, whatever happens next
}

void Transaction::AfterCommit(std::function<void()> callback) {
    if (running > 0) pending.push_back(std::move(callback));
    else callback();
}
void Transaction::AfterCommit(const Tracked& owner, std::function<void()> callback) {
    AfterCommit([owner = Ref<const Tracked>(&owner), callback = std::move(callback)] {
        if (owner) callback();
    });
}

#include "engine/core/log.h"

#include <cstdio>
#include <deque>
#include <mutex>

namespace Log {
namespace {
struct State {
    std::mutex mutex;
    std::deque<Entry> entries;
    Level printLevel = Level::Info;
    std::function<void(const Entry&)> receiver;
};

State& Get() {
    static State& state = *new State(); // never destroyed, as threads may log during exit
    return state;
}

thread_local bool isNotifying = false;
}

void Write(Level level, std::string text) {
    State& state = Get();
    std::function<void(const Entry&)> receiver;
    {
        const std::lock_guard lock(state.mutex);
        if (level >= state.printLevel) {
            static constexpr const char* names[] = {"", "warning: ", "error: "};
            std::fprintf(stderr, "%s%s\n", names[int(level)], text.c_str());
        }
        state.entries.push_back({level, text});
        if (state.entries.size() > 1000) state.entries.pop_front();
        if (!isNotifying) receiver = state.receiver;
    }
    if (!receiver) return;
    isNotifying = true;
    try {
        receiver({level, std::move(text)});
    } catch (...) { // exceptions of the receiver must not reach the code that logs
    }
    isNotifying = false;
}

std::vector<Entry> Entries() {
    const std::lock_guard lock(Get().mutex);
    return {Get().entries.begin(), Get().entries.end()};
}

bool Contains(Level level, std::string_view part) {
    const std::lock_guard lock(Get().mutex);
    for (const Entry& entry : Get().entries)
        if (entry.level == level && entry.text.find(part) != std::string::npos) return true;
    return false;
}

void Clear() {
    const std::lock_guard lock(Get().mutex);
    Get().entries.clear();
}

void SetPrintLevel(Level level) {
    const std::lock_guard lock(Get().mutex);
    Get().printLevel = level;
}

void SetReceiver(std::function<void(const Entry&)> receiver) {
    const std::lock_guard lock(Get().mutex);
    Get().receiver = std::move(receiver);
}
}

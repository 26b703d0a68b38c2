#include "engine/core/log.h"

#include <cstdio>
#include <deque>
#include <mutex>

namespace Log {
namespace {
struct State {
    std::mutex mutex;
    std::deque<Entry> entries;
    Kind printFrom = Kind::Info;
    std::function<void(const Entry&)> receiver;
};

State& Get() {
    static State& state = *new State(); // never destroyed, as threads may log during exit
    return state;
}

thread_local bool telling = false;
}

void Write(Kind kind, std::string text) {
    State& state = Get();
    std::function<void(const Entry&)> receiver;
    {
        const std::lock_guard lock(state.mutex);
        if (kind >= state.printFrom) {
            static constexpr const char* names[] = {"", "warning: ", "error: "};
            std::fprintf(stderr, "%s%s\n", names[int(kind)], text.c_str());
        }
        state.entries.push_back({kind, text});
        if (state.entries.size() > 1000) state.entries.pop_front();
        if (!telling) receiver = state.receiver;
    }
    if (!receiver) return;
    telling = true;
    try {
        receiver({kind, std::move(text)});
    } catch (...) { // exceptions of the receiver must not reach the code that logs
    }
    telling = false;
}

std::vector<Entry> Entries() {
    const std::lock_guard lock(Get().mutex);
    return {Get().entries.begin(), Get().entries.end()};
}

bool Contains(Kind kind, std::string_view part) {
    const std::lock_guard lock(Get().mutex);
    for (const Entry& entry : Get().entries)
        if (entry.kind == kind && entry.text.find(part) != std::string::npos) return true;
    return false;
}

void Clear() {
    const std::lock_guard lock(Get().mutex);
    Get().entries.clear();
}

void PrintFrom(Kind kind) {
    const std::lock_guard lock(Get().mutex);
    Get().printFrom = kind;
}

void SetReceiver(std::function<void(const Entry&)> receiver) {
    const std::lock_guard lock(Get().mutex);
    Get().receiver = std::move(receiver);
}
}

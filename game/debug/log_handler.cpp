#include "game/debug/log_handler.h"

#include <mutex>

COMPONENT(LogHandler)

struct LogHandler::Inbox {
    std::mutex mutex;
    std::vector<Log::Entry> entries;
};

std::vector<Log::Entry> LogHandler::GetAllLogs(Log::Level level) {
    std::vector<Log::Entry> entries = GetAllLogs();
    std::erase_if(entries, [level](const Log::Entry& entry) { return entry.level != level; });
    return entries;
}

void LogHandler::OnEnabled() {
    _inbox = std::make_shared<Inbox>();
    Log::SetReceiver([inbox = _inbox](const Log::Entry& entry) {
        const std::lock_guard lock(inbox->mutex);
        inbox->entries.push_back(entry);
    });
}
void LogHandler::OnDisabled() { Log::SetReceiver({}); }

void LogHandler::OnFrame() {
    std::vector<Log::Entry> entries;
    {
        const std::lock_guard lock(_inbox->mutex);
        entries.swap(_inbox->entries);
    }
    for (const Log::Entry& entry : entries)
        (entry.level == Log::Level::Error ? OnError : entry.level == Log::Level::Warning ? OnWarning : OnLog)(entry);
}

#pragma once

#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/scene/component.h"

#include <memory>
#include <vector>

/// Fires an event on the main thread for everything that is logged, whatever thread logged it.
class LogHandler : public Component {
public:
    Event<const Log::Entry&> OnError, OnWarning, OnLog;

    /// Returns the newest 1,000 entries, including those logged before this component existed.
    static std::vector<Log::Entry> GetAllLogs() { return Log::Entries(); }
    static std::vector<Log::Entry> GetAllLogs(Log::Level level);

    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    struct Inbox;
    std::shared_ptr<Inbox> _inbox;
};

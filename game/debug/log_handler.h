#pragma once

#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/scene/component.h"

#include <memory>
#include <vector>

/// Tells of everything that is logged, in the frame after it was: on the main loop, whatever thread wrote it.
class LogHandler : public Component {
public:
    Event<const Log::Entry&> OnError, OnWarning, OnLog;

    /// The newest 1,000, also those from before it was there.
    static std::vector<Log::Entry> GetAllLogs() { return Log::Entries(); }
    static std::vector<Log::Entry> GetAllLogs(Log::Kind kind);

    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    struct Inbox;
    std::shared_ptr<Inbox> _inbox;
};

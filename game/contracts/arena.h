#pragma once

#include "engine/core/event.h"

/// Events raised when an arena match is decided.
namespace ArenaMatch {
inline Event<>& onWin() {
    static Event<> event;
    return event;
}
inline Event<>& onLoose() {
    static Event<> event;
    return event;
}
}

#pragma once

#include "engine/core/event.h"

/// What a match of the arena tells when it is decided.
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

#include "engine/app/screen_lock.h"

#include <SDL.h>
#include <SDL_syswm.h>

namespace ScreenLock {
namespace {
uint64_t taken = 0; // time at which another program grabbed the keyboard, in ms; 0: not grabbed

/// Event filter that reads raw X events and keeps them out of SDL's queue: a fast mouse sends thousands per second.
int Look(void*, SDL_Event* event) {
    if (event->type != SDL_SYSWMEVENT) return 1;
#ifdef SDL_VIDEO_DRIVER_X11
    if (event->syswm.msg->subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& xEvent = event->syswm.msg->msg.x11.event;
    if (xEvent.type == FocusOut && xEvent.xfocus.mode == NotifyGrab) taken = SDL_GetTicks64();
    if (xEvent.type == FocusIn) taken = 0;
#endif
    return 0;
}
}

void Watch() {
    SDL_SetEventFilter(Look, nullptr);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

bool IsOn() {
    constexpr uint64_t Longest = 2000; // ms; a longer grab is a screen lock, a shorter one just a desktop shortcut
    return taken != 0 && SDL_GetTicks64() - taken > Longest;
}
}

#include "tests/engine/ui/page.h"
#include "tests/play/offscreen.h"

#include <SDL.h>

TEST(UprightPlaces, ApplyOnlyInPortraitWindows) {
    const Offscreen window(540, 1080);
    Page screen("<Widget id='Panel' anchor='TR' offset='40,140'><UprightPlace anchor='BR' offset='40,215'/></Widget>");
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 215, 100, 100));
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 960, 540);
    screen.Frames(2);
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 840, 100, 100));
}

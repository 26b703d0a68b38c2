#include "tests/engine/ui/page.h"
#include "tests/play/offscreen.h"

#include <SDL.h>

TEST(UprightPlaces, ApplyOnlyInPortraitWindows) {
    const Offscreen window(540, 1080);
    Page screen("<Widget id='Panel' anchor='TR' offset='40,140'><UprightPlace anchor='BR' offset='40,215'/></Widget>"
                "<Widget id='Card' anchor='BL' size='300,200'><UprightPlace anchor='BL' size='900,100'/></Widget>");
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 215, 100, 100));
    EXPECT_EQ(screen.Place("Card"), Rect(0, 0, 900, 100));
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 960, 540);
    screen.Frames(2);
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 840, 100, 100));
    EXPECT_EQ(screen.Place("Card"), Rect(0, 0, 300, 200));
}

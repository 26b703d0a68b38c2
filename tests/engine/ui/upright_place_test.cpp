#include "engine/ui/text_widget.h"
#include "tests/engine/ui/page.h"
#include "tests/play/offscreen.h"

#include <SDL.h>

TEST(UprightPlaces, ApplyOnlyInPortraitWindows) {
    const Offscreen window(540, 1080);
    Page screen("<Widget id='Panel' anchor='TR' offset='40,140'><UprightPlace anchor='BR' offset='40,215'/></Widget>"
                "<Widget id='Card' anchor='BL' size='300,200'><UprightPlace anchor='BL' size='900,100'/></Widget>"
                "<Widget id='Tiles' anchor='BL' size='300,200'><UprightPlace anchor='BL' cell='70,90' columns='1'/><Grid cell='50,40' "
                "columns='2'/><Widget id='First'/><Widget id='Tile'/></Widget>"
                "<Text id='Label' fontSize='30'><UprightPlace fontSize='44'/></Text>");
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 215, 100, 100));
    EXPECT_EQ(screen.Place("Card"), Rect(0, 0, 900, 100));
    EXPECT_EQ(screen.Place("Tile"), Rect(0, 4, 70, 90));
    EXPECT_EQ(screen.Find<Text>("Label").fontSize, 44);
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 960, 540);
    screen.Frames(2);
    EXPECT_EQ(screen.Place("Panel"), Rect(1780, 840, 100, 100));
    EXPECT_EQ(screen.Place("Card"), Rect(0, 0, 300, 200));
    EXPECT_EQ(screen.Place("Tile"), Rect(66, 160, 50, 40));
    EXPECT_EQ(screen.Find<Text>("Label").fontSize, 30);
}

#include "tests/engine/ui/page.h"

TEST(Flows, StartAnotherColumnWhereTheHeightIsUsedUp) {
    const std::string tiles = "<Flow gap='10' margin='20,5' fitsWidth='true'/><Widget id='A' size='100,80'/><Widget id='B' size='60,80'/>"
                              "<Widget id='C' size='50,90'/></Widget>";
    {
        Page high("<Widget id='Shelf' anchor='BL' size='0,180'>" + tiles);
        EXPECT_EQ(high.Place("A"), Rect(20, 95, 100, 80));
        EXPECT_EQ(high.Place("B"), Rect(20, 5, 60, 80));
        EXPECT_EQ(high.Place("C"), Rect(130, 85, 50, 90));
        EXPECT_EQ(high.Place("Shelf"), Rect(0, 0, 200, 180));
    }
    Page low("<Widget id='Shelf' anchor='BL' size='0,100'>" + tiles);
    EXPECT_EQ(low.Place("B"), Rect(130, 15, 60, 80));
    EXPECT_EQ(low.Place("Shelf"), Rect(0, 0, 270, 100));
}

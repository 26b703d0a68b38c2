#include "game/ui/scrolls.h"

#include <gtest/gtest.h>

TEST(Scrolls, ScreensAreToldApartByTheirShape) {
    struct Case {
        int width, height;
        AspectRations expected;
    };
    for (const Case& each : {Case{1920, 1080, AspectRations::Ration_16_9}, Case{800, 480, AspectRations::Ration_5_3}, Case{1024, 768, AspectRations::Ration_4_3},
                             Case{2340, 1080, AspectRations::Undefine}})
        EXPECT_EQ(ChangeScaleByAspectRatio::GetAspectRation(each.width, each.height), each.expected) << each.width << " by " << each.height;
}

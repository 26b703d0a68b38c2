#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "game/bots/fan.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Fan, WinsUpgradesAndOpensABoxWithinTheFirstMinutes) {
    std::string story;
    Play play("PreSplash");
    Fan fan(*Fan::Known("regular"), [&](const std::string& kind, const std::string& what) {
        story += Format("{} {} {}\n", Time::RealNow(), kind, what);
        EXPECT_NE(kind, "stuck") << what;
    });
    const auto hasAll = [] {
        const auto car = Progress::cars().GetCurrentCar();
        return Progress::game().AllStars() >= 8 && car && car->IsWasUpgraded() && Progress::game().CountUnboxedGiftBoxes > 0;
    };
    while (!hasAll() && Time::RealNow() < 900) {
        fan.Act();
        play.Frames();
    }
    EXPECT_TRUE(hasAll()) << story;
}

#include "tests/play/play.h"

#include "engine/core/log.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"

#include <gtest/gtest.h>
#include <gtest/gtest-spi.h>

TEST(PlayTest, ACrateFallsAndComesToRest) {
    Play play("flat");
    auto& crate = play.Add<Body>("Crate", {0, 3, 0});
    crate.Object().SetLayer(9);
    crate.Object().Add<BoxCollider>();
    play.Steps(10);
    EXPECT_LT(crate.GetTransform().Position().y, 2.9f);
    EXPECT_TRUE(play.RunUntil([&] { return crate.IsSleeping(); }));
    EXPECT_NEAR(crate.GetTransform().Position().y, 0.5f, 0.03f);
    EXPECT_EQ(&play.Find<Body>("Crate"), &crate);
    EXPECT_THROW(play.Find<Body>("Ground"), std::runtime_error);
}

TEST(PlayTest, AnUnexpectedErrorFailsTheTest) {
    EXPECT_NONFATAL_FAILURE(
        {
            Play play;
            Log::Error("a wheel came off");
        },
        "a wheel came off");
    Play play;
    play.ExpectError("wheel");
    Log::Error("a wheel came off");
}

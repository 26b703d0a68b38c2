#include "engine/scene/time.h"
#include "game/actors/offset_texture.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Treads, ABeltRepeatsAfterOneLink) {
    Play play("flat");
    auto& belt = play.Add<OffsetTexture>("belt", {1, 0, 5});
    const auto at = [&] { return belt.GetTransform().Position().z; };
    belt.SetPercent(0.5f);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 2 * 0.15f * 0.24f, 1e-4f);
    belt.SetPercent(-1);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 0.7f * 0.24f, 1e-4f) << "a belt that runs backward jumps from the start of the link to its end";
    Time::SetScale(0);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 0.7f * 0.24f, 1e-4f) << "the belt stands still while the game is paused";
    Time::SetScale(1);
    belt.IsActive(false);
    play.Frames(2);
    EXPECT_NEAR(at(), 5 + 0.7f * 0.24f, 1e-4f);
}

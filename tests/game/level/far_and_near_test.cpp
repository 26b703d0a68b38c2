#include "game/level/level_controller.h"
#include "game/level/optimisation.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

TEST(FarAndNear, TrafficAndSawsAreInactiveWhileThePlayerIsFarAway) {
    Play play("1_5"); // the harbor, with a saw
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    player.IsImmortal = true;
    player.Rigidbody()->SetKinematic(true); // keeps the car where it's put
    auto* saw = Scenes::FindFirst<Rotator>();
    ASSERT_TRUE(saw);
    std::vector<Vec3> positions = {saw->GetTransform().Position()};
    for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) positions.push_back(civil->Position());
    int near = 0, far = 0;
    const auto check = [&](Vec3 position, bool isOn) {
        const float distance = Distance(position, player.Position());
        if (distance > 40 && distance < 50) return; // may have crossed the limit since the last check
        EXPECT_EQ(isOn, distance < 45) << distance;
        ++(distance < 45 ? near : far);
    };
    for (const Vec3 position : positions) {
        player.GetTransform().SetPosition(position + Vec3{0, 1, 2});
        play.Run(1.3f);
        check(saw->GetTransform().Position(), saw->IsEnabled());
        for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) check(civil->Position(), civil->Object().IsActive());
    }
    EXPECT_GT(near, 4);
    EXPECT_GT(far, 1);

    player.GetTransform().SetPosition(positions.front() + Vec3{0, 1, 2});
    play.Run(1.3f);
    EXPECT_TRUE(saw->IsEnabled());
    level.FailLevel();
    play.Run(1.3f);
    EXPECT_FALSE(saw->IsEnabled()) << "the level is over";
}

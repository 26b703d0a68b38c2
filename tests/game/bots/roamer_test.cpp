#include "game/bots/roamer.h"

#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

/// tools/roam.py does the same for hours.
class RoamerTest : public testing::TestWithParam<unsigned> {};

TEST_P(RoamerTest, RandomPlayCausesNoErrors) {
    constexpr float Minutes = 3;
    StartedGame play;
    if (GetParam() % 2 == 0) {
        SetResources(5000);
        for (const auto& car : Progress::cars().List) car->Buyed = true;
    }
    play.Open("PreSplash");
    Roamer roamer(GetParam());
    for (int frame = 0; frame < int(Minutes * 3600); ++frame) {
        roamer.Play();
        play.Frames();
        if (Scenes::Active().Name() == "ExitScene") play.Open("PreSplash");
    }
}
INSTANTIATE_TEST_SUITE_P(Seeds, RoamerTest, testing::Values(1u, 2u));

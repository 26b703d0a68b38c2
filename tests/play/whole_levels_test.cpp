#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/actors/car.h"
#include "game/bots/diary.h"
#include "game/bots/driver.h"
#include "game/level/abstract_level_controller.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// Plays a level for some seconds and returns where every object is at the end, one per line.
std::string PlayLevel(const std::string& name) {
    Play play(name);
    play.CountDown();
    play.Key("Up", 4);
    play.Key("Space");
    play.Key("Left", 0.5f);
    play.Key("Up", 4);
    std::string positions;
    Scenes::Walk([&](SceneObject& object) {
        const Vec3 position = object.GetTransform().Position();
        positions += Format("{} {},{},{}\n", object.Name(), position.x, position.y, position.z);
        return true;
    });
    return positions;
}
}

TEST(WholeLevels, EndTheSameWayWhateverWasPlayedBefore) {
    const std::string first = PlayLevel("1_5");
    Play("Lobby").Run(0.5f);
    PlayLevel("1_2");
    EXPECT_EQ(PlayLevel("1_5"), first);
}

/// Usually three of five games are won. Three of eight are enough, so bad luck hardly ever fails this test.
TEST(WholeLevels, TheFirstCanBeWonByBitingAlone) {
    constexpr int Games = 16, Enough = Games * 3 / 8;
    int won = 0;
    std::string diaries;
    for (int seed = 1; seed <= Games && won < Enough; ++seed) {
        Play play("1_1");
        Random::Seed(unsigned(seed));
        ASSERT_TRUE(play.RunUntil([] { return Driver::FindCar() != nullptr; }));
        Car& car = *Driver::FindCar();
        Driver driver({.bombs = false});
        Diary diary(*Scenes::FindFirst<AbstractLevelController>(), car);
        for (int frames = 150 * 60; frames > 0 && !diary.HasEnded(); --frames) {
            driver.Drive(car);
            play.Frames();
            diary.Note(1.0f / 60);
        }
        won += diary.GetSummary().won;
        diaries += diary.Text();
    }
    EXPECT_EQ(won, Enough) << diaries;
}

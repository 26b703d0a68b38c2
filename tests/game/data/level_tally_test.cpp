#include "game/data/level_tally.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

// These tests open no level: the tally alone computes what a win is worth.

namespace {
int RubiesIn(const LevelTally::Rewards& rewards) {
    int rubies = 0;
    for (const auto& [kind, value] : rewards.Items())
        if (kind.Is<ResourcesType>() && kind.As<ResourcesType>() == ResourcesType::Ruby) rubies += value.quantity;
    return rubies;
}
LevelTally Played(int pack, int level) {
    LevelTally tally;
    tally.Pack = pack;
    tally.Level = level;
    tally.seconds = 40;
    return tally;
}
}

TEST(LevelTally, PaysTheFullRewardOfAStarOnlyOnce) {
    const StartedGame started;
    const auto& stages = LevelsConfig::Instance().GetLevelInfo(1, 2)->Stages;
    const auto& first = stages[2].Missions.front(); // the last stage, which belongs to the first star
    const auto& second = stages[1].Missions.front();
    const struct {
        int stars;
        std::vector<size_t> newStars;
        int pays;
    } wins[] = {{1, {0}, RubiesIn(first.uniqueWinRewards)},
                {2, {1}, RubiesIn(first.unUniqueWinRewards) + RubiesIn(second.uniqueWinRewards)},
                {1, {}, RubiesIn(first.unUniqueWinRewards)}};
    for (const auto& win : wins) {
        const int before = Progress::game().Currency;
        LevelTally tally = Played(1, 2);
        tally.dictResourceTypeValue[ResourcesType::Ruby] = 7;
        tally.End(true, win.stars);
        EXPECT_EQ(Progress::game().Currency - before, win.pays + 7);
        EXPECT_EQ(tally.newStars, win.newStars);
        EXPECT_EQ(tally.allRewards.size(), size_t(win.stars));
    }
    EXPECT_EQ(Progress::levels().GetLevel(1, 2)->StarsCurrent, 2);
}

TEST(LevelTally, PaysForItemsCollectedAfterTheEnd) {
    const StartedGame started;
    LevelTally tally = Played(1, 2);
    tally.dictResourceTypeValue[ResourcesType::Alloy] = 2;
    tally.End(false, 0);
    const int before = Progress::game().Alloy;
    tally.PayOut();
    EXPECT_EQ(Progress::game().Alloy, before) << "paid once";
    tally.dictResourceTypeValue[ResourcesType::Alloy] += 3;
    ++tally.SilverKey;
    tally.PayOut();
    EXPECT_EQ(Progress::game().Alloy, before + 3);
    EXPECT_EQ(Progress::game().SilverKeys, 1);
}

TEST(LevelTally, TheFirstWinOverABossUnlocksItsCar) {
    const StartedGame started;
    std::vector<const LevelTally*> ended;
    const Subscription listening = LevelTally::onEnd().AddForever([&](const LevelTally& tally) { ended.push_back(&tally); });
    const auto* car = CarsData::Instance().GetCarUnlockedByKillBoss(1, 8);
    for (const bool isFirst : {true, false}) {
        LevelTally tally = Played(1, 8);
        tally.End(true, 3);
        EXPECT_EQ(tally.IsNewBoss, isFirst);
        EXPECT_EQ(tally.CarIdUnlockedByCompleteStageWithBoss, isFirst ? car->ID : -1);
        EXPECT_EQ(ended, std::vector<const LevelTally*>{&tally}) << "one event for each level";
        ended.clear();
    }
    EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(car->ID));
    EXPECT_EQ(Progress::game().BossKilled, 1);
    Subscription(listening).End();
}

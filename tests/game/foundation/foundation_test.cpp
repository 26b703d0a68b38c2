#include "engine/scene/frame.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/custom_extensions.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/instances.h"
#include "game/foundation/multy_enums.h"
#include "game/foundation/smooth_way_points.h"
#include "game/foundation/time_left.h"
#include "game/foundation/timer.h"
#include "game/foundation/try_your_luck.h"
#include "game/foundation/value_component.h"
#include "tests/game/ai/figure.h"

#include <gtest/gtest.h>

namespace {
struct FoundationTest : testing::Test {
    static void Run(float seconds) {
        for (int i = 0; i < int(seconds * 100 + 0.5f); ++i) Frame::Advance(0.01f);
    }
};

struct Listener : Tracked {};
}

TEST_F(FoundationTest, AStoredTargetQuerySkipsActorsThatDiedSince) {
    using namespace EntitiesEnurableHandler;
    auto near = std::make_unique<Figure>(1, Vec3{1, 0, 2}, Teams::Team_2);
    Figure far(2, {2, 0, 5}, Teams::Team_3), own(3, {3, 0, 1}, Teams::Team_1), civil(4, {4, 0, 3}, Teams::Team_2, ActorType::Civil),
        last(5, {5, 0, 6}, Teams::Undefined), behind(6, {6, 0, -4}, Teams::Team_2);
    const std::vector<Ref<IActor>> actors = {near.get(), &far, &own, &civil, &last, &behind};

    auto targets = FilterByDist(FilterWithoutActorTypes(FilterByTeams(FilterByValid(actors), TeamsUtility::GetOpponentTeams(Teams::Team_1)),
                                                        std::vector{ActorType::Civil, ActorType::Wagon}),
                                {}, 10);
    const auto ids = [&] {
        std::vector<int> found;
        for (const auto& each : targets) found.push_back(each->GetGameObjectInstanceID());
        return found;
    };
    EXPECT_EQ(ids(), (std::vector{1, 2, 5, 6}));
    near.reset();
    far.TakeDamage(nullptr, Contracts::Car::DamageType::Eat, 100, {});
    EXPECT_EQ(ids(), (std::vector{5, 6}));
    EXPECT_EQ(Nearest(targets, {}), &behind);

    EXPECT_EQ(CustomExtensions::Count(targets), 2);
    EXPECT_NE(CustomExtensions::IndexOf(targets, CustomExtensions::Random(targets)), -1);

    const Figure eye(7);
    EXPECT_FALSE(ExistInAngleByAxisXZ(&behind, eye, -90, 90));
    EXPECT_TRUE(ExistInAngleByAxisXZ(&last, eye, -90, 90));
}

TEST_F(FoundationTest, ATimerTicksInRealTimeAndCanBeRestartedAtItsEnd) {
    Timer timer(1000);
    Listener owner;
    std::vector<int> ticks;
    int ends = 0;
    timer.onTick.Add(owner, [&](int left) { ticks.push_back(left); });
    timer.onEnd.Add(owner, [&] {
        if (++ends == 1) timer.Run(1);
    });
    timer.Run(2.5f);
    EXPECT_EQ(ticks, (std::vector{1500}));
    Run(2.9f);
    EXPECT_EQ(ticks, (std::vector{1500, 500, -500}));
    EXPECT_EQ(ends, 0);
    Run(0.2f);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(ticks.back(), 0);
    timer.Stop();
    Run(3);
    EXPECT_EQ(ends, 1);
}

TEST_F(FoundationTest, MinutesAndSecondsHaveTwoDigits) {
    EXPECT_EQ(StrMinutes(0), "00:00");
    EXPECT_EQ(StrMinutes(119), "01:59");
    EXPECT_EQ(StrMinutes(3600 + 754), "12:34");
}

TEST_F(FoundationTest, ATimerMayBeDestroyedInItsOwnTick) {
    auto timer = std::make_unique<Timer>(100);
    Listener owner;
    timer->onTick.Add(owner, [&](int left) {
        if (left <= 0) timer.reset();
    });
    timer->Run(0.2f);
    Run(0.5f);
    EXPECT_FALSE(timer);
}

TEST_F(FoundationTest, ABoundedValueReportsItsChanges) {
    ValueComponent hp(0, 100);
    Listener owner;
    std::string heard;
    hp.onChangeCurrent().Add(owner, [&](float value) { heard += "c" + ToText(value) + " "; });
    hp.onChangeMax().Add(owner, [&](float value) { heard += "m" + ToText(value) + " "; });
    hp.onCurrentIsOver().Add(owner, [&] { heard += "over "; });
    hp.SetCurrent(30);
    hp.Decrease(50);
    hp.Decrease(10);
    EXPECT_EQ(heard, "c30 c0 over c0 over ");
    heard.clear();
    hp.Increase(80);
    hp.SetMax(50);
    EXPECT_EQ(heard, "c80 c50 m50 ");
    EXPECT_THROW(hp.SetCurrent(51), std::invalid_argument);
    EXPECT_THROW(hp.SetMax(-1), std::invalid_argument);
    EXPECT_THROW(hp.Decrease(-20), std::invalid_argument);
    EXPECT_THROW(hp.SetCurrent(NAN), std::invalid_argument);
    EXPECT_EQ(hp.Current(), 50);
}

TEST_F(FoundationTest, RandomItemsAreDrawnByTheirWeights) {
    EXPECT_EQ(TryYourLuck::GenerateChances({1, 1, 2}), (std::vector{0.25f, 0.5f, 1.0f}));
    EXPECT_EQ(TryYourLuck::GenerateChances({1, 1, 1, 1, 1, 1, 0})[5], 1); // rounding leaves no chance for the item without weight
    EXPECT_EQ(TryYourLuck::GetRandomItem({0, 0}), -1);
    std::vector<int> counts(3);
    for (int i = 0; i < 10000; ++i) ++counts[size_t(TryYourLuck::GetRandomItem({1, 3, 0}))];
    EXPECT_NEAR(counts[0], 2500, 200);
    EXPECT_EQ(counts[2], 0);

    EXPECT_FALSE(TryYourLuck::TrueOrNotTrue(0));
    EXPECT_TRUE(TryYourLuck::TrueOrNotTrue(100));
    EXPECT_THROW(CustomExtensions::RandomUnique(std::vector{1, 2}, 3), std::invalid_argument);
    EXPECT_EQ(CustomExtensions::RandomUnique(std::vector{1, 2, 3}, 2, {2}).size(), 2u);
}

TEST_F(FoundationTest, MixedEnumsKeepTheirType) {
    SerializedEnum value;
    ASSERT_TRUE(ParseValue(value, "Keys.Silver"));
    EXPECT_EQ(value.As<Keys>(), Keys::Silver);
    EXPECT_THROW(value.As<ResourcesType>(), std::invalid_argument);
    EXPECT_EQ(FormatValue(SerializedEnum::GenerateBy(Contracts::AbstractEquipment::EquipmentType::Ram)), "AbstractEquipment+EquipmentType.Ram");
    EXPECT_FALSE(ParseValue(value, "Nobody.Silver"));
}

TEST_F(FoundationTest, BallisticThrowsHitTheirTarget) {
    const Vec3 target{6, 1, 8};
    const Vec3 velocity = VectorHelper::CalcBallisticVelocity({0, 0, 0}, target, 45);
    const float time = 10 / velocity.Flat().Length();
    EXPECT_NEAR(velocity.y * time - 9.81f / 2 * time * time, 1, 0.01f);
    EXPECT_EQ(VectorHelper::CalcBallisticVelocity({}, {0, 3, 0}, 45), Vec3());
    EXPECT_EQ(VectorHelper::CalcBallisticVelocity({}, {0, 0, 0}, 45), Vec3());
}

TEST_F(FoundationTest, PointsOfASmoothTrackAreEquallySpaced) {
    const std::vector<Vec3> corners = {{0, 0, 0}, {100, 0, 0}, {100, 0, 100}, {0, 0, 100}};
    for (const bool isRing : {true, false}) {
        const auto points = SmoothWayPoints::GenerateCatmullRomByPoints(corners, 100, isRing);
        const auto path = SmoothWayPoints::DivisionIntoEqualsParts(points, isRing);
        ASSERT_EQ(path.size(), points.size() + 1);
        EXPECT_EQ(path.front(), points.front());
        EXPECT_EQ(path.back(), isRing ? points.front() : points.back());
        const float step = SmoothWayPoints::CalcDist(points, isRing) / float(points.size());
        int uneven = 0;
        for (size_t i = 1; i < path.size(); ++i) uneven += std::abs(Distance(path[i - 1], path[i]) - step) > step * 0.05f;
        EXPECT_EQ(uneven, 0);
    }
    EXPECT_TRUE(SmoothWayPoints::GenerateSmoothWayByPoints({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}, 10, false).empty());
}

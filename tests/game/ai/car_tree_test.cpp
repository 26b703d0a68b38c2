#include "game/ai/car_behaviour_tree.h"

#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "game/data/config/ai.h"
#include "tests/game/ai/figure.h"
#include "tests/game/ai/obedient_car.h"

#include <gtest/gtest.h>

namespace {
/// A player's car with everything that a behavior tree can see.
class Driver : public Figure, public ICar, public ICarPlayer, public ObedientCar {
public:
    explicit Driver(int id) : Figure(id, {}, Teams(id), ActorType::Player) {}

    const std::type_info& DriveType() const override { return drive ? typeid(*drive) : typeid(void); }
    void SetDriveController(std::shared_ptr<AbstractDrive> next) override {
        if (drive) drive->Stop();
        drive = std::move(next);
        drive->SetCarMovable(this);
        ++switches;
    }
    float CurrentTurbo() const override { return 50; }
    float MaxTurbo() const override { return 100; }
    int CurrentBombCount() const override { return rack; }
    bool TryUseTurbo() override { return ++turbos; }
    bool TryUseBomb() override { return ++bombs; }

    float MaxSpeedStat() const override { return 100; }

    int switches = 0, turbos = 0, bombs = 0, rack = 7;
    std::shared_ptr<AbstractDrive> drive;
};

struct Field : Tracked, AbstractFight {
    Field(IActor& car, IActor& prey) : actors{&car, &prey} { OpenFight(); }
    ActorList GetActors() const override { return actors; }
    ActorList actors;
};
}

TEST(CarTree, EveryProfileChasesAttacksAndFetchesHealth) {
    ASSERT_FALSE(AIConfig::Instance().Datas().empty());
    for (const auto& profile : AIConfig::Instance().Datas()) {
        SCOPED_TRACE(profile.id);
        const auto authored = CarBehaviourTree::Find(profile.coreBT);
        const auto values = BehaviourTree::ConfigValuesManager::Find(profile.configValuesManager);
        ASSERT_TRUE(authored && values);
        const size_t valuesCount = values->ValuesDatas().size();

        Driver car(1), prey(2);
        const auto tree = std::dynamic_pointer_cast<CarBehaviourTree>(authored->Clone());
        const Field field(car, prey);
        tree->SetModel({{&car}, values});
        EXPECT_EQ(values->ValuesDatas().size(), valuesCount) << "the profile has all values that the tree needs";
        BehaviourTree::BaseBehaviourTreeRunner runner(tree);
        const auto run = [&](int ticks) {
            car.turbos = car.bombs = 0;
            for (int i = 0; i < ticks; ++i) runner.Update();
        };

        prey.position = {0, 0, 50};
        run(500);
        EXPECT_EQ(car.DriveType(), typeid(DriveFollowTargetAI));
        EXPECT_EQ(car.switches, 1); // the drive controller was set only once
        EXPECT_EQ(car.turbos + car.bombs, 0);
        prey.position = {0, 0, 8};
        run(50);
        EXPECT_EQ(car.turbos, 2);
        EXPECT_EQ(car.bombs, 0);
        prey.position = {0, 0, -2};
        run(50);
        EXPECT_EQ(car.turbos, 0);
        EXPECT_EQ(car.bombs, 2);
        car.rack = 0;
        run(50);
        EXPECT_EQ(car.bombs, 0);
        car.hp = 5;
        run(1);
        EXPECT_EQ(car.DriveType(), typeid(DriveNearestBonusAI));
        car.hp = 100;
        run(1);
        EXPECT_EQ(car.switches, 3);
    }
}

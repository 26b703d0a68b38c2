#include "game/ai/car_behaviour_tree.h"

#include "game/data/config/levels.h"
#include "game/ai/drives.h"
#include "game/contracts/fight.h"
#include "tests/game/ai/obedient_car.h"

#include <gtest/gtest.h>

namespace {
/// Everything about a player's car that a tree can see.
class Driver : public Tracked, public virtual IActor, public ICar, public ICarPlayer, public ObedientCar {
public:
    explicit Driver(int id) : id(id) {}
    Event<IActor*, Contracts::Car::DamageType, float>& onTakeDamage() override { return _onTakeDamage; }
    Event<IActor&>& onDead() override { return _onDead; }
    Teams Team() const override { return Teams(id); }
    ActorType CurrentActorType() const override { return ActorType::Player; }
    Bounds PhysicGlobalWorldBounds() const override { return {position, position}; }
    Body* Rigidbody() const override { return nullptr; }
    bool IsDeath() const override { return false; }
    bool IsActive() const override { return true; }
    float RadiusBody() const override { return 1; }
    float CurrentHP() const override { return hp; }
    float MaxHP() const override { return 200; }
    void SetTeam(Teams) override {}
    void TakeDamage(IActor*, Contracts::Car::DamageType, float, const OnKill&) override {}
    int GetGameObjectInstanceID() const override { return id; }
    Vec3 Position() const override { return position; }
    Vec3 Forward() const override { return Vec3::Forward(); }
    Quat Rotation() const override { return {}; }

    const std::type_info& DriveType() const override { return drive ? typeid(*drive) : typeid(void); }
    void SetDriveController(std::shared_ptr<AbstractDrive> next) override {
        if (drive) drive->Stop();
        drive = std::move(next);
        drive->SetCarMovable(this);
        ++switches;
    }
    float CurrentTurbo() const override { return 50; }
    float MaxTurbo() const override { return 100; }
    int CurrentBombCount() const override { return 7; }
    bool TryUseTurbo() override { return ++turbos; }
    bool TryUseBomb() override { return ++bombs; }

    float MaxSpeedStat() const override { return 100; }

    int id, switches = 0, turbos = 0, bombs = 0;
    float hp = 200;
    Vec3 position;
    std::shared_ptr<AbstractDrive> drive;

private:
    Event<IActor*, Contracts::Car::DamageType, float> _onTakeDamage;
    Event<IActor&> _onDead;
};

struct Field : Tracked, AbstractFight {
    Field(IActor& car, IActor& prey) : actors{&car, &prey} { OpenFight(); }
    ActorList GetActors() const override { return actors; }
    ActorList actors;
};
}

TEST(CarTree, EveryProfileHuntsFetchesHealthAndStrikes) {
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
        EXPECT_EQ(values->ValuesDatas().size(), valuesCount) << "the profile lacks a value that the tree asks for";
        BehaviourTree::BaseBehaviourTreeRunner runner(tree);
        const auto run = [&](int ticks) {
            car.turbos = car.bombs = 0;
            for (int i = 0; i < ticks; ++i) runner.Update();
        };

        prey.position = {0, 0, 50};
        run(500);
        EXPECT_EQ(car.DriveType(), typeid(DriveFollowTargetAI));
        EXPECT_EQ(car.switches, 1); // one and the same drive all the time
        EXPECT_EQ(car.turbos + car.bombs, 0);
        prey.position = {0, 0, 8};
        run(50);
        EXPECT_EQ(car.turbos, 2);
        EXPECT_EQ(car.bombs, 0);
        prey.position = {0, 0, -2};
        run(50);
        EXPECT_EQ(car.turbos, 0);
        EXPECT_EQ(car.bombs, 2);
        car.hp = 10;
        run(1);
        EXPECT_EQ(car.DriveType(), typeid(DriveNearestBonusAI));
        car.hp = 200;
        run(1);
        EXPECT_EQ(car.switches, 3);
    }
}

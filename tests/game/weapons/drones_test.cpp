#include "game/actors/car_player.h"
#include "game/data/player_models.h"
#include "game/weapons/bomb.h"
#include "game/weapons/bomb_catapult.h"
#include "game/weapons/drones/drons_system.h"
#include "game/weapons/drones/gun_drones.h"
#include "game/weapons/hits.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

namespace {
/// The player's beetle with drones, and raiders that can't move.
class Drones : public Brawl {
public:
    explicit Drones(const std::vector<int>& ids, int tier = 1) {
        BasePlayerModel model(std::make_shared<BaseCarData>(0, 0), Teams::Team_1);
        EquipmentSlots slots;
        for (const int id : ids)
            slots.push_back(
                std::make_shared<EquipmentSlot>(int(slots.size()), EquipmentType::Drone, true, EquipmentData{EquipmentType::Drone, id, tier}));
        model.SetSlots(slots);
        NoteKills(car, kills);
        car.ReInitEquipments(model);
    }
    Car_Enemy& PutPrey(Vec3 position) {
        auto& prey = PutEnemy<Car_Enemy>("enemies/enemy_01_01", position);
        prey.SetTeam(Teams::Team_2);
        prey.Rigidbody()->SetKinematic(true);
        return prey;
    }
    static std::vector<Dron*> All() { return Scenes::FindAll<Dron>(); }

    Car_Player& car = PutPlayer({0, 0.1f, 0});
    std::vector<EquipmentType> kills;
};

class EachDrone : public testing::TestWithParam<int> {};
}

TEST_P(EachDrone, HurtsEnemiesNearItsCarAndItsKillsCount) {
    Drones game({GetParam()});
    ASSERT_EQ(game.All().size(), 1u);
    auto& prey = game.PutPrey({0, 0.1f, 9});
    const float unhurt = prey.CurrentHP();
    game.Run(5);
    EXPECT_LT(prey.CurrentHP(), unhurt - 2);
    EXPECT_TRUE(game.RunUntil([&] { return prey.IsDeath(); }, 60));
    EXPECT_EQ(game.kills, std::vector{EquipmentType::Drone});

    // The drone keeps up with its car.
    for (int i = 0; i < 150; ++i) {
        game.car.Rigidbody()->SetVelocity({0, 0, 14});
        game.Steps();
    }
    EXPECT_LT(Distance(game.All().front()->Position(), game.car.Position()), 5);
}
INSTANTIATE_TEST_SUITE_P(, EachDrone, testing::Values(1, 2, 3, 4, 6, 7, 8));

TEST(DronesOfACar, AShockDroneHitsEachNewEnemyFromAfar) {
    Drones game({4});
    game.Run(0.5f);
    for (const float side : {-1.0f, 1.0f}) {
        auto& prey = game.PutPrey({side * 3, 0.1f, 8});
        game.Run(0.1f);
        EXPECT_LT(prey.CurrentHP(), prey.MaxHP());
        EXPECT_FALSE(prey.IsShocked()) << "the shock needs the drone to be near";
        prey.Kill();
        game.Run(0.1f);
    }
}

TEST(DronesOfACar, ABomberWhoseTargetIsGoneTakesTheNextOne) {
    Drones game({2});
    const auto& rack = *Scenes::FindFirst<BombCatapult>();
    auto& prey = game.PutPrey({0, 0.1f, 6});
    ASSERT_TRUE(game.RunUntil([&] { return !rack.IsReloaded(); })) << "the bomb is dropped in the next frame";
    prey.Object().Destroy();
    auto& next = game.PutPrey({0, 0.1f, 6});
    EXPECT_TRUE(game.RunUntil([&] { return next.CurrentHP() < next.MaxHP(); }));
}

TEST(DronesOfACar, FillOnlyTheirSlotsStayNearAndCantBeHurt) {
    Drones game({1, 3, 8}); // one more than there are slots
    ASSERT_EQ(game.All().size(), 2u);
    Dron& dron = *game.All().front();
    dron.TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 1000);
    EXPECT_FALSE(dron.IsDeath());
    game.car.SetPosition({60, 0.1f, 60});
    game.Run(0.5f);
    for (const Dron* each : game.All()) EXPECT_LT(Distance(each->Position(), game.car.Position()), 4);
}

TEST(DronesOfACar, VanishWhileTheCarIsWrecked) {
    Drones game({1, 2});
    game.Run(0.5f);
    ASSERT_FALSE(Scenes::FindAll<Bomb>().empty()) << "the second one carries a bomb";
    game.car.KillCompletely();
    game.Run(0.3f);
    EXPECT_TRUE(game.All().empty());
    EXPECT_TRUE(Scenes::FindAll<Bomb>().empty());
    game.car.SetPosition({60, 0.1f, 60});
    game.car.Revive();
    game.Run(0.1f);
    ASSERT_EQ(game.All().size(), 2u);
    for (const Dron* each : game.All()) EXPECT_LT(Distance(each->Position(), game.car.Position()), 4);
}

TEST(DronesOfACar, StayNearThroughABlast) {
    Drones game({2, 3});
    float farthest = 0;
    for (int blast = 0; blast < 3; ++blast) {
        game.Run(2);
        Blast{game.All().front()->Position() - Vec3{0, 1, 0}, 6, 12000, 6}.GoOff();
        for (int i = 0; i < 30; ++i, game.Frames())
            for (const Dron* each : game.All()) farthest = std::max(farthest, Distance(each->Position(), game.car.Position()));
    }
    EXPECT_GT(farthest, 2.8f) << "drones are pushed by blasts";
    EXPECT_LT(farthest, 8);
}

TEST(DronesOfACar, ACopyReplacesTheCopierAndItsKillsCount) {
    Drones game({5, 8}, 5);
    ASSERT_EQ(game.All().size(), 2u);
    game.Run(2);
    ASSERT_EQ(game.All().size(), 2u);
    for (const Dron* each : game.All()) EXPECT_TRUE(dynamic_cast<const Dron_MiniUFO*>(each));
    game.All().front()->Object().Destroy(); // destroys the original, so that only its copy is left
    auto& prey = game.PutPrey({0, 0.1f, 9});
    EXPECT_TRUE(game.RunUntil([&] { return prey.IsDeath(); }, 20));
    EXPECT_EQ(game.kills, std::vector{EquipmentType::Drone});
    game.car.System<DronsEquipmentSystem>()->DestroyAllDrone();
    game.Frames(2);
    EXPECT_TRUE(game.All().empty());
}

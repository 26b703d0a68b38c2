#include "game/data/config/small.h"
#include "game/level/bonus_stands.h"
#include "game/ui/equipment_views.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

TEST(BonusStand, BringsItsBonusBackWithTheLastLamp) {
    Brawl brawl;
    auto& car = brawl.PutPlayer({0, 0.1f, 0});
    SceneObject& stand = SceneObject::Create("Stand");
    SceneObject& thing = SceneObject::Create("Bonus", &stand.GetTransform());
    auto& volume = thing.Add<SphereCollider>();
    volume.SetTrigger(true);
    auto& bonus = thing.Add<CollectibleObjectVer2>();
    auto& lamps = stand.Add<ProgressBonus>();
    for (int i = 0; i < 4; ++i) lamps.ProgressObjs.push_back(&SceneObject::Create("Lamp", &stand.GetTransform()).Add<MeshRenderer>());
    auto& place = stand.Add<CollectibleObject_PlaceVer2>();
    place.Bonus = &thing;
    place.ProgressBonusSystem = &lamps;
    bonus.Place = &place;
    bonus.Type = CollectibleObjectVer2::Types::HP;
    bonus.Count = 10;
    car.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, 50);
    const float hurt = car.CurrentHP();

    brawl.Run(0.5f);
    EXPECT_FALSE(thing.IsActive());
    EXPECT_FLOAT_EQ(car.CurrentHP(), hurt + 10) << "once";
    car.GetTransform().SetPosition({20, 0.1f, 0});
    brawl.Run(2.5f); // 5 seconds for four lamps
    const auto lit = std::ranges::count_if(lamps.ProgressObjs, [](const auto& lamp) { return lamp->look.glow > 0; });
    EXPECT_EQ(lit, 3);
    EXPECT_FALSE(thing.IsActive());
    brawl.Run(2.5f);
    EXPECT_TRUE(thing.IsActive());
}

TEST(EquipmentView, LegendaryItemsShineLikeTheHighestTier) {
    Play play;
    Progress::Equipments::EquipmentData saved;
    saved.type = AbstractEquipment::EquipmentType::Bomb;
    saved.configElemID = 7; // the black hole
    const EquipmentModel model(saved);
    EXPECT_EQ(model.Tier, 1);
    EXPECT_EQ(model.VisualizeTier, TiersConfig::Instance().MaxTier());
    EXPECT_TRUE(model == EquipmentModel(saved.type, 7, 1)) << "how it is shown doesn't count";
    auto& tile = play.Make<ItemTile>("ui/item");
    tile.Insert(model);
    EXPECT_EQ(tile.GetInChildren<Teeth>()->count, model.VisualizeTier);
}

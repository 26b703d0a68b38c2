#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "engine/scene/time.h"
#include "game/actors/car_triggers.h"
#include "game/contracts/layers.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/player_models.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"
#include "game/weapons/bomb_kinds.h"
#include "game/weapons/gadgets/gadgets_system.h"
#include "game/weapons/rams/rams_system.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

#include <set>

namespace {
/// The player's beetle with a single item, among enemies that don't drive.
class Outfit : public Brawl {
public:
    Outfit(EquipmentType type, int id, int tier = 1) : car(PutPlayer({0, 0.1f, 0})) {
        car.EatTrigger->Object().SetActive(false); // only the item does damage
        for (int i = 0; i < 4; ++i) {
            auto& foe = PutEnemy<Car_Enemy>("enemies/enemy_01_03", {0, 0.1f, 6 + float(i) * 3});
            foe.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
            foe.EatTrigger->Object().SetActive(false);
            foe.HP_StartPoints = 500;
            foe.Init();
            foes.push_back(&foe);
        }
        BasePlayerModel model(std::make_shared<BaseCarData>(1, 1), Teams::Team_1);
        model.SetSlots({std::make_shared<EquipmentSlot>(0, type, true, EquipmentData{type, id, tier})});
        car.ReInitEquipments(model);
        NoteKills(car, kills);
    }
    /// Places the enemies around a point. The first one drives straight over it.
    void Gather(Vec3 center) {
        for (size_t i = 0; i < foes.size(); ++i) {
            if (!foes[i] || foes[i]->IsDeath()) continue;
            const Quat side = Quat::Euler(0, 180 + 60 * (float(i) - 1), 0);
            foes[i]->GetTransform().SetPose({center + side * Vec3{0, 0, i == 0 ? 6.0f : 2.5f}, side * Quat::Euler(0, 180, 0)});
            foes[i]->Rigidbody()->SetVelocity({});
            foes[i]->SetCanGo(i == 0);
        }
    }
    void Place(size_t which, Vec3 at, float yaw) {
        foes[which]->GetTransform().SetPose({at, Quat::Euler(0, yaw, 0)});
        foes[which]->Rigidbody()->SetVelocity({});
    }
    /// Leaves one hit point to each enemy.
    void Weaken() {
        for (const auto& foe : foes)
            if (foe) foe->TakeDamage(nullptr, Car::DamageType::Undefine, foe->Car::CurrentHP() - 1);
    }
    float Damage() const {
        float damage = 0;
        for (const auto& foe : foes)
            if (foe) damage += foe->MaxHP() - foe->Car::CurrentHP();
        return damage;
    }

    Car_Player& car;
    std::vector<Ref<Car_Enemy>> foes;
    std::vector<EquipmentType> kills;
};
}

TEST(Equipment, EveryBombHurtsIsCreditedAndReturnsToItsPool) {
    for (const auto& row : Bombs_Config::Instance().Bombs) {
        SCOPED_TRACE(row.Name);
        Outfit outfit(EquipmentType::Bomb, row.ID);
        outfit.Run(0.5f);
        const float distance = row.type == Pool::Bomb::bomb9 ? 6 : -1.7f; // the rocket flies ahead, all others drop behind the car
        const auto drop = [&] {
            outfit.car.GetTransform().SetPose({{0, 0.1f, 0}, Quat()});
            outfit.Gather({0, 0.1f, distance});
            EXPECT_TRUE(outfit.car.TryUseBomb());
            outfit.Run(12);
        };
        drop();
        EXPECT_GT(outfit.Damage(), 20);
        EXPECT_EQ(outfit.car.Car::CurrentHP(), outfit.car.MaxHP());
        outfit.Weaken();
        drop();
        EXPECT_FALSE(outfit.kills.empty());
        for (const EquipmentType by : outfit.kills) EXPECT_EQ(by, EquipmentType::Bomb);
        for (const auto* bomb : Scenes::FindAll<Bomb>(Scenes::Which::All)) EXPECT_FALSE(bomb->IsUsing()) << bomb->Object().Name();
        for (const auto& foe : outfit.foes)
            if (foe && !foe->IsDeath()) EXPECT_FALSE(foe->Rigidbody()->IsKinematic());
    }
}

TEST(Equipment, AReusedBombShakesNoMoreThanBefore) {
    Outfit outfit(EquipmentType::Bomb, 1);
    std::vector<float> shakes;
    BoomsHandler::onBoom().Add(outfit, [&](const BoomsHandler::Data& boom) { shakes.push_back(boom.power); });
    for (int i = 0; i < 2; ++i) {
        outfit.car.TryUseBomb();
        outfit.Run(4);
    }
    ASSERT_EQ(shakes.size(), 2u);
    EXPECT_EQ(shakes[0], shakes[1]);
}

TEST(Equipment, ARemovedBombLeavesNoLightBehind) {
    Outfit outfit(EquipmentType::Bomb, 1);
    outfit.car.TryUseBomb();
    const GFX* light = Scenes::FindFirst<GFX>();
    ASSERT_TRUE(light);
    Scenes::FindFirst<Bomb>()->Object().SetActive(false); // as for a cut scene
    EXPECT_FALSE(light->Object().IsActive());
}

TEST(Equipment, ABlackHoleOpensAboveTheGroundHoweverItsBombLies) {
    Play play("flat");
    const Quat slope = Quat::Euler(15, 0, 0);
    auto& ramp = play.Add<BoxCollider>("ramp", {0, 0.5f, 0});
    ramp.SetSize({8, 1, 8});
    ramp.GetTransform().SetRotation(slope);
    ramp.Object().SetLayer(Layers::Ground);
    play.Steps();
    auto& bomb = play.Make<BlackWhole_Bomb>("bombs/blackWhole_bomb7", slope * Vec3{0, 0.5f, 0} + Vec3{0, 0.6f, 0});
    bomb.GetTransform().SetRotation(Quat::Euler(180, 0, 0));
    bomb.Object().SetActive(true);
    bomb.Boom(true);
    play.Run(0.5f);
    const Vec3 toHole = play.Find("Hole").GetTransform().Position() - bomb.GetTransform().Position();
    EXPECT_GT(Dot(toHole.Normalized(), slope * Vec3::Up()), 0.99f);
}

TEST(Equipment, ABlackHoleCollapsesBeforeItVanishes) {
    Play play("flat");
    auto& bomb = play.Make<BlackWhole_Bomb>("bombs/blackWhole_bomb7", {0, 0.3f, 0});
    bomb.Object().SetActive(true);
    bomb.Boom(true);
    const auto& dark = *play.Find("Dark").Get<GroundMark>();
    play.Run(9.9f);
    EXPECT_GT(dark.radius, 1);
    play.Run(0.4f);
    EXPECT_TRUE(bomb.Object().IsActive());
    EXPECT_LT(dark.radius, 0.1f);
}

TEST(Equipment, ABurningScrapFallsOffAWreck) {
    Outfit outfit(EquipmentType::Bomb, 4);
    Car_Enemy& foe = *outfit.foes[0];
    auto& scrap = outfit.Make<StickyFlamingScrap>("bombs/sticky_scrap", foe.Position() + Vec3{0, 1, 0});
    scrap.Object().SetActive(true);
    scrap.ReInit(Teams::Team_1, {});
    ASSERT_TRUE(outfit.RunUntil([&] { return scrap.RB->IsKinematic(); }, 1)) << "the scrap sticks to the car";
    const float height = scrap.GetTransform().Position().y;
    foe.Kill();
    outfit.Run(1);
    EXPECT_LT(scrap.GetTransform().Position().y, height - 0.3f);
}

TEST(Equipment, EveryRamHurtsEnemiesOnlyWhileItIsActive) {
    for (const auto& row : Gadgets_RamsConfig::Instance().Rams) {
        SCOPED_TRACE(row.Name);
        Outfit outfit(EquipmentType::Ram, row.ID);
        const auto meet = [&](float seconds) {
            outfit.car.GetTransform().SetPose({{0, 0.1f, 0}, Quat()}); // some rams throw their own car back
            outfit.Place(0, {0, 0.1f, 6}, 180);
            outfit.foes[0]->SetCanGo(true);
            outfit.Run(seconds);
            outfit.foes[0]->SetCanGo(false);
        };
        outfit.Run(0.5f);
        meet(5);
        const float damage = outfit.Damage();
        EXPECT_GT(damage, 3);
        const auto isOwn = [](const std::string& sound) { return sound.starts_with("event:/Weapons/") || sound.starts_with("event:/Explosions/"); };
        EXPECT_TRUE(std::ranges::any_of(Sound::TakePlayed(), isOwn)) << "the ram makes a sound";

        outfit.car.System<RamsEquipmentSystem>()->Activate(false);
        for (const auto* sound : outfit.car.Object().Find("Mounts")->GetAllInChildren<SoundEmitter>()) EXPECT_FALSE(sound->IsPlaying());
        outfit.Run(4); // until all fires are out
        const float before = outfit.Damage();
        meet(3);
        EXPECT_FLOAT_EQ(outfit.Damage(), before);
        outfit.car.System<RamsEquipmentSystem>()->Activate(true);
        outfit.Weaken();
        for (int i = 0; i < 3 && outfit.foes[0] && !outfit.foes[0]->IsDeath(); ++i) meet(4);
        EXPECT_TRUE(!outfit.foes[0] || outfit.foes[0]->IsDeath());
        const bool isFire = row.ID == 5 || row.ID == 8; // kills by fire aren't credited
        if (!isFire) EXPECT_EQ(outfit.kills, std::vector{EquipmentType::Ram});
    }
}

TEST(Equipment, ADrillSoundsDifferentAtAWall) {
    Outfit outfit(EquipmentType::Ram, 4);
    const auto& sound = *outfit.car.Object().Find("RamLeft")->GetInChildren<SoundEmitter>();
    outfit.Run(0.5f);
    EXPECT_EQ(sound.Parameter("is_ON"), 0) << "neither its own car nor the ground counts";
    auto& wall = outfit.Add<BoxCollider>("Wall", {-0.4f, 0.5f, 2.4f});
    wall.Object().SetLayer(Layers::Object);
    outfit.Run(0.2f);
    EXPECT_EQ(sound.Parameter("is_ON"), 1);
    wall.Object().Destroy();
    outfit.Run(0.8f);
    EXPECT_EQ(sound.Parameter("is_ON"), 0);
}

TEST(Equipment, SideGunsFireOnlyAtCarsThatAreStillThereOnceTheyHaveReloaded) {
    for (const std::string_view then : {"stays", "leaves", "vanishes"}) {
        SCOPED_TRACE(then);
        Outfit outfit(EquipmentType::Ram, 9);
        const auto shotsIn = [&](float seconds) {
            Sound::TakePlayed();
            outfit.Run(seconds);
            return std::ranges::count(Sound::TakePlayed(), "event:/Weapons/Guns/gun_06");
        };
        const auto put = [&](size_t which, float aside) { outfit.Place(which, {aside, 0.1f, 6}, 0); };
        for (size_t i = 2; i < outfit.foes.size(); ++i) outfit.foes[i]->Object().Destroy();
        for (size_t i = 0; i < 2; ++i) outfit.foes[i]->Rigidbody()->SetKinematic(true);
        put(1, 30);
        EXPECT_GT(shotsIn(0.6f), 0);
        put(0, 20);
        outfit.Run(0.2f);
        put(0, 0);
        outfit.Run(0.2f);
        put(1, 0.5f); // another enemy only passes by
        outfit.Run(0.1f);
        put(1, 30);
        if (then == "leaves") put(0, 20);
        if (then == "vanishes") outfit.foes[0]->Object().SetActive(false); // back to its pool
        EXPECT_EQ(shotsIn(3) > 0, then == "stays");
    }
}

TEST(Equipment, TheDisplayedDamageIsThatOfAnAttack) {
    using Kind = EquipmentType;
    using Stat = AbstractEquipment::Stat;
    // These do damage for as long as they touch an enemy, or shoot at irregular intervals, so there is no single attack to measure.
    const std::set<std::string_view> endless = {"SAWS", "DRILLS", "FLAMETHROWERS", "DRAGON BREATH", "SIDE GUNS", "DRONE SWARM"};
    const std::map<Kind, float> distances = {{Kind::Bomb, -2.9f}, {Kind::Drone, 6}, {Kind::Gadget, 2}, {Kind::Ram, 2.4f}, {Kind::Turret, 2.6f}};
    for (const auto* row : EquipmentsManager::AllTypesAbstractEquipments()) {
        if (endless.contains(row->Name) || std::ranges::count(row->visualizedStats, Stat::Damage) == 0) continue;
        for (const int tier : {1, row->GetMaxTier()}) {
            SCOPED_TRACE(Format("{} of tier {}", row->Name, tier));
            const bool isBomb = row->equipmentType == Kind::Bomb;
            Outfit outfit(row->equipmentType, row->ID, tier);
            for (size_t i = 1; i < outfit.foes.size(); ++i) outfit.foes[i]->Object().Destroy();
            outfit.Place(0, {0, 0.1f, row->Name == "HOMING ROCKET" ? 6 : distances.at(row->equipmentType)}, 0);
            for (Body* body : {outfit.car.Rigidbody(), outfit.foes[0]->Rigidbody()}) body->SetKinematic(!isBomb);
            float damage = 0, attacks = 0;
            double last = -1;
            outfit.foes[0]->onTakeDamage().Add(outfit, [&](IActor*, Car::DamageType by, float amount) {
                if (isBomb && by != Car::DamageType::Bomb) return; // damage by flying fragments is displayed separately
                damage += amount;
                if (Time::Now() > std::exchange(last, Time::Now()) + 0.5) ++attacks;
            });
            if (isBomb) outfit.car.TryUseBomb();
            outfit.Run(15);
            const float shown = row->GetStatValueByType(tier, Stat::Damage), done = damage / (isBomb ? 1 : attacks);
            EXPECT_GT(done, shown * 0.7f);
            EXPECT_LT(done, shown * 1.3f);
        }
    }
}

TEST(Equipment, EveryGadgetHasItsEffect) {
    const auto carry = [](int id, int tier = 1) { return std::make_unique<Outfit>(EquipmentType::Gadget, id, tier); };
    const auto hurt = [](Car_Player& car, float damage) { car.TakeDamage(nullptr, Car::DamageType::Undefine, damage); };
    {
        const auto medikit = carry(1);
        hurt(medikit->car, 20);
        medikit->Run(9);
        EXPECT_EQ(medikit->car.CurrentHP(), 980);
        medikit->Run(2);
        EXPECT_EQ(medikit->car.CurrentHP(), 988);
    }
    {
        const auto pump = carry(3);
        pump->car.Turbo_CurrentPercent = 50;
        int notices = 0;
        pump->car.onCollect.Add(pump->car, [&](Contracts::CollectibleObject::Types, int) { ++notices; });
        pump->Run(6.5f);
        EXPECT_EQ(pump->car.CurrentTurbo(), 53);
        pump->car.Turbo_CurrentPercent = 100;
        pump->Run(6);
        EXPECT_EQ(notices, 2);
    }
    {
        const auto factory = carry(4);
        const int before = factory->car.CurrentBombCount();
        factory->Run(10.5f);
        EXPECT_EQ(factory->car.CurrentBombCount(), before + 1);
        const Fight::Hold pause({.stopsPlay = true});
        factory->Run(11);
        EXPECT_EQ(factory->car.CurrentBombCount(), before + 1);
    }
    {
        const auto shield = carry(5);
        hurt(shield->car, 50);
        EXPECT_EQ(shield->car.CurrentHP(), 1000);
        hurt(shield->car, 30);
        EXPECT_EQ(shield->car.CurrentHP(), 980);
        hurt(shield->car, 30);
        EXPECT_EQ(shield->car.CurrentHP(), 950);
        const auto drowned = carry(5);
        drowned->car.KillCompletely();
        drowned->Run(0.1f);
        for (const auto* mark : drowned->car.Object().Find("ShieldConnector")->GetAllInChildren<GroundMark>()) EXPECT_EQ(mark->color.a, 0);
    }
    {
        const auto booster = carry(6);
        const float before = booster->car.MaxSpeed;
        booster->Run(1);
        EXPECT_FLOAT_EQ(booster->car.MaxSpeed, before * 1.1f);
    }
    {
        const auto multiplier = carry(7);
        const auto add = [](int quantity) {
            for (const auto& [owner, handler] : Fight::handlersOnAddResource)
                if (owner) quantity = handler(ResourcesType::Alloy, quantity);
            return quantity;
        };
        auto& gadgets = *multiplier->car.System<GadgetsEquipmentSystem>();
        EXPECT_EQ(add(3), 6);
        EXPECT_EQ(gadgets.Multiply(3), 6);
        gadgets.TakeOff();
        multiplier->Run(1.5f);
        EXPECT_EQ(add(3), 3);
        EXPECT_EQ(gadgets.Multiply(3), 3);
        const auto better = carry(7, 2);
        EXPECT_EQ(add(1) + add(1), 5) << "2.5 for each";
    }
    {
        const auto wave = carry(8);
        wave->Gather({0, 0.1f, 0});
        wave->foes[0]->SetCanGo(false);
        wave->Run(0.2f);
        const Vec3 stand = wave->car.Position(), near = wave->foes[1]->Position();
        wave->Run(4.4f);
        EXPECT_GT(wave->Damage(), 10);
        EXPECT_GT(Distance(wave->foes[1]->Position(), near), 0.1f);
        EXPECT_LT(Distance(wave->car.Position(), stand), 0.05f);
        wave->Weaken();
        wave->Gather({0, 0.1f, 0});
        wave->Run(5);
        EXPECT_TRUE(std::ranges::any_of(wave->foes, [](const auto& foe) { return !foe || foe->IsDeath(); }));
        EXPECT_TRUE(wave->kills.empty()) << "kills of the shock wave aren't credited";
    }
}

TEST(Equipment, FiresAndShockWavesNameTheCarThoughTheirKillsArentCredited) {
    using Kind = EquipmentType;
    for (const auto& [kind, id] : {std::pair{Kind::Bomb, 4}, {Kind::Ram, 5}, {Kind::Gadget, 8}}) {
        SCOPED_TRACE(EnumName(kind));
        Outfit outfit(kind, id);
        std::set<Kind> own;
        Fight::onKill().Add(outfit, [&](const Fight::Kill& kill) {
            if (kill.hit.weapon.owner == &outfit.car) own.insert(kill.hit.weapon.type);
        });
        outfit.Run(0.5f);
        outfit.Gather({0, 0.1f, -1.7f});
        outfit.car.TryUseBomb();
        if (kind == Kind::Ram) outfit.Place(0, {0, 0.1f, 2.5f}, 0);
        outfit.Run(kind == Kind::Ram ? 0.2f : 3); // until something burns
        if (kind == Kind::Ram) outfit.car.System<RamsEquipmentSystem>()->Activate(false);
        outfit.Weaken();
        outfit.Run(4);
        EXPECT_EQ(own, std::set{kind});
        EXPECT_TRUE(outfit.kills.empty());
    }
}

TEST(Equipment, AMagnetAttractsLoot) {
    Play level("1_1");
    level.CountDown();
    Car_Player& car = *Level_Controller::Instance()->Player();
    car.Rigidbody()->SetKinematic(true);
    car.IsImmortal = true;
    BasePlayerModel model(std::make_shared<BaseCarData>(1, 1), Teams::Team_1);
    model.SetSlots({std::make_shared<EquipmentSlot>(0, EquipmentType::Gadget, true, EquipmentData{EquipmentType::Gadget, 2, 5})});
    const auto alloy = [] { return Level_Controller::Instance()->Tally.dictResourceTypeValue[ResourcesType::Alloy]; };
    for (const bool isPulled : {false, true}) {
        if (isPulled) car.ReInitEquipments(model);
        const int before = alloy();
        for (int i = 0; i < 4; ++i) {
            auto& resources = *Level_Controller::Instance()->Resources();
            resources.SpawnResource(car.Position() + Quat::Euler(0, float(i) * 90, 0) * Vec3{0, 0.5f, 6},
                                    ResourcesCollectibles_Controller::Type::Alloy, true);
        }
        level.Run(6);
        EXPECT_EQ(alloy() > before, isPulled);
    }
}

TEST(Equipment, TheTankAndTheLocomotiveHurtTheirPursuers) {
    for (const auto& [car, by] : {std::pair{"cars/tankominator", EquipmentType::Turret}, {"cars/locomachina", EquipmentType::Bomb}}) {
        SCOPED_TRACE(car);
        Brawl brawl;
        auto& player = brawl.Make<Car_Player>(car, {0, 0.1f, 0}, 60);
        player.SetTeam(Teams::Team_1);
        AbstractLevelController::PlayersFactory->OnCreate(player);
        player.Init();
        player.Stop();
        AbstractLevelController::AliensFactory->Init({}, &player);
        auto& foe = brawl.PutEnemy<Car_Enemy>("enemies/enemy_03_03", Quat::Euler(0, 60, 0) * Vec3{0, 0.1f, -5}, 60);
        foe.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
        foe.EatTrigger->Object().SetActive(false);
        foe.SetCanGo(by == EquipmentType::Bomb);
        std::vector<EquipmentType> kills;
        NoteKills(player, kills);
        brawl.Run(8);
        EXPECT_LT(foe.Car::CurrentHP(), foe.MaxHP());
        foe.TakeDamage(nullptr, Car::DamageType::Undefine, foe.Car::CurrentHP() - 1);
        brawl.Run(8);
        EXPECT_EQ(kills, std::vector{by});
    }
}

#include "engine/app/app.h"
#include "engine/core/text.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/pointers.h"
#include "engine/ui/world_text.h"
#include "game/contracts/fight.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/hud/hud_facade.h"
#include "game/level/arrow_to_target.h"
#include "game/level/carried_objects.h"
#include "game/level/check_points.h"
#include "game/level/collectibles.h"
#include "game/level/destructibles/cocoon.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/factories.h"
#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/level/mission_shauts.h"
#include "game/level/prizes.h"
#include "game/level/secret_place.h"
#include "game/level/spawn_points.h"
#include "game/shell/game.h"
#include "game/weapons/drones/dron.h"
#include "tests/game/level/given_mission.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <set>

using DamageType = Contracts::Car::DamageType;

namespace {
void Put(Car& car, Vec3 position) {
    car.GetTransform().SetPosition(position + Vec3{0, 0.1f, 0});
    if (Body* body = car.Rigidbody()) body->SetVelocity({});
}
/// Takes one step toward the mission's goal, moving the player's car wherever it's needed.
void Solve(Level_Controller& level) {
    Car_Player& player = *level.Player();
    player.IsImmortal = true;
    for (SceneObject* target : level.Missions->MainMission().Targets()) {
        const Vec3 position = target->GetTransform().Position();
        if (auto* car = target->Get<Car>(); car && car->IsActive()) car->TakeDamage(&player, DamageType::Eat, 5000);
        else if (auto* breakable = target->Get<ObjectOnCollision>()) breakable->OnBlast(position, player.Team());
        else if (target->Get<ObjectMoveToDestroy>()) target->GetTransform().Translate({0, 3, 0});
        else if (!target->Get<Car_Enemy>()) return Put(player, position); // distant civilian cars are inactive until the player comes near
    }
}
std::vector<std::string> CampaignLevels() {
    std::vector<std::string> names;
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels)
            if (level.type == LevelsConfig::LevelClass::Types::Level) names.push_back(Format("{}_{}", pack.Pack, level.Level));
    return names;
}

/// Number of tests that the campaign is split into, so that they can run in parallel.
constexpr size_t Shares = 8;
class EachShareOfTheCampaign : public testing::TestWithParam<size_t> {};
}

TEST_P(EachShareOfTheCampaign, CanBeWonWithAllStars) {
    const auto levels = CampaignLevels();
    for (size_t i = GetParam(); i < levels.size(); i += Shares) {
        const std::string& name = levels[i];
        SCOPED_TRACE(name);
        Play play(name);
        if (name == "0_0") { // waits for the tutorial
            play.Run(0.2f);
            for (const char* pad : {"LearnLeft", "LearnBomb", "LearnTurbo"}) play.Press(pad);
        }
        ASSERT_TRUE(play.RunUntil(Fight::IsGamePlay, 20)) << "the level starts";
        auto& level = *Level_Controller::Instance();
        EXPECT_EQ(level.Player()->damageFactor, level.LevelInfo->PlayerDamageFactor);
        for (const Car_Enemy* enemy : level.AliensFactory->GetAll()) EXPECT_EQ(enemy->endurance, level.LevelInfo->EnemiesEndurance);
        std::vector<Vec3> path;
        for (const auto* portal : Scenes::FindAll<SpawnEnemyPoint>())
            EXPECT_EQ(Navigation::FindPath(portal->GetTransform().Position(), level.Player()->Position(), path), Navigation::PathStatus::Complete)
                << portal->PointIndex;
        for (int step = 0; step < 60 * 100 && !Fight::IsOver(); ++step) {
            if (step % 20 == 0) Solve(level);
            play.Frames();
        }
        ASSERT_TRUE(Fight::IsOver());
        if (level.isTutorialLevel) continue;
        const auto saved = Progress::levels().GetCurrentLevel();
        EXPECT_EQ(saved->StarsCurrent, 3);
        EXPECT_EQ(level.Tally.allRewards.size(), 3u);
        for (const auto& next : level.LevelInfo->LevelsToOpen)
            EXPECT_FALSE(Progress::levels().GetLevel(next.Pack, next.Level)->Locked) << next.Pack << "_" << next.Level;
        EXPECT_TRUE(play.RunUntil(
            [] {
                Pointers::Press("CinematicSkip_But"); // bosses have cut scenes at the end
                return Scenes::FindFirst<HUD_Facade>()->ResultsScreen().IsShown();
            },
            6));
    }
}
INSTANTIATE_TEST_SUITE_P(, EachShareOfTheCampaign, testing::Range(size_t(0), Shares));

TEST(Campaign, TheHelicopterComesAfterAWaitAndCarriesTheCarAway) {
    Play play("3_5");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Player()->IsImmortal = true;
    const auto& heliport = *LevelFinishAfterMission::Find();
    const auto isWon = [&] {
        Put(*level.Player(), heliport.GetTransform().Position());
        return Fight::IsOver();
    };
    Fight::Hold wreck({.stopsClock = true}); // time spent as a wreck doesn't count
    play.Run(8);
    wreck.Release();
    EXPECT_FALSE(play.RunUntil(isWon, 25)) << "the helicopter hasn't arrived yet";
    EXPECT_TRUE(play.RunUntil(isWon, 5));
    EXPECT_TRUE(play.RunUntil([&] { return level.Player()->Position().y > 3; }, 5));
    EXPECT_TRUE(play.Find("Copter").Get<SoundEmitter>()->IsPlaying());
    EXPECT_TRUE(play.RunUntil([] { return Scenes::FindFirst<HUD_Facade>()->ResultsScreen().IsShown(); }, 3));
}

TEST(Campaign, ButtonsCountOnceAndNotAfterTheEnd) {
    Play play("2_8");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Player()->IsImmortal = true;
    const auto buttons = Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>();
    ASSERT_EQ(buttons.size(), 3u);
    const auto visit = [&](const Component& target) {
        Put(*level.Player(), target.GetTransform().Position());
        play.Run(0.3f);
    };
    for (int time = 0; time < 2; ++time) {
        visit(*buttons[0]);
        visit(*Scenes::FindFirst<PlayerStartPoint>());
    }
    EXPECT_EQ(level.Missions->MainMission().Counter, 1);
    level.FailLevel();
    visit(*buttons[1]);
    EXPECT_FALSE(buttons[1]->IsOn());
}

TEST(Campaign, TheKeyAlsoWorksWhenPickedUpAtThePanel) {
    Play play("1_7");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    AbstractLevelController::AliensFactory->GetEnemyWithCardKey()->TakeDamage(&player, DamageType::Bomb, 5000);
    play.Run(2); // until the key has landed
    const Vec3 panel = Scenes::FindFirst<FinishHeliportControlPanel>()->GetTransform().Position();
    Put(player, panel + Vec3{2, 0, 0});
    play.Run(0.5f);
    Mission& mission = Level_Controller::Instance()->Missions->MainMission();
    EXPECT_EQ(mission.HintIcon(), "id-card");
    Scenes::FindFirst<CardKeyObject>()->GetTransform().SetPosition(player.Position());
    EXPECT_TRUE(play.RunUntil([] { return Fight::IsFreezeTime(); }, 1)) << "the key flies to the panel";
    EXPECT_EQ(mission.HintIcon(), "front:control_panel");
    EXPECT_TRUE(play.RunUntil([&] { return mission.Counter == 1; }, 5)) << "the panel is unlocked";
    EXPECT_FALSE(mission.IsCompleted) << "the helicopter hasn't come yet";
    EXPECT_TRUE(play.RunUntil([&] { return mission.IsCompleted; }, 10));
    EXPECT_EQ(mission.Counter, 1);
}

TEST(Campaign, TheSpeechBubbleMovesAsideForTheArrowAndForACloseTarget) {
    Play play("1_3");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    const Transform& bubble = Scenes::FindFirst<MissionShauts>()->GetTransform();
    const ArrowSmoothShowHide& arrow = ArrowToTarget::Instance()->Arrow();
    for (const float distance : {15.0f, 5.0f})
        for (float yaw = 0; yaw < 360; yaw += 20) {
            const Vec3 target = player.Position() + Quat::Euler(0, yaw, 0) * Vec3{0, 0, distance};
            for (SceneObject* gate : Level_Controller::Instance()->Missions->MainMission().Targets()) gate->GetTransform().SetPosition(target);
            play.Run(distance < 15 && yaw == 0 ? 1.2f : 0.6f); // the arrow takes a while to hide
            ASSERT_EQ(arrow.CurState == ArrowSmoothShowHide::State::Hided, distance < 15);
            const Camera& camera = *Camera::Main();
            const Vec3 kept = distance < 15 ? target : arrow.GetTransform().Position();
            const Vec3 apart = (camera.WorldToScreen(bubble.Position()) - camera.WorldToScreen(kept)) / float(Renderer::Height());
            EXPECT_TRUE(std::abs(apart.x) > 0.09f || std::abs(apart.y) > 0.08f) << distance << ", " << yaw << ": " << apart.x << ", " << apart.y;
        }
}

TEST(Campaign, TheSpeechBubbleDisappearsWhenItHidesAnEnemy) {
    Play play("1_3");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    auto& enemy = *AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01, {}, {});
    const SceneObject& bubble = Scenes::FindFirst<MissionShauts>()->Object();
    const auto isShown = [&] { return bubble.Find("Bubble")->Get<Animator>()->GetBool("is_ON"); };
    const auto onScreen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point) / float(Renderer::Height()); };
    const auto stand = [&](Vec3 place) { // away from the others, which are removed
        for (Car_Enemy* other : AbstractLevelController::AliensFactory->GetAll())
            if (other != &enemy) other->KillCompletely();
        enemy.GetTransform().SetPosition(place);
        play.Frames(1);
    };
    const auto appears = [&] {
        stand(player.Position() - Vec3{0, 0, 9});
        return isShown();
    };
    ASSERT_TRUE(play.RunUntil(appears, 30));
    Vec3 hidden;
    float nearest = 1;
    for (float x = -6; x < 6; x += 0.5f)
        for (float z = -6; z < 9; z += 0.5f) {
            const Vec3 place = player.Position() + Vec3{x, 0, z}, apart = onScreen(place) - onScreen(bubble.GetTransform().Position());
            const float distance = std::hypot(apart.x, apart.y);
            if (distance < std::exchange(nearest, std::min(nearest, distance))) hidden = place;
        }
    ASSERT_LT(nearest, 0.03f);
    EXPECT_TRUE(isShown());
    stand(hidden);
    EXPECT_FALSE(isShown());
}

TEST(Campaign, BlastsDontThrowTheKeyAway) {
    Play play("1_7");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    Car_Enemy& thief = *AbstractLevelController::AliensFactory->GetEnemyWithCardKey();
    const Vec3 position = thief.Position();
    thief.TakeDamage(&player, DamageType::Bomb, 5000);
    for (int bomb = 0; bomb < 5; ++bomb) {
        Blast{position}.GoOff();
        play.Run(0.4f);
    }
    EXPECT_LT(Distance(Scenes::FindFirst<CardKeyObject>()->GetTransform().Position(), position), 10);
}

TEST(Campaign, EachRocketPartIsFoundOnceInItsLevel) {
    for (const auto& [name, id] : {std::pair{"1_7", 2}, {"2_3", 3}, {"2_8", 4}, {"2_11", 5}}) {
        SCOPED_TRACE(name);
        Play play;
        Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate = true;
        play.Open(name);
        play.CountDown();
        const auto* part = Scenes::FindFirst<RocketPartOnLevel_Part>();
        ASSERT_TRUE(part);
        Put(*Level_Controller::Instance()->Player(), part->GetTransform().Position());
        play.Run(4);
        EXPECT_TRUE(Scenes::FindObject("Crater")) << "the crater stays";
        Level_Controller::Instance()->FailLevel();
        EXPECT_TRUE(Progress::game().GetRocketPart(id)->IsFound);
        play.Open(name);
        play.Run(1);
        EXPECT_FALSE(Scenes::FindFirst<RocketPartOnLevel_Part>());
    }
}

TEST(Campaign, TheGiftBoxShownOnTheMapIsInItsLevelOnce) {
    using Box = Contracts::GiftBoxesConfig::GiftBox_Type;
    Play play;
    auto& levels = Progress::levels();
    levels.BoxOnLevel_Active = true;
    levels.BoxOnLevel_Pack = 1;
    levels.BoxOnLevel_Level = 2;
    levels.BoxOnLevel_Type = Box::Golden;
    for (const char* name : {"1_1", "1_2", "1_2"}) {
        const bool isThere = levels.BoxOnLevel_Active && name == std::string("1_2");
        play.Open(name);
        play.CountDown();
        const auto* box = Scenes::FindFirst<BoxOnLevel_Giftboxes>();
        ASSERT_EQ(box != nullptr, isThere) << name;
        if (!box) continue;
        Put(*Level_Controller::Instance()->Player(), box->GetTransform().Position());
        play.Run(0.5f);
        Level_Controller::Instance()->FailLevel();
        EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.back()->type, Box::Golden);
        EXPECT_FALSE(levels.BoxOnLevel_Active);
    }
    EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 1u);
}

TEST(Campaign, ASecretLaneStopsTheClockAndIsClosedOnceFound) {
    Play play("1_3");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    const auto visit = [&](const Component& volume) {
        Put(*level.Player(), volume.GetTransform().Position() - Vec3{0, 1, 0});
        play.Frames(3);
    };
    const auto* secret = Scenes::FindFirst<SecretPlace_Controller>();
    ASSERT_TRUE(secret);
    for (int i : {0, 1}) { // there and back
        visit(*secret->EnterTriggers.at(size_t(i)));
        EXPECT_TRUE(Fight::IsFreezeTime());
        visit(*secret->ExitTriggers.at(size_t(1 - i)));
        EXPECT_FALSE(Fight::IsFreezeTime());
    }
    level.FailLevel();
    play.Open("1_3");
    EXPECT_FALSE(Scenes::FindFirst<SecretPlace_Controller>());
    EXPECT_GT(play.Find("lock").Get<Collider>()->GetBounds().max.y, 5) << "high enough that no car gets over it";
}

TEST(Campaign, UpgradesAndEquipmentFromTheGarageApplyInLevels) {
    using Kind = EquipmentType;
    Play play;
    const auto car = Progress::cars().GetCurrentCar();
    const auto drive = [&] {
        play.Open("1_1");
        play.CountDown();
        const Car_Player& driven = *Level_Controller::Instance()->Player();
        return std::array{driven.MaxHP(), driven.EatDmgPerFrame, driven.MaxSpeed, driven.Turn_Speed};
    };
    const auto before = drive();
    EXPECT_FALSE(Scenes::FindFirst<Dron>());
    for (int step = 0; step < 20; ++step) car->Upgrade();
    Progress::Cars::FindFreeSlot(car->GetSlotsBy(Kind::Drone))->Equip(Progress::equipments().Add(Kind::Drone, 1)->progressElemID);
    const auto after = drive();
    for (size_t stat = 0; stat < before.size(); ++stat) EXPECT_GT(after[stat], before[stat]) << stat;
    EXPECT_TRUE(Scenes::FindFirst<Dron>());
}

TEST(Campaign, EnemiesArriveSoonAfterTheStart) {
    Play play("1_1");
    const auto nearest = [] {
        float distance = 1e9f;
        for (const Car_Enemy* enemy : AbstractLevelController::AliensFactory->GetAll())
            distance = std::min(distance, Distance(enemy->Position(), Level_Controller::Instance()->Player()->Position()));
        return distance;
    };
    play.CountDown();
    EXPECT_GT(nearest(), 10);
    EXPECT_TRUE(play.RunUntil([&] { return nearest() < 5; }, 3));

    const GivenMission gates(1, 3, "CheckPoint"); // in this mission, enemies guard the gates
    play.Open("1_3");
    play.CountDown();
    const Ref<Car_Enemy> guard = AbstractLevelController::AliensFactory->GetAll().back();
    const Vec3 post = guard->Position();
    play.Run(1);
    EXPECT_LT(Distance(guard->Position(), post), 0.5f);
}

TEST(Campaign, ABonusStandRefillsAfterAWhile) {
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.damageFactor = 1;
    player.TakeDamage(nullptr, DamageType::Bullet, player.MaxHP() - 1);
    player.Turbo_CurrentPercent = 5;
    player.isCanTakeDmg = false; // also keeps the car from driving
    const Vec3 start = player.Position(), position = start + Vec3{0, 0, 5};
    const std::pair<const char*, std::function<float()>> stands[] = {{"bonuses/stand_health", [&] { return player.CurrentHP(); }},
                                                                     {"bonuses/stand_turbo", [&] { return player.CurrentTurbo(); }},
                                                                     {"bonuses/stand_bombs", [&] { return float(player.CurrentBombCount()); }}};
    for (const auto& [name, owned] : stands) {
        SCOPED_TRACE(name);
        SceneObject& stand = play.MakeObject(name, position);
        for (const auto& [wait, isThere] : {std::pair{0.1f, true}, {8.0f, false}, {3.0f, true}}) {
            play.Run(wait);
            const float before = owned();
            Put(player, position);
            play.Run(0.1f);
            EXPECT_EQ(owned() > before, isThere) << wait;
            Put(player, start);
        }
        stand.Destroy();
    }
}

TEST(Campaign, BonusesAreElsewhereOnEachStart) {
    std::set<std::vector<int>> seen;
    Play play("2_1");
    for (int start = 0; start < 5; ++start, play.Open("2_1")) {
        std::vector<int> positions;
        for (const auto* bonus : Scenes::FindAll<CollectibleObject>()) positions.push_back(int(bonus->Position().x * 10));
        seen.insert(positions);
    }
    EXPECT_GT(seen.size(), 1u);
    EXPECT_LE(seen.size(), 3u) << "only variants that were balanced";
}

TEST(Campaign, KillsByTurboBiteAreAnnounced) {
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    const auto& shout = play.Find<Text>("Shout");
    const auto bite = [&] {
        auto* enemy = Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01, player.Position() + player.Forward() * 2, player.Rotation());
        enemy->TakeDamage(&player, DamageType::EatTuboBite, 1000);
    };
    bite();
    EXPECT_EQ(shout.GetText(), "TURBO BITE!");
    bite();
    play.Run(0.2f);
    EXPECT_EQ(shout.GetText(), "DOUBLE KILL!");
}

TEST(Campaign, OnlyThePlayersMultipleKillsAreAnnounced) {
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    auto& shout = play.Find<Text>("Shout");
    float doubles = 0; // counted for the weekly mission
    ServiceHooks::Get().onWeeklyAction.Add(player, [&](auto type, float count) {
        if (type == Contracts::WeeklyMissions_Manager::Type::DoubleKills) doubles += count;
    });
    const auto killTwo = [&](const std::function<void(Car_Enemy&)>& kill) {
        play.Run(4); // until the last kills are forgotten
        shout.SetText("");
        doubles = 0;
        Ref<Car_Enemy> minions[2];
        for (const float side : {-1.6f, 1.6f}) {
            const Vec3 beside = player.GetTransform().Right() * side;
            auto& minion = minions[side > 0];
            minion = Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01_minion, player.Position() + beside, Quat::Look(beside * -1));
            if (kill) kill(*minion);
        }
        EXPECT_TRUE(play.RunUntil([&] { return minions[0]->IsDeath() && minions[1]->IsDeath(); }, 2));
        play.Run(0.5f);
        EXPECT_EQ(shout.GetText() == "DOUBLE KILL!", doubles == 1);
        return doubles == 1;
    };
    const int& dead = Level_Controller::Instance()->Tally.deadEnemies;
    EXPECT_FALSE(killTwo({})) << "they blow themselves up against the car";
    EXPECT_EQ(dead, 0);
    EXPECT_TRUE(killTwo([&](Car_Enemy& enemy) { enemy.TakeDamage(&player, DamageType::Eat, 1000, {&player}); }));
    const Weapon fire = Weapon{&player, EquipmentType::Bomb}.NotForWeek();
    EXPECT_TRUE(killTwo([&](Car_Enemy& enemy) { enemy.TakeDamage(nullptr, DamageType::Flame, 1000, fire); }));
    EXPECT_EQ(dead, 4) << "the result counts what was praised";
}

TEST(Campaign, OnlyThePlayersLongShotsAreAnnounced) {
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    const auto& shout = play.Find<Text>("Shout");
    const auto killFarAway = [&](IActor* killer) {
        play.Run(3.5f); // otherwise it would be a double kill
        Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01, player.Position() + Vec3{0, 0, 15}, {})->TakeDamage(killer, DamageType::Bomb, 1000);
    };
    killFarAway(nullptr);
    EXPECT_NE(shout.GetText(), "LONG SHOT!");
    killFarAway(&player);
    EXPECT_EQ(shout.GetText(), "LONG SHOT!");
}

TEST(Campaign, TurboWidensTheViewOnlyForAWhile) {
    const Offscreen window(64, 48); // narrower than 16:9, where the camera's field of view is larger than the authored one
    Renderer::SetDrawing(false);    // until the window closes
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    const float before = Camera::Main()->FieldOfView();
    play.Run(0.2f);
    ASSERT_TRUE(player.TryUseTurbo());
    ASSERT_TRUE(play.RunUntil([&] { return Camera::Main()->FieldOfView() > before + 1; }));
    player.Turbo_CurrentPercent = 0;
    EXPECT_TRUE(play.RunUntil([&] { return Camera::Main()->FieldOfView() < before + 0.1f; }));
    play.Run(1);
    EXPECT_NEAR(Camera::Main()->FieldOfView(), before, 0.1f);
}

TEST(Campaign, EatingEnemiesRefillsTheTurbo) {
    Play play("1_2");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    const Vec3 start = player.Position();
    player.IsImmortal = true;
    player.Turbo_CurrentPercent = 0;
    for (int i = 0; i < 5; ++i) {
        Put(player, start.Flat());
        auto* enemy = Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01, player.Position() + player.Forward() * 2, player.Rotation());
        enemy->TakeDamage(&player, DamageType::Eat, 1000);
        play.Run(1);
    }
    EXPECT_GT(player.CurrentTurbo(), 40);
    EXPECT_GT(Level_Controller::Instance()->Tally.GetResource(ResourcesType::Ruby), 0);
}

TEST(Campaign, CivilianCarsEatenByInvadersBecomeInvaders) {
    Play play("1_5");
    play.CountDown();
    auto civils = AbstractLevelController::CivilFactory->GetAll();
    std::erase_if(civils, [](const Car_Civil* civil) { return !civil->IsActive(); });
    ASSERT_GE(civils.size(), 2u);
    civils[0]->TakeDamage(Level_Controller::Instance()->Player(), DamageType::Eat, 5000);
    EXPECT_FALSE(Scenes::FindFirst<Cocoon>());
    const Vec3 position = civils[1]->Position();
    auto& invader = *AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01, {}, {});
    const Ref<Car_Civil> prey = civils[1];
    for (int bite = 0; bite < 2000 && prey && !prey->IsDeath(); ++bite) invader.EatAction(*prey);
    ASSERT_TRUE(Scenes::FindFirst<Cocoon>());
    EXPECT_LT(Distance(Scenes::FindFirst<Cocoon>()->GetTransform().Position(), position), 1);
}

TEST(Campaign, StarsFadeWithTimeButNotDuringAPause) {
    Play play("1_1");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Player()->IsImmortal = true;
    const auto& phases = level.Missions->Timers();
    play.Run(float(phases[0]) / 2);
    play.Key("Escape");
    EXPECT_FALSE(Fight::IsGamePlay());
    play.Run(40);
    play.Key("Escape");
    play.Run(float(phases[0]) / 2 - 2);
    EXPECT_EQ(level.Missions->CountFadedStar(), 0);
    play.Run(4);
    EXPECT_EQ(level.Missions->CountFadedStar(), 1);
    play.Run(float(phases[1] + phases[2]));
    EXPECT_TRUE(Fight::IsOver());
    EXPECT_EQ(Progress::game().countFailLevels, 1);
}

TEST(Campaign, APauseDoesntMakeInvadersComeSooner) {
    float came[2] = {}; // when the first new invader came, in seconds of play
    for (const bool isPausing : {false, true}) {
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->IsImmortal = true;
        const int before = level.AliensFactory->Count();
        if (isPausing) {
            play.Key("Escape");
            play.Run(30);
            play.Key("Escape");
        }
        ASSERT_TRUE(play.RunUntil([&] { return level.AliensFactory->Count() > before; }, 20));
        came[isPausing] = level.Tally.seconds;
    }
    EXPECT_NEAR(came[0], came[1], 0.1f);
}

TEST(Campaign, ALevelThatStartsWithoutFocusIsPaused) {
    Play play("1_1");
    App::SetFocused(false); // the player switches to another window during the countdown
    const bool isWaiting = play.RunUntil([] { return Scenes::FindFirst<HUD_Facade>()->PausePanel().IsShowed(); }, 10);
    App::SetFocused(true);
    ASSERT_TRUE(isWaiting);
    play.Key("Escape");
    EXPECT_TRUE(Fight::IsGamePlay());
}

TEST(Campaign, ShadowsAndOutlinesFollowTheirSettings) {
    Play play("1_1");
    play.CountDown();
    play.Key("Escape");
    play.Press("ToSettings");
    const auto triangles = [&] {
        play.Run(1);
        if (const auto* camera = Camera::Main()) Renderer::Prepare(*camera);
        return Renderer::LastCounts().triangles;
    };
    const int all = triangles();
    play.Press("ShadowOn");
    const int outlined = triangles();
    play.Press("OutlineOn");
    const int plain = triangles();
    EXPECT_GT(all, outlined);
    EXPECT_GT(outlined, plain);
    play.Press("ShadowOn");
    play.Press("OutlineOn");
    EXPECT_EQ(triangles(), all);
}

TEST(Campaign, TheArrowMovesOnFromACompletedTarget) {
    for (const char* name : {"1_2", "2_4"}) { // missions: collecting rubies, destroying containers
        SCOPED_TRACE(name);
        Play play(name);
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->isCanTakeDmg = false; // also keeps the car from driving
        play.Run(0.5f);
        const Ref<const SceneObject> first = ArrowToTarget::Instance()->Target();
        ASSERT_TRUE(first);
        if (auto* container = first->Get<ObjectMoveToDestroy>()) container->Destruct();
        else Put(*level.Player(), first->GetTransform().Position());
        ASSERT_TRUE(play.RunUntil([&] { return level.Missions->MainMission().Counter == 1; }, 0.5f));
        play.Run(0.4f);
        ASSERT_TRUE(ArrowToTarget::Instance()->Target());
        EXPECT_NE(ArrowToTarget::Instance()->Target(), first.Get());
    }
}

TEST(Campaign, TheArrowKeepsItsTargetUntilAnotherIsMuchNearer) {
    Play play("1_2"); // mission: collecting rubies
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    const auto rubies = level.Missions->MainMission().Targets();
    const auto isTarget = [&](size_t number, float ahead, float behind) {
        for (SceneObject* ruby : rubies) ruby->GetTransform().SetPosition(player.Position() + Vec3{0, 1, 90});
        rubies[0]->GetTransform().SetPosition(player.Position() + player.Forward() * ahead);
        rubies[1]->GetTransform().SetPosition(player.Position() - player.Forward() * behind);
        play.Run(0.3f);
        return ArrowToTarget::Instance()->Target() == rubies[number];
    };
    EXPECT_TRUE(isTarget(0, 12, 30));
    EXPECT_TRUE(isTarget(0, 12, 10));
    EXPECT_TRUE(isTarget(1, 12, 5));
    EXPECT_TRUE(isTarget(1, 12, 14));
}

TEST(Campaign, ABubbleRemindsOfTheNextGoal) {
    Play play("3_3");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    const Transform& bubble = play.Find("Bubble").GetTransform();
    const auto& wish = play.Find<WorldText>("Wish");
    const auto isShown = [&] { return bubble.Scale().x > 0.99f; };
    EXPECT_TRUE(play.RunUntil(isShown, 6));
    EXPECT_EQ(wish.text, "tint"); // the icon for fuel
    EXPECT_TRUE(play.RunUntil([&] { return bubble.Scale().x < 0.01f; }, 6));
    Put(player, Scenes::FindFirst<Canister>()->GetTransform().Position());
    ASSERT_TRUE(play.RunUntil([&] { return bool(player.basket); }, 1));
    EXPECT_TRUE(play.RunUntil(isShown, 6)) << "the bubble appears at once for a new goal";
    EXPECT_EQ(wish.text, "life-ring"); // the icon for the friend who needs help
}

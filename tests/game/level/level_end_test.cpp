#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/device/ads.h"
#include "engine/device/stand_ins.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "game/actors/car_civil_train.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/foundation/localization.h"
#include "game/foundation/pool_v2.h"
#include "game/hud/hud_facade.h"
#include "game/level/destructibles/alien_turret.h"
#include "game/level/destructibles/cocoon.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/secret_place.h"
#include "game/level/spawn_points.h"
#include "game/level/traps/moving_traps.h"
#include "game/places/sightline.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/services/servers_configs.h"
#include "game/shell/game.h"
#include "game/ui/equipment_views.h"
#include "game/weapons/bomb.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

using DamageType = Contracts::Car::DamageType;
using Weekly = Contracts::WeeklyMissions_Manager::Type;

TEST(LevelEnd, AWreckedPlayerCanReviveOnceThenLoses) {
    Play play("1_1");
    Progress::game().ReviveCount = 2;
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    const auto running = play.Find<Text>("Clock").color;
    player.AddBomb(-9);
    player.TakeDamage(nullptr, DamageType::Bomb, 5000);
    EXPECT_TRUE(player.IsDeath());
    play.Run(0.9f);
    EXPECT_NE(play.Find<Text>("Clock").color, running) << "the stopped clock has another color";
    EXPECT_FALSE(play.Find("Wrecked").Find("Offer")->IsActive()) << "the offer waits while the wreck is shown";
    ASSERT_TRUE(play.RunUntil([] { return Scenes::FindObject("Booster") != nullptr; }, 0.5f));
    EXPECT_FALSE(Pointers::Press("Booster")) << "a press right after the crash was meant for the level";
    play.Run(0.5f);
    player.KillCompletely(); // brings the offer to revive back, as a failed ad would
    play.Press("Booster");
    EXPECT_FALSE(player.IsDeath());
    EXPECT_EQ(play.Find<Text>("Clock").color, running);
    EXPECT_EQ(Progress::game().ReviveCount, 1);
    EXPECT_FLOAT_EQ(player.Car::CurrentHP(), player.MaxHP());
    EXPECT_EQ(player.CurrentBombCount(), 10);
    player.TakeDamage(nullptr, DamageType::Bomb, 5000);
    EXPECT_FALSE(player.IsDeath()) << "no damage in the first seconds after reviving";
    play.Run(4);
    player.TakeDamage(nullptr, DamageType::Bomb, 5000);
    play.Frames();
    EXPECT_TRUE(Fight::IsOver());
}

TEST(LevelEnd, DyingTogetherWithTheWinningKillIsAWin) {
    for (const bool isWon : {false, true}) {
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        RevivesUtility::Find(level.Player()->GetGameObjectInstanceID())->ReviveCount = 0;
        level.Player()->TakeDamage(nullptr, DamageType::Bomb, 5000);
        if (isWon) level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Frames();
        EXPECT_TRUE(Fight::IsOver());
        EXPECT_EQ(level.Tally.isWon, isWon);
        EXPECT_EQ(level.Player()->IsDeath(), !isWon);
    }
}

TEST(LevelEnd, TheWinnersCarStandsOnItsWheels) {
    for (const float roll : {90, 180}) {
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        Car_Player& player = *level.Player();
        player.GetTransform().SetPose({player.Position() + Vec3{0, 1, 0}, player.Rotation() * Quat::Euler(0, 0, roll)});
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Run(2.2f); // until the result appears
        EXPECT_TRUE(Fight::IsOver());
        EXPECT_GT(player.GetTransform().Up().y, 0.95f) << roll;
        play.Run(2);
        EXPECT_GT(player.GetTransform().Up().y, 0.95f) << roll;
    }
}

TEST(LevelEnd, TheCameraShowsTheWinnerFromASideWhereNoHouseHidesThem) {
    const struct {
        Vec3 position;
        bool isBehindHouse;
    } cases[] = {{{-29, 0.1f, 20}, true}, {{-12.2f, 0.1f, -22.9f}, false}};
    for (const auto& [position, isBehindHouse] : cases) {
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->GetTransform().SetPose({position, Quat::Euler(0, 248, 0)});
        level.Player()->Rigidbody()->SetVelocity({});
        const Camera& camera = *Camera::Main();
        const float yaw = camera.GetTransform().EulerAngles().y;
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Run(4);
        EXPECT_EQ(camera.cutawayRadius, 0) << "no hole in a house is needed to see the car";
        EXPECT_EQ(std::abs(camera.GetTransform().EulerAngles().y - yaw) > 20, isBehindHouse);
        EXPECT_EQ(Atmosphere::Current().shadowStrength < 0.5f, isBehindHouse) << "only the shade of a house is brightened";
    }
}

TEST(LevelEnd, TheCameraShowsTheWinnersFace) {
    for (float yaw = 0; yaw < 360; yaw += 60) {
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        Transform& car = level.Player()->GetTransform();
        car.SetPose({{-12.2f, 0.1f, -22.9f}, Quat::Euler(0, yaw, 0)});
        level.Player()->Rigidbody()->SetVelocity({});
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Run(4);
        EXPECT_LT(Angle(car.Forward().Flat(), -Camera::Main()->GetTransform().Forward().Flat()), 110) << yaw;
    }
}

TEST(LevelEnd, TheCameraShowsTheWinnerBesideBeamsAndCliffs) {
    for (const Vec3 position : {Vec3{-26, 0.1f, 28.5f}, Vec3{0, 0.1f, 30}}) { // below a beam, and at the foot of a cliff
        Play play("2_3");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->GetTransform().SetPose({position, Quat::Euler(0, 80, 0)});
        level.Player()->Rigidbody()->SetVelocity({});
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Run(4);
        const auto isHidden = [eye = Camera::Main()->GetTransform().Position()](Vec3 point) {
            return Scenes::FindFirst<Sightline>()->IsHidden(point, eye, 0, true);
        };
        EXPECT_FALSE(isHidden(level.Player()->Position() + Vec3{0, 0.7f, 0})) << position.x;
        EXPECT_FALSE(isHidden(Camera::Main()->PointOnGround())) << position.x << ": scenery fills the middle of the screen";
    }
}

TEST(LevelEnd, TheLootOfTheLastKillGoesToTheWinnerOnce) {
    Play play("1_1");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    auto& enemy = *AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01_minion,
                                                                             player.Position() - player.Forward() * 15, player.Rotation());
    play.Frames(3);
    enemy.TakeDamage(&player, DamageType::Bullet, 5000);
    level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    play.Run(2.2f); // until the result appears
    EXPECT_EQ(level.Tally.dictResourceTypeValue[ResourcesType::Ruby], 1);
    play.Run(2);
    EXPECT_EQ(level.Tally.dictResourceTypeValue[ResourcesType::Ruby], 1);
}

TEST(LevelEnd, EnemiesStopFightingBehindTheResults) {
    Play play("1_1");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    const Car_Player& player = *level.Player();
    const auto put = [&](Pool::Enemy type, float ahead) -> Car_Enemy& {
        return *AbstractLevelController::AliensFactory->CreateEnemyByType(type, player.Position() + player.Forward() * ahead, player.Rotation());
    };
    const auto* music = put(Pool::Enemy::Car_Enemy_Boss_03, 22).Object().Find("Music")->Get<SoundEmitter>();
    put(Pool::Enemy::enemy_01_01_minion, 14);
    play.Frames(3);
    EXPECT_TRUE(music->IsPlaying());
    int blasts = 0;
    BoomsHandler::onBoom().Add(level, [&](const BoomsHandler::Data&) { ++blasts; });
    level.FailLevel();
    play.Run(12); // longer than the fuses of the minion and of the train's bombs
    EXPECT_FALSE(music->IsPlaying());
    EXPECT_EQ(blasts, 0);
}

TEST(LevelEnd, NoCarCatchesFireBehindTheResults) {
    Play play("3_2");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Player()->SetPosition(Scenes::FindFirst<Trap_Fire_Geyser>()->GetTransform().Position());
    level.FailLevel();
    play.Run(4);
    for (const auto* effect : Scenes::FindAll<GFX>()) EXPECT_FALSE(effect->Name().starts_with("burning")) << "the fire would never go out";
}

TEST(LevelEnd, TrapsAndBombsStopBehindTheResults) {
    Play play("2_7"); // a level with fire jets and magnets
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    auto& bomb = play.Make<Bomb>("bombs/Enemy_Bomb_01");
    bomb.Object().SetActive(true);
    bomb.LifeTime = 5;
    bomb.StartDelayToBoom();
    int blasts = 0;
    BoomsHandler::onBoom().Add(level, [&](const BoomsHandler::Data&) { ++blasts; });
    play.Run(1);
    level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    play.Frames();
    Sound::TakePlayed();
    play.Run(10);
    for (const auto& sound : Sound::TakePlayed()) EXPECT_FALSE(sound.starts_with("event:/Objects/Traps")) << sound;
    EXPECT_EQ(blasts, 0);
}

TEST(LevelEnd, NoEnemyArrivesBehindTheResults) {
    Play play("1_5");
    play.CountDown();
    auto& late = play.Make<Car_Enemy>("enemies/enemy_01_01");
    late.Object().SetActive(false);
    auto& portal = *Scenes::FindFirst<SpawnEnemyPoint>();
    portal.StartSpawn(late);
    play.Make<Cocoon>("Cocoon").StartTransformToEnemy(Pool::Enemy::enemy_01_01);
    const auto& enemies = *AbstractLevelController::AliensFactory;
    const int before = enemies.GetEnemyCount();
    Level_Controller::Instance()->FailLevel();
    play.Run(10);
    EXPECT_FALSE(late.Object().IsActive());
    EXPECT_FALSE(portal.StartSpawn_Animator->GetBool("is_ON"));
    EXPECT_EQ(enemies.GetEnemyCount(), before) << "no enemy hatches";
}

TEST(LevelEnd, NoEnemyArrivesAfterTheLevelWasLeft) {
    Play play("3_1");
    play.CountDown();
    play.Run(4); // the first wave
    const auto& enemies = AbstractLevelController::AliensFactory;
    const int met = enemies->GetEnemyCount();
    play.Open(Game::GetSceneName(Game::Scenes::Map));
    play.Run(40);
    EXPECT_EQ(enemies->GetEnemyCount(), met) << "the library would count these enemies";
}

TEST(LevelEnd, GatesAndSecretsDontCountBehindTheResults) {
    Play play("1_3");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    const SceneObject& gate = *level.Missions->MainMission().Targets().at(0);
    const Component& lane = *Scenes::FindFirst<SecretPlace_Controller>()->EnterTriggers.front();
    level.FailLevel();
    for (const Transform* end : {&gate.GetTransform(), &lane.GetTransform()}) {
        level.Player()->SetPosition(end->Position().Flat()); // as if the car rolled on
        play.Frames(5);
    }
    EXPECT_TRUE(gate.IsActive());
    EXPECT_FALSE(level.Tally.SecretPlaceOpen);
}

TEST(LevelEnd, ATrainIsSilentAndWithoutHealthBarsBehindTheResults) {
    Play play("2_9");
    play.CountDown();
    const auto& train = *Scenes::FindFirst<CarCivilTrain>();
    const auto countBars = [] {
        Renderer::Prepare(*Camera::Main());
        return std::ranges::count(RenderList::Get().Marks(), float(MarkShape::Bar), [](const MarkInstance& mark) { return mark.shape[0]; });
    };
    train.Wagons().front()->TakeDamage(nullptr, DamageType::Bomb, 20);
    play.Frames(3);
    EXPECT_TRUE(train.Get<SoundEmitter>()->IsPlaying());
    EXPECT_GT(countBars(), 0);
    Level_Controller::Instance()->FailLevel();
    play.Frames();
    train.Wagons().front()->TakeDamage(nullptr, DamageType::Bomb, 20); // by a bomb that was already in the air
    play.Frames();
    EXPECT_FALSE(train.Get<SoundEmitter>()->IsPlaying());
    EXPECT_EQ(countBars(), 0);
}

TEST(LevelEnd, AWreckedPlayerIsOfferedWhatTheyCanAfford) {
    const struct {
        int boosters, rubies;
        bool isVip;
        const char *pays, *other; ///< buttons that are offered
        int boostersLeft, rubiesLeft;
    } cases[] = {{1, 100, false, "Booster", "Watch", 0, 100}, {0, 100, false, "Pay", "Watch", 0, 40}, {0, 59, true, "Free", "Free", 0, 59}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.pays);
        Play play("1_1");
        Progress::levels().GetLevel(1, 2)->StarsCurrent = 2; // reviving costs 50 rubies, plus 5 for each star
        auto& game = Progress::game();
        game.ReviveCount = each.boosters;
        game.Currency = each.rubies;
        game.VIP_Active = each.isVip;
        play.CountDown();
        Car_Player& player = *Level_Controller::Instance()->Player();
        player.TakeDamage(nullptr, DamageType::Bomb, 5000);
        play.Run(1.5f);
        for (const std::string way : {"Booster", "Pay", "Watch", "Free"})
            EXPECT_EQ(play.Find("Ways").Find(way)->IsActive(), way == each.pays || way == each.other) << way;
        play.Press(each.pays);
        EXPECT_FALSE(player.IsDeath());
        EXPECT_EQ(game.ReviveCount, each.boostersLeft);
        EXPECT_EQ(game.Currency, each.rubiesLeft);
    }
}

TEST(LevelEnd, TheReturnKeySpendsABoosterOnlyIfRevivingIsntFree) {
    for (const bool isVip : {false, true}) {
        Play play("1_1");
        auto& game = Progress::game();
        game.ReviveCount = 1;
        game.VIP_Active = isVip;
        play.CountDown();
        Car_Player& player = *Level_Controller::Instance()->Player();
        player.TakeDamage(nullptr, DamageType::Bomb, 5000);
        play.Run(1.5f);
        play.Key("Return");
        play.Frames();
        EXPECT_FALSE(player.IsDeath());
        EXPECT_EQ(game.ReviveCount, isVip ? 1 : 0);
    }
}

TEST(LevelEnd, OnlyAnAdWatchedToItsEndRevivesThePlayer) {
    Play play("1_1");
    play.CountDown();
    LabCaveWrapper::Instance().InitWrapper();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.TakeDamage(nullptr, DamageType::Bomb, 5000);
    play.Run(1.5f);
    for (const bool isWatched : {false, true}) {
        StandIns::Get().adOutcome = isWatched ? AdOutcome::Watched : AdOutcome::Skipped;
        play.Press("Watch", 1);
        EXPECT_EQ(player.IsDeath(), !isWatched);
    }
}

TEST(LevelEnd, NoAdStartsOnceTheTimeToReviveIsUp) {
    Play play("1_1");
    play.CountDown();
    LabCaveWrapper::Instance().InitWrapper();
    auto& level = *Level_Controller::Instance();
    bool hasBegun = false;
    Ads::onOpened.Add(level, [&] { hasBegun = true; });
    level.Player()->TakeDamage(nullptr, DamageType::Bomb, 5000);
    ASSERT_TRUE(play.RunUntil([&] { return Fight::IsOver(); }, 12));
    Pointers::Press("Watch"); // the window is still closing
    play.Run(1);
    EXPECT_FALSE(hasBegun);
}

TEST(LevelEnd, GivingUpEndsTheLevelAtOnceAndNamesTheKiller) {
    Play play("1_1");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    ASSERT_TRUE(play.RunUntil([] { return !AbstractLevelController::AliensFactory->GetAll().empty(); }, 20));
    IActor* enemy = AbstractLevelController::AliensFactory->GetAll().front();
    level.AddMissionCounter(Level_Controller::MissionType::EnemyKilled, 2);
    level.Player()->TakeDamage(enemy, DamageType::Eat, 5000);
    play.Run(1.5f);
    play.Press("GiveUp");
    EXPECT_TRUE(Fight::IsOver());
    play.Run(1.5f);
    EXPECT_EQ(play.Find("Reached").Find("Count")->Get<Text>()->GetText().substr(0, 24), "<color=#FFD21F>2</color>");
    EXPECT_NE(play.Find("Culprit").Find("Name")->Get<Text>()->GetText(), "");
    play.Press("Again");
}

TEST(LevelEnd, TheResultsNameWaterOrATrapAsTheKiller) {
    enum Where { Water, Mud, OutOfTheWorld };
    for (const Where where : {Water, Mud, OutOfTheWorld}) {
        SCOPED_TRACE(where);
        Play play("2_2");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        if (where == Mud) level.Player()->TakeDamage(nullptr, DamageType::Water, 5000);
        else level.Player()->SetPosition(where == Water ? Vec3{1.6f, 0.1f, 16} : Vec3{0, -200, 0});
        play.Run(1.5f);
        EXPECT_TRUE(level.Tally.isPlayerWasDamaged);
        play.Press("GiveUp");
        play.Run(1.5f);
        EXPECT_EQ(play.Find("Culprit").Find("Name")->Get<Text>()->GetText(), where == Water ? "DEEP WATER" : "TRAP");
    }
}

TEST(LevelEnd, TheResultsNameTheEnemyThatShotOrBurnedThePlayer) {
    for (const bool isShot : {true, false}) {
        Play play("2_7");
        play.CountDown();
        Car_Player& player = *Level_Controller::Instance()->Player();
        auto& factory = *AbstractLevelController::AliensFactory;
        factory.OffAllEnemy();
        factory.StopALLgeneration = true;
        player.damageFactor = 1000;
        const Vec3 tower = Scenes::FindFirst<AlienTurret>()->Position(), far = player.Position();
        const auto* ash = isShot ? nullptr : factory.CreateEnemyByType(Pool::Enemy::Car_Enemy_Ash, far, {});
        ASSERT_TRUE(play.RunUntil([&] {
            if (isShot) player.SetPosition(tower + Vec3{4, 0.2f, 4});
            else player.SetPosition(ash->Position() + ash->Forward() * 2.5f);
            return player.IsDeath();
        })) << isShot;
        play.Run(1.5f);
        play.Press("GiveUp");
        play.Run(1.5f);
        EXPECT_EQ(play.Find("Culprit").Find("Name")->Get<Text>()->GetText(), Localizator::ByKey(isShot ? "ALIEN GUN" : "ENEMY_Car_Enemy_Ash"));
    }
}

TEST(LevelEnd, ResultsDontSaveTheGameInEveryFrame) {
    Play play("1_1");
    play.CountDown();
    Level_Controller::Instance()->FailLevel();
    play.Frames(2);
    Progress::game().Alloy = 54321; // the next save would contain it
    play.Frames(10);
    EXPECT_EQ(Preferences::GetText("Progress+Game+p_game").find("54321"), std::string::npos);
    Progress::Save();
    EXPECT_NE(Preferences::GetText("Progress+Game+p_game").find("54321"), std::string::npos);
}

TEST(LevelEnd, TheWinnersCarIsAliveAndInView) {
    for (const bool isWrecked : {false, true}) {
        SCOPED_TRACE(isWrecked);
        Play play("2_2");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        if (isWrecked) level.Player()->TakeDamage(nullptr, DamageType::Bomb, 5000);
        play.Run(0.5f);
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000); // as if won by a bomb that the player left behind
        level.Player()->SetPosition({1.6f, 0.1f, 16});                            // then the car rolls into the water
        play.Run(3);
        EXPECT_TRUE(Fight::IsOver());
        EXPECT_FALSE(level.Player()->IsDeath());
        const Vec3 seen = Camera::Main()->WorldToScreen(level.Player()->Position());
        EXPECT_NEAR(Canvas::FromPixels({seen.x, seen.y}).x, play.Find<Widget>("WonStars").Center().x, 100) << "below the stars";
    }
}

TEST(LevelEnd, ALevelEndsOnlyOnce) {
    Play play("1_3"); // a level with gates
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    int ends = 0;
    level.onEndGame.AddForever([&] { ++ends; });
    level.FailLevel();
    const int stars = Progress::levels().GetCurrentLevel()->StarsCurrent;
    level.Missions->AddMissionCounter(Missions_Level::Type::CheckPoint, 100); // as if the car rolled through the last gate
    level.FailLevel();
    play.Run(1);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(Progress::levels().GetCurrentLevel()->StarsCurrent, stars);
    EXPECT_EQ(Progress::game().countFailLevels, 1);
}

TEST(LevelEnd, AWinIsPaidOnceAndAtOnceHoweverTheLevelIsLeft) {
    enum class Leave { Killed, Quit, Map, Again };
    const auto win = [](Play& play) {
        play.CountDown();
        play.Run(1.5f);
        auto& level = *Level_Controller::Instance();
        level.AddResource(ResourcesType::Alloy, 7);
        ++level.Tally.GoldKey;
        ++level.Tally.SilverKey;
        level.Tally.giftBoxesRewards.push_back(Contracts::GiftBoxesConfig::GiftBox_Type::Silver);
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    };
    using Balance = std::array<int, 5>; // rubies, alloy, golden keys, silver keys, boxes
    const auto balance = [] {
        const auto& game = Progress::game();
        return Balance{game.Currency, game.Alloy, game.GoldenKeys, game.SilverKeys, int(Progress::identifiedGiftBoxesManager().giftBoxes.size())};
    };
    std::optional<Balance> paid; // in the first case; all others have to match
    for (const auto leave : {Leave::Killed, Leave::Quit, Leave::Map, Leave::Again})
        for (const int frames : {1, 30, 100, 400}) {
            SCOPED_TRACE(Format("{} after {} frames", int(leave), frames));
            Play play("1_1");
            const Balance before = balance();
            win(play);
            Workers::Finish(); // the previous save has to be finished first
            play.Frames(frames);
            if (leave == Leave::Quit) Progress::Save(), Preferences::Flush();
            if (leave == Leave::Map) play.Open(Game::GetSceneName(Game::Scenes::Map));
            if (leave == Leave::Again) play.Open("1_1");
            Workers::Finish(); // the disk may be slower than virtual time
            play.Frames();
            Frame::Reset();
            Preferences::Reload(); // reads what is on the disk
            EXPECT_EQ(Progress::levels().GetLevel(1, 1)->StarsCurrent, 3);
            EXPECT_GT(Progress::levels().GetLevel(1, 1)->SecondsInWhichLevelCompleted, 0);
            if (!paid) paid = balance();
            EXPECT_EQ(balance(), *paid);
            for (size_t i = 0; i < before.size(); ++i) EXPECT_GT(balance()[i], before[i]) << i;
        }
}

TEST(LevelEnd, WinningAgainPaysLessAndKeepsTheBetterTime) {
    Play play("1_1");
    int paid[2] = {};
    for (const int time : {0, 1}) {
        if (time == 1) play.Open("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->isCanTakeDmg = false; // also keeps the car from driving
        play.Run(time == 0 ? 2.5f : 6);
        const int before = Progress::game().Currency;
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Frames();
        paid[time] = Progress::game().Currency - before;
        EXPECT_EQ(level.Tally.IsNewRecord, time == 0);
        EXPECT_EQ(Progress::levels().GetLevel(1, 1)->SecondsInWhichLevelCompleted, 2);
        const int alloy = Progress::game().Alloy;
        level.AddResource(ResourcesType::Alloy, 3);
        play.Run(3); // until the slow motion is over
        EXPECT_GE(Progress::game().Alloy, alloy + 3) << "pickups collected after the end are paid";
        play.Run(4);
        EXPECT_TRUE(play.Find<Animator>("Won3").GetBool("is_ON"));
        EXPECT_EQ(Scenes::FindObject("Record") != nullptr, time == 0);
    }
    EXPECT_GT(paid[1], 0);
    EXPECT_GT(paid[0], 2 * paid[1]);
}

TEST(LevelEnd, TheTutorialPaysNothing) {
    Play play("0_0");
    play.Run(0.2f);
    auto& level = *Level_Controller::Instance();
    level.AddResource(ResourcesType::Alloy, 7);
    level.OnWinLevel();
    play.Run(1);
    EXPECT_EQ(Progress::game().Alloy, 0);
    EXPECT_EQ(Progress::game().AllStars(), 0);
    EXPECT_TRUE(Progress::game().Tutorial_StartLevel_Compleate);
}

TEST(LevelEnd, ALostLevelPaysAFractionOfItsStage) {
    std::set<int> paid, expected;
    for (const auto& stage : LevelsConfig::Instance().GetLevelInfo(1, 1)->Stages)
        for (const auto& reward : stage.Missions.front().unUniqueWinRewards.Items())
            if (reward.Current.Is<ResourcesType>() && reward.Current.As<ResourcesType>() == ResourcesType::Ruby)
                expected.insert(reward.value.quantity * LevelsConfig::Instance().LooseGame_RewardPercent / 100);
    Play play("1_1");
    for (int i = 0; i < 12; ++i) {
        play.CountDown();
        const int before = Progress::game().Currency;
        Level_Controller::Instance()->FailLevel();
        paid.insert(Progress::game().Currency - before);
        play.Open("1_1");
    }
    EXPECT_EQ(paid, expected);
}

TEST(LevelEnd, AMultiplierTakenWhileStarsAreCountedShowsWhatIsPaid) {
    Play play("1_3");
    Progress::game().Results_MultiplierStandartShows = GameConstants::Instance().Results_MultiplierCountToX5 - 1;
    Progress::game().VIP_Active = true;
    play.CountDown();
    const int before = Progress::game().Currency;
    auto& level = *Level_Controller::Instance();
    level.AddResource(ResourcesType::Ruby, 10);
    level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    ASSERT_TRUE(play.RunUntil([&] { return Scenes::FindFirst<HUD_Facade>()->ResultsScreen().IsShown(); }, 5));
    play.Run(1.5f);
    Scenes::FindFirst<HUD_Facade>()->ResultsScreen().OnClickTakeByVIP();
    play.Run(5);
    std::vector<std::string> amounts;
    for (const auto* text : Scenes::FindFirst<HUD_SetResources_Result>()->Object().GetAllInChildren<Text>())
        if (text->Object().IsActive()) amounts.push_back(text->GetText());
    ASSERT_FALSE(amounts.empty());
    EXPECT_EQ(amounts.front(), std::to_string(Progress::game().Currency - before));
}

TEST(LevelEnd, AMultiplierIsPaidOnceForAWatchedAd) {
    Play play("1_3");
    play.CountDown();
    LabCaveWrapper::Instance().InitWrapper();
    Progress::game().Results_MultiplierStandartShows = GameConstants::Instance().Results_MultiplierCountToX5 - 1;
    auto& level = *Level_Controller::Instance();
    level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    play.Run(8);
    const int before = Progress::game().Currency;
    for (const bool isWatched : {false, true}) {
        StandIns::Get().adOutcome = isWatched ? AdOutcome::Watched : AdOutcome::Skipped;
        play.Press("WatchMore", 1);
        EXPECT_EQ(Progress::game().Currency > before, isWatched);
    }
    EXPECT_FALSE(Pointers::Press("WatchMore"));
}

TEST(LevelEnd, HowALevelWasWonCountsForWeeklyMissions) {
    for (const bool isCareful : {true, false}) {
        SCOPED_TRACE(isCareful);
        std::map<Weekly, float> reported;
        Play play("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        Car_Player& player = *level.Player();
        ServiceHooks::Get().onWeeklyAction.Add(player, [&](Weekly type, float value) { reported[type] += value; });
        player.TakeDamage(nullptr, DamageType::Bullet, 0); // a hit that a shield has absorbed
        if (!isCareful) {
            for (const auto type : {DamageType::Bomb, DamageType::Eat})
                level.AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01, {}, {})->TakeDamage(&player, type, 5000);
            player.TakeDamage(nullptr, DamageType::Bullet, 1);
            EXPECT_TRUE(player.TryUseBomb());
            player.CollectObject(Contracts::CollectibleObject::Types::Turbo, 1);
            level.Missions->AdvanceClock(float(level.Missions->Timers()[0]));
        }
        level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
        play.Frames();
        for (const auto type : {Weekly::NoKillLevel, Weekly::NoDamageLevel, Weekly::DontUseBomb})
            EXPECT_EQ(reported[type], isCareful) << EnumName(type);
        for (const auto type : {Weekly::BombKills, Weekly::EatsKills, Weekly::DoubleKills, Weekly::BoostersCollect})
            EXPECT_EQ(reported[type], !isCareful) << EnumName(type);
        EXPECT_EQ(reported[Weekly::KillEnemies], isCareful ? 0 : 2);
        EXPECT_EQ(Progress::game().EnemiesKilled, isCareful ? 0 : 2);
        EXPECT_EQ(reported[Weekly::WinStages], 1);
        EXPECT_EQ(reported[Weekly::StarsCollect], isCareful ? 3 : 2) << "one star has faded";
        EXPECT_EQ(reported[Weekly::FinishLevelOnTime], level.Tally.seconds);
    }
}

TEST(LevelEnd, KillsByAnyWeaponCountOnceForWeeklyMissions) {
    using Item = EquipmentType;
    Play play("1_1");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    std::map<Weekly, float> reported;
    ServiceHooks::Get().onWeeklyAction.Add(player, [&](Weekly type, float value) { reported[type] += value; });
    const struct {
        Item weapon;
        bool isAttacker; ///< whether the hit names the car as its attacker
        DamageType type;
        int car, nest; ///< kills counted for a car and for a nest
    } cases[] = {{Item::Ram, false, DamageType::Ram, 1, 1},      {Item::Drone, false, DamageType::Collision, 1, 1},
                 {Item::Turret, true, DamageType::Bullet, 1, 1}, {Item::Bomb, true, DamageType::Bomb, 1, 0},
                 {Item::None, true, DamageType::Eat, 1, 0},      {Item::None, false, DamageType::Flame, 0, 0}};
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.weapon));
        const auto kill = [&](IActor& victim) {
            reported.clear();
            victim.TakeDamage(each.isAttacker ? &player : nullptr, each.type, 5000, {each.weapon == Item::None ? nullptr : &player, each.weapon});
            EXPECT_TRUE(victim.IsDeath());
            return int(reported[Weekly::KillEnemies]);
        };
        EXPECT_EQ(kill(*Level_Controller::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01, {}, {})), each.car);
        EXPECT_EQ(kill(play.Make<AlienTurret>("things/alien_turret", {0, 0, 50})), each.nest);
    }
}

TEST(LevelEnd, TheWinningKillIsCounted) {
    for (const char* mission : {"EnemyKilled", "CivilKilled"}) {
        SCOPED_TRACE(mission);
        Play play;
        auto& wanted = LevelsConfig::Instance().GetLevelInfo(1, 1)->LevelMission;
        wanted.MissionType = ParseEnum<Mission::Type>(mission).value();
        wanted.TargetCount = 2;
        play.Open("1_1");
        play.CountDown();
        auto& level = *Level_Controller::Instance();
        Car_Player& player = *level.Player();
        const bool isCivil = wanted.MissionType == Mission::Type::CivilKilled;
        const int saved = isCivil ? Progress::game().CivilsKilled : Progress::game().EnemiesKilled;
        std::vector<int> reported; // kills reported to achievements and weekly missions
        const Subscription listening =
            LevelTally::onEnd().AddForever([&](const LevelTally& tally) { reported.push_back(tally.KilledEnemies() + tally.killedCivils); });
        for (int i = 0; i < 2; ++i) {
            EXPECT_FALSE(Fight::IsOver());
            Car* victim = isCivil ? static_cast<Car*>(level.CivilFactory->GetAll().at(0))
                                  : level.AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_02_01, {0, 0, 20}, {});
            victim->TakeDamage(&player, DamageType::Eat, 5000);
            if (i == 1) player.TakeDamage(nullptr, DamageType::Bomb, 5000); // the player's own bomb, at the same moment
            play.Frames();
        }
        Subscription(listening).End();
        EXPECT_EQ(reported, std::vector{2});
        EXPECT_EQ((isCivil ? Progress::game().CivilsKilled : Progress::game().EnemiesKilled) - saved, 2);
        EXPECT_TRUE(Fight::IsOver() && level.Tally.isWon);
        EXPECT_FALSE(player.IsDeath());
        Configs::Reload();
    }
}

TEST(LevelEnd, FoundItemsAndCardsAreOwnedAndShown) {
    Play play("1_1");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Tally.rewardEquipment.push_back({1, 3, 1, EquipmentType::Bomb});
    level.Tally.rewardCards.push_back({4, 1});
    level.FailLevel();
    EXPECT_EQ(Progress::equipments().GetElemsBy(EquipmentType::Bomb, 1, 3).size(), 1u);
    EXPECT_EQ(Progress::cars().ReturnCar(1)->UpgradeCards_Count, 4);
    play.Run(5);
    std::vector<std::string> pictures;
    for (const auto* tile : Scenes::FindFirst<HUD_SetResources_Result>()->Object().GetAllInChildren<RewardTile>())
        if (tile->Object().IsActive()) pictures.push_back(tile->Object().Find("Picture")->Get<Image>()->picture);
    EXPECT_EQ(pictures, (std::vector<std::string>{"icon:diamond", "model:cherry_bomb", "model:gator"}));
}

TEST(LevelEnd, TheThirdDefeatOffersAnItemToTry) {
    using Sku = Contracts::Purchaser_v2::Type;
    for (const bool isOwned : {false, true}) {
        Play play("1_3");
        play.CountDown();
        ServerConfigManager::UseLocalSpecOffersEventsConfig();
        Progress::game().countFailLevels = 2;
        if (isOwned) Progress::equipments().Add(EquipmentType::Bomb, 7);
        std::vector<Sku> offered;
        const Subscription listening = ServiceHooks::Get().onTrialOffer.AddForever([&](Sku type) { offered.push_back(type); });
        Level_Controller::Instance()->FailLevel();
        play.Run(3);
        EXPECT_TRUE(offered.empty());
        play.Run(1);
        EXPECT_EQ(offered, isOwned ? std::vector<Sku>{} : std::vector{Sku::Bomb_Blackhole});
        Subscription(listening).End();
    }
}

TEST(LevelEnd, TheTwentiethLevelWithACarOffersItsCards) {
    Play play("1_3");
    play.CountDown();
    for (const auto& level : Progress::levels().LevelsEnurable()) level->StarsCurrent = 3; // offers appear only for experienced players
    const auto car = Progress::cars().GetCurrentCar();
    car->countPlayLevels = 19;
    Level_Controller::Instance()->FailLevel();
    const auto* offer = PremiumShopConfig::Instance().GetSpecOfferByReward_CardCarID(car->ID);
    ASSERT_TRUE(offer);
    EXPECT_TRUE(Progress::premShop().IsContainsItemVisual_SpecOffersByType(offer->TypeSku));
}

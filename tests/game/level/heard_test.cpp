#include "engine/core/files.h"
#include "engine/core/workers.h"
#include "engine/input/input.h"
#include "engine/sound/mixer.h"
#include "engine/store/json_document.h"
#include "game/actors/car_triggers.h"
#include "game/data/config/musics.h"
#include "game/data/progress/profile.h"
#include "game/foundation/sound_events.h"
#include "game/hud/hud_widgets.h"
#include "game/level/breakable_prop.h"
#include "game/level/collectibles.h"
#include "game/level/level_controller.h"
#include "tests/game/actors/brawl.h"
#include "tests/game/level/given_mission.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

TEST(Heard, EventsOfALevelHaveTheirSounds) {
    Play play;
    const GivenMission gates(1, 3, "CheckPoint"); // with this mission, no enemies come to the start
    play.Open("1_3");
    std::set<std::string> heard;
    const auto listen = [&](float seconds) {
        heard.clear();
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            play.Frames();
            heard.merge([] {
                const auto played = Sound::TakePlayed();
                return std::set<std::string>(played.begin(), played.end());
            }());
        }
    };
    const auto expect = [&](std::initializer_list<const char*> sounds) {
        for (const char* sound : sounds) EXPECT_TRUE(heard.contains(std::string("event:/") + sound)) << sound;
    };
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Car_Player& car = *level.Player();
    const Pose start = car.GetTransform().GetPose();
    listen(0.1f);
    expect({"UI/count_down", "UI/count_go", "Actors/Player/beetle/startup", "Actors/Player/beetle/engine~"});

    car.Turbo_CurrentPercent = 10;
    Input::PressKey("X");
    listen(1);
    expect({"Actors/Player/Mechanics/turbo_start", "Actors/Player/Mechanics/jaws_open", "Actors/Player/Mechanics/turbo~",
            "Actors/Player/Mechanics/turbo_empty"});
    Input::ReleaseKey("X");
    car.GetTransform().SetPose(start); // back where the jaws have nothing to bite
    car.Rigidbody()->SetVelocity({});
    listen(3);

    car.isCanTakeDmg = false; // also keeps the car from driving
    Car_Enemy* enemy =
        AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_01_01, car.Position() + car.Forward() * 2.2f, car.Rotation());
    ASSERT_TRUE(enemy);
    listen(1);
    expect({"Actors/Player/Mechanics/bite", "Actors/Player/Mechanics/chew", "Objects/ActorHits/player_hit_01"});
    while (!enemy->IsDeath()) car.EatAction(*enemy);
    listen(0.5f);
    expect({"Actors/Player/Mechanics/gulp"});
    car.isCanTakeDmg = true;

    play.Make<CollectibleObject>("bonuses/health", car.Position());
    listen(0.2f);
    expect({"UI/Pickups/health"});
    car.damageFactor = 1;
    car.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, car.CurrentHP() * 0.75f);
    listen(0.1f);
    expect({"Actors/Player/Mechanics/hurt"});

    const auto& engine = play.Find<SoundEmitter>("Engine");
    EXPECT_TRUE(engine.IsPlaying());
    level.OnWinLevel();
    listen(9);
    expect({"Actors/Player/beetle/win", "UI/win", "UI/count_tick", "UI/count_end"});
    EXPECT_FALSE(engine.IsPlaying());
    EXPECT_FALSE(play.Find<SoundEmitter>("LevelMusic").IsPlaying());
    EXPECT_TRUE(play.Find<SoundEmitter>("Result").IsPlaying()) << "the results have their own music";
}

namespace {
auto Count(std::string_view sound) { return std::ranges::count(Sound::TakePlayed(), sound); }
}

TEST(Heard, ChewingABossDoesntRepeatItsSoundTooOften) {
    const auto chew = [](float hp) {
        Brawl brawl;
        Car_Player& car = brawl.PutPlayer({});
        auto& victim = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Acid", {0, 0, 30});
        victim.HP_StartPoints = hp;
        victim.Init();
        Sound::TakePlayed();
        for (int frame = 0; frame < 150; ++frame) {
            car.EatAnimator->SetBool("is_ATTACK", true);
            car.EatAction(victim);
            brawl.Frames();
        }
        EXPECT_FALSE(victim.IsDeath());
        return Count("event:/Actors/Player/Mechanics/chew");
    };
    EXPECT_GE(chew(200), 7) << "one sound each time the jaws close";
    EXPECT_LE(chew(5000), 3);
}

TEST(Heard, AWreckedCarStopsChewing) {
    Brawl brawl;
    Car_Player& car = brawl.PutPlayer({});
    car.EatTrigger->SetAnim(true); // the jaws keep biting for a second
    brawl.Run(0.1f);
    EXPECT_EQ(Count("event:/Actors/Player/Mechanics/bite"), 1);
    car.KillCompletely();
    brawl.Run(0.9f);
    EXPECT_EQ(Count("event:/Actors/Player/Mechanics/chew"), 0);
}

TEST(Heard, EnemiesFromBehindGrowl) {
    Brawl brawl;
    Car_Player& car = brawl.PutPlayer({});
    brawl.Run(3);
    const auto growls = [&](float z) {
        auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Acid", {0, 0, z});
        Sound::TakePlayed();
        brawl.Run(0.3f);
        enemy.Object().Destroy();
        brawl.Frames();
        return Count("event:/Actors/Enemies/growl");
    };
    EXPECT_EQ(growls(4), 0) << "this enemy is in view";
    EXPECT_EQ(growls(-4), 1);
    EXPECT_EQ(growls(-4), 0) << "too soon after the first growl";
    brawl.Run(2);
    EXPECT_EQ(growls(-4), 1);
    EXPECT_TRUE(car.IsDrivenByPlayer());
}

TEST(Heard, AHunterSnarlsOnlyWhenItBites) {
    Brawl brawl;
    Car_Player& car = brawl.PutPlayer({});
    const auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {0, 0, 15}, 180);
    Sound::TakePlayed();
    const auto isNear = [&] { return Distance(enemy.Position(), car.Position()) < 3; };
    ASSERT_TRUE(brawl.RunUntil(isNear));
    EXPECT_EQ(Count("event:/Actors/Enemies/crab/attack"), 0);
    brawl.Run(1);
    EXPECT_EQ(Count("event:/Actors/Enemies/crab/attack"), 1);
}

TEST(Heard, MusicIsRenderedDuringTheLoadingScreen) {
    Play play;
    Mixer& mixer = Mixer::Get();
    ASSERT_TRUE(mixer.Start(true));
    const auto isRequested = [&](const auto& piece) { return mixer.Bank().Find(piece.refSound)->isRequested; };
    EXPECT_EQ(std::ranges::count_if(MusicsConfig::Instance().Datas(), isRequested), 0);
    Game::LoadLevel(1, 3, Game::Scenes::Level);
    EXPECT_EQ(std::ranges::count_if(MusicsConfig::Instance().Datas(), isRequested), 1);
    mixer.Stop();
}

TEST(Heard, MutedMusicIsSilentFromTheFirstFrame) {
    Play play;
    Progress::settings().musicVolume = 0;
    play.Open("PreSplash");
    play.Frames(2);
    EXPECT_EQ(Sound::BusVolume("bus:/Music"), 0);
    EXPECT_EQ(Sound::BusVolume("bus:/UI"), 1);
    Progress::settings().musicVolume = 1;
    Game::OnMusic();
}

TEST(Heard, TheAlarmSoundsOnlyForTheLastStar) {
    Play play("1_3");
    play.CountDown();
    auto& clock = *Scenes::FindFirst<HUD_ProgressBarForLevels>();
    const auto& ending = play.Find<SoundEmitter>("Ending");
    clock.UpdateVisual(11, 60, 0);
    EXPECT_FALSE(ending.IsPlaying());
    clock.UpdateVisual(9, 60, 0);
    EXPECT_TRUE(ending.IsPlaying());
    EXPECT_EQ(ending.Event(), "event:/UI/time_tick");
    clock.UpdateVisual(9, 60, 2);
    EXPECT_TRUE(ending.IsPlaying());
    EXPECT_EQ(ending.Event(), "event:/UI/time_low");
}

TEST(Heard, AWreckStopsTheClockWithoutTheChimeOfASecret) {
    Play play("1_3");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    Sound::TakePlayed();
    player.TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 5000);
    play.Run(0.5f);
    EXPECT_TRUE(Fight::IsFreezeTime());
    EXPECT_EQ(Count("event:/UI/time_freeze"), 0);
    player.Revive();
    play.Run(0.5f);
    const Fight::Hold secret({.stopsClock = true});
    play.Run(0.5f);
    EXPECT_EQ(Count("event:/UI/time_freeze"), 1);
}

/// The announcement would disappear with the level's HUD in the same frame.
TEST(Heard, TheWinningKillIsNotAnnounced) {
    const GivenMission kills(1, 1, "EnemyKilled");
    for (const float target : {2.0f, 1.0f}) {
        LevelsConfig::Instance().GetLevelInfo(1, 1)->LevelMission.TargetCount = target;
        Play play("1_1");
        play.CountDown();
        Car_Player& player = *Level_Controller::Instance()->Player();
        Sound::TakePlayed();
        Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01, player.Position() + player.Forward() * 2, player.Rotation())
            ->TakeDamage(&player, Contracts::Car::DamageType::EatTuboBite, 1000);
        play.Frames();
        EXPECT_EQ(Fight::IsOver(), target == 1);
        EXPECT_EQ(Count("event:/UI/shout_bite"), target == 1 ? 0 : 1);
    }
}

TEST(Heard, AMinionStopsTickingAfterItsExplosion) {
    Brawl brawl;
    brawl.PutPlayer({0, 0, 100});
    auto& minion = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01_minion", {0, 0, 0});
    minion.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    const auto& ticking = brawl.Find<SoundEmitter>("studioEventEmitter_TimerToBoom");
    brawl.Run(6.5f);
    EXPECT_TRUE(ticking.IsPlaying());
    brawl.Run(1);
    EXPECT_FALSE(minion.IsDeath());
    EXPECT_FALSE(ticking.IsPlaying());
}

TEST(Heard, BonusStandsDontRefillAfterTheWin) {
    Play play("1_5");
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    const auto stands = Scenes::FindAll<CollectibleObject_Place>();
    const auto stand = std::ranges::find_if(stands, [](const auto* each) {
        const auto* bonus = each->template GetInChildren<CollectibleObject>();
        return bonus && bonus->TypeObj == CollectibleObject::Types::Turbo;
    });
    ASSERT_NE(stand, stands.end());
    player.SetPosition((*stand)->GetTransform().Position());
    player.Rigidbody()->SetKinematic(true);
    const auto isThere = [&] { return (*stand)->Bonus->ActiveSelf(); };
    const auto isTaken = [&] { return !isThere(); };
    const float soon = (*stand)->TimeToNext + 1;
    ASSERT_TRUE(play.RunUntil(isTaken, soon));
    ASSERT_TRUE(play.RunUntil(isThere, soon));
    ASSERT_TRUE(play.RunUntil(isTaken, soon));
    EXPECT_FALSE((*stand)->SpriteProgress->points.empty());
    Level_Controller::Instance()->OnWinLevel();
    EXPECT_FALSE(play.RunUntil(isThere, soon));
    EXPECT_TRUE((*stand)->SpriteProgress->points.empty()); // nothing counts down any more
    EXPECT_FALSE((*stand)->Ring->Object().IsActive());
}

TEST(Heard, TheTutorialHasTheSoundsOfWhatItShows) {
    Play play("0_0");
    play.Run(4);
    std::set<std::string> heard;
    for (const char* key : {"Left", "Space", "X"}) { // each leads to the next page of the tutorial
        play.Run(3);
        const auto played = Sound::TakePlayed();
        heard.insert(played.begin(), played.end());
        play.Key(key, 0.8f);
    }
    for (const char* sound : {"Objects/ActorHits/player_hit_01", "Actors/Player/Mechanics/bomb_deploy_01", "Explosions/explosion_brizant_medium",
                              "Actors/Player/Mechanics/turbo~", "Actors/Player/Mechanics/turbo_bite", "Actors/Player/Mechanics/gulp"})
        EXPECT_TRUE(heard.contains(std::string("event:/") + sound)) << sound;
}

TEST(Heard, WinningTheTutorialHasTheUsualSounds) {
    Play play("0_0");
    play.Run(0.2f);
    Level_Controller::Instance()->OnWinLevel();
    Sound::TakePlayed();
    play.Run(3);
    const auto heard = Sound::TakePlayed();
    for (const char* sound : {"event:/UI/win", "event:/Music/results~"}) EXPECT_EQ(std::ranges::count(heard, sound), 1) << sound;
}

TEST(Heard, NoCarStartsInATrap) {
    for (const char* level : {"1_6", "1_8"}) { // levels where bystanders may stand next to traps
        SCOPED_TRACE(level);
        Play play(level);
        for (int start = 0; start < 5; ++start, play.Open(level)) { // each start places the traps elsewhere
            Sound::TakePlayed();
            play.Run(0.5f);
            for (const auto& sound : Sound::TakePlayed())
                EXPECT_FALSE(sound.starts_with("event:/Objects/Traps/") || sound.starts_with("event:/Explosions/")) << sound;
        }
    }
}

TEST(Heard, NothingIsPickedUpOrTriggeredBeforeTheStart) {
    for (const auto& [level, sound] : {std::pair("1_2", "event:/UI/Pickups/turbo"),              // start and first turbo spot coincide
                                       std::pair("2_10", "event:/Objects/Traps/springboard")}) { // a guard starts on a springboard
        Play play(level);
        play.Run(0.5f);
        EXPECT_EQ(Count(sound), 0) << level;
    }
}

/// Nothing sets the parameters of a boss's warning sound, and some sounds are silent without them.
TEST(Heard, EveryBossHasAnAudibleWarning) {
    Play play;
    play.Find("Light").SetActive(false);
    Mixer& mixer = Mixer::Get();
    ASSERT_TRUE(mixer.Start(true));
    play.Add<SoundListener>("ears");
    for (const char* boss : {"Car_Enemy_Boss_01", "Car_Enemy_Boss_02", "Car_Enemy_Boss_03", "Car_Enemy_Boss_04", "Car_Enemy_Boss_05"}) {
        SceneObject& object = play.MakeObject(std::string("enemies/") + boss);
        const std::string event = object.Find("Warning")->Get<SoundEmitter>()->Event();
        object.Destroy();
        auto& sign = play.Add<SoundEmitter>("sign", {0, 0, 7});
        sign.SetEvent(event);
        Workers::Finish();
        play.Run(0.5f);
        mixer.ReadSamples(0.5f);
        sign.Play();
        float loudest = 0;
        for (int frame = 0; frame < 40; ++frame) {
            play.Frames();
            for (const float sample : mixer.ReadSamples(1.0f / 60)) loudest = std::max(loudest, std::abs(sample));
        }
        EXPECT_GT(loudest, 0.2f) << event;
        sign.Object().Destroy();
    }
    mixer.Stop();
}

TEST(Heard, AHitKnocksTwiceWhenHealthIsLow) {
    Play play;
    play.Find("Light").SetActive(false);
    Mixer& mixer = Mixer::Get();
    ASSERT_TRUE(mixer.Start(true));
    Workers::Finish();
    const auto secondKnock = [&](float left) {
        play.Run(1);
        mixer.ReadSamples(1); // discards earlier sounds
        Sound::PlayOnce("event:/Actors/Player/Mechanics/hurt", "left", left);
        mixer.ReadSamples(0.15f);
        float loudest = 0;
        for (const float sample : mixer.ReadSamples(0.1f)) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    };
    EXPECT_GT(secondKnock(0.29f), 3 * secondKnock(0.31f));
    mixer.Stop();
}

TEST(Heard, EverySoundIsUsedSomewhere) {
    std::string all;
    const auto root = Files::Assets().parent_path();
    for (const char* folder : {"game", "assets/templates", "assets/scenes"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder))
            if (entry.is_regular_file()) all += Files::Read(entry.path()).value_or("");
    std::string reason;
    const auto recipes = Json::Parse(Files::Read(Files::Assets() / "sounds" / "sounds.json").value_or(""), &reason);
    ASSERT_TRUE(recipes.is_object()) << reason;
    for (const auto& [path, recipe] : recipes.at("sounds").items()) {
        if (path.starts_with("event:/UI/") && !path.starts_with("event:/UI/star_")) // buttons name only the last part of a path
            EXPECT_NE(all.find(path.substr(path.rfind('/') + 1)), std::string::npos) << "nothing plays " << path;
        for (const char* part : {"event:/Actors/", "event:/Objects/", "event:/UI/Pickups/"})
            if (path.starts_with(part)) EXPECT_NE(all.find(path + "\""), std::string::npos) << "nothing plays " << path;
    }
}

TEST(Heard, OneNearbyRadioPlaysUntilAllAreDestroyed) {
    Play play("2_1");
    play.CountDown();
    Car_Player& car = *Level_Controller::Instance()->Player();
    const Vec3 pump = play.Find("pump").GetTransform().Position().Flat();
    const auto playing = [&](float away) {
        car.SetPosition(pump + Vec3{0, 0.1f, -away});
        play.Run(0.2f);
        std::vector<BreakableProp*> pumps;
        for (auto* radio : Scenes::FindAll<RadioSoundInterference>())
            if (radio->Get<SoundEmitter>()->IsPlaying()) pumps.push_back(radio->GetInParents<BreakableProp>());
        return pumps;
    };
    EXPECT_TRUE(playing(15).empty());
    EXPECT_EQ(playing(6).size(), 1u);
    EXPECT_TRUE(playing(15).empty());
    for (int i = 0; i < 2; ++i) {
        const auto pumps = playing(6);
        ASSERT_EQ(pumps.size(), 1u);
        pumps.front()->OnBlast({}, Teams::Team_1);
    }
    EXPECT_TRUE(playing(6).empty());
}

TEST(Heard, DrivingThroughARiverSplashes) {
    Play play("2_3");
    play.CountDown();
    Level_Controller::Instance()->Player()->GetTransform().SetPose({{-6, 0.1f, 1}, Quat::Euler(0, 90, 0)});
    Sound::TakePlayed();
    play.Run(1.5f);
    const auto heard = Sound::TakePlayed();
    EXPECT_NE(std::ranges::find(heard, "event:/Objects/Traps/ford"), heard.end());
}

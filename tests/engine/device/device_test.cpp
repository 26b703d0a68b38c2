#include "engine/app/app.h"
#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/device/ads.h"
#include "engine/device/content.h"
#include "engine/device/device.h"
#include "engine/device/game_services.h"
#include "engine/device/notifications.h"
#include "engine/device/server_config.h"
#include "engine/scene/time.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <optional>

namespace {
struct Listener : Component {
    std::string heard;
    void OnPause(bool paused) override { heard += paused ? "pause " : "on "; }
    FIELDS_OF(Component)
};

struct Phone : testing::Test {
    Play play;

    void SignIn() {
        GameServices::SignIn([](bool) {});
        ASSERT_TRUE(play.RunUntil(GameServices::IsSignedIn));
    }
    GameServices::SavedGameHandle Open(const std::string& name) {
        std::optional<GameServices::SavedGameHandle> game;
        GameServices::Open(name, [&](GameServices::SavedGameHandle got) { game = got; });
        EXPECT_FALSE(game) << "answers come in a later frame";
        EXPECT_TRUE(play.RunUntil([&] { return game.has_value(); }));
        return *game;
    }
    bool Commit(GameServices::SavedGameHandle game, double hours, std::string bytes) {
        std::optional<bool> ok;
        GameServices::Commit(game, {TimeSpan::FromHours(hours), "at noon", "\x89PNG"}, std::move(bytes), [&](bool got) { ok = got; });
        EXPECT_TRUE(play.RunUntil([&] { return ok.has_value(); }));
        return *ok;
    }
    std::optional<std::string> Read(const std::string& name) {
        std::optional<std::string> bytes;
        bool isDone = false;
        GameServices::Read(Open(name), [&](std::optional<std::string> got) {
            bytes = std::move(got);
            isDone = true;
        });
        EXPECT_TRUE(play.RunUntil([&] { return isDone; }));
        return bytes;
    }
};
}

TEST_F(Phone, SavedGamesOutliveARestart) {
    StandIns::Get().canSignIn = false;
    EXPECT_EQ(Open("QVX3D"), nullptr) << "no one is signed in";
    StandIns::Get().canSignIn = true;
    SignIn();
    EXPECT_EQ(Open("../QVX3D"), nullptr);
    EXPECT_EQ(Read("QVX3D"), "") << "a new saved game is empty";

    const auto game = Open("QVX3D");
    StandIns::Get().failingCommits = 1;
    EXPECT_FALSE(Commit(game, 1, "lost"));
    EXPECT_TRUE(Commit(game, 2, "line\nline"));
    EXPECT_TRUE(Commit(game, 1, "shorter, but later")) << "the handle stays valid while no one else writes";
    RestartStandIns();
    EXPECT_EQ(Read("QVX3D"), "shorter, but later");
    EXPECT_EQ(Open("QVX3D")->played.TotalHours(), 1);

    const auto here = Open("QVX3D"), there = Open("QVX3D");
    EXPECT_TRUE(Commit(there, 9, "played longer"));
    EXPECT_TRUE(Commit(here, 8, "played shorter"));
    EXPECT_EQ(Read("QVX3D"), "played longer");
}

TEST_F(Phone, AchievementsAndScoresAddUpAcrossRestarts) {
    SignIn();
    GameServices::AddSteps("ach_Curious", 3);
    GameServices::Unlock("ach_Strongman");
    GameServices::SubmitScore("lb_EnemyKills", 70);
    GameServices::SubmitScore("lb_EnemyKills", 60);
    RestartStandIns();
    EXPECT_FALSE(GameServices::GetAchievement("ach_Curious").isDone);
    GameServices::AddSteps("ach_Curious", 4);
    EXPECT_EQ(GameServices::GetAchievement("ach_Curious").steps, 6);
    EXPECT_TRUE(GameServices::GetAchievement("ach_Strongman").isDone);
    EXPECT_EQ(GameServices::BestScore("lb_EnemyKills"), 70);

    GameServices::ShowAchievements("", [](std::string_view id) { return std::string(id); });
    play.Frames(2);
    play.Press("Close");
    play.ExpectError("ach_Nobody");
    GameServices::Unlock("ach_Nobody");
}

TEST_F(Phone, NotificationsFireOnTheDevicesClock) {
    const DateTime noon(2024, 5, 1, 12, 0, 0, DateTime::Kind::Utc);
    DateTime::SetDeviceTime(noon);
    Notifications::AddChannel("channel0", "Default", "Generic", 4);
    const int first = Notifications::Schedule({.channel = "channel0", .title = "T", .text = "Ready", .time = noon.AddHours(1)});
    const int second = Notifications::Schedule({.channel = "channel0", .text = "Canceled", .time = noon.AddHours(1)});
    EXPECT_NE(first, 0);
    Notifications::Cancel(second);
    RestartStandIns();

    std::vector<int> received;
    const Subscription listening = Notifications::onReceived.AddForever([&](const Notifications::Notification& due) { received.push_back(due.id); });
    EXPECT_EQ(Notifications::Scheduled().size(), 1u);
    play.Run(1);
    EXPECT_TRUE(received.empty());
    DateTime::SetDeviceTime(noon.AddMinutes(61));
    play.Run(1);
    EXPECT_EQ(received, (std::vector{first}));
    EXPECT_EQ(Notifications::Scheduled().size(), 0u);
    EXPECT_EQ(play.Find("Message").GetTransform().ChildCount(), 1) << "the phone shows a message";
    play.Run(4);
    EXPECT_EQ(Scenes::FindObject("Message"), nullptr);

    Notifications::Schedule({.channel = "channel0", .text = "One hour left", .time = noon.AddHours(2)});
    DateTime::SetDeviceTime(noon.AddHours(10)); // as if the computer had been asleep
    play.Frames(2);
    EXPECT_EQ(received.size(), 2u);
    EXPECT_EQ(Scenes::FindObject("Message"), nullptr) << "too old to be shown";
    Subscription(listening).End();
}

TEST_F(Phone, GameTimeStopsDuringAds) {
    Ads::Start("key", true);
    std::string events;
    std::vector<Subscription> listening = {
        Ads::onRewarded.AddForever([&] { events += "rewarded "; }), Ads::onClosed.AddForever([&] { events += "closed "; }),
        Ads::onShowFailed.AddForever([&] { events += "failed "; }), Ads::onInterstitialClosed.AddForever([&] { events += "interstitial "; })};
    const double before = Time::RealNow();
    struct Case {
        AdOutcome outcome;
        const char* events;
    };
    for (const auto& [outcome, expected] :
         {Case{AdOutcome::Watched, "rewarded closed "}, Case{AdOutcome::Skipped, "closed "}, Case{AdOutcome::ShowFailed, "failed "}}) {
        StandIns::Get().adOutcome = outcome;
        events.clear();
        Ads::ShowRewarded("cinema reward");
        play.Frames(1);
        EXPECT_EQ(events, expected);
    }
    EXPECT_LT(Time::RealNow(), before + 0.03) << "no time passes while an ad is shown";

    EXPECT_FALSE(Ads::IsInterstitialReady()) << "none was requested";
    Ads::LoadInterstitial();
    for (int i = 0; i < 2; ++i) { // the next ad loads automatically
        ASSERT_TRUE(play.RunUntil(Ads::IsInterstitialReady));
        events.clear();
        Ads::ShowInterstitial();
        play.Frames(1);
        EXPECT_EQ(events, "interstitial ");
    }
    for (Subscription& each : listening) each.End();
}

TEST_F(Phone, EscapeClosesARewardedAd) {
    const Offscreen screen(160, 90);
    StandIns::Get().adSeconds = 0;
    Ads::Start("key", true);
    int closed = 0;
    Subscription listening = Ads::onClosed.AddForever([&] { ++closed; });
    Ads::ShowRewarded("cinema reward");
    const RoutineHandle script = Routines::Start(nullptr, FollowScript("wait 0.5; key Escape 0.1"));
    play.Frames(25);
    EXPECT_EQ(closed, 0);
    play.Frames(15);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(script.IsRunning());
    listening.End();
}

TEST_F(Phone, ARewardedAdCanOnlyBeClosedAfterItsReward) {
    const Offscreen screen(160, 90);
    Ads::Start("key", true);
    int paid = 0, closed = 0;
    std::vector<Subscription> listening = {Ads::onRewarded.AddForever([&] { ++paid; }), Ads::onClosed.AddForever([&] { ++closed; })};
    for (const char* key : {"Return", "Escape"}) {
        SCOPED_TRACE(key);
        paid = closed = 0;
        Ads::ShowRewarded("cinema reward");
        play.Run(StandIns::Get().adSeconds - 0.2f);
        play.Key(key);
        play.Frames(2);
        EXPECT_EQ(closed, 0);
        play.Run(0.2f);
        play.Key(key);
        play.Frames(2);
        EXPECT_EQ(paid, 1);
        EXPECT_EQ(closed, 1);
    }
    for (Subscription& each : listening) each.End();
}

TEST_F(Phone, ResumingTheAppDuringAnAdKeepsTheGamePaused) {
    const auto& listener = SceneObject::Create("Listener").Add<Listener>();
    const Offscreen screen(160, 90);
    StandIns::Get().adSeconds = 0;
    Ads::Start("key", true);
    Ads::ShowRewarded("cinema reward");
    play.Frames(2);
    App::SetPaused(true);
    App::SetPaused(false);
    EXPECT_EQ(listener.heard, "pause ");
    play.Key("Escape");
    play.Frames(2);
    EXPECT_EQ(listener.heard, "pause on ");
}

TEST_F(Phone, DownloadsArriveWholeOrNotAtAll) {
    setenv("AUTOVORE_HOME", (Files::Data().parent_path() / ".").c_str(), 1); // a player may write the path like this
    const auto source = Files::Data() / "source";
    std::filesystem::create_directories(source / "Forest" / "layouts");
    Files::Write(source / "Forest" / "layouts" / "hollow.json", std::string(50'000, '1'));
    StandIns::Get().contentSource = source;
    StandIns::Get().bytesPerSecond = 50'000;
    const auto size = [&] {
        std::optional<int64_t> bytes;
        bool isDone = false;
        Content::QuerySize({"Forest", "Unknown", "../.."}, [&](std::optional<int64_t> got) {
            bytes = got;
            isDone = true;
        });
        EXPECT_TRUE(play.RunUntil([&] { return isDone; }));
        return bytes;
    };
    const auto updates = [&] {
        std::optional<std::vector<std::string>> newer;
        Content::CheckForUpdates([&](std::vector<std::string> got) { newer = std::move(got); });
        EXPECT_TRUE(play.RunUntil([&] { return newer.has_value(); }));
        return *newer;
    };
    EXPECT_EQ(size(), 50'000);
    StandIns::Get().failsDownloads = true;
    auto download = Content::Download({"Forest"});
    play.Run(0.5f);
    EXPECT_NEAR(download->progress, 0.5f, 0.05f);
    ASSERT_TRUE(play.RunUntil([&] { return download->isDone; }));
    EXPECT_FALSE(download->isOk);
    EXPECT_EQ(Content::Find("Forest", "layouts/hollow.json"), std::nullopt);

    StandIns::Get().failsDownloads = false;
    download = Content::Download({"Forest"});
    ASSERT_TRUE(play.RunUntil([&] { return download->isDone; }));
    EXPECT_TRUE(download->isOk);
    EXPECT_EQ(size(), 0);
    EXPECT_TRUE(Content::Find("Forest", "layouts/hollow.json"));
    EXPECT_TRUE(updates().empty());

    Files::Write(source / "Forest" / "layouts" / "hollow.json", "2");
    EXPECT_EQ(Content::Find("Forest", "layouts/hollow.json"), std::nullopt) << "an outdated group has to be downloaded again";
    EXPECT_EQ(size(), 1);
    EXPECT_EQ(updates(), (std::vector<std::string>{"Forest"}));
    for (const auto& [text, fetch] : {std::pair{"2", &Content::Download}, std::pair{"3", &Content::Update}}) {
        Files::Write(source / "Forest" / "layouts" / "hollow.json", text);
        download = fetch({"Forest"});
        ASSERT_TRUE(play.RunUntil([&] { return download->isDone; }));
        EXPECT_EQ(Files::Read(Content::Find("Forest", "layouts/hollow.json").value()), text);
    }
}

TEST_F(Phone, KeysAreCreatedOnceAndKept) {
    const ServerConfig first = ServerConfig::Get();
    EXPECT_EQ(first.cloudKey.size(), 64u);
    ServerConfig::Forget();
    EXPECT_EQ(ServerConfig::Get().cloudKey, first.cloudKey);
}

TEST_F(Phone, NewKeysNeverOverwriteAFileWithTypos) {
    const auto file = Files::Config() / "services.json";
    play.ExpectError("services.json");
    for (const std::string text : {"{\"cloudKey\": \"ab\" \"projectKey\": \"cd\"}", "{\"cloudKey\": \"ab\", \"cloudPort\": \"9000\"}"}) {
        Files::Write(file, text);
        ServerConfig::Forget();
        EXPECT_EQ(ServerConfig::Get().cloudVector.size(), 32u);
        EXPECT_EQ(Files::Read(file), text);
    }
}

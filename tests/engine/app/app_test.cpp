#include "engine/app/app.h"
#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/marks.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/store/preferences.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <csignal>
#include <set>

namespace {
/// Records the app's notifications in the preferences, where they outlast the run.
class Diary : public Component {
public:
    std::function<void()> onFrame;

protected:
    void OnFrame() override {
        if (Time::FrameCount() == 10 && onFrame) onFrame();
    }
    void OnPause(bool paused) override { Write(paused ? "pause" : "on"); }
    void OnFocus(bool focused) override { Write(focused ? "focus" : "away"); }
    void OnQuit() override { Write("quit"); }
    static void Write(const char* what) { Preferences::SetText("diary", Preferences::GetText("diary") + what + " "); }
    FIELDS_OF(Component)
};

struct AppTest : testing::Test {
    void SetUp() override { Log::SetPrintLevel(Log::Level::Error); }
    static int Run(std::function<void()> inFrame10, App::Options options = {}) {
        auto& diary = SceneObject::Create("diary").Add<Diary>();
        diary.onFrame = std::move(inFrame10);
        Scenes::MakePersistent(diary.Object());
        options.scene = "flat";
        options.headless = true;
        return App::Run(options);
    }
    static std::string Written() {
        Preferences::Reload(); // drops whatever isn't on the disk
        return Preferences::GetText("diary");
    }
};
}

TEST_F(AppTest, SignalsShutTheAppDownCleanly) {
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        std::signal(signal, SIG_DFL); // the tests may have been started with other handlers
        Preferences::DeleteAll();
        const auto raise = [signal] {
            std::raise(SIGPIPE); // has to be ignored
            std::raise(signal);
            if (signal == SIGHUP) std::raise(signal); // a closing terminal sends it twice
        };
        EXPECT_EQ(Run(raise), 0);
        EXPECT_EQ(Written(), "quit ");
    }
}

TEST_F(AppTest, KeepsRunningUnderNohup) {
    const auto lookAside = []() -> Routine {
        co_await Frames(5);
        App::SetFocused(false);
        App::SetFocused(true);
        App::Quit();
    };
    std::signal(SIGHUP, SIG_IGN); // as `nohup` does
    Run([&] {
        std::raise(SIGHUP);
        Routines::Start(nullptr, lookAside());
    });
    std::signal(SIGHUP, SIG_DFL);
    EXPECT_EQ(Written(), "away focus quit ");
}

TEST_F(AppTest, ComponentsAreNotifiedOfPauseAndFocus) {
    Run([] {
        App::SetFocused(false);
        App::SetPaused(true);
        App::SetPaused(true);
        App::SetPaused(false);
        App::SetFocused(true);
        App::Quit();
    });
    EXPECT_EQ(Written(), "away pause on focus quit ");
}

TEST_F(AppTest, PreferencesSetOnPauseAreWrittenAtOnce) {
    Run([] {
        App::SetPaused(true); // a phone may end the program now, without another frame
        EXPECT_EQ(Written(), "pause ");
        App::SetPaused(false);
        App::Quit();
    });
}

TEST_F(AppTest, QuitsWhenItsScriptEnds) {
    App::Options options;
    options.script = "wait 0.5; shout; wait 0.25";
    Log::SetPrintLevel(Log::Level(3));
    int frames = 0;
    struct Counter : Tracked {
    } counter;
    Scenes::onUnloaded.Add(counter, [&](const std::string&) { frames = Time::FrameCount(); });
    EXPECT_EQ(Run({}, options), 0);
    EXPECT_EQ(frames, 45); // 0.75 s
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "no step \"shout\""));
}

// A camera that is activated in the middle of a frame hasn't turned to its focus yet. That view must not be recorded.
TEST(Scripts, FilmRecordsOnlyFramesThatWereShown) {
    const auto folder = Files::Cache() / "film";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    const Offscreen window(64, 36);
    Play play("flat");
    play.Find<Atmosphere>("Light").GetPlace() = Place();
    play.Add<GroundMark>("Mark").radius = 3;
    auto& eye = play.Add<Camera>("Eye", {0, 6, -9});
    eye.Object().Add<CameraAim>().SetFocus(&SceneObject::Create("Focus").GetTransform());
    eye.Object().SetActive(false);
    const auto cut = [](Ref<Camera> to) -> Routine {
        co_await Frames(5);
        to->Object().SetActive(true);
    };
    Routines::Start(nullptr, cut(&eye));
    Routines::Start(nullptr, FollowScript(Format("film {}/a 0.001", folder.string())));
    play.Frames(10);
    std::set<std::string> pictures;
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        pictures.insert(Files::Read(file.path()).value_or(""));
        ++count;
    }
    EXPECT_GE(count, 9);
    EXPECT_EQ(pictures.size(), 2u) << "one image before the cut, one after it";
}

/// Steps after "open" are meant for the new scene, however long it takes to download.
TEST(Scripts, WaitUntilTheOpenedSceneIsLoaded) {
    Play play("flat");
    const auto fetch = []() -> Routine {
        co_await Frames(30);
        Scenes::Load("kit");
    };
    const auto opener = std::exchange(App::SceneOpener(), [&](const std::string&) {
        Routines::Start(nullptr, fetch());
        return true;
    });
    const RoutineHandle script = Routines::Start(nullptr, FollowScript("open kit"));
    play.Frames(25);
    EXPECT_TRUE(script.IsRunning());
    play.Frames(25);
    EXPECT_FALSE(script.IsRunning());
    EXPECT_TRUE(Scenes::Find("kit"));
    App::SceneOpener() = opener;
}

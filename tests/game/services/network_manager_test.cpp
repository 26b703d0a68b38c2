#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/server_config.h"
#include "engine/device/servers.h"
#include "engine/device/stand_ins.h"
#include "engine/net/network.h"
#include "engine/scene/time.h"
#include "game/services/network_manager.h"
#include "tests/network.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
struct NetworkManagerTest : testing::Test {
    Play play;
    const std::filesystem::path folder = Files::Data() / "documents";

    void SetUp() override {
        ASSERT_TRUE(Servers::Start(LocalAddress()));
        Servers::Configure({.documents = folder});
    }
    void TearDown() override {
        Network::SetMaxFrameWait(0);
        Servers::Configure({});
        Servers::Stop();
    }
    void Publish(const std::filesystem::path& name, const std::string& text) {
        std::filesystem::create_directories((folder / name).parent_path());
        ASSERT_TRUE(Files::Write(folder / name, text));
    }
    /// Returns the time that the manager reads from the server's answer, or "error".
    std::string LoadTime() {
        std::string answer;
        NetworkManager::Instance().LoadTime([&](DateTime time) { answer = time.ToIso(); }, [&] { answer = "error"; });
        EXPECT_TRUE(WaitFor([&] { return !answer.empty(); }));
        return answer;
    }
};
}

TEST_F(NetworkManagerTest, ReadsTheTimeOrReportsAnError) {
    struct Case {
        const char *body, *answer;
    };
    for (const Case& each : {Case{"86400", "1970-01-02T00:00:00Z"}, Case{" 86400\n", "1970-01-02T00:00:00Z"}, Case{"abc", "error"},
                             Case{"-5", "error"}, Case{"253402300800", "error"}, Case{"", "error"}}) {
        Publish("now", each.body);
        EXPECT_EQ(LoadTime(), each.answer) << each.body;
    }
    play.ExpectError("exception parser abc");
    play.ExpectError("exception parser -5");
    play.ExpectError("exception 253402300800");
    play.ExpectError("exception parser ");
    Servers::Stop();
    EXPECT_EQ(LoadTime(), "error");
}

TEST_F(NetworkManagerTest, ASlowTimeServerTimesOutAfterFiveSeconds) {
    Publish("now", "86400");
    Servers::Configure({.documents = folder, .delay = 60});
    std::string answer;
    NetworkManager::Instance().LoadTime([&](DateTime) { answer = "time"; }, [&] { answer = "error"; });
    const double start = Time::RealNow();
    EXPECT_TRUE(play.RunUntil([&] { return !answer.empty(); }, 20));
    EXPECT_EQ(answer, "error");
    EXPECT_NEAR(Time::RealNow() - start, 5, 0.1);
}

TEST_F(NetworkManagerTest, AcceptsANewServerOnlyIfItsAddressIsValid) {
    Publish("now", "1");
    Publish("moved", "2");
    const char* document = "admin/project/getconfig/8/77/settings.json";
    for (const std::string& bad :
         {std::string("file:///etc/passwd"), std::string("<html>http://</html>"), ServerConfig::Get().documentServer + "/moved\nand more"}) {
        Publish(document, bad);
        NetworkManager::Instance();
        Network::SetMaxFrameWait(20);
        play.Frames(3); // time to read the document
        Network::SetMaxFrameWait(0);
        EXPECT_EQ(LoadTime(), "1970-01-01T00:00:01Z") << bad;
        NetworkManager::Instance().Object().Destroy();
    }
    Publish(document, ServerConfig::Get().documentServer + "/moved\n");
    NetworkManager::Instance();
    EXPECT_TRUE(WaitFor([] { return Log::Contains(Log::Level::Info, "new time server"); }));
    EXPECT_EQ(LoadTime(), "1970-01-01T00:00:02Z");
}

TEST_F(NetworkManagerTest, TheConnectionCheckerReportsChangesAndMayBeDestroyedDuringACheck) {
    Network::SetMaxFrameWait(20);
    std::vector<ConnectionStates> states;
    auto& checker = AutoCheckerInternetConnection::Run(20, [&](ConnectionStates state) { states.push_back(state); });
    Frame::Advance(0.1f);
    checker.SetRunned(false); // one check is enough
    EXPECT_TRUE(play.RunUntil([&] { return !states.empty(); }));
    EXPECT_EQ(states, (std::vector{ConnectionStates::Available}));

    checker.SetRunned(true);
    Frame::Advance(0.1f);
    checker.Object().Destroy();
    play.Run(5);
    EXPECT_EQ(states.size(), 1u);

    StandIns::Get().reachability = Reachability::None;
    std::string answer;
    NetworkManager::Instance().CheckInternetReachabilityFunc([&] { answer = "there"; }, [&] { answer = "gone"; });
    EXPECT_EQ(answer, "gone");
}

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/device/server_config.h"
#include "engine/device/servers.h"
#include "engine/device/stand_ins.h"
#include "engine/input/input.h"
#include "engine/scene/frame.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "game/contracts/game_clock.h"
#include "game/services/cloud_server.h"
#include "tests/network.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {
/// Gives every test an empty home folder and resets all global state, so that a test sees nothing of other tests or of the user's own
/// files.
class Homes : public testing::EmptyTestEventListener {
public:
    void OnTestStart(const testing::TestInfo&) override {
        std::string folder = (std::filesystem::temp_directory_path() / "autovore-test-XXXXXX").string();
        if (!mkdtemp(folder.data())) std::abort();
        _home = folder;
        setenv("AUTOVORE_HOME", _home.c_str(), 1);
        MoveServers();
        GameClock::Value().reset();
        DateTime::UseRealDeviceTime();
        Random::Seed(1);
        Log::SetPrintLevel(Log::Level::Info);
        Preferences::Reload();
        RestartStandIns();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        Frame::Reset();
        Input::Reset();
        Preferences::Reload(); // drops unsaved changes, so that nothing is written to the home folder any more
        std::error_code error;
        std::filesystem::remove_all(_home, error);
    }

private:
    /// The usual address and ports may be taken: by a running game, by tests of another checkout or by other programs. So the game
    /// gets addresses where nothing listens until a test starts its servers.
    static void MoveServers() {
        static const ServerConfig Free = [] {
            const std::string address = LocalAddress(), documents = "http://" + address + ":" + std::to_string(Servers::DocumentPort);
            ServerConfig::Use({.documentServer = documents, .timeServer = documents + "/now", .checkHost = address});
            Servers::Start(address);
            CloudServer::Start(address);
            Servers::Stop();
            CloudServer::Stop();
            return ServerConfig::Get();
        }();
        std::ofstream(Files::Config() / "services.json") << Json::Write(Free);
        ServerConfig::Forget();
    }

    std::filesystem::path _home;
};
}

/// libcrypto keeps some memory for each thread until the process ends.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libcrypto.so\n"; }

int main(int argc, char** argv) {
    setenv("TZ", "UTC", 1);
    setenv("LC_ALL", "C", 1); // tests check texts, which the game would write in the user's language
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Homes());
    return RUN_ALL_TESTS();
}

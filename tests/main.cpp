#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/device/servers.h"
#include "engine/device/services.h"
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
/// Gives every test an empty home and the world as it is at first, so that none finds what another one left, nor anything of the
/// user's.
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
        Log::PrintFrom(Log::Kind::Info);
        Preferences::Reload();
        RestartStandIns();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        Frame::Reset();
        Input::Reset();
        Preferences::Reload(); // nobody writes there any more
        std::error_code error;
        std::filesystem::remove_all(_home, error);
    }

private:
    /// A game that runs here, or the tests of another checkout, would answer at the usual address, and another program at the
    /// usual ports. So the game is led to where nobody listens until a test starts its servers.
    static void MoveServers() {
        static const Services Free = [] {
            const std::string address = LocalAddress(), documents = "http://" + address + ":" + std::to_string(Servers::DocumentPort);
            Services::Use({.documentServer = documents, .timeServer = documents + "/now", .checkHost = address});
            Servers::Start(address);
            CloudServer::Start(address);
            Servers::Stop();
            CloudServer::Stop();
            return Services::Get();
        }();
        std::ofstream(Files::Config() / "services.json") << Json::Write(Free);
        Services::Forget();
    }

    std::filesystem::path _home;
};
}

/// The cipher library keeps a little for each thread until the program ends.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libcrypto.so\n"; }

int main(int argc, char** argv) {
    setenv("TZ", "UTC", 1);
    setenv("LC_ALL", "C", 1); // they read texts, which the game writes in the user's language
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Homes());
    return RUN_ALL_TESTS();
}

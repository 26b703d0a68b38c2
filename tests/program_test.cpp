#include "engine/core/files.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {
/// Runs a program from the folder of the tests and returns its output.
std::string OutputOf(const std::string& program, const std::string& arguments, bool mayFindErrors = false) {
    setenv("program", (fs::read_symlink("/proc/self/exe").parent_path() / program).c_str(), 1); // so that the path needs no escaping
    FILE* output = popen(("timeout -k 5 60 \"$program\" " + arguments + " 2>&1").c_str(), "r");
    if (!output) throw std::runtime_error(program + " doesn't start");
    std::string log;
    for (char piece[4096]; const size_t count = std::fread(piece, 1, sizeof piece, output);) log.append(piece, count);
    EXPECT_EQ(pclose(output), 0) << log;
    EXPECT_TRUE(mayFindErrors || log.find("error: ") == std::string::npos) << log;
    return log;
}
}

/// Starts the game like a player, answers the consent dialog and quits.
TEST(Program, StartsAndEnds) {
    OutputOf("autovore", "--headless --do 'wait 15; press Yes; wait 1'");
    EXPECT_TRUE(Files::Read(Files::Data() / "preferences")) << "the game was saved";
}

/// A script that looks at a screen must neither change the player's saved game nor keep the player from opening it.
TEST(Program, HeadlessScriptsLeaveThePlayersGameAlone) {
    const fs::path home = Files::Data() / "home";
    const auto play = [] { OutputOf("autovore", "map_v3 --headless --do 'upgrade 3; wait 1'"); };
    const std::string own = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", home.c_str(), 1);
    for (const char* name : {"AUTOVORE_HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) unsetenv(name);
    const fs::path data = Files::Data();
    play();
    setenv("HOME", "/dev/null", 1);
    OutputOf("autovore", "flat --headless --frames 2", true); // as for a user without a home folder
    setenv("HOME", own.c_str(), 1);
    EXPECT_TRUE(fs::is_empty(data));

    setenv("AUTOVORE_HOME", home.c_str(), 1); // even this folder is left alone while another game is using it
    const int lock = ::open((Files::Data() / "open").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    ASSERT_EQ(::flock(lock, LOCK_EX), 0);
    play();
    ::close(lock);
    EXPECT_FALSE(Files::Read(Files::Data() / "preferences"));
}

TEST(Program, TheExampleProgramWorks) { EXPECT_NE(OutputOf("one_car", "").find("Eaten, after "), std::string::npos); }

TEST(Program, FindsNoErrorsInItsAssets) { EXPECT_EQ(OutputOf("autovore", "--check"), "All tables, templates, looks and sounds can be read.\n"); }

TEST(Program, EndsWithASingleErrorIfAllAssetsAreMissing) {
    const fs::path empty = Files::Data() / "empty";
    fs::create_directories(empty);
    setenv("AUTOVORE_ASSETS", empty.c_str(), 1);
    const std::string log = OutputOf("autovore", "--headless 2>&1 || test $? = 1", true);
    unsetenv("AUTOVORE_ASSETS");
    EXPECT_EQ(log, "error: There is no scene or level \"PreSplash\"\n");
}

TEST(Program, ReportsAMissingAsset) {
    const fs::path assets = Files::Data() / "assets";
    const auto link = [&](const fs::path& folder) {
        for (const auto& entry : fs::directory_iterator(Files::Assets() / folder))
            if (const fs::path place = assets / folder / entry.path().filename(); !fs::exists(place)) fs::create_symlink(entry.path(), place);
    };
    fs::create_directories(assets / "config");
    link("");
    link("config");
    fs::remove(assets / "config/Cinema_Config.json");
    setenv("AUTOVORE_ASSETS", assets.c_str(), 1);
    const std::string log = OutputOf("autovore", "--headless --do 'wait 1; press Yes'", true);
    unsetenv("AUTOVORE_ASSETS");
    EXPECT_NE(log.find("Cinema_Config.json"), std::string::npos) << log;
}

TEST(Program, ReportsAMissingDisplayOrDriver) {
    const struct {
        const char *driver, *sentence;
    } machines[] = {
        {"x11", "error: There is no display for a window"},
        {"offscreen", "error: There is no driver for OpenGL ES 3.0"},
    };
    setenv("DISPLAY", "none", 1);
    setenv("__EGL_VENDOR_LIBRARY_FILENAMES", "none", 1);
    for (const auto& machine : machines) {
        setenv("SDL_VIDEODRIVER", machine.driver, 1);
        const std::string log = OutputOf("autovore", "flat --frames 1 2>&1 || test $? = 1", true);
        EXPECT_NE(log.find(machine.sentence), std::string::npos) << log;
    }
    for (const char* name : {"DISPLAY", "__EGL_VENDOR_LIBRARY_FILENAMES", "SDL_VIDEODRIVER"}) unsetenv(name);
}

/// This driver supports only one sample per pixel, like some drivers of virtual machines.
TEST(Program, DrawsWithoutAntiAliasing) {
    const std::pair<const char*, const char*> driver[] = {
        {"LIBGL_ALWAYS_SOFTWARE", "1"},
        {"GALLIUM_DRIVER", "softpipe"},
        {"MESA_DEBUG", "1"},
        {"ASAN_OPTIONS", "detect_leaks=0"}, // the driver itself leaks some memory
    };
    for (const auto& [name, value] : driver) setenv(name, value, 1);
    const std::string log = OutputOf("autovore", "flat --offscreen --size 64x36 --frames 3");
    for (const auto& [name, value] : driver) unsetenv(name);
    EXPECT_EQ(log.find("GL_INVALID"), std::string::npos) << log;
}

#include "engine/core/files.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

namespace {
/// Starts the program and waits for its end, which has to be a good one. Gives all that it wrote.
std::string OutputOf(const std::string& arguments) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "autovore";
    FILE* output = popen(("timeout -k 5 60 '" + program.string() + "' " + arguments + " 2>&1").c_str(), "r");
    if (!output) return "error: it can't be started";
    std::string log;
    for (char piece[4096]; const size_t count = std::fread(piece, 1, sizeof piece, output);) log.append(piece, count);
    EXPECT_EQ(pclose(output), 0) << log;
    return log;
}
}

/// The program itself, as a player starts it: up to the question of consent, and to its end.
TEST(Program, StartsAndEnds) {
    const std::string log = OutputOf("--headless --do 'wait 15; press Yes; wait 1'");
    EXPECT_EQ(log.find("error: "), std::string::npos) << log;
    EXPECT_TRUE(Files::Read(Files::Data() / "preferences")) << "nothing was saved";
}

TEST(Program, FindsNoMistakeInItsAssets) { EXPECT_EQ(OutputOf("--check"), "All tables, templates, looks and sounds can be read.\n"); }

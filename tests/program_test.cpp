#include "engine/core/files.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

/// The program itself, as a player starts it: up to the question of consent, and to its end.
TEST(Program, StartsAndEnds) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "autovore";
    FILE* output = popen(("timeout -k 5 60 '" + program.string() + "' --headless --do 'wait 15; press Yes; wait 1' 2>&1").c_str(), "r");
    ASSERT_TRUE(output);
    std::string log;
    for (char piece[4096]; const size_t count = std::fread(piece, 1, sizeof piece, output);) log.append(piece, count);
    EXPECT_EQ(pclose(output), 0) << log;
    EXPECT_EQ(log.find("error: "), std::string::npos) << log;
    EXPECT_TRUE(Files::Read(Files::Data() / "preferences")) << "nothing was saved";
}

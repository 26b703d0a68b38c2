#include "engine/core/files.h"
#include "engine/core/text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

// The folders of game/ are in the order given in CMakeLists.txt: headers include only earlier ones, and fighting code doesn't include
// levels. The engine doesn't include the game.

namespace {
std::filesystem::path Root() { return Files::Assets().parent_path(); }

std::string Read(const std::filesystem::path& file) { return (std::ostringstream() << std::ifstream(file).rdbuf()).str(); }
}

TEST(House, TheEngineDoesntIncludeTheGame) {
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Root() / "engine")) {
        if (!entry.is_regular_file()) continue;
        ++files;
        EXPECT_EQ(Read(entry.path()).find("#include \"game/"), std::string::npos) << entry.path();
    }
    EXPECT_GT(files, 0);
}

TEST(House, FoldersIncludeOnlyEarlierOnes) {
    std::map<std::string, int> order;
    std::smatch list;
    const std::string build = Read(Root() / "CMakeLists.txt");
    ASSERT_TRUE(std::regex_search(build, list, std::regex("foreach\\(folder (contracts [^)]*)\\)")));
    std::istringstream names(list[1]);
    for (std::string name; names >> name;) order[name] = int(order.size());

    static const std::regex include("#include \"game/(\\w+)/");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Root() / "game")) {
        if (!entry.is_regular_file()) continue;
        const std::string file = std::filesystem::relative(entry.path(), Root() / "game").string(), own = file.substr(0, file.find('/'));
        ASSERT_TRUE(order.count(own)) << own << " isn't built";
        const bool isHeader = entry.path().extension() == ".h", fights = own == "weapons" || own == "actors" || own == "ai";
        const std::string text = Read(entry.path());
        for (std::sregex_iterator at(text.begin(), text.end(), include), end; at != end; ++at) {
            const std::string other = (*at)[1];
            if (isHeader) EXPECT_LE(order[other], order[own]) << file << " includes " << other;
            if (fights) EXPECT_NE(other, "level") << file << " should use game/contracts/fight.h instead";
        }
    }
}

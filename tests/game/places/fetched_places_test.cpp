#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/content.h"
#include "engine/device/stand_ins.h"
#include "engine/scene/frame.h"
#include "game/services/addressables_wrapper.h"
#include "tests/fuzz/fuzz.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// A content server with a single layout, which belongs to level 3_2.
struct Forest {
    Play play;
    const std::filesystem::path source = Files::Data() / "source";
    const std::string whole = *Files::Read(Files::Assets() / "content" / "Forest" / "layouts" / "hollow.json");

    Forest() { StandIns::Get().contentSource = source; }

    void Fetch(const std::string& text) {
        const auto file = source / "Forest" / "layouts" / "hollow.json";
        std::filesystem::create_directories(file.parent_path());
        Files::Write(file, text);
        const auto download = Content::Download({"Forest"});
        ASSERT_TRUE(play.RunUntil([&] { return download->isDone; }));
    }
};
}

TEST(Fuzz, DownloadedLayouts) {
    Forest forest;
    int refused = 0;
    const auto read = [&](const std::string& text) {
        forest.Fetch(text);
        if (!Scenes::Exists("3_2")) {
            ++refused;
            Expect(!AddressablesWrapper::FindLayout("hollow"), "a damaged layout is never downloaded again");
            return;
        }
        Log::Clear();
        forest.play.Open("3_2");
        forest.play.Frames(3);
        Expect(!Log::Contains(Log::Level::Error, "There is no scene"), "a damaged layout was accepted but can't be built");
        forest.play.Open("flat");
    };
    Fuzz({forest.whole}, read, 20, 5);
    EXPECT_GT(refused, 5);
}

TEST(FetchedPlaces, DamagedOnesAreDownloadedAgain) {
    Forest forest;
    forest.Fetch(forest.whole);
    EXPECT_TRUE(Scenes::Exists("3_2"));
    const auto fetched = AddressablesWrapper::FindLayout("hollow");
    ASSERT_TRUE(fetched);
    Files::Write(*fetched, forest.whole.substr(0, forest.whole.size() / 2)); // truncated, as after a disk error
    Frame::Reset();
    StandIns::Get().contentSource = forest.source;
    EXPECT_FALSE(Scenes::Exists("3_2"));
    forest.Fetch(forest.whole);
    EXPECT_TRUE(Scenes::Exists("3_2"));
}

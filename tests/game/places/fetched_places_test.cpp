#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/content.h"
#include "engine/device/stand_ins.h"
#include "engine/scene/frame.h"
#include "game/services/addressables_wrapper.h"
#include "tests/fuzz/damage.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

/// What a server sends may be anything.
TEST(FetchedPlaces, DamagedOnesAreRefusedOrPlayedAndFetchedAnew) {
    Play play("flat");
    const auto source = Files::Data() / "source", file = source / "Forest" / "layouts" / "hollow.json";
    std::filesystem::create_directories(file.parent_path());
    const std::string whole = *Files::Read(Files::Assets() / "content" / "Forest" / "layouts" / "hollow.json");
    TheStandIns().contentSource = source;
    const auto fetch = [&](const std::string& text) {
        Files::Write(file, text);
        const auto download = Content::Download({"Forest"});
        ASSERT_TRUE(play.RunUntil([&] { return download->isDone; }));
    };
    int refused = 0;
    Log::PrintFrom(Log::Kind(4));
    for (uint64_t round = 0; round < 24; ++round) {
        SCOPED_TRACE(round);
        fetch(Damage(round)(whole));
        if (Scenes::Exists("3_2")) {
            play.Open("3_2");
            play.Frames(3);
            play.Open("flat");
        } else {
            ++refused;
            EXPECT_FALSE(AddressablesWrapper::FindLayout("hollow")) << "it has to be fetched anew";
        }
        Log::Clear(); // they are named there
    }
    EXPECT_GT(refused, 5);
    fetch(whole);
    EXPECT_TRUE(Scenes::Exists("3_2"));

    const auto fetched = AddressablesWrapper::FindLayout("hollow");
    ASSERT_TRUE(fetched);
    Files::Write(*fetched, whole.substr(0, whole.size() / 2)); // a disk that lost its end
    Frame::Reset();
    TheStandIns().contentSource = source;
    EXPECT_FALSE(Scenes::Exists("3_2"));
    fetch(whole);
    EXPECT_TRUE(Scenes::Exists("3_2"));
    RestartStandIns();
}

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/content.h"
#include "engine/device/stand_ins.h"
#include "engine/scene/frame.h"
#include "engine/store/json_document.h"
#include "game/services/addressables_wrapper.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <random>

namespace {
/// Some value anywhere inside.
JsonDocument& Somewhere(JsonDocument& inside, std::mt19937& chance) {
    JsonDocument* at = &inside;
    while (at->is_structured() && !at->empty() && (at == &inside || chance() % 8 > 0)) at = &*std::next(at->begin(), chance() % at->size());
    return *at;
}
}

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
    std::mt19937 chance(3);
    int refused = 0;
    Log::PrintFrom(Log::Kind(4));
    for (int round = 0; round < 24; ++round) {
        SCOPED_TRACE(round);
        JsonDocument place = Json::Parse(whole);
        for (int i = 0; i < 3; ++i) {
            JsonDocument& value = Somewhere(place, chance);
            if (round % 4 == 0) value = nullptr;
            if (round % 4 == 1 && value.is_number()) value = 1e30;
            if (round % 4 == 2 && value.is_structured()) value.clear();
            if (round % 4 == 3) value = "x";
        }
        fetch(place.dump());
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

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/device/server_config.h"
#include "engine/net/codec.h"
#include "engine/store/json.h"
#include "game/services/cloud_server.h"
#include "game/services/server_send_data.h"
#include "tests/network.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

using namespace Tarvolo_Cloud_Save;

namespace {
struct CloudSave : testing::Test {
    Play play;
    std::string result;

    void SetUp() override {
        ServerConfig::Use({.checkHost = LocalAddress(),
                           .cloudKey = "603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4",
                           .cloudVector = "000102030405060708090a0b0c0d0e0f"});
        ASSERT_TRUE(CloudServer::Start(LocalAddress()));
        ServerSendData::Instance().Initializaation("abcd2345", "id-1");
    }
    void TearDown() override {
        CloudServer::Fail(CloudServer::Fault::None);
        CloudServer::Stop();
    }

    ServerSendData::Callback Tell(const std::string& text) {
        return [this, text] { result += text; };
    }
    std::string Wait() {
        WaitFor([this] { return !result.empty(); });
        return std::exchange(result, "");
    }
    std::string Save(std::optional<std::string> text) {
        ServerSendData::Instance().SaveCloudSave(std::move(text), Tell("saved"), Tell("failed"), Tell("no internet"));
        return Wait();
    }
    std::string Load() {
        const auto onLoaded = [this](const UserCloudSave* save) { result += !save ? "none" : save->userSaveJson.value_or("no text"); };
        ServerSendData::Instance().GetCloudSave(onLoaded, Tell("failed"), Tell("no internet"));
        return Wait();
    }
};

/// An upload without a saved game, made with other programs.
const std::string Upload = "569d8ae1707abe0d48e0a5686f15dcca0bb0d81ab0cce5cff6d29b4f0606c0b952bccc1dd915dd6949eb6d7ecf267e861f4555105683b9"
                           "f136bb0bcff76bda4b0c1c63721840bdeb105dc049a00512a48c16cf2853a99c114b264e421be61785fade851d9f7a4acb8ce92766be82"
                           "d8bf3c3ad086e1d1b2577ddb9fa2b1e916fcb0bfa270007f9b434caf2ba9aebcaf074b4d84747750b4a7ca93c58d1cd21e9e43830418ec"
                           "9b334374fe79549df949a2";
}

TEST_F(CloudSave, MessagesMatchTheFormatOfTheServer) {
    const auto query = Unpack(*Codec::FromHex(Upload));
    ASSERT_TRUE(query);
    EXPECT_EQ(query->query, "CLOUDSAVEUSERUPDATE");
    const std::string data = R"({"firebaseUser":"id-ä","userSaveJson":null,"projectId":"abcd2345","saveTime":"0001-01-01T00:00:00"})";
    EXPECT_EQ(query->data, data);
    EXPECT_EQ(Json::Write(UserCloudSave{"id-ä", {}, "abcd2345", {}}), data);
    EXPECT_EQ(Json::Write(ServerQuery{"A", "\"\\/\n"}), R"({"query":"A","data":"\"\\/\n"})");
    EXPECT_EQ(Json::Write(ServerQuery{"USERCHANGESTATUS", {}}), R"({"query":"USERCHANGESTATUS","data":null})");
    EXPECT_FALSE(Unpack(Codec::FromHex(Upload)->substr(0, 64)));
}

TEST_F(CloudSave, KeepsOneSavedGamePerUser) {
    EXPECT_EQ(Load(), "none");
    EXPECT_EQ(Save("{\"cars\": \"Жук\"}"), "saved");
    EXPECT_EQ(Load(), "{\"cars\": \"Жук\"}");
    EXPECT_EQ(Save(std::nullopt), "saved");
    EXPECT_EQ(Load(), "no text") << "an emptied save isn't a missing one";
    EXPECT_EQ(Save(std::string(3 << 20, 'x') + "end"), "saved");
    EXPECT_TRUE(Load().ends_with("xend"));
    ServerSendData::Instance().Initializaation("abcd2345", "../id-2");
    EXPECT_EQ(Load(), "none");
}

TEST_F(CloudSave, EmptiedSavesDontCountTowardsTheLimit) {
    const auto fill = [](const char* name, const std::optional<std::string>& text) {
        std::filesystem::create_directories(Files::Data() / "cloud_saves");
        for (int i = 0; i < 100; ++i)
            Files::Write(Files::Data() / "cloud_saves" / Format("{}{}.json", name, i), Json::Write(UserCloudSave{name, text, "", {}}));
    };
    fill("gone", {});
    EXPECT_EQ(Save("{}"), "saved");
    fill("there", "{}");
    ServerSendData::Instance().Initializaation("abcd2345", "id-3");
    EXPECT_EQ(Save("{}"), "failed");
}

TEST_F(CloudSave, EachBadReplyRaisesOneCallback) {
    using CloudServer::Fault;
    struct Case {
        Fault fault;
        const char *saved, *loaded;
    };
    Save("text");
    for (const Case& each :
         {Case{Fault::SplitReply, "saved", "text"}, Case{Fault::SlowReply, "failed", "failed"}, Case{Fault::Garbage, "failed", "failed"},
          Case{Fault::NoReply, "failed", "failed"}, Case{Fault::ErrorReply, "failed", "failed"}}) {
        CloudServer::Fail(each.fault);
        EXPECT_EQ(Save("text"), each.saved) << EnumName(each.fault);
        EXPECT_EQ(Load(), each.loaded) << EnumName(each.fault);
    }
    CloudServer::Stop();
    EXPECT_EQ(Save("text"), "no internet");
    EXPECT_EQ(Load(), "no internet");
    play.ExpectError("the reply can't be decoded");
}

TEST_F(CloudSave, AnExceptionInACallbackIsAFailure) {
    Save("text");
    ServerSendData::Instance().GetCloudSave([](const UserCloudSave*) { throw std::runtime_error("no such car"); }, Tell("failed"), {});
    EXPECT_EQ(Wait(), "failed");
    play.ExpectError("no such car");
}

TEST_F(CloudSave, InvalidKeysFailLikeABadReply) {
    ServerConfig::Use({.checkHost = LocalAddress(), .cloudKey = "lost"});
    EXPECT_EQ(Save("text"), "failed");
    EXPECT_EQ(Load(), "failed");
    play.ExpectError("are no keys");
}

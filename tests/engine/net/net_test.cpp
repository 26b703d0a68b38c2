#include "engine/core/files.h"
#include "engine/device/server_config.h"
#include "engine/device/servers.h"
#include "engine/net/codec.h"
#include "engine/net/http.h"
#include "engine/net/listener.h"
#include "engine/net/network.h"
#include "tests/network.h"

#include <gtest/gtest.h>

using asio::ip::tcp;

namespace {
struct DocumentTest : testing::Test {
    std::string server;
    std::filesystem::path folder = Files::Data() / "documents";

    void SetUp() override {
        std::filesystem::create_directories(folder / "a");
        Files::Write(folder / "a" / "one.json", "{\"n\": 1}");
        Files::Write(Files::Data() / "secret", "secret");
        ASSERT_TRUE(Servers::Start(LocalAddress()));
        server = ServerConfig::Get().documentServer;
        Servers::Configure({.documents = folder});
    }
    void TearDown() override {
        Servers::Stop();
        Servers::Configure({});
    }
    std::shared_ptr<HttpRequest> Fetch(const std::string& path, const Http::Options& options = {}) {
        auto request = Http::Get(path.starts_with("http") ? path : server + path, options);
        EXPECT_TRUE(WaitFor([&] { return request->IsDone(); })) << path;
        return request;
    }
};
}

TEST_F(DocumentTest, HandlesParallelAndAbandonedRequests) {
    std::vector<std::shared_ptr<HttpRequest>> requests;
    for (int i = 0; i < 8; ++i) requests.push_back(Http::Get(server + (i % 2 ? "/none.json" : "/a/one.json")));
    requests[2].reset();
    EXPECT_TRUE(WaitFor([&] { return std::ranges::all_of(requests, [](const auto& each) { return !each || each->IsDone(); }); }));
    EXPECT_EQ(requests[0]->Body(), "{\"n\": 1}");
    EXPECT_FALSE(requests[1]->IsOk());
    EXPECT_EQ(requests[1]->Error(), "the server answered with status 404");
}

TEST_F(DocumentTest, NothingOutsideItsFolderIsServed) {
    // Sent as raw text, since the HTTP client would normalize such paths.
    for (const std::string path : {"/../secret", "/a/../../secret", "//etc/passwd", "/a", "/", "/a/%2e%2e/%2e%2e/secret"}) {
        Network::Response answer;
        bool isDone = false;
        Network::SendTcp(
            {.host = LocalAddress(), .port = std::stoi(server.substr(server.rfind(':') + 1)), .message = "GET " + path + " HTTP/1.1\r\n\r\n"},
            [&](Network::Response got) {
                answer = std::move(got);
                isDone = true;
            });
        ASSERT_TRUE(WaitFor([&] { return isDone; }));
        EXPECT_TRUE(answer.bytes.starts_with("HTTP/1.1 404")) << path << ": " << answer.bytes;
    }
}

TEST_F(DocumentTest, RejectsUnsafeAddressesAndLongOrSlowAnswers) {
    EXPECT_EQ(Fetch("/a/one.json", {.maxBytes = 4})->Error(), "the answer is too long");
    for (const char* address :
         {"", "file:///etc/passwd", "http://example.org/", "http://127.example.org/", "http://127.0.0.1@example.org/", "ftp://127.0.0.1/"}) {
        const auto request = Http::Get(address);
        EXPECT_TRUE(request->IsDone() && !request->IsOk() && request->Body().empty()) << address;
    }
    Servers::Configure({.documents = folder, .delay = 60});
    EXPECT_FALSE(Fetch("/a/one.json", {.timeout = 0.1f})->IsOk());
}

TEST_F(DocumentTest, ServersUseAnotherPortIfTheirsIsTaken) {
    Servers::Stop();
    ServerConfig::Use({.documentServer = "http://" + LocalAddress() + ":" + std::to_string(Servers::DocumentPort)});
    const Network::Listener other(LocalAddress(), Servers::DocumentPort, [](auto) -> asio::awaitable<void> { co_return; });
    ASSERT_TRUE(Servers::Start(LocalAddress()));
    for (const std::string& address : {ServerConfig::Get().documentServer, Servers::Site()})
        EXPECT_EQ(Fetch(address + "/a/one.json")->Body(), "{\"n\": 1}");
}

TEST(Site, ServesThePagesThatTheGameLinksTo) {
    struct Case {
        std::string path, status, type, text;
    };
    for (const auto& [path, status, type, text] :
         {Case{"privacy-policy", "200 OK", "text/html; charset=utf-8", "Datenschutz"},
          Case{"terms-of-service", "200 OK", "text/html; charset=utf-8", "Nutzung"}, Case{"pages.css", "200 OK", "text/css", "body"},
          Case{"films", "404 Not Found", "text/html; charset=utf-8", "Hier ist noch nichts"},
          Case{"a/../films", "404 Not Found", "text/html; charset=utf-8", "Hier ist noch nichts"}}) {
        const std::string answer = Servers::RespondTo("GET /" + path + " HTTP/1.1\r\n\r\n");
        EXPECT_TRUE(answer.starts_with("HTTP/1.1 " + status + "\r\nContent-Type: " + type + "\r\n")) << path << ": " << answer;
        EXPECT_NE(answer.find(text), std::string::npos) << path << ": " << answer;
    }
}

TEST_F(DocumentTest, FramesWaitForAnswersWhilePatienceIsSet) {
    Network::SetMaxFrameWait(20);
    const auto request = Http::Get(server + "/a/one.json");
    Frame::Advance(1.0f / 60);
    EXPECT_TRUE(request->IsOk()) << request->Error();
    Network::SetMaxFrameWait(0);
}

TEST_F(DocumentTest, PingsCountRepliesAndErrors) {
    struct Case {
        int echoes, pings;
        float replyTimeout;
        int replies;
    };
    for (const auto& [echoes, pings, replyTimeout, replies] : {Case{-1, 5, 20, 5}, Case{1, 2, 0.5f, 1}, Case{0, 1, 0.5f, 0}}) {
        Servers::Configure({.echoes = echoes});
        Network::PingResult echo{-1, -1};
        Network::Ping({.host = LocalAddress(),
                       .port = ServerConfig::Get().checkPort,
                       .text = "Hello",
                       .count = pings,
                       .replyTimeout = replyTimeout,
                       .pause = 0.01f},
                      [&](Network::PingResult got) { echo = got; });
        EXPECT_TRUE(WaitFor([&] { return echo.replies >= 0; }));
        EXPECT_EQ(echo.replies, replies);
        EXPECT_EQ(echo.errors, 0);
    }
    Servers::Stop();
    Network::PingResult refused{-1, -1};
    Network::Ping({.host = LocalAddress(), .port = ServerConfig::Get().checkPort, .text = "Hello", .count = 2, .pause = 0},
                  [&](Network::PingResult got) { refused = got; });
    EXPECT_TRUE(WaitFor([&] { return refused.replies >= 0; }));
    EXPECT_EQ(refused.errors, 2);
}

/// The server sends its pieces one by one, then closes the connection or keeps it open. An open connection that falls silent counts as
/// finished after a short wait.
TEST(Exchange, EndsWhenTheServerFallsSilentOrHangsUp) {
    struct Case {
        std::vector<std::string> pieces;
        bool hangsUp;
        Network::Response::Result result;
        std::string bytes;
    };
    using Result = Network::Response::Result;
    const std::vector<Case> cases = {
        {{"whole"}, true, Result::Ok, "whole"},
        {{"sp", "lit"}, true, Result::Ok, "split"},
        {{"cut"}, false, Result::Ok, "cut"},
        {{}, true, Result::Ok, ""},
        {{}, false, Result::Failed, ""},                     // never answers
        {{std::string(100, 'x')}, true, Result::Failed, ""}, // longer than allowed
    };
    for (const Case& each : cases) {
        tcp::acceptor acceptor(Network::Io(), tcp::endpoint(asio::ip::make_address(LocalAddress()), 0));
        std::thread server([&] {
            tcp::socket client = acceptor.accept();
            char request[3];
            asio::read(client, asio::buffer(request));
            asio::error_code ignored;
            for (const std::string& piece : each.pieces) {
                asio::write(client, asio::buffer(piece), ignored);
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
            if (!each.hangsUp) asio::read(client, asio::buffer(request), ignored); // until the client disconnects
        });
        std::optional<Network::Response> answer;
        Network::SendTcp({.host = LocalAddress(),
                          .port = acceptor.local_endpoint().port(),
                          .message = "ask",
                          .timeout = each.pieces.empty() && !each.hangsUp ? 0.5f : 20,
                          .idleTimeout = each.hangsUp ? 20 : 0.2f,
                          .maxBytes = 50},
                         [&](Network::Response got) { answer = std::move(got); });
        EXPECT_TRUE(WaitFor([&] { return answer.has_value(); }));
        server.join();
        EXPECT_EQ(answer->result, each.result) << answer->error;
        EXPECT_EQ(answer->bytes, each.bytes);
    }
    std::optional<Network::Response> refused, unknown;
    Network::SendTcp({.host = LocalAddress(), .port = 1}, [&](Network::Response got) { refused = std::move(got); });
    Network::SendTcp({.host = "no where", .port = 1}, [&](Network::Response got) { unknown = std::move(got); });
    EXPECT_TRUE(WaitFor([&] { return refused && unknown; }));
    EXPECT_EQ(refused->result, Result::Unreachable);
    EXPECT_EQ(unknown->result, Result::Unreachable);
}

/// The expected bytes were made with other programs.
TEST(Packing, MatchesTheStandardFormats) {
    using namespace Codec;
    const std::string key = *FromHex("000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f"),
                      vector = *FromHex("0f0e0d0c0b0a09080706050403020100");
    EXPECT_EQ(ToHex(*Encrypt("Autovore", key, vector)), "aec680b3c0947403b85668ae0abc4f5f");
    EXPECT_EQ(Decrypt(*Encrypt("Autovore", key, vector), key, vector), "Autovore");
    EXPECT_EQ(Decrypt("no whole block", key, vector), std::nullopt);
    EXPECT_EQ(Encrypt("x", "short key", vector), std::nullopt);

    EXPECT_EQ(Inflate(*FromHex("cbcbcf55c8c3c400"), 100), "nom nom nom nom nom nom");
    EXPECT_EQ(Inflate(Deflate(std::string(100000, 'x')), 100000), std::string(100000, 'x'));
    EXPECT_EQ(Inflate(Deflate(std::string(100000, 'x')), 99999), std::nullopt);
    EXPECT_EQ(Inflate(Deflate("cut off").substr(0, 4), 100), std::nullopt);

    EXPECT_EQ(ToHex(ToUtf16("a\u00e4\u20ac\U0001F697")), "6100e400ac203dd897de");
    EXPECT_EQ(FromUtf16(ToUtf16("a\u00e4\u20ac\U0001F697")), "a\u00e4\u20ac\U0001F697");
    EXPECT_EQ(FromUtf16(ToUtf16("\xff\xe2\x82")), "\uFFFD\uFFFD");
}

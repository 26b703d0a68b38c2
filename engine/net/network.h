#pragma once

#include <functional>
#include <string>

/// Network requests, run on a thread of their own. Results are passed to the main loop in a later frame.
namespace Network {
/// A request that gets its own TCP connection.
struct TcpRequest {
    std::string host;
    int port = 0;
    std::string message;
    float timeout = 20;         ///< seconds allowed for each step: connecting, sending, waiting for the response
    float idleTimeout = 1;      ///< seconds without data after which the response is complete
    size_t maxBytes = 16 << 20; ///< a longer response is an error
};
struct Response {
    enum class Result { Ok, Unreachable, Failed };

    Result result = Result::Failed; ///< `Unreachable` if there was no connection to the host, `Failed` for any other error
    std::string bytes;
    std::string error;
};
void SendTcp(TcpRequest request, std::function<void(Response)> done);

/// Options of `Ping`, which sends a text to a UDP port `count` times and counts the replies.
struct PingOptions {
    std::string host;
    int port = 0;
    std::string text;
    int count = 1;
    float replyTimeout = 1; ///< seconds to wait for each reply
    float pause = 0.5f;     ///< seconds to pause after each datagram
};
struct PingResult {
    int replies = 0;
    int errors = 0; ///< datagrams that couldn't be sent, or that the host refused
};
void Ping(PingOptions options, std::function<void(PingResult)> done);

/// Lets each frame wait up to `seconds` of real time for open requests. Otherwise a game on virtual time would be over before any
/// server could answer.
void SetMaxFrameWait(float seconds);

/// Makes every frame advance the open requests. Called by each function that starts one.
void AdvanceEveryFrame();
/// Shutdown: stops all requests and servers. Call it before `main` returns, since servers read statics.
void Quit();
}

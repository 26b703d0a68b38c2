#pragma once

#include <functional>
#include <string>

/// Sockets that wait on a thread of their own. What comes of it is told on the main loop, in a later frame.
namespace Network {
/// One request and its answer over a TCP connection of its own.
struct Exchange {
    std::string host;
    int port = 0;
    std::string request;
    float timeout = 20;         ///< seconds for connecting, for writing and for each piece of the answer
    float silence = 1;          ///< the answer is over when nothing came for so many seconds
    size_t maxBytes = 16 << 20; ///< a longer answer is an error
};
struct Answer {
    enum class Result { Ok, Unreachable, Failed };

    Result result = Result::Failed; ///< Unreachable: no such host, or it refuses
    std::string bytes;
    std::string error;
};
void Ask(Exchange exchange, std::function<void(Answer)> done);

/// Sends a text to a UDP port again and again and counts the datagrams that come back.
struct Knocks {
    std::string host;
    int port = 0;
    std::string text;
    int count = 1;
    float patience = 1; ///< seconds that each waits for an answer
    float pause = 0.5f; ///< seconds after each
};
struct Echo {
    int replies = 0;
    int errors = 0; ///< knocks that couldn't be sent, or that the host refused
};
void Knock(Knocks knocks, std::function<void(Echo)> done);

/// Frames wait up to so many real seconds for open requests and exchanges. Without that a game on virtual time would be through before
/// any server could answer.
void SetPatience(float seconds);

/// Moves requests and answers on with every frame. Whoever starts one has it called.
void TakePart();
/// The end of the program: nobody is served any more. Servers read what goes when `main` returns.
void Quit();
}

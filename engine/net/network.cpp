#include "engine/net/network.h"

#include "engine/core/workers.h"
#include "engine/net/listener.h"
#include "engine/net/transfers.h"
#include "engine/scene/frame.h"
#include "engine/scene/routine.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <optional>
#include <thread>
#include <utility>

using asio::ip::tcp;
using asio::ip::udp;

namespace Network {
namespace {
using Clock = std::chrono::steady_clock;

Clock::duration Seconds(float seconds) { return std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(seconds)); }

class Thread {
public:
    explicit Thread(asio::io_context& io) : _io(io) {
        Workers::Run([] {}); // creates the workers before this thread, so that they end after it
        _thread = std::thread([this] { _io.run(); });
    }
    ~Thread() {
        _io.stop();
        _thread.join();
    }

private:
    asio::io_context& _io;
    asio::executor_work_guard<asio::io_context::executor_type> _guard = asio::make_work_guard(_io);
    std::thread _thread;
};

std::atomic<int> openRequests = 0;
float maxFrameWait = 0;

/// Runs in every frame. Advances requests, and waits for them as long as `maxFrameWait` allows.
void Advance() {
    const auto end = Clock::now() + Seconds(maxFrameWait);
    while (Http::Advance() || openRequests > 0) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now()).count();
        if (left <= 0) break;
        curl_multi_poll(Http::Transfers(), nullptr, 0, int(left), nullptr); // returns early when a request ends
    }
    if (maxFrameWait > 0) Workers::RunCallbacks();
}

/// Cancels the socket's pending operation when the time is up.
template<class Socket> class Deadline {
public:
    explicit Deadline(Socket& socket) : _socket(socket), _timer(socket.get_executor()) {}
    void Set(float seconds) {
        isOver = false;
        _timer.expires_after(Seconds(seconds));
        _timer.async_wait([this, alive = std::weak_ptr(_alive)](const asio::error_code& error) {
            if (error || alive.expired() || _timer.expiry() > Clock::now()) return;
            isOver = true;
            asio::error_code ignored;
            _socket.cancel(ignored);
        });
    }
    bool isOver = false;

private:
    Socket& _socket;
    asio::steady_timer _timer;
    std::shared_ptr<bool> _alive = std::make_shared<bool>();
};

/// Resolves a host name within `seconds`. Without that limit the system may take far longer to give up on a name server.
template<class Protocol> asio::awaitable<typename Protocol::endpoint> Find(std::string host, int port, float seconds, asio::error_code& error) {
    struct Search {
        typename Protocol::resolver resolver;
        asio::steady_timer timeout;
        typename Protocol::endpoint endpoint;
        asio::error_code error = asio::error::timed_out;
    };
    const auto executor = co_await asio::this_coro::executor;
    const auto search = std::make_shared<Search>(Search{typename Protocol::resolver(executor), asio::steady_timer(executor, Seconds(seconds))});
    search->resolver.async_resolve(Protocol::v4(), host, std::to_string(port), [search](const asio::error_code& failure, const auto& results) {
        search->error = failure;
        if (!failure) search->endpoint = results.begin()->endpoint();
        search->timeout.cancel();
    });
    asio::error_code canceled;
    co_await search->timeout.async_wait(CatchError(canceled));
    search->resolver.cancel(); // drops a lookup that is still queued
    error = search->error;
    co_return search->endpoint;
}

asio::awaitable<Response> Talk(TcpRequest request) {
    using Result = Response::Result;
    const auto executor = co_await asio::this_coro::executor;
    asio::error_code error;
    const auto endpoint = co_await Find<tcp>(request.host, request.port, request.timeout, error);
    if (error) co_return Response{Result::Unreachable, "", error.message()};

    tcp::socket socket(executor);
    Deadline deadline(socket);
    deadline.Set(request.timeout);
    co_await socket.async_connect(endpoint, CatchError(error));
    if (error) co_return Response{Result::Unreachable, "", deadline.isOver ? "the server doesn't answer" : error.message()};

    deadline.Set(request.timeout);
    co_await asio::async_write(socket, asio::buffer(request.message), CatchError(error));
    if (error) co_return Response{Result::Failed, "", deadline.isOver ? "the server takes nothing" : error.message()};

    // Responses don't state their length: one is complete when the server falls silent or hangs up.
    std::string bytes;
    char piece[8196];
    for (float timeout = request.timeout;; timeout = request.idleTimeout) {
        deadline.Set(timeout);
        const size_t count = co_await socket.async_read_some(asio::buffer(piece), CatchError(error));
        if (bytes.size() + count > request.maxBytes) co_return Response{Result::Failed, "", "the answer is too long"};
        bytes.append(piece, count);
        asio::error_code ignored;
        if (!error || (deadline.isOver && socket.available(ignored) > 0)) continue; // data has arrived, but this thread was late on a busy computer
        if (error == asio::error::eof || (deadline.isOver && !bytes.empty())) co_return Response{Result::Ok, std::move(bytes), ""};
        co_return Response{Result::Failed, "", deadline.isOver ? "the server stays silent" : error.message()};
    }
}

asio::awaitable<PingResult> Listen(PingOptions options) {
    const auto executor = co_await asio::this_coro::executor;
    PingResult result;
    std::optional<udp::socket> socket;
    for (int ping = 0; ping < options.count; ++ping) {
        asio::error_code error;
        if (!socket) {
            const auto endpoint = co_await Find<udp>(options.host, options.port, options.replyTimeout, error);
            if (!error) socket.emplace(executor).connect(endpoint, error);
        }
        if (!error) socket->send(asio::buffer(options.text), 0, error);
        if (!error) {
            Deadline deadline(*socket);
            deadline.Set(options.replyTimeout);
            char piece[64];
            co_await socket->async_receive(asio::buffer(piece), CatchError(error));
            if (!error) ++result.replies;
            if (deadline.isOver) error = {}; // silence isn't an error
        }
        if (error) {
            ++result.errors;
            socket.reset();
        }
        co_await Pause(options.pause);
        char late[64];
        while (socket && socket->available(error) > 0 && !error) { // late replies are counted, too
            socket->receive(asio::buffer(late), 0, error);
            if (!error) ++result.replies;
        }
    }
    co_return result;
}

Routine DeliverLater(float seconds, std::function<void(PingResult)> done, PingResult result) {
    co_await RealSeconds(seconds);
    done(result);
}

/// Runs `work` on the network thread and calls `done` on the main loop. The network thread only moves `done`, since what it captured
/// belongs to the main loop.
template<class Result> void Start(asio::awaitable<Result> work, std::function<void(Result)> done, std::atomic<int>* open = nullptr) {
    AdvanceEveryFrame();
    if (open) ++*open;
    asio::co_spawn(Io(), std::move(work), [done = std::move(done), open](std::exception_ptr, Result result) mutable {
        Workers::RunOnMainLoop([done = std::move(done), result = std::move(result)] { done(result); });
        if (!open) return;
        --*open;
        curl_multi_wakeup(Http::Transfers());
    });
}
}

asio::io_context& Io() {
    static asio::io_context& io = *new asio::io_context; // never destroyed, since that would wait for a name server that doesn't answer
    static const Thread thread(io);
    return io;
}

void SendTcp(TcpRequest request, std::function<void(Response)> done) { Start(Talk(std::move(request)), std::move(done), &openRequests); }
void Ping(PingOptions options, std::function<void(PingResult)> done) {
    if (maxFrameWait > 0) { // leaves out the pauses between pings, which would block frames, and delays the result by as much
        const float pauses = std::exchange(options.pause, 0.0f) * float(options.count);
        done = [pauses, done = std::move(done)](PingResult result) { Routines::Start(nullptr, DeliverLater(pauses, done, result)); };
    }
    Start(Listen(std::move(options)), std::move(done), maxFrameWait > 0 ? &openRequests : nullptr);
}
void SetMaxFrameWait(float seconds) { maxFrameWait = seconds; }

void AdvanceEveryFrame() { Frame::AddCallback(Frame::Stage::Input, Advance); }

void Quit() {
    RunOnNetworkThread([] { Io().stop(); });
}
}

#include "engine/core/workers.h"

#include "engine/core/log.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace Workers {
namespace {
struct Job {
    std::function<void()> work, done;
};
struct Queue {
    std::deque<Job> jobs;
    std::condition_variable wake;
};

class Crew {
public:
    Crew() {
        for (int i = 0; i < Count; ++i) _threads.emplace_back([this] { Work(normal); });
        _threads.emplace_back([this] { Work(urgent); });
    }
    ~Crew() { Quit(); }
    void Quit() {
        {
            const std::lock_guard lock(_mutex);
            _quits = true;
        }
        normal.wake.notify_all();
        urgent.wake.notify_all();
        for (std::thread& thread : _threads) thread.join();
        _threads.clear();
    }

    void Add(Queue& queue, Job job) {
        {
            const std::lock_guard lock(_mutex);
            queue.jobs.push_back(std::move(job));
            ++_open;
        }
        queue.wake.notify_one();
    }

    void RunOnMainLoop(std::function<void()> call) {
        const std::lock_guard lock(_mutex);
        _done.push_back(std::move(call));
    }

    std::vector<std::function<void()>> TakeDone() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_done, {});
    }

    void WaitForAll() {
        std::unique_lock lock(_mutex);
        _idle.wait(lock, [this] { return _open == 0; });
    }

    const int Count = int(std::max(2u, std::thread::hardware_concurrency())) - 1; ///< number of threads for the `normal` queue
    Queue normal, urgent;

private:
    void Work(Queue& queue) {
        for (;;) {
            Job job;
            {
                std::unique_lock lock(_mutex);
                queue.wake.wait(lock, [&] { return _quits || !queue.jobs.empty(); });
                if (_quits) return;
                job = std::move(queue.jobs.front());
                queue.jobs.pop_front();
            }
            try {
                job.work();
            } catch (const std::exception& error) {
                Log::Error("A worker's job failed: {}", error.what());
            }
            job.work = nullptr; // destroys what the job captured, before the job counts as finished
            const std::lock_guard lock(_mutex);
            if (job.done) _done.push_back(std::move(job.done));
            if (--_open == 0) _idle.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _idle;
    std::vector<std::function<void()>> _done;
    int _open = 0;
    bool _quits = false;
    std::vector<std::thread> _threads;
};

Crew& TheCrew() {
    static Crew crew;
    return crew;
}
}

void Run(std::function<void()> job, std::function<void()> done) { TheCrew().Add(TheCrew().normal, {std::move(job), std::move(done)}); }
void RunUrgent(std::function<void()> job, std::function<void()> done) { TheCrew().Add(TheCrew().urgent, {std::move(job), std::move(done)}); }

void RunOnMainLoop(std::function<void()> call) { TheCrew().RunOnMainLoop(std::move(call)); }

void ForEach(int count, const std::function<void(int)>& job) {
    struct SharedState {
        std::atomic<int> next = 0, left;
        std::mutex mutex;
        std::condition_variable over;
        std::exception_ptr error;
    };
    if (count <= 0) return;
    const auto state = std::make_shared<SharedState>();
    state->left = count;
    const auto help = [state, count, &job] {
        for (int i; (i = state->next++) < count;) {
            try {
                job(i);
            } catch (...) {
                const std::lock_guard lock(state->mutex);
                state->error = std::current_exception();
            }
            if (--state->left == 0) {
                const std::lock_guard lock(state->mutex);
                state->over.notify_all();
            }
        }
    };
    // Helpers that start too late find nothing left to do and never touch `job`.
    for (int i = 1; i < std::min(count, TheCrew().Count + 1); ++i) Run(help);
    help();
    std::unique_lock lock(state->mutex);
    state->over.wait(lock, [&] { return state->left == 0; });
    if (state->error) std::rethrow_exception(state->error);
}

void RunCallbacks() {
    for (const auto& done : TheCrew().TakeDone()) {
        try {
            done();
        } catch (const std::exception& error) {
            Log::Error("What follows a worker's job failed: {}", error.what());
        }
    }
}

void Finish() {
    TheCrew().WaitForAll();
    RunCallbacks();
}

void Quit() { TheCrew().Quit(); }
}

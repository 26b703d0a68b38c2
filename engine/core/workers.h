#pragma once

#include <functional>

/// Worker threads, which take work off the main loop.
namespace Workers {
/// Runs `job` on a worker thread and then, even if it threw, `done` on the main thread in a later frame. A job must share no data with
/// the main thread except what it is given.
void Run(std::function<void()> job, std::function<void()> done = {});
/// Runs a job on a thread reserved for short jobs, such as saving the game, so that it never waits behind a long one.
void RunUrgent(std::function<void()> job, std::function<void()> done = {});
/// Runs `call` on the main thread in a later frame. For use by threads that aren't workers.
void RunOnMainLoop(std::function<void()> call);
/// Runs `job(0)` to `job(count - 1)` on all threads and returns when they have finished. Rethrows an exception of a job.
void ForEach(int count, const std::function<void(int)>& job);
/// Runs the callbacks that wait for the main thread. Called every frame.
void RunCallbacks();
/// Waits until all jobs have finished, then runs their callbacks.
void Finish();
/// Shutdown: running jobs finish, queued ones are dropped. Call it before `main` returns, since jobs may read statics.
void Quit();
}

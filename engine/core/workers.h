#pragma once

#include <functional>

/// Threads that help the main loop out.
namespace Workers {
/// Runs the job on some thread and then, even if it threw, `done` on the main loop, in a later frame. Jobs share nothing with the
/// main loop but what they are given.
void Run(std::function<void()> job, std::function<void()> done = {});
/// The same on a thread that never does anything long, for what mustn't wait behind it: a save that the player relies on.
void RunFirst(std::function<void()> job, std::function<void()> done = {});
/// Calls it on the main loop, in a later frame. For threads that aren't workers.
void Tell(std::function<void()> call);
/// Runs `job(0)` to `job(count - 1)` on all threads and returns when all are over. What one throws is thrown again here.
void ForEach(int count, const std::function<void(int)>& job);
/// Calls what is done. Part of every frame.
void Deliver();
/// Waits until no job is left and delivers.
void Finish();
/// The end of the program: what runs is ended, nothing else begins. Jobs read what goes when `main` returns.
void Quit();
}

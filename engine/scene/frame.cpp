#include "engine/scene/frame.h"

#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float Longest = 0.1f; // seconds that pass for the game at once, however long loading a scene took

struct Clock {
    double now = 0, realNow = 0;
    float delta = 0, realDelta = 0, frameDelta = 0;
    float scale = 1, step = 0.02f;
    // Physics steps that are due, including a fraction of a step. Counted in steps, not in seconds: otherwise, several steps would be
    // due at once when slow motion shortens them.
    double pendingSteps = 0;
    int frames = 0;
    float dueFrames = 0; // see `AdvanceAndDraw`; between its calls, the fraction of a frame that is left over, negative if too many have run
    int perPicture = 1, untilDrawn = 1;
    bool halted = false;
};
Clock& TheClock() {
    static Clock clock;
    return clock;
}

auto& Stages() {
    static std::array<std::vector<void (*)()>, size_t(Frame::Stage::Reset) + 1> stages;
    return stages;
}

void Run(Frame::Stage stage) {
    const auto& works = Stages()[size_t(stage)];
    for (size_t i = 0; i < works.size(); ++i) { // a callback may register others
        try {
            works[i]();
        } catch (const std::exception& error) {
            Log::Error("A part of the frame failed: {}", error.what());
        }
    }
}
}

namespace Time {
double Now() { return TheClock().now; }
float Delta() { return TheClock().delta; }
double RealNow() { return TheClock().realNow; }
float RealDelta() { return TheClock().realDelta; }
int FrameCount() { return TheClock().frames; }
float Scale() { return TheClock().scale; }
void SetScale(float scale) { TheClock().scale = std::isfinite(scale) ? std::max(0.0f, scale) : 0; }
void SetHalted(bool halted) { TheClock().halted = halted; }
bool IsHalted() { return TheClock().halted; }
float Step() { return TheClock().step; }
void SetStep(float seconds) { TheClock().step = std::isfinite(seconds) ? std::max(0.0f, seconds) : 0; }
}

namespace Frame {
bool AddCallback(Stage stage, void (*work)()) {
    auto& works = Stages()[size_t(stage)];
    if (std::ranges::find(works, work) == works.end()) works.push_back(work);
    return true;
}

float StepFraction() { return std::clamp(float(TheClock().pendingSteps), 0.0f, 1.0f); }

void Advance(float realSeconds) {
    Clock& clock = TheClock();
    World& world = World::Get();
    ++clock.frames;
    clock.realDelta = clock.halted ? 0 : std::clamp(realSeconds, 0.0f, Longest);
    clock.realNow += clock.realDelta;

    Workers::RunCallbacks();
    Run(Stage::Input);
    const Ref<Scene> before = &Scenes::Active();
    world.RunLoads();
    if (!before || before != &Scenes::Active()) clock.pendingSteps = 0; // a new scene doesn't inherit a partial step
    Run(Stage::Loads);

    clock.frameDelta = clock.realDelta * clock.scale;
    clock.now += clock.frameDelta;
    if (clock.step > 0) clock.pendingSteps += clock.frameDelta / clock.step;
    // Allows for rounding: frames of 1/60 s don't add up to steps of 0.02 s exactly.
    while (clock.step > 0 && clock.scale > 0 && clock.pendingSteps >= 0.9999) {
        clock.pendingSteps -= 1;
        clock.delta = clock.step;
        Run(Stage::BeforeStep);
        world.RunFirstFrames();
        world.RunHook(World::Step);
        Run(Stage::Simulate);
    }
    clock.pendingSteps = std::max(clock.pendingSteps, 0.0);
    clock.delta = clock.frameDelta;

    Run(Stage::BeforeFrame);
    world.RunFirstFrames();
    world.RunHook(World::Frame);
    Routines::Run();
    Run(Stage::Animate);
    world.RunFirstFrames();
    world.RunHook(World::Late);
    Run(Stage::Layout);
    const bool isLast = !world.loads.empty(); // the next frame loads a scene, so this one stays on the screen for a while
    if (clock.untilDrawn == 1 || isLast) {
        Run(Stage::Paint);
        Run(Stage::Draw);
    }
    Run(Stage::End);
    world.BuryTheDead();
}

void AdvanceAndDraw(float realSeconds) {
    Clock& clock = TheClock();
    const float seconds = std::min(realSeconds, Longest), frames = seconds * 60;
    clock.dueFrames = frames > 1.05f || clock.dueFrames < 0 ? clock.dueFrames + frames : 1; // screens with 59 Hz count as 60
    clock.perPicture = std::max(1, int(std::lround(clock.dueFrames)));
    clock.dueFrames = std::max(-1.0f, clock.dueFrames - float(clock.perPicture));
    for (int left = clock.perPicture; left > 0; --left) {
        clock.untilDrawn = left;
        Advance(seconds / float(clock.perPicture));
    }
    clock.perPicture = 1; // for frames that are run singly
}

int PerPicture() { return TheClock().perPicture; }
int UntilDrawn() { return TheClock().untilDrawn; }

void Reset() {
    World::Get().Clear();
    TheClock() = {};
    Run(Stage::Reset);
}
}

#pragma once

#include "engine/scene/scenes.h"
#include "game/contracts/fight.h"
#include "game/foundation/instances.h"

#include <functional>
#include <string>

/// Small helpers used all over the game: delayed actions, the time scale, messages. Every scene load drops the delayed actions without
/// calling them.
class GameFuncs : public DontDestroyOnLoadInstance<GameFuncs> {
public:
    static constexpr int FRAMES_IN_1_SECOND = 50;

    /// `time` is in game seconds, which stand still while the time scale is 0.
    RoutineHandle DoActionAfterTime(float time, std::function<void()> action);
    RoutineHandle DoActionAfterRealTime(float time, std::function<void()> action);
    /// If `countFrame` is 0 or less, calls `action` immediately.
    RoutineHandle DoActionAfterFrame(int countFrame, std::function<void()> action);
    RoutineHandle DoActionAfterOneFrame(std::function<void()> action) { return DoActionAfterFrame(1, std::move(action)); }
    /// Drops all delayed actions and resets the time scale. Called before every scene load.
    void StopAllActions();

    /// Sets the time scale, unless another `Fight::Hold` keeps it lower.
    static void ChangeTimeScale(float newTimeScale);
    /// Changes the time scale by `step` every 0.01 real seconds until it reaches the new one. Waits while the level is paused.
    static void ChangeTimeScaleSmooth(float newTimeScale, float step, std::function<void()> onComplete = {});
    static float ChangeValToByStep(float curVal, float targetVal, float step);
    /// Converts seconds to physics steps, of which there are 50 per second. Ignores fractions of a second: 2.9 s give 100 steps.
    /// Infinity gives 0.
    static int TimeToFixedFrames(float time);

    /// Shows a short message on the screen, like a phone's toast.
    static void ShowMessage(const std::string& text);

private:
    Routine After(Wait wait, std::function<void()> action);
    Routine Ramp(float newTimeScale, float step, std::function<void()> onComplete);

    Fight::Hold _timeScale;
    RoutineHandle _changeTimeScaleSmooth;

    FIELDS_OF(DontDestroyOnLoadInstance<GameFuncs>)
};

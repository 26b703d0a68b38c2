#pragma once

#include "engine/scene/scenes.h"
#include "game/contracts/fight.h"
#include "game/foundation/instances.h"

#include <functional>
#include <string>

/// Small services that nearly everybody uses: actions after a while, the pace of time. Its delayed
/// actions are dropped at every load of a scene, without being called.
class GameFuncs : public DontDestroyOnLoadInstance<GameFuncs> {
public:
    static constexpr int FRAMES_IN_1_SECOND = 50;

    /// Game seconds; waits while the time scale is 0.
    RoutineHandle DoActionAfterTime(float time, std::function<void()> action);
    RoutineHandle DoActionAfterRealTime(float time, std::function<void()> action);
    /// 0 or less: at once, inside the call.
    RoutineHandle DoActionAfterFrame(int countFrame, std::function<void()> action);
    RoutineHandle DoActionAfterOneFrame(std::function<void()> action) { return DoActionAfterFrame(1, std::move(action)); }
    /// What every load of a scene begins with.
    void StopAllActions();

    /// Sets the pace of time, unless somebody holds it slower (`Fight::Hold`).
    static void ChangeTimeScale(float newTimeScale);
    /// Moves there by `step` every 0.01 real seconds; holds still while the level is paused.
    static void ChangeTimeScaleSmooth(float newTimeScale, float step, std::function<void()> onComplete = {});
    static float ChangeValToByStep(float curVal, float targetVal, float step);
    /// Whole seconds in physics steps: 2.9 s give 100. Infinity gives 0.
    static int TimeToFixedFrames(float time);

    /// A short line on the screen, as the phone shows them.
    static void ShowMessage(const std::string& text);

private:
    Routine After(Wait wait, std::function<void()> action);
    Routine Ramp(float newTimeScale, float step, std::function<void()> onComplete);

    Fight::Hold _timeScale;
    RoutineHandle _changeTimeScaleSmooth;

    FIELDS_OF(DontDestroyOnLoadInstance<GameFuncs>)
};

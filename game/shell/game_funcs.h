#pragma once

#include "engine/core/date_time.h"
#include "engine/core/math.h"
#include "engine/core/random.h"
#include "engine/scene/scenes.h"
#include "game/contracts/fight.h"
#include "game/foundation/instances.h"
#include "game/foundation/time_left.h"

#include <functional>
#include <string>
#include <vector>

/// Small services that nearly everybody uses: actions after a while, the pace of time, texts of the time left. Its delayed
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

    static TimeSpan GetDeltaTime(DateTime dtStart, DateTime dtEnd) { return dtEnd - dtStart; }
    /// Less than a millisecond left.
    static bool IsTimeUp(TimeSpan timeSpanLeft) { return ::IsTimeUp(timeSpanLeft); }
    /// The two largest units, "1D 5H"; empty when nothing is left.
    static std::string GetStrTimeLeft(TimeSpan timeSpan) { return ::GetStrTimeLeft(timeSpan); }
    static std::string GetStrTimeLeft(DateTime dtStart, DateTime dtEnd) { return ::GetStrTimeLeft(dtEnd - dtStart); }

    /// A short line on the screen, as the phone shows them.
    static void ShowMessage(const std::string& text);

    static Vec3 Abs(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
    /// The range must hold another value.
    static int RandomIntWithoutVal(int minVal, int maxVal, int withoutVal);
    static float RandomFloatOf100Percent();
    /// The values of an enum in ascending order, without -1.
    template<NamedEnum T> static std::vector<T> GetArrByEnum() {
        std::vector<T> values = EnumValues<T>();
        std::erase_if(values, [](T value) { return int(value) == -1; });
        std::ranges::sort(values, {}, [](T value) { return unsigned(value); });
        return values;
    }
    template<NamedEnum T> static T RandomEnumValue() {
        const auto values = EnumValues<T>();
        return values.at(size_t(Random::Range(0, int(values.size()))));
    }
    template<class T> static bool TryRemoveOverflow(std::vector<T>& list, int neededCount) {
        if (int(list.size()) <= neededCount) return false;
        list.resize(size_t(std::max(0, neededCount)));
        return true;
    }
    static SceneObject& Instantiate(const SceneObject& original, Transform& placeHolder);

private:
    Routine After(float time, bool real, std::function<void()> action);
    Routine AfterFrames(int countFrame, std::function<void()> action);
    Routine Ramp(float newTimeScale, float step, std::function<void()> onComplete);

    Fight::Hold _timeScale;
    RoutineHandle _changeTimeScaleSmooth;

    FIELDS_OF(DontDestroyOnLoadInstance<GameFuncs>)
};

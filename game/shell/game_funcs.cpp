#include "game/shell/game_funcs.h"

#include "engine/device/device.h"
#include "engine/scene/time.h"
#include "game/foundation/localization.h"
#include "game/shell/game.h"

COMPONENT(GameFuncs)

RoutineHandle GameFuncs::DoActionAfterTime(float time, std::function<void()> action) { return Start(After(Seconds(time), std::move(action))); }
RoutineHandle GameFuncs::DoActionAfterRealTime(float time, std::function<void()> action) {
    return Start(After(RealSeconds(time), std::move(action)));
}
RoutineHandle GameFuncs::DoActionAfterFrame(int countFrame, std::function<void()> action) {
    if (countFrame > 0) return Start(After(Frames(countFrame), std::move(action)));
    action();
    return {};
}

Routine GameFuncs::After(Wait wait, std::function<void()> action) {
    co_await wait;
    action();
}

void GameFuncs::StopAllActions() {
    StopRoutines();
    _timeScale.Release(); // otherwise a slow motion would never end
}

void GameFuncs::ChangeTimeScale(float newTimeScale) {
    Instance()._changeTimeScaleSmooth.Stop();
    Instance()._timeScale.Set({.timeScale = newTimeScale});
}

void GameFuncs::ChangeTimeScaleSmooth(float newTimeScale, float step, std::function<void()> onComplete) {
    GameFuncs& self = Instance();
    self._changeTimeScaleSmooth.Stop();
    self._changeTimeScaleSmooth = self.Start(self.Ramp(newTimeScale, step, std::move(onComplete)));
}

Routine GameFuncs::Ramp(float newTimeScale, float step, std::function<void()> onComplete) {
    for (float pace = _timeScale.Held().timeScale; std::abs(pace - newTimeScale) > 0.001f;) {
        pace = ChangeValToByStep(pace, newTimeScale, step * Time::RealDelta() / 0.01f);
        _timeScale.Set({.timeScale = pace});
        do co_await NextFrame();
        while (Game::IsPause());
    }
    _timeScale.Set({.timeScale = newTimeScale});
    if (onComplete) onComplete();
}

float GameFuncs::ChangeValToByStep(float curVal, float targetVal, float step) {
    return curVal < targetVal ? std::min(curVal + step, targetVal) : std::max(curVal - step, targetVal);
}

int GameFuncs::TimeToFixedFrames(float time) { return std::isinf(time) && time > 0 ? 0 : ToInt(double(ToInt(time)) * FRAMES_IN_1_SECOND); }

void GameFuncs::ShowMessage(const std::string& text) { Device::ShowMessage(text); }

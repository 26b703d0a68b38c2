#include "game/foundation/sound_events.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"

COMPONENT(StudioEventEmitterController)
COMPONENT(RadioSoundInterference)

void StudioEventEmitterController::SetParamVal(float val) { studioEventEmitter->SetParameter(param, val); }

void StudioEventEmitterController::StartChangingParamToVal(float targetVal) {
    _curVal_OnStartChange = studioEventEmitter->Parameter(param);
    _targetVal = targetVal;
    _curTime = maxVal - std::abs(_curVal_OnStartChange - targetVal);
    _isActive = true;
}

void StudioEventEmitterController::OnFrame() {
    if (!_isActive) return;
    _curTime += Time::Delta();
    _isActive = _curTime < timeChangingVal;
    SetParamVal(_isActive ? Lerp(_curVal_OnStartChange, _targetVal, _curTime / timeChangingVal) : _targetVal);
}

Routine RadioSoundInterference::Disturb() {
    for (;;) {
        co_await Seconds(Random::Range(minTimeToInterference, maxTimeToInterference));
        const float length = Random::Range(minTimeDuringInterference, maxTimeDuringInterference);
        for (float time = 0; time < length; time += timeDuringWaveInterference) {
            _targetInterference = Random::Range(minAmplitude, maxAmplitude);
            co_await Seconds(timeDuringWaveInterference);
        }
        _targetInterference = 0;
    }
}

void RadioSoundInterference::OnFrame() {
    _curInterference = Clamp01(MoveTowards(_curInterference, _targetInterference, speed * Time::Delta()));
    studioEventEmitter->SetParameter("inteference_lvl", _curInterference);
}

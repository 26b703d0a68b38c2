#pragma once

#include "engine/sound/sound.h"

/// Changes a parameter of a playing sound gradually.
class StudioEventEmitterController : public Component {
public:
    void SetParamVal(float val);
    /// Changes the parameter gradually. The whole range takes `timeChangingVal` seconds, smaller changes take less. By default,
    /// changes by half the range or less are immediate.
    void StartChangingParamToVal(float targetVal);

    FIELDS_OF(Component, studioEventEmitter, param, minVal, maxVal, timeChangingVal)
    METHODS_OF(Component, StartChangingParamToVal)

protected:
    void OnFrame() override;

private:
    Ref<SoundEmitter> studioEventEmitter;
    std::string param = "is_ON";
    float minVal = 0, maxVal = 1;
    float timeChangingVal = 0.5f; // seconds
    bool _isActive = false;
    float _curTime = 0, _targetVal = 0, _curVal_OnStartChange = 0;
};

/// Adds interference to the sound of a radio from time to time.
class RadioSoundInterference : public Component {
public:
    FIELDS_OF(Component, studioEventEmitter, minTimeToInterference, maxTimeToInterference, minTimeDuringInterference, maxTimeDuringInterference,
              timeDuringWaveInterference, minAmplitude, maxAmplitude, speed)

protected:
    void OnFirstFrame() override { Start(Disturb()); }
    void OnFrame() override;

private:
    Routine Disturb();

    Ref<SoundEmitter> studioEventEmitter;
    float minTimeToInterference = 2, maxTimeToInterference = 5, minTimeDuringInterference = 2, maxTimeDuringInterference = 5; // seconds
    float timeDuringWaveInterference = 0.1f;                                                                                  // seconds
    float minAmplitude = 0, maxAmplitude = 1;
    float speed = 2; // change of the amplitude per second
    float _targetInterference = 0, _curInterference = 0;
};

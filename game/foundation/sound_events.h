#pragma once

#include "engine/sound/sound.h"

/// Moves one parameter of a running sound, from where it is to where it shall be.
class StudioEventEmitterController : public Component {
public:
    void SetParamVal(float val);
    /// In `timeChangingVal` seconds for the whole range. With half of it or less to go it is there in the next frame.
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

/// A radio that is disturbed now and then.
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
    float speed = 2; // of the amplitude, a second
    float _targetInterference = 0, _curInterference = 0;
};

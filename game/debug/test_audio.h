#pragma once

#include "engine/ui/controls.h"

#include <string>

/// Plays random sounds from the list of `AudioManager`.
class AudioManagerExample : public Component {
public:
    void PlayOrStop();
    void PlayAsync();
    void PlayMusic();
    void StopMusic();
    void PauseMusic();
    void StopAll();
    void PauseAll();

    FIELDS_OF(Component, _none, _sound, _pauseMusic, _pauseAll)
    METHODS_OF(Component, PlayOrStop, PlayAsync, PlayMusic, StopMusic, PauseMusic, StopAll, PauseAll)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    Ref<SceneObject> _none; ///< shown when the list is empty
    Ref<Button> _sound, _pauseMusic, _pauseAll;
    std::string id; // id of the sound that the button stops
};

#pragma once

#include "engine/core/fields.h"
#include "engine/sound/sound.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// An entry of assets/sounds/audio.xml: the short name of a sound, and the folder of its event, such as "event:/UI/".
struct AudioFile {
    std::string fileName, fullPath;
    FIELDS(fileName, fullPath)
};
struct AudioSerialization {
    std::vector<AudioFile> files;
    FIELDS(files)
};

/// Plays sounds by short names, for trying them out: any number of sounds together, but only one music track. Everything can be paused
/// and resumed. Calls take effect in the next frame, in their order; only `Play` and changes of the volume take effect immediately.
class AudioManager : public Component {
public:
    static AudioManager& instance();
    /// Maps short names to folders, as listed in assets/sounds/audio.xml.
    const std::map<std::string, std::string>& fileNames() const { return _fileNames; }

    /// Plays a sound and returns its id, which is its short name. Returns an empty id if there is no such sound, and nothing if sounds
    /// are off. With `async`, the same sound can play several times at once; without it, returns nothing if the sound is already playing.
    std::optional<std::string> Play(const std::string& fileName, float volume, bool loop, bool async);
    /// True for paused sounds, too.
    bool IsSoundPlaying(const std::string& id) const;
    void Stop(const std::string& id);
    void StopAll();
    void Pause();
    void Resume();
    bool IsPaused() const { return p_paused; }
    void SetSoundVolume(float volume);
    void SetSoundEnabled(bool enabled);

    void PlayBackgroundMusic(const std::string& fileName);
    void StopBackgroundMusic();
    void PauseBackgroundMusic();
    void ResumeBackgroundMusic();
    bool IsBackgroundPaused() const { return p_pausedBackground; }
    void SetMusicVolume(float volume);
    void SetMusicEnabled(bool enabled);

    FIELDS_OF(Component, _music, _sounds)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    struct Clip {
        std::string id;
        Ref<SoundEmitter> source;
        bool loops;
    };

    /// Returns the path of the sound's event. If it can't be played, logs a warning and returns nothing.
    std::optional<std::string> Find(const std::string& name) const;
    void Later(std::function<void()> work) { Start(InNextFrame(std::move(work))); }
    static Routine InNextFrame(std::function<void()> work);

    Ref<SoundEmitter> _music;
    Ref<Transform> _sounds;
    std::map<std::string, std::string> _fileNames;
    std::vector<Clip> allClips;        // playing or paused, oldest first
    std::vector<std::string> playList; // ids of the sounds that were started with `async` off, and can't be started again until they end
    bool p_paused = false, p_pausedBackground = false;
    float p_musicVolume = 1;
    bool _enabledSound = true, _enabledMusic = true;
};

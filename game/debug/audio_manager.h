#pragma once

#include "engine/core/fields.h"
#include "engine/sound/sound.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// One clip of the list: the folder of its event, such as "event:/UI/", and the rest.
struct AudioFile {
    std::string fileName, fullPath;
    FIELDS(fileName, fullPath)
};
struct AudioSerialization {
    std::vector<AudioFile> files;
    FIELDS(files)
};

/// Plays sounds by short names, for those who try sounds out: many at once, and one piece of music. What it plays can be halted
/// and goes on from there. Halting, stopping and all that is about the music happen in the next frame, in the order of the calls.
class AudioManager : public Component {
public:
    static AudioManager& instance();
    /// Short names and folders, from assets/sounds/audio.xml.
    const std::map<std::string, std::string>& fileNames() const { return _fileNames; }

    /// Returns the sound's id: its short name. Nothing when sounds are off, or when it sounds already and isn't `async`; an empty
    /// one when no such clip is listed.
    std::optional<std::string> Play(const std::string& fileName, float volume, bool loop, bool async);
    /// Halted ones sound, too.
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

    /// The path of its event; nothing, and a line in the log, when it can't be played.
    std::optional<std::string> Find(const std::string& name) const;
    void Later(std::function<void()> work) { Start(InNextFrame(std::move(work))); }
    static Routine InNextFrame(std::function<void()> work);

    Ref<SoundEmitter> _music;
    Ref<Transform> _sounds;
    std::map<std::string, std::string> _fileNames;
    std::vector<Clip> allClips;        // those that aren't over, in the order of their starts
    std::vector<std::string> playList; // of those that sound once at a time
    bool p_paused = false, p_pausedBackground = false;
    float p_musicVolume = 1;
    bool _enabledSound = true, _enabledMusic = true;
};

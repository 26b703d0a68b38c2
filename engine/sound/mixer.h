#pragma once

#include "engine/core/math.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_bank.h"

#include <AL/alc.h>

#include <array>
#include <memory>
#include <optional>

/// Plays all sounds through OpenAL. For use in engine/sound only.
class Mixer {
public:
    static Mixer& Get();

    /// With `intoMemory` nothing is heard: `ReadSamples` returns the samples instead.
    bool Start(bool intoMemory = false);
    void Stop();
    /// Silences everything and waits until the device has faded out, since a sound that is cut off clicks.
    void Hush();
    /// Opens the sound device if it was lost, or missing at the start, and resumes all loops.
    void Reopen();
    /// Returns the next samples, left and right interleaved.
    std::vector<float> ReadSamples(float seconds);
    SoundBank& Bank();

    /// Renders a sound in the background, so that it can play without delay the first time.
    void Prepare(std::string_view path);
    /// The source of a sound: a point or an emitter. With neither, the sound is equally loud everywhere. `parameter` is set to `value` for
    /// this play only.
    struct Cue {
        const Vec3* position = nullptr;
        SoundEmitter* emitter = nullptr;
        std::string_view parameter = {};
        float value = 0;
    };
    void Play(std::string_view path, const Cue& cue);
    void StopEmitter(const SoundEmitter& emitter, bool ringsOut = true);
    /// Whether anything that the emitter plays is audible, paused or waiting.
    bool IsBusyFor(const SoundEmitter& emitter) const;
    void StopAll();
    void Suspend(bool suspended);

    std::vector<std::string> TakePlayed();

    std::array<float, 4> volumes = {1, 1, 1, 1}; ///< one per SoundBus
    std::vector<SoundListener*> listeners;       ///< the newest last

private:
    Mixer();

    struct Voice {
        unsigned source = 0;
        const Recipe* recipe = nullptr; ///< null: this voice is free
        SoundEvent* event = nullptr;
        Ref<SoundEmitter> emitter;
        bool isEmitted = false; ///< started by an emitter: ends if the emitter is destroyed
        Vec3 position;
        bool isPositional = false, ends = false, isPaused = false;
        float fade = 0, tone = 1, loudness = 1, liveDb = 0, liveSt = 0;
        int tier = 0; ///< tier of the music; 0 always plays
        float tierVolume = 1;
        std::string_view parameter; ///< name of the parameter set for this play, owned by `recipe`
        float value = 0;
        uint64_t order = 0;
    };
    /// A sound requested before it was rendered, or a loop that lost its voice to another sound.
    struct Waiting {
        SoundEvent* event;
        int part; ///< below 0: all parts
        std::optional<Vec3> position;
        Ref<SoundEmitter> emitter;
        std::string parameter;
        float value;
        double since;
    };

    void Update();
    void FreeUnheard(SoundEvent& event);
    void UpdateListener();
    void PlayAmbience();
    void Duck(float time);
    void StartWaiting();
    void Begin(SoundEvent& event, const Cue& cue, int onlyPart = -1);
    /// False when no voice is free.
    bool BeginPart(const Recipe& recipe, SoundEvent& event, SoundEvent::Part& part, const Cue& cue);
    static void Vary(Voice& voice);
    void ResumeLater(SoundEvent& event, const Recipe& recipe, SoundEmitter& emitter);
    Voice* FreeVoice(const Recipe& recipe, const SoundEvent& event, bool isPositional, Vec3 position);
    float LoudnessAtEar(const Recipe& recipe, bool isPositional, Vec3 position) const;
    void Tune(Voice& voice, float time);
    void PauseAndResume();
    void SetRoom(const Room& room);

    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    std::unique_ptr<SoundBank> _bank;
    std::vector<Voice> _voices;
    std::vector<Waiting> _waiting;
    std::vector<const SoundEvent*> _played; ///< ring buffer for `TakePlayed`
    size_t _playedCount = 0;
    std::array<float, 4> _ducks{};
    std::string _environment;
    SoundEvent* _ambience = nullptr; ///< the current ambience; null: none
    bool _isAmbiencePlaying = false;
    Vec3 _ear;
    uint64_t _order = 0;
    unsigned _room = 0;   ///< OpenAL's effect slot for reverb; 0: none
    float _roomGain = 0;  ///< gain of the effect slot `_room` while the sound isn't suspended
    bool _isLost = false; ///< no device at the start, or it was lost
    double _nextTry = 0;  ///< when to try to open the device again, in real time
};

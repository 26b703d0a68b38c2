#pragma once

#include "engine/core/math.h"
#include "engine/sound/sound_bank.h"
#include "engine/sound/sound.h"

#include <AL/alc.h>

#include <array>
#include <memory>
#include <optional>

/// All that sounds at present. Used by the sound folder alone.
class Mixer {
public:
    static Mixer& Get();

    /// Where `intoMemory`, what sounds is taken with `Take` instead of being heard.
    bool Start(bool intoMemory = false);
    void Stop();
    /// Lets all fade within a moment and waits for it: a wave that is cut clicks.
    void Hush();
    /// When the device was lost, or wasn't there at the start: opens it, and goes on with every loop.
    void Reopen();
    /// The next samples, left and right in turn.
    std::vector<float> Take(float seconds);
    SoundBank& Bank();

    /// Lets it be rendered, so that the first play isn't late.
    void Prepare(std::string_view path);
    /// Where a sound comes from, if it has a place, and the parameter that is set for this play alone.
    struct Cue {
        const Vec3* position = nullptr;
        SoundEmitter* emitter = nullptr;
        std::string_view parameter = {};
        float value = 0;
    };
    void Play(std::string_view path, const Cue& cue);
    void StopEmitter(const SoundEmitter& emitter, bool ringsOut = true);
    /// Whether something of it sounds or waits to.
    bool IsBusyFor(const SoundEmitter& emitter) const;
    void StopAll();
    void Suspend(bool suspended);

    std::vector<std::string> TakePlayed();

    std::array<float, 4> volumes = {1, 1, 1, 1}; ///< by SoundBus
    std::vector<SoundListener*> listeners;       ///< the newest last

private:
    Mixer();

    struct Voice {
        unsigned source = 0;
        const Recipe* recipe = nullptr; ///< null while it is free
        SoundEvent* event = nullptr;
        Ref<SoundEmitter> emitter;
        bool isEmitted = false; ///< ends with its emitter
        Vec3 position;
        bool isInSpace = false, ends = false, isPaused = false;
        float fade = 0, tone = 1, loudness = 1, liveDb = 0, liveSt = 0;
        int tier = 0; ///< of music
        float tierShare = 1;
        std::string_view parameter; ///< the one that was given for this play, of the recipe
        float value = 0;
        uint64_t order = 0;
    };
    /// Asked for before it was rendered, or a loop that had to give way.
    struct Waiting {
        SoundEvent* event;
        int part; ///< or all, below 0
        std::optional<Vec3> position;
        Ref<SoundEmitter> emitter;
        std::string parameter;
        float value;
        double since;
    };

    void Update();
    void FreeUnheard(SoundEvent& event);
    void Hear();
    void PlayPlace();
    void Duck(float time);
    void BeginWaiting();
    void Begin(SoundEvent& event, const Cue& cue, int onlyPart = -1);
    /// False when there is no room for it.
    bool BeginPart(const Recipe& recipe, SoundEvent& event, SoundEvent::Part& part, const Cue& cue);
    static void Vary(Voice& voice);
    void ComeBackLater(SoundEvent& event, const Recipe& recipe, SoundEmitter& emitter);
    Voice* FreeVoice(const Recipe& recipe, const SoundEvent& event, bool isInSpace, Vec3 position);
    float LoudnessAtEar(const Recipe& recipe, bool isInSpace, Vec3 position) const;
    void Tune(Voice& voice, float time);
    void HaltAndGoOn();
    void SetRoom(const Room& room);

    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    std::unique_ptr<SoundBank> _bank;
    std::vector<Voice> _voices;
    std::vector<Waiting> _waiting;
    std::vector<const SoundEvent*> _played; ///< a ring of the newest
    size_t _playedCount = 0;
    std::array<float, 4> _ducks{};
    std::string _placeName;
    SoundEvent* _place = nullptr; ///< its ambience
    bool _isPlacePlaying = false;
    Vec3 _ear;
    uint64_t _order = 0;
    unsigned _room = 0;   ///< the device's slot for reverberation
    float _roomGain = 0;  ///< of that slot, unless all is hushed
    bool _isLost = false; ///< there was no device at the start, or it went away
    double _nextTry = 0;  ///< to open it again, real time
};

#include "engine/sound/mixer.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <random>
#include <thread>

namespace {
constexpr size_t MostVoices = 48, MostPlayed = 500;
constexpr float Loudness = 0.9f; // master volume

/// Uses its own random number generator, so that sounds never affect the game.
int Chance(int count) {
    static std::minstd_rand source;
    return int(source() % unsigned(count));
}
float Chance(float min, float max) { return min + (max - min) * float(Chance(1001)) / 1000; }

float Gain(float db) { return db <= -60 ? 0 : std::pow(10.0f, db / 20); }

template<class Function> Function Load(const char* name) { return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name)); }

/// OpenAL's reverb, which some devices lack.
struct Reverb {
    LPALEFFECTI setEffect = nullptr;
    LPALEFFECTF tuneEffect = nullptr;
    LPALAUXILIARYEFFECTSLOTI setSlot = nullptr;
    LPALAUXILIARYEFFECTSLOTF tuneSlot = nullptr;
    unsigned effect = 0;

    /// Returns the effect slot that sources send to; 0 when there is none.
    unsigned Make() {
        const auto makeEffect = Load<LPALGENEFFECTS>("alGenEffects");
        const auto makeSlot = Load<LPALGENAUXILIARYEFFECTSLOTS>("alGenAuxiliaryEffectSlots");
        setEffect = Load<LPALEFFECTI>("alEffecti");
        tuneEffect = Load<LPALEFFECTF>("alEffectf");
        setSlot = Load<LPALAUXILIARYEFFECTSLOTI>("alAuxiliaryEffectSloti");
        tuneSlot = Load<LPALAUXILIARYEFFECTSLOTF>("alAuxiliaryEffectSlotf");
        unsigned slot = 0;
        makeEffect(1, &effect);
        setEffect(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
        tuneEffect(effect, AL_REVERB_GAIN, 1);
        makeSlot(1, &slot);
        tuneSlot(slot, AL_EFFECTSLOT_GAIN, 0);
        return alGetError() == AL_NO_ERROR ? slot : 0;
    }
} reverb;

/// Adds the game's sound folder to XDG_CONFIG_DIRS, as the last folder in which OpenAL looks for settings: the player's own take
/// precedence. This has to happen before other threads start, since they may read the environment.
const int moves = [] {
    const char* folders = SDL_getenv("XDG_CONFIG_DIRS");
    const std::string before = folders && *folders ? folders : "/etc/xdg";
    return SDL_setenv("XDG_CONFIG_DIRS", (before + ":" + (Files::Assets() / "sounds").string()).c_str(), 1);
}();

// PipeWire can pose as a JACK server. The game would then stay on the output that it started with.
const int knowsPipeWire = SDL_setenv("PIPEWIRE_NOJACK", "1", 0);

// OpenAL and ALSA log a dozen lines whenever there is no device. The game's own line is enough.
const int quiet = SDL_setenv("ALSOFT_LOGLEVEL", "0", 0);

void Ignore(const char*, int, const char*, int, const char*, ...) {}
void QuietAlsa() {
    static void* const library = SDL_LoadObject("libasound.so.2");
    void* const setHandler = library ? SDL_LoadFunction(library, "snd_lib_error_set_handler") : nullptr;
    if (setHandler) reinterpret_cast<int (*)(decltype(&Ignore))>(setHandler)(Ignore);
}
}

Mixer::Mixer() { _played.reserve(MostPlayed); }

Mixer& Mixer::Get() {
    static Mixer& mixer = *new Mixer();
    return mixer;
}

SoundBank& Mixer::Bank() {
    if (!_bank) _bank = std::make_unique<SoundBank>();
    return *_bank;
}

bool Mixer::Start(bool intoMemory) {
    QuietAlsa();
    static constexpr ALCint Limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0}; // a big fight would clip without a limiter
    static constexpr ALCint Format[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                        ALC_FLOAT_SOFT,           ALC_FREQUENCY,   Synth::Rate,
                                        ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
    _device = intoMemory ? Load<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr) : alcOpenDevice(nullptr);
    _context = _device ? alcCreateContext(_device, intoMemory ? Format : Limited) : nullptr;
    if (!_context) {
        if (!std::exchange(_isLost, true)) Log::Warning("There is no sound device; the game is silent");
        if (_device) alcCloseDevice(_device);
        return false;
    }
    alcMakeContextCurrent(_context);
    alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
    alListenerf(AL_GAIN, Loudness);
    _room = alcIsExtensionPresent(_device, "ALC_EXT_EFX") ? reverb.Make() : 0;
    _voices.reserve(MostVoices);
    Frame::AddCallback(Frame::Stage::End, [] { Get().Update(); });
    Workers::Run(SoundCache::DropOldVersions);
    for (SoundEmitter* emitter : Scenes::FindAll<SoundEmitter>(Scenes::Which::All)) { // emitters created before the device was open
        Prepare(emitter->Event());
        if (emitter->IsPlaying()) Play(emitter->Event(), {.emitter = emitter});
    }
    for (const auto& folder : Recipes::Get().early) Bank().RequestFolder(folder); // all other sounds are rendered on demand
    return true;
}

void Mixer::Stop() {
    if (!_context) return;
    for (Voice& voice : _voices) alDeleteSources(1, &voice.source);
    _voices.clear();
    _waiting.clear();
    _environment.clear();
    _ambience = nullptr;
    _bank->Clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(_context);
    alcCloseDevice(_device);
    _context = nullptr;
}

std::vector<float> Mixer::ReadSamples(float seconds) {
    std::vector<float> samples(size_t(seconds * Synth::Rate) * 2);
    Load<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(_device, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
}

void Mixer::Prepare(std::string_view path) {
    SoundEvent* event = _context ? Bank().Find(path) : nullptr;
    if (event) Bank().Request(*event);
}

void Mixer::Play(std::string_view path, const Cue& cue) {
    SoundEvent* event = Bank().Find(path);
    if (!event) {
        Log::Error("There is no sound \"{}\"", path);
        return;
    }
    if (_played.size() < MostPlayed) _played.push_back(event);
    else _played[_playedCount % MostPlayed] = event;
    ++_playedCount;
    if (!_context) return;
    Bank().Request(*event);
    if (event->IsReady()) return Begin(*event, cue);
    const auto position = cue.position ? std::optional(*cue.position) : std::nullopt;
    _waiting.push_back({event, -1, position, cue.emitter, std::string(cue.parameter), cue.value, Time::RealNow()});
}

std::vector<std::string> Mixer::TakePlayed() {
    std::vector<std::string> paths;
    const size_t count = std::min(_playedCount, _played.size());
    for (size_t i = _playedCount - count; i < _playedCount; ++i) {
        const SoundEvent& event = *_played[i % MostPlayed];
        paths.push_back(event.path + (event.Loops() ? "~" : ""));
    }
    _played.clear();
    _playedCount = 0;
    return paths;
}

void Mixer::StopEmitter(const SoundEmitter& emitter, bool ringsOut) {
    std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.emitter == &emitter; });
    for (Voice& voice : _voices)
        if (voice.emitter == &emitter) {
            voice.ends = !ringsOut || voice.recipe->loop > 0;
            voice.isEmitted = false;
            voice.emitter = nullptr;
        }
}

bool Mixer::IsBusyFor(const SoundEmitter& emitter) const {
    const auto isIts = [&](const auto& each) { return each.emitter == &emitter; };
    return std::ranges::any_of(_waiting, isIts) || std::ranges::any_of(_voices, isIts);
}

void Mixer::StopAll() {
    _waiting.clear();
    _isAmbiencePlaying = false;
    for (Voice& voice : _voices) voice.ends = true;
}

void Mixer::Hush() {
    if (!_context) return;
    alListenerf(AL_GAIN, 0);
    if (_room) reverb.tuneSlot(_room, AL_EFFECTSLOT_GAIN, 0);    // otherwise the reverb keeps ringing
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // the device is still playing what it has buffered
}

void Mixer::Suspend(bool suspended) {
    if (!_context || !alcIsExtensionPresent(_device, "ALC_SOFT_pause_device")) return;
    if (suspended) {
        Hush();
        // Pauses the fight's sounds if the game was paused since the last frame, and stops UI sounds. Otherwise players would hear the
        // rest of both after resuming.
        PauseAndResume();
        for (const Voice& voice : _voices)
            if (voice.recipe && voice.recipe->loop == 0 && voice.event->bus == SoundBus::UI && !voice.isPaused) alSourceStop(voice.source);
    } else {
        alListenerf(AL_GAIN, Loudness);
        if (_room) reverb.tuneSlot(_room, AL_EFFECTSLOT_GAIN, _roomGain);
    }
    Load<void (*)(ALCdevice*)>(suspended ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT")(_device);
}

void Mixer::Begin(SoundEvent& event, const Cue& cue, int onlyPart) {
    if (!cue.emitter && event.lastPlay >= 0 && Time::RealNow() - event.lastPlay < 0.03) return;
    event.row = event.lastPlay >= 0 && Time::RealNow() - event.lastPlay < 8 ? event.row + 1 : 0;
    event.lastPlay = Time::RealNow();
    for (size_t i = 0; i < event.parts.size(); ++i) {
        const Recipe& recipe = (*event.recipes)[i];
        if (onlyPart >= 0 && onlyPart != int(i)) continue;
        if (!BeginPart(recipe, event, event.parts[i], cue) && cue.emitter) ResumeLater(event, recipe, *cue.emitter);
    }
    if (const Room* room = Recipes::Get().FindRoom(event.path)) SetRoom(*room);
}

void Mixer::ResumeLater(SoundEvent& event, const Recipe& recipe, SoundEmitter& emitter) {
    if (recipe.loop > 0) _waiting.push_back({&event, int(&recipe - event.recipes->data()), std::nullopt, &emitter, {}, 0, Time::RealNow()});
}

namespace {
/// Picks a random take, never the same twice in a row.
size_t PickTake(SoundEvent::Part& part) {
    const int takes = int(part.buffers.size());
    part.lastTake = takes < 2 || part.lastTake < 0 ? Chance(takes) : (part.lastTake + 1 + Chance(takes - 1)) % takes;
    return size_t(part.lastTake);
}

void SetPositional(unsigned source, const Recipe& recipe, bool isPositional) {
    alSourcei(source, AL_SOURCE_RELATIVE, !isPositional);
    if (alIsExtensionPresent("AL_SOFT_source_spatialize"))
        alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, isPositional ? AL_TRUE : AL_AUTO_SOFT); // otherwise stereo sounds are equally loud everywhere
    alSourcef(source, AL_REFERENCE_DISTANCE, std::max(0.1f, recipe.far / 7));
    alSourcef(source, AL_ROLLOFF_FACTOR, isPositional ? 1 : 0);
    if (alIsExtensionPresent("AL_EXT_SOURCE_RADIUS"))
        alSourcef(source, AL_SOURCE_RADIUS, isPositional ? 2 : 0); // otherwise a passing sound jumps from ear to ear
}
}

/// Varies pitch and volume a little with each play, since players hear some sounds a thousand times.
void Mixer::Vary(Voice& voice) {
    const Recipe& recipe = *voice.recipe;
    const int row = voice.event->row, top = int(recipe.climb.size()) - 1, step = row <= top ? row : top - (row - top) % 2;
    const float climb = top < 0 ? 0 : recipe.climb[size_t(std::max(0, step))];
    voice.tone = std::exp2((Chance(-recipe.vary, recipe.vary) + climb) / 12);
    voice.loudness = Gain(recipe.vary > 0 ? Chance(-1.0f, 0.0f) : 0);
}

bool Mixer::BeginPart(const Recipe& recipe, SoundEvent& event, SoundEvent::Part& part, const Cue& cue) {
    if (part.buffers.empty()) return true;
    const bool isPositional = recipe.far > 0 && (cue.position || cue.emitter), isMusic = recipe.score && recipe.loop > 0;
    const Vec3 position = cue.position ? *cue.position : cue.emitter ? cue.emitter->GetTransform().Position() : Vec3{};
    ALint channels = 1;
    alGetBufferi(part.buffers[0], AL_CHANNELS, &channels);
    // Mono ambience becomes stereo: the same loop left and right, offset by half its length.
    const bool isWide = event.isAmbience && channels == 1 && recipe.loop > 0;
    const bool loops = recipe.loop > 0 && (cue.emitter || &event == _ambience); // without an emitter no one could stop the loop
    const int bars = isMusic ? int(recipe.score->chords.size()) : 0;
    const float start = bars > 8 ? float(Chance(bars / 8) * 8) / float(bars) : 0; // starts music at a random 8-bar section
    unsigned together[8];
    int count = 0;
    for (int i = 0; i < (isMusic ? std::min(int(part.buffers.size()), 8) : isWide ? 2 : 1); ++i) {
        Voice* voice = FreeVoice(recipe, event, isPositional, position);
        if (!voice) break;
        if (voice->recipe && voice->emitter) ResumeLater(*voice->event, *voice->recipe, *voice->emitter);
        const unsigned source = voice->source;
        alSourceStop(source);
        *voice = {.source = source,
                  .recipe = &recipe,
                  .event = &event,
                  .emitter = cue.emitter,
                  .isEmitted = cue.emitter != nullptr,
                  .position = position,
                  .isPositional = isPositional,
                  .fade = recipe.loop > 0 ? 0.0f : 1.0f,
                  .tier = isMusic ? i : 0,
                  .tierVolume = isMusic && i > 0 ? 0.0f : 1.0f,
                  .value = cue.value,
                  .order = ++_order};
        for (const LiveParameter& live : recipe.live)
            if (live.name == cue.parameter) voice->parameter = live.name;
        Vary(*voice);
        const unsigned buffer = part.buffers[isMusic ? size_t(i) : PickTake(part)];
        alSourcei(source, AL_BUFFER, ALint(buffer));
        alSourcei(source, AL_LOOPING, loops);
        SetPositional(source, recipe, isPositional);
        alSource3f(source, AL_POSITION, isWide ? float(i * 2 - 1) : 0, 0, 0);
        ALint bytes = 0;
        alGetBufferi(buffer, AL_SIZE, &bytes);
        alSourcei(source, AL_SAMPLE_OFFSET, ALint(float(bytes / 2 / channels) * (isWide ? float(i) / 2 : start)));
        if (_room) alSource3i(source, AL_AUXILIARY_SEND_FILTER, event.bus == SoundBus::SFX && isPositional ? ALint(_room) : 0, 0, AL_FILTER_NULL);
        Tune(*voice, 1);
        together[count++] = source;
    }
    if (count > 0) alSourcePlayv(count, together);
    return count > 0;
}

float Mixer::LoudnessAtEar(const Recipe& recipe, bool isPositional, Vec3 position) const {
    if (!isPositional) return recipe.level;
    const float distance = Distance(position, _ear), near = std::max(0.1f, recipe.far / 7);
    return distance > recipe.far ? -100 : recipe.level - 20 * std::log10(std::max(distance, near) / near);
}

Mixer::Voice* Mixer::FreeVoice(const Recipe& recipe, const SoundEvent& event, bool isPositional, Vec3 position) {
    // If a sound plays too many times at once, its oldest voice gives way. For a loop, the voice farthest from the listener does,
    // which may be the new one.
    Voice* candidate = nullptr;
    int same = 0;
    for (Voice& voice : _voices)
        if (voice.recipe == &recipe) {
            ++same;
            if (!candidate ||
                (recipe.loop > 0 ? Distance(voice.position, _ear) > Distance(candidate->position, _ear) : voice.order < candidate->order))
                candidate = &voice;
        }
    if (same >= recipe.max && !event.keepsVoice)
        return recipe.loop > 0 && Distance(candidate->position, _ear) < Distance(position, _ear) + 1 ? nullptr : candidate;
    for (Voice& voice : _voices)
        if (!voice.recipe) return &voice;
    if (_voices.size() < MostVoices) {
        unsigned source = 0;
        alGenSources(1, &source);
        if (alGetError() == AL_NO_ERROR) {
            _voices.push_back({.source = source});
            return &_voices.back();
        }
    }
    Voice* quietest = nullptr;
    float least = event.keepsVoice ? 100 : LoudnessAtEar(recipe, isPositional, position);
    for (Voice& voice : _voices) {
        if (voice.event->keepsVoice) continue;
        const float loudness = LoudnessAtEar(*voice.recipe, voice.isPositional, voice.position);
        if (loudness < least) {
            least = loudness;
            quietest = &voice;
        }
    }
    return quietest;
}

/// Updates the volume, pitch and position of a voice.
void Mixer::Tune(Voice& voice, float time) {
    const Recipe& recipe = *voice.recipe;
    if (voice.emitter) voice.position = voice.emitter->GetTransform().Position();
    float db = 0, st = 0, tiers = 0;
    for (const LiveParameter& live : recipe.live) {
        const float value = voice.emitter ? voice.emitter->Parameter(live.name) : live.name == voice.parameter ? voice.value : 0;
        db += live.db.At(value);
        st += live.st.At(value);
        tiers += live.tiers.At(value);
    }
    const float glide = std::min(1.0f, time / 0.05f);
    voice.liveDb += (db - voice.liveDb) * glide;
    voice.liveSt += (st - voice.liveSt) * glide;
    if (voice.tier > 0) voice.tierVolume = MoveTowards(voice.tierVolume, Clamp01(tiers - float(voice.tier - 1)), time / (voice.tier == 1 ? 0.5f : 6));
    voice.fade = MoveTowards(voice.fade, voice.ends ? 0 : 1, time / (voice.ends ? 0.1f : 0.03f));
    const bool isTooFar = voice.isPositional && Distance(voice.position, _ear) > recipe.far;
    const auto bus = size_t(voice.event->bus);
    const float duck = recipe.duck[bus] <= _ducks[bus] ? 0 : _ducks[bus]; // 0 if the sound itself ducks its bus at least as much
    const float volume = volumes[bus] * voice.fade * voice.loudness * Gain(voice.liveDb + duck + 60 * (voice.tierVolume - 1)) *
                         (voice.emitter ? voice.emitter->Volume() : 1);
    alSourcef(voice.source, AL_GAIN, isTooFar ? 0 : std::min(volume, 4.0f));
    alSourcef(voice.source, AL_PITCH, std::clamp(voice.tone * std::exp2(voice.liveSt / 12), 0.25f, 4.0f));
    if (voice.isPositional) alSource3f(voice.source, AL_POSITION, voice.position.x, voice.position.y, -voice.position.z);
}

/// Updates the OpenAL listener: its position is the `SoundListener`'s, but it faces where the camera does, so that left on the screen
/// is heard on the left.
void Mixer::UpdateListener() {
    const Camera* camera = Camera::Main();
    if (!listeners.empty()) _ear = listeners.back()->GetTransform().Position();
    else if (camera) _ear = camera->GetTransform().Position();
    alListener3f(AL_POSITION, _ear.x, _ear.y, -_ear.z);
    if (!camera) return;
    const Vec3 forward = camera->GetTransform().Forward().Flat().Normalized();
    const float turn[] = {forward.x, 0, -forward.z, 0, 1, 0};
    if (forward != Vec3{}) alListenerfv(AL_ORIENTATION, turn);
}

/// Keeps the ambience of the active environment playing.
void Mixer::PlayAmbience() {
    const std::string& name = Atmosphere::Current().name;
    if (name != _environment) {
        _environment = name;
        SoundEvent* const ambience = Bank().Find(std::string(SoundBank::AmbiencePrefix) + name);
        // Environments without ambience, such as those of boss cut scenes, keep the previous one playing.
        const bool keepsPrevious = !ambience && !name.empty();
        if (ambience != _ambience && !keepsPrevious) {
            for (Voice& voice : _voices)
                if (voice.recipe && voice.event == _ambience) voice.ends = true;
            _ambience = ambience;
            _isAmbiencePlaying = false;
            if (_ambience) Bank().Request(*_ambience);
        }
    }
    if (!_ambience || !_ambience->IsReady() || std::exchange(_isAmbiencePlaying, true)) return;
    Begin(*_ambience, {});
}

void Mixer::Duck(float time) {
    std::array<float, 4> wanted{};
    for (const Voice& voice : _voices) {
        if (!voice.recipe || voice.ends || voice.isPaused || volumes[size_t(voice.event->bus)] == 0) continue; // inaudible
        const float near = voice.isPositional ? Clamp01(1 - Distance(voice.position, _ear) / std::max(1.0f, voice.recipe->far)) : 1;
        for (size_t bus = 0; bus < wanted.size(); ++bus)
            wanted[bus] = std::min(wanted[bus], voice.recipe->duck[bus] * near); // the strongest ducking is used
    }
    for (size_t bus = 0; bus < wanted.size(); ++bus)
        _ducks[bus] = MoveTowards(_ducks[bus], wanted[bus], 24 * time / (wanted[bus] < _ducks[bus] ? 0.05f : 0.4f));
}

void Mixer::SetRoom(const Room& room) {
    if (!_room) return;
    reverb.tuneEffect(reverb.effect, AL_REVERB_DECAY_TIME, std::clamp(room.decay, 0.1f, 20.0f));
    reverb.setSlot(_room, AL_EFFECTSLOT_EFFECT, ALint(reverb.effect));
    reverb.tuneSlot(_room, AL_EFFECTSLOT_GAIN, _roomGain = Clamp01(room.gain));
}

void Mixer::StartWaiting() {
    for (size_t i = 0, left = _waiting.size(); left > 0; --left) { // entries that `Begin` adds are left for the next frame
        const bool isLate = !_waiting[i].event->Loops() && Time::RealNow() - _waiting[i].since > 0.25; // a late one-shot is worse than none
        if (!_waiting[i].event->IsReady() && !isLate) {
            ++i;
            continue;
        }
        const Waiting each = std::move(_waiting[i]);
        _waiting.erase(_waiting.begin() + std::ptrdiff_t(i));
        if (each.event->IsReady() && (each.emitter || each.position || !each.event->Loops()))
            Begin(*each.event, {each.position ? &*each.position : nullptr, each.emitter.Get(), each.parameter, each.value}, each.part);
    }
}

/// Pauses and resumes all voices simultaneously, so that the tiers of music stay in sync.
void Mixer::PauseAndResume() {
    unsigned halt[MostVoices], goOn[MostVoices];
    int halted = 0, goingOn = 0;
    for (Voice& voice : _voices) {
        if (!voice.recipe || (voice.ends && voice.isPaused)) continue; // a voice that ends while paused stays silent
        const bool halts = (Time::Scale() == 0 && voice.event->bus == SoundBus::SFX) || (voice.emitter && voice.emitter->IsHalted());
        if (halts == std::exchange(voice.isPaused, halts)) continue;
        if (halts) halt[halted++] = voice.source;
        else goOn[goingOn++] = voice.source;
    }
    alSourcePausev(halted, halt);
    alSourcePlayv(goingOn, goOn);
}

void Mixer::Reopen() {
    ALCint isConnected = ALC_TRUE;
    if (_context && alcIsExtensionPresent(_device, "ALC_EXT_disconnect")) alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected) {
        Log::Warning("The sound device is gone");
        Stop();
        _isLost = true;
    }
    if (!_isLost || Time::RealNow() < _nextTry) return;
    _nextTry = Time::RealNow() + 3;
    if (!Start()) return;
    _isLost = false;
    Log::Info("There is a sound device again");
}

/// Frees music and ambience as soon as they are inaudible: they take as much memory as all other sounds together.
void Mixer::FreeUnheard(SoundEvent& event) {
    const bool isLarge = event.recipes->front().score || event.isAmbience;
    if (!isLarge || !event.Loops() || &event == _ambience) return;
    const auto isIt = [&](const auto& each) { return each.event == &event; };
    if (std::ranges::none_of(_waiting, isIt) && std::ranges::none_of(_voices, [&](const Voice& voice) { return voice.recipe && isIt(voice); }))
        Bank().Release(event);
}

void Mixer::Update() {
    Reopen();
    if (!_context) return;
    const float time = Time::RealDelta();
    UpdateListener();
    PlayAmbience();
    Duck(time);
    for (Voice& voice : _voices) {
        if (!voice.recipe) continue;
        if (voice.isEmitted && !voice.emitter) voice.ends = true;
        ALint state = 0;
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        if ((state == AL_STOPPED && !voice.isPaused) || (voice.ends && voice.fade <= 0)) {
            alSourceStop(voice.source);
            alSourcei(voice.source, AL_BUFFER, 0);
            voice.recipe = nullptr;
            voice.emitter = nullptr;
            FreeUnheard(*voice.event);
            continue;
        }
        Tune(voice, time);
    }
    StartWaiting();
    PauseAndResume();
}

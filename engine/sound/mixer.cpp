#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/render/camera.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/sound/synth.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>

COMPONENT(SoundEmitter)
COMPONENT(SoundListener)

namespace {
float Gain(float db) { return db <= -60 ? 0 : std::pow(10.0f, db / 20); }

std::vector<SoundListener*> listeners;

uint64_t Hash(std::string_view text, uint64_t sum = 14695981039346656037ull) {
    for (const char c : text) sum = (sum ^ uint8_t(c)) * 1099511628211ull;
    return sum;
}
}

/// All that sounds at present.
class Mixer {
public:
    static Mixer& Get() {
        static Mixer& mixer = *new Mixer();
        return mixer;
    }

    bool Start() {
        _device = alcOpenDevice(nullptr);
        _context = _device ? alcCreateContext(_device, nullptr) : nullptr;
        if (!_context) {
            Log::Warning("There is no sound device; the game stays silent");
            return false;
        }
        alcMakeContextCurrent(_context);
        alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
        alListenerf(AL_GAIN, 0.7f);
        static const bool joined = [] {
            Frame::On(Frame::Stage::End, [] { Get().Update(); });
            return true;
        }();
        (void)joined;
        // The interface first, then what every fight needs; the rest on demand.
        std::vector<std::string> first;
        for (const char* folder : {"event:/UI/", "event:/Actors/Player/Mechanics/", "event:/Explosions/", "event:/Objects/"})
            for (const auto& [path, recipes] : Recipes::Get().All())
                if (path.starts_with(folder)) first.push_back(path);
        Prepare(first);
        return true;
    }

    void Stop() {
        if (!_context) return;
        for (Voice& voice : _voices) alDeleteSources(1, &voice.source);
        _voices.clear();
        for (auto& [path, event] : _events)
            for (auto& buffers : event->parts)
                for (const unsigned buffer : buffers) alDeleteBuffers(1, &buffer);
        _events.clear();
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(_context);
        alcCloseDevice(_device);
        _context = nullptr;
        _device = nullptr;
    }

    void Prepare(const std::vector<std::string>& paths) {
        if (_context)
            for (const std::string& path : paths) Load(path);
    }

    void Play(std::string_view path, const Vec3* position, SoundEmitter* emitter, std::string_view name, float value) {
        const std::vector<Recipe>* recipes = Recipes::Get().Find(std::string(path));
        if (!recipes) {
            Log::Error("There is no sound \"{}\"", path);
            return;
        }
        const bool loops = recipes->front().loop > 0;
        played.push_back(std::string(path) + (loops ? "~" : ""));
        if (played.size() > 500) played.erase(played.begin());
        if (!_context) return;
        LoadedEvent& event = Load(std::string(path));
        if (!event.isReady) {
            _waiting.push_back({std::string(path), position ? std::optional(*position) : std::nullopt, emitter, std::string(name), value, Time::RealNow()});
            return;
        }
        if (!emitter && Time::RealNow() - event.lastPlay < 0.03 && event.lastPlay > 0) return;
        event.lastPlay = Time::RealNow();
        for (size_t p = 0; p < recipes->size(); ++p) Begin((*recipes)[p], event, p, path, position, emitter, name, value);
    }

    void StopEmitter(const SoundEmitter& emitter) {
        std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.emitter == &emitter; });
        for (Voice& voice : _voices)
            if (voice.emitter == &emitter) {
                voice.ends = voice.recipe->loop > 0; // single sounds ring out
                voice.emitter = nullptr;
                voice.wasEmitted = false;
            }
    }

    void Suspend(bool suspended) {
        if (!_device || !alcIsExtensionPresent(_device, "ALC_SOFT_pause_device")) return;
        using Change = void (*)(ALCdevice*);
        const auto change = reinterpret_cast<Change>(alcGetProcAddress(_device, suspended ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
        change(_device);
    }

    void StopAll() {
        _waiting.clear();
        for (Voice& voice : _voices) voice.ends = true;
    }

    std::map<std::string, float, std::less<>> buses = {{"bus:/Music", 1}, {"bus:/Music_Overlay", 1}, {"bus:/SFX", 1}, {"bus:/UI", 1}};
    bool worldPaused = false;
    std::vector<std::string> played;

private:
    struct LoadedEvent {
        std::vector<std::vector<unsigned>> parts; // buffers: takes, or tiers of music
        bool isReady = false;
        double lastPlay = 0;
    };
    struct Voice {
        unsigned source = 0;
        const Recipe* recipe = nullptr;
        std::string bus;
        Ref<SoundEmitter> emitter;
        bool wasEmitted = false;
        Vec3 position;
        bool isInSpace = false, ends = false, paused = false;
        float fade = 0, tone = 1, loudness = 1, liveDb = 0, liveSt = 0, tierGain = 1;
        int tier = 0;
        std::string fixedName;
        float fixedValue = 0;
        uint64_t order = 0;
    };
    struct Waiting {
        std::string path;
        std::optional<Vec3> position;
        Ref<SoundEmitter> emitter;
        std::string name;
        float value;
        double since;
    };

    static std::string BusOf(std::string_view path) {
        path.remove_prefix(std::min<size_t>(7, path.size())); // "event:/"
        const std::string_view folder = path.substr(0, path.find('/'));
        return folder == "UI" || folder == "Music" || folder == "Music_Overlay" ? "bus:/" + std::string(folder) : "bus:/SFX";
    }

    LoadedEvent& Load(const std::string& path) {
        std::unique_ptr<LoadedEvent>& event = _events[path];
        if (event) return *event;
        event = std::make_unique<LoadedEvent>();
        const std::vector<Recipe>* recipes = Recipes::Get().Find(path);
        if (!recipes) return *event;
        const auto made = std::make_shared<std::vector<std::vector<Synth::Sound>>>();
        Workers::Run(
            [recipes, path, made] {
                for (const Recipe& recipe : *recipes) {
                    made->emplace_back();
                    const std::string key = std::to_string(Hash(path, RecipesHash()) + made->size());
                    if (ReadCache(key, made->back())) continue;
                    if (recipe.score) made->back() = Synth::RenderScore(recipe);
                    else
                        for (int take = 0; take < recipe.takes; ++take) made->back().push_back(Synth::Render(recipe, uint32_t(Hash(path)) + uint32_t(take) * 97));
                    WriteCache(key, made->back());
                }
            },
            [this, path, made] {
                if (!_context || !_events[path]) return;
                LoadedEvent& ready = *_events[path];
                for (const auto& part : *made) {
                    ready.parts.emplace_back();
                    for (const Synth::Sound& sound : part) {
                        unsigned buffer = 0;
                        alGenBuffers(1, &buffer);
                        alBufferData(buffer, sound.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, sound.samples.data(), ALsizei(sound.samples.size() * 2), Synth::Rate);
                        ready.parts.back().push_back(buffer);
                    }
                }
                ready.isReady = true;
            });
        return *event;
    }

    static uint64_t RecipesHash() {
        static const uint64_t hash = [] {
            const auto text = Files::Read(Files::Assets() / "sounds" / "sounds.json");
            return text ? Hash(*text) : 0;
        }();
        return hash;
    }

    // The cache may vanish or break at any time: then the sounds are made again.
    static bool ReadCache(const std::string& key, std::vector<Synth::Sound>& sounds) {
        std::ifstream file(Files::Cache() / "sounds" / key, std::ios::binary);
        uint32_t count = 0;
        if (!file.read(reinterpret_cast<char*>(&count), 4) || count > 16) return false;
        for (uint32_t i = 0; i < count; ++i) {
            uint32_t head[3];
            if (!file.read(reinterpret_cast<char*>(head), 12) || head[0] > 2 || head[2] > 40'000'000) return false;
            Synth::Sound sound{int(head[0]), std::vector<int16_t>(head[2]), head[1] != 0};
            if (!file.read(reinterpret_cast<char*>(sound.samples.data()), std::streamsize(head[2]) * 2)) {
                sounds.clear();
                return false;
            }
            sounds.push_back(std::move(sound));
        }
        return true;
    }

    static void WriteCache(const std::string& key, const std::vector<Synth::Sound>& sounds) {
        std::error_code error;
        const auto folder = Files::Cache() / "sounds";
        std::filesystem::create_directories(folder, error);
        const auto fresh = folder / (key + ".new");
        {
            std::ofstream file(fresh, std::ios::binary);
            const uint32_t count = uint32_t(sounds.size());
            file.write(reinterpret_cast<const char*>(&count), 4);
            for (const Synth::Sound& sound : sounds) {
                const uint32_t head[] = {uint32_t(sound.channels), uint32_t(sound.loops), uint32_t(sound.samples.size())};
                file.write(reinterpret_cast<const char*>(head), 12);
                file.write(reinterpret_cast<const char*>(sound.samples.data()), std::streamsize(sound.samples.size() * 2));
            }
            if (!file) return;
        }
        std::filesystem::rename(fresh, folder / key, error);
    }

    Voice* FreeVoice(const Recipe& recipe, bool isInSpace) {
        Voice* oldest = nullptr;
        int same = 0;
        for (Voice& voice : _voices)
            if (voice.recipe == &recipe) {
                ++same;
                if (!oldest || voice.order < oldest->order) oldest = &voice;
            }
        if (same >= recipe.max && oldest) return oldest;
        for (Voice& voice : _voices)
            if (!voice.recipe) return &voice;
        if (_voices.size() < 48) {
            Voice voice;
            alGenSources(1, &voice.source);
            if (alGetError() == AL_NO_ERROR) {
                _voices.push_back(std::move(voice));
                return &_voices.back();
            }
        }
        // The farthest gives way, but never the interface, the music or what comes from everywhere.
        Voice* least = nullptr;
        float farthest = 0;
        for (Voice& voice : _voices) {
            const float distance = voice.isInSpace ? Distance(voice.position, _ear) : -1;
            if (distance > farthest) {
                farthest = distance;
                least = &voice;
            }
        }
        return isInSpace && !least ? nullptr : least;
    }

    void Begin(const Recipe& recipe, LoadedEvent& event, size_t part, std::string_view path, const Vec3* position, SoundEmitter* emitter, std::string_view name, float value) {
        const auto& buffers = event.parts.at(part);
        if (buffers.empty()) return;
        const bool isInSpace = recipe.far > 0 && (position || emitter);
        const bool isMusic = recipe.score && recipe.loop > 0;
        std::vector<unsigned> together;
        for (size_t tier = 0; tier < (isMusic ? buffers.size() : 1); ++tier) {
            Voice* voice = FreeVoice(recipe, isInSpace);
            if (!voice) return;
            const unsigned source = voice->source;
            alSourceStop(source);
            *voice = {};
            voice->source = source;
            voice->recipe = &recipe;
            voice->bus = BusOf(path);
            voice->emitter = emitter;
            voice->wasEmitted = emitter != nullptr;
            voice->position = position ? *position : emitter ? emitter->GetTransform().Position() : Vec3{};
            voice->isInSpace = isInSpace;
            voice->tier = int(tier);
            voice->tierGain = tier == 0 ? 1 : 0;
            voice->fixedName = name;
            voice->fixedValue = value;
            voice->order = ++_order;
            voice->fade = recipe.loop > 0 ? 0 : 1;
            // Each play differs a little, since a player hears some of them a thousand times.
            voice->tone = std::exp2(Random::Range(-recipe.vary, recipe.vary) / 12);
            voice->loudness = Gain(recipe.vary > 0 ? Random::Range(-1.0f, 0.0f) : 0);
            const size_t take = isMusic ? tier : size_t(Random::Range(0, int(buffers.size())));
            alSourcei(source, AL_BUFFER, ALint(buffers[take]));
            alSourcei(source, AL_LOOPING, recipe.loop > 0);
            alSourcei(source, AL_SOURCE_RELATIVE, !isInSpace);
            alSourcef(source, AL_REFERENCE_DISTANCE, std::max(0.1f, recipe.far / 7));
            alSourcef(source, AL_ROLLOFF_FACTOR, isInSpace ? 1 : 0);
            if (!isInSpace) alSource3f(source, AL_POSITION, 0, 0, 0);
            Tune(*voice, 1);
            together.push_back(source);
        }
        alSourcePlayv(ALsizei(together.size()), together.data());
    }

    /// Brings loudness, pitch and place up to date. `time` in seconds.
    void Tune(Voice& voice, float time) {
        const Recipe& recipe = *voice.recipe;
        if (voice.emitter) voice.position = voice.emitter->GetTransform().Position();
        float db = 0, st = 0;
        for (const LiveParameter& live : recipe.live) {
            float value = live.name == voice.fixedName ? voice.fixedValue : 0;
            if (voice.emitter) value = voice.emitter->Parameter(live.name);
            if (!live.db.points.empty()) db += live.db.At(value);
            if (!live.st.points.empty()) st += live.st.At(value);
        }
        const float glide = std::min(1.0f, time / 0.05f);
        voice.liveDb += (db - voice.liveDb) * glide;
        voice.liveSt += (st - voice.liveSt) * glide;
        if (voice.tier > 0) { // more of the band the thicker the fight
            const float wanted = voice.emitter ? Clamp01(voice.emitter->Parameter("enemyCount")) : 0;
            voice.tierGain = MoveTowards(voice.tierGain, wanted, time / (voice.tier == 1 ? 0.5f : 6));
        }
        voice.fade = MoveTowards(voice.fade, voice.ends ? 0 : 1, time / (voice.ends ? 0.1f : 0.03f));
        const bool tooFar = voice.isInSpace && Distance(voice.position, _ear) > recipe.far;
        const float duck = _ducks.contains(voice.bus) ? _ducks[voice.bus] : 0;
        const float volume = buses[voice.bus] * voice.fade * voice.loudness * Gain(voice.liveDb + duck) * voice.tierGain * (voice.emitter ? voice.emitter->_volume : 1);
        alSourcef(voice.source, AL_GAIN, tooFar ? 0 : std::min(volume, 4.0f));
        alSourcef(voice.source, AL_PITCH, std::clamp(voice.tone * std::exp2(voice.liveSt / 12), 0.25f, 4.0f));
        if (voice.isInSpace) alSource3f(voice.source, AL_POSITION, voice.position.x, voice.position.y, -voice.position.z);
    }

    void Update() {
        if (!_context) return;
        const float time = Time::RealDelta();
        const Camera* camera = Camera::Main();
        if (!listeners.empty()) _ear = listeners.back()->GetTransform().Position();
        else if (camera) _ear = camera->GetTransform().Position();
        alListener3f(AL_POSITION, _ear.x, _ear.y, -_ear.z);
        if (camera) {
            const Vec3 f = camera->GetTransform().Forward().Flat().Normalized();
            const float turn[] = {f.x, 0, -f.z, 0, 1, 0};
            alListenerfv(AL_ORIENTATION, turn);
        }
        std::map<std::string, float> wanted;
        for (Voice& voice : _voices) {
            if (!voice.recipe) continue;
            if (voice.wasEmitted && !voice.emitter) voice.ends = true;
            ALint state = 0;
            alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
            if ((state == AL_STOPPED && !voice.paused) || (voice.ends && voice.fade <= 0)) {
                alSourceStop(voice.source);
                alSourcei(voice.source, AL_BUFFER, 0);
                voice.recipe = nullptr;
                voice.emitter = nullptr;
                continue;
            }
            const bool halts = worldPaused && voice.bus == "bus:/SFX";
            if (halts != voice.paused) {
                voice.paused = halts;
                if (halts) alSourcePause(voice.source);
                else alSourcePlay(voice.source);
            }
            Tune(voice, time);
            if (!voice.recipe->duckBus.empty() && !voice.ends) {
                const float near = voice.isInSpace ? Clamp01(1 - Distance(voice.position, _ear) / std::max(1.0f, voice.recipe->far)) : 1;
                float& duck = wanted["bus:/" + voice.recipe->duckBus];
                duck = std::min(duck, voice.recipe->duck * near);
            }
        }
        for (auto& [bus, volume] : buses) {
            float& duck = _ducks[bus];
            const float goal = wanted.contains(bus) ? wanted[bus] : 0;
            duck = MoveTowards(duck, goal, 24 * time / (goal < duck ? 0.05f : 0.4f));
        }
        const std::vector<Waiting> waiting = std::exchange(_waiting, {});
        for (const Waiting& each : waiting) {
            const LoadedEvent& event = *_events[each.path];
            const bool isLoop = Recipes::Get().Find(each.path)->front().loop > 0;
            if (!event.isReady) {
                if (isLoop || Time::RealNow() - each.since < 0.25) _waiting.push_back(each); // a late bang is worse than none
                continue;
            }
            const auto& recipes = *Recipes::Get().Find(each.path);
            if (isLoop && !each.emitter) continue;
            for (size_t p = 0; p < recipes.size(); ++p)
                Begin(recipes[p], *_events[each.path], p, each.path, each.position ? &*each.position : nullptr, each.emitter.Get(), each.name, each.value);
        }
    }

    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    std::map<std::string, std::unique_ptr<LoadedEvent>> _events;
    std::vector<Voice> _voices;
    std::vector<Waiting> _waiting;
    std::map<std::string, float, std::less<>> _ducks;
    Vec3 _ear;
    uint64_t _order = 0;
};

namespace Sound {
bool Start() { return Mixer::Get().Start(); }
void Stop() { Mixer::Get().Stop(); }
void PlayOnce(std::string_view path, std::string_view name, float value) { Mixer::Get().Play(path, nullptr, nullptr, name, value); }
void PlayOnce(std::string_view path, Vec3 position, std::string_view name, float value) { Mixer::Get().Play(path, &position, nullptr, name, value); }
bool Exists(std::string_view path) { return Recipes::Get().Find(std::string(path)); }
void Prepare(const std::vector<std::string>& paths) { Mixer::Get().Prepare(paths); }
void PauseWorld(bool paused) { Mixer::Get().worldPaused = paused; }
void StopAll() { Mixer::Get().StopAll(); }
void Suspend(bool suspended) { Mixer::Get().Suspend(suspended); }
std::vector<std::string> TakePlayed() { return std::exchange(Mixer::Get().played, {}); }

void SetBusVolume(std::string_view bus, float volume) {
    auto& buses = Mixer::Get().buses;
    const auto found = buses.find(bus);
    if (found == buses.end()) Log::Error("There is no bus \"{}\"", bus);
    else found->second = Clamp01(volume);
}
float BusVolume(std::string_view bus) {
    const auto found = Mixer::Get().buses.find(bus);
    return found == Mixer::Get().buses.end() ? 0 : found->second;
}
}

SoundEmitter::~SoundEmitter() = default;

void SoundEmitter::SetEvent(std::string path) {
    const bool wasPlaying = _isPlaying;
    Stop();
    _event = std::move(path);
    if (wasPlaying) Play();
}

void SoundEmitter::Play() {
    if (_event.empty() || (_isPlaying && Recipes::Get().Find(_event) && Recipes::Get().Find(_event)->front().loop > 0)) return;
    _isPlaying = true;
    Mixer::Get().Play(_event, nullptr, this, {}, 0);
}

void SoundEmitter::Stop() {
    if (!std::exchange(_isPlaying, false)) return;
    Mixer::Get().StopEmitter(*this);
}

void SoundEmitter::SetParameter(std::string_view name, float value) {
    for (auto& [known, current] : _parameters)
        if (known == name) {
            current = value;
            return;
        }
    _parameters.emplace_back(std::string(name), value);
}

float SoundEmitter::Parameter(std::string_view name) const {
    for (const auto& [known, value] : _parameters)
        if (known == name) return value;
    return 0;
}

void SoundEmitter::OnEnabled() {
    if (_playsOnEnable) Play();
}
void SoundEmitter::OnDisabled() { Stop(); }

void SoundListener::OnEnabled() { listeners.push_back(this); }
void SoundListener::OnDisabled() { std::erase(listeners, this); }

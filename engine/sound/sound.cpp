#include "engine/sound/sound.h"

#include "engine/core/log.h"
#include "engine/sound/mixer.h"

#include <algorithm>

COMPONENT(SoundEmitter)
COMPONENT(SoundListener)

namespace Sound {
namespace {
/// Takes a path like "bus:/Music".
float* VolumeOf(std::string_view path) {
    const auto bus = path.starts_with("bus:/") ? ParseEnum<SoundBus>(path.substr(5)) : std::nullopt;
    if (!bus) Log::Error("There is no bus \"{}\"", path);
    return bus ? &Mixer::Get().volumes[size_t(*bus)] : nullptr;
}
}

bool Start() { return Mixer::Get().Start(); }
void Reopen() { Mixer::Get().Reopen(); }
void Stop() {
    Mixer::Get().Hush();
    Mixer::Get().Stop();
}
void PlayOnce(std::string_view path, std::string_view name, float value) { Mixer::Get().Play(path, {.parameter = name, .value = value}); }
void PlayOnce(std::string_view path, Vec3 position, std::string_view name, float value) {
    Mixer::Get().Play(path, {&position, nullptr, name, value});
}
bool Exists(std::string_view path) { return Mixer::Get().Bank().Find(path) != nullptr; }
void Prepare(std::string_view path) { Mixer::Get().Prepare(path); }
void Suspend(bool suspended) { Mixer::Get().Suspend(suspended); }
void StopAll() { Mixer::Get().StopAll(); }
std::vector<std::string> TakePlayed() { return Mixer::Get().TakePlayed(); }

void SetBusVolume(std::string_view bus, float volume) {
    if (float* current = VolumeOf(bus)) *current = Clamp01(volume);
}
float BusVolume(std::string_view bus) {
    const float* volume = VolumeOf(bus);
    return volume ? *volume : 0;
}
}

void SoundEmitter::SetEvent(std::string path) {
    if (path == _event) return;
    const bool wasPlaying = _isPlaying;
    Stop();
    _event = std::move(path);
    Mixer::Get().Prepare(_event);
    if (wasPlaying) Play();
}

void SoundEmitter::Play() {
    if (_event.empty() || _isPlaying) return;
    Mixer::Get().Play(_event, {.emitter = this});
    const SoundEvent* event = Mixer::Get().Bank().Find(_event);
    _isPlaying = event && event->Loops();
}

void SoundEmitter::Stop() {
    _isPlaying = false;
    Mixer::Get().StopEmitter(*this);
}

void SoundEmitter::Cut() {
    _isPlaying = false;
    Mixer::Get().StopEmitter(*this, false);
}

bool SoundEmitter::IsSounding() const { return _isPlaying || Mixer::Get().IsBusyFor(*this); }

void SoundEmitter::SetParameter(std::string_view name, float value) {
    const auto found = std::ranges::find(_parameters, name, &std::pair<std::string, float>::first);
    if (found != _parameters.end()) found->second = value;
    else _parameters.emplace_back(std::string(name), value);
}

float SoundEmitter::Parameter(std::string_view name) const {
    const auto found = std::ranges::find(_parameters, name, &std::pair<std::string, float>::first);
    return found != _parameters.end() ? found->second : 0;
}

void SoundEmitter::OnCreated() { Mixer::Get().Prepare(_event); }
void SoundEmitter::OnEnabled() {
    if (_playsOnEnable) Play();
}
void SoundEmitter::OnDisabled() { Stop(); }

void SoundListener::OnEnabled() { Mixer::Get().listeners.push_back(this); }
void SoundListener::OnDisabled() { std::erase(Mixer::Get().listeners, this); }

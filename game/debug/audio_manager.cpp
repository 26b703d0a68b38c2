#include "game/debug/audio_manager.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/xml.h"
#include "game/debug/persistent_instance.h"

#include <algorithm>
#include <filesystem>

COMPONENT(AudioManager)

AudioManager& AudioManager::instance() { return PersistentInstance<AudioManager>("debug/audio"); }

void AudioManager::OnCreated() {
    AudioSerialization list;
    std::string reason;
    const auto text = Files::Read(Files::Assets() / "sounds/audio.xml");
    if (text && !Xml::Read(*text, list, reason)) Log::Error("sounds/audio.xml: {}", reason);
    for (const AudioFile& file : list.files) _fileNames.emplace(file.fileName, file.fullPath);
}

std::optional<std::string> AudioManager::Find(const std::string& name) const {
    const auto folder = _fileNames.find(name);
    if (folder == _fileNames.end()) {
        Log::Warning("{} was not found. Check the file and do  \"Tools/Audio/Generate Audio\" to generate this file.", name);
        return {};
    }
    std::string path = folder->second + name;
    if (Sound::Exists(path)) return path;
    Log::Warning("There is no sound {}", path);
    return {};
}

std::optional<std::string> AudioManager::Play(const std::string& fileName, float volume, bool loop, bool async) {
    if (!_enabledSound) return {};
    const std::string name = std::filesystem::path(fileName).stem().string();
    const auto path = Find(name);
    if (!path) return "";
    if (!async) {
        if (std::ranges::find(playList, name) != playList.end()) return {};
        playList.push_back(name);
    }
    auto& source = SceneObject::Create(name, _sounds.Get()).Add<SoundEmitter>();
    source.SetEvent(*path);
    source.SetVolume(volume);
    source.Play();
    allClips.push_back({name, &source, loop});
    return name;
}

void AudioManager::OnFrame() {
    std::erase_if(allClips, [this](const Clip& clip) {
        if (clip.source->IsSounding()) return false;
        if (clip.loops) {
            clip.source->Play();
            return false;
        }
        if (const auto name = std::ranges::find(playList, clip.id); name != playList.end()) playList.erase(name);
        clip.source->Object().Destroy();
        return true;
    });
}

bool AudioManager::IsSoundPlaying(const std::string& id) const { return std::ranges::find(allClips, id, &Clip::id) != allClips.end(); }

void AudioManager::Stop(const std::string& id) {
    Later([this, id] {
        for (Clip& clip : allClips) {
            if (clip.id != id) continue;
            clip.loops = false;
            clip.source->Cut();
        }
    });
}
void AudioManager::StopAll() {
    Later([this] {
        for (Clip& clip : allClips) {
            clip.loops = false;
            clip.source->Cut();
        }
        p_paused = false;
    });
}
void AudioManager::Pause() {
    Later([this] {
        if (!_enabledSound) return;
        p_paused = true;
        for (const Clip& clip : allClips) clip.source->SetHalted(true);
    });
}
void AudioManager::Resume() {
    Later([this] {
        if (!_enabledSound) return;
        p_paused = false;
        for (const Clip& clip : allClips) clip.source->SetHalted(false);
    });
}
void AudioManager::SetSoundVolume(float volume) {
    for (const Clip& clip : allClips) clip.source->SetVolume(volume);
}
void AudioManager::SetSoundEnabled(bool enabled) {
    _enabledSound = enabled;
    if (!enabled) StopAll();
}

void AudioManager::PlayBackgroundMusic(const std::string& fileName) {
    Later([this, name = std::filesystem::path(fileName).stem().string()] {
        p_pausedBackground = false;
        const auto path = Find(name);
        if (!path) return;
        _music->Cut();
        _music->SetEvent(*path);
        _music->SetVolume(p_musicVolume);
        _music->SetHalted(false);
        if (_enabledMusic) _music->Play();
    });
}
void AudioManager::StopBackgroundMusic() {
    Later([this] {
        _music->Cut();
        p_pausedBackground = false;
    });
}
void AudioManager::PauseBackgroundMusic() {
    Later([this] {
        if (_music->Event().empty()) return;
        _music->SetHalted(true);
        p_pausedBackground = true;
    });
}
void AudioManager::ResumeBackgroundMusic() {
    Later([this] {
        if (!_enabledMusic || _music->Event().empty()) return;
        _music->SetHalted(false);
        if (!_music->IsSounding()) _music->Play();
        p_pausedBackground = false;
    });
}
void AudioManager::SetMusicVolume(float volume) {
    p_musicVolume = volume;
    _music->SetVolume(volume);
}
void AudioManager::SetMusicEnabled(bool enabled) {
    _enabledMusic = enabled;
    if (enabled) ResumeBackgroundMusic();
    else PauseBackgroundMusic();
}

Routine AudioManager::InNextFrame(std::function<void()> work) {
    co_await NextFrame();
    work();
}

#include "engine/sound/sound_bank.h"

#include "engine/core/files.h"
#include "engine/core/hash.h"
#include "engine/core/workers.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <utility>

namespace {
using Takes = std::vector<Synth::Sound>; // the takes of one part

std::filesystem::path CacheOfAll() { return Files::Cache() / "sounds"; }

/// Returns the folder for sounds made from the current sounds.json, so that outdated sounds are never played.
std::filesystem::path CacheFolder() {
    static const std::string version = std::to_string(Hash(Files::Read(Files::Assets() / "sounds" / "sounds.json").value_or("")));
    return CacheOfAll() / version;
}

Takes Make(const Recipe& recipe, const std::string& path, size_t part) {
    const auto file = CacheFolder() / std::to_string(Hash(path) + part);
    if (const auto bytes = Files::Read(file))
        if (auto takes = SoundCache::Unpack(*bytes)) return std::move(*takes);
    Takes takes;
    if (recipe.score) takes = Synth::RenderScore(recipe);
    else
        for (int take = 0; take < recipe.takes; ++take) takes.push_back(Synth::Render(recipe, uint32_t(Hash(path)) + uint32_t(take) * 97));
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    constexpr uintmax_t LeaveFree = 64'000'000; // bytes of disk space left for the saved game: sounds can always be rendered again
    if (std::filesystem::space(file.parent_path(), error).available > LeaveFree) Files::WriteUnsynced(file, SoundCache::Pack(takes));
    return takes;
}

SoundBus BusOf(std::string_view path) {
    path.remove_prefix(std::min<size_t>(7, path.size())); // skips "event:/"
    return ParseEnum<SoundBus>(path.substr(0, path.find('/'))).value_or(SoundBus::SFX);
}
}

namespace SoundCache {
// Format: a hash of everything after it; then for each take its channels, whether it loops, the number of samples, and the samples.
std::string Pack(const Takes& takes) {
    std::string bytes;
    const auto add = [&](const void* first, size_t size) { bytes.append(static_cast<const char*>(first), size); };
    for (const Synth::Sound& sound : takes) {
        const uint32_t head[] = {uint32_t(sound.channels), uint32_t(sound.loops), uint32_t(sound.samples.size())};
        add(head, sizeof head);
        add(sound.samples.data(), sound.samples.size() * 2);
    }
    const uint64_t checksum = Hash(bytes);
    return std::string(reinterpret_cast<const char*>(&checksum), sizeof checksum) + bytes;
}

std::optional<Takes> Unpack(std::string_view bytes) {
    const auto take = [&](void* to, size_t size) {
        if (size > bytes.size()) return false;
        if (size > 0) std::memcpy(to, bytes.data(), size);
        bytes.remove_prefix(size);
        return true;
    };
    uint64_t checksum = 0;
    if (!take(&checksum, sizeof checksum) || checksum != Hash(bytes)) return std::nullopt;
    Takes takes;
    while (!bytes.empty()) {
        uint32_t head[3];
        if (!take(head, sizeof head) || head[0] < 1 || head[0] > 2 || head[2] > bytes.size() / 2) return std::nullopt;
        Synth::Sound& sound = takes.emplace_back(Synth::Sound{int(head[0]), std::vector<int16_t>(head[2]), head[1] != 0});
        take(sound.samples.data(), sound.samples.size() * 2);
    }
    return takes;
}

void DropOldVersions() {
    const auto own = CacheFolder();
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(CacheOfAll(), error))
        if (entry.path() != own) std::filesystem::remove_all(entry.path(), error);
}
}

SoundBank::SoundBank() {
    const Recipes& all = Recipes::Get();
    for (const auto& [path, recipes] : all.All()) {
        const bool isAmbience = path.starts_with(AmbiencePrefix) && recipes.front().far <= 0;
        SoundEvent& event = _events[path] = {.path = path, .bus = BusOf(path), .recipes = &recipes, .isAmbience = isAmbience};
        const auto isAbove = [&path](const std::string& folder) { return path.starts_with(folder); };
        event.keepsVoice = event.bus != SoundBus::SFX || isAmbience || (event.Loops() && std::ranges::any_of(all.kept, isAbove));
    }
}

SoundEvent* SoundBank::Find(std::string_view path) {
    const auto found = _events.find(path);
    return found == _events.end() ? nullptr : &found->second;
}

void SoundBank::Request(SoundEvent& event) {
    if (std::exchange(event.isRequested, true)) return;
    const auto made = std::make_shared<std::vector<Takes>>();
    Workers::Run(
        [&event, made] {
            for (size_t part = 0; part < event.recipes->size(); ++part) made->push_back(Make((*event.recipes)[part], event.path, part));
        },
        [this, &event, made, generation = _generation] {
            if (generation == _generation) Routines::Start(nullptr, Send(event, made));
        });
}

Routine SoundBank::Send(SoundEvent& event, std::shared_ptr<const std::vector<Takes>> made) {
    constexpr size_t Piece = 1 << 20; // samples uploaded per frame; a whole piece of music would hold up two frames
    static const auto put = reinterpret_cast<PFNALBUFFERSUBDATASOFTPROC>(alGetProcAddress("alBufferSubDataSOFT"));
    const int generation = _generation;
    std::vector<SoundEvent::Part> parts;
    for (const Takes& takes : *made) {
        parts.emplace_back();
        for (const Synth::Sound& sound : takes) {
            const ALenum format = sound.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16;
            const size_t count = sound.samples.size();
            const size_t piece = put ? Piece : count; // Debian 12's OpenAL can't fill a buffer piece by piece
            unsigned buffer = 0;
            alGenBuffers(1, &buffer);
            parts.back().buffers.push_back(buffer);
            alBufferData(buffer, format, piece < count ? nullptr : sound.samples.data(), ALsizei(count * 2), Synth::Rate);
            for (size_t sent = 0; count > Piece && sent < count; sent += piece) {
                if (put) put(buffer, format, &sound.samples[sent], ALsizei(sent * 2), ALsizei(std::min(piece, count - sent) * 2));
                co_await NextFrame();
                if (generation != _generation) co_return; // the device was closed, and its buffers destroyed
            }
        }
    }
    event.parts = std::move(parts);
}

void SoundBank::RequestFolder(std::string_view folder) {
    for (auto event = _events.lower_bound(folder); event != _events.end() && event->first.starts_with(folder); ++event) Request(event->second);
}

void SoundBank::Release(SoundEvent& event) {
    if (!event.IsReady()) return; // the sound may still be rendering
    for (const SoundEvent::Part& part : event.parts) alDeleteBuffers(ALsizei(part.buffers.size()), part.buffers.data());
    event.parts.clear();
    event.isRequested = false;
}

void SoundBank::Clear() {
    ++_generation;
    for (auto& [path, event] : _events) {
        Release(event);
        event.isRequested = false;
        event.lastPlay = -1;
    }
}

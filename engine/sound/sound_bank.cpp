#include "engine/sound/sound_bank.h"

#include "engine/core/files.h"
#include "engine/core/workers.h"

#include <AL/al.h>

#include <fstream>
#include <memory>
#include <utility>

namespace {
using Takes = std::vector<Synth::Sound>; // of one part

uint64_t Hash(std::string_view text, uint64_t sum = 14695981039346656037ull) {
    for (const char c : text) sum = (sum ^ uint8_t(c)) * 1099511628211ull;
    return sum;
}

/// Changes with every recipe, so that nobody hears an old sound.
uint64_t RecipesHash() {
    static const uint64_t hash = Hash(Files::Read(Files::Assets() / "sounds" / "sounds.json").value_or(""));
    return hash;
}

std::filesystem::path CacheFile(const std::string& path, size_t part) {
    return Files::Cache() / "sounds" / std::to_string(Hash(path, RecipesHash()) + part);
}

// The cache may vanish or break at any time: then the sounds are made again.
bool ReadCache(const std::filesystem::path& path, Takes& takes) {
    std::ifstream file(path, std::ios::binary);
    uint32_t count = 0;
    if (!file.read(reinterpret_cast<char*>(&count), 4) || count > 16) return false;
    for (uint32_t i = 0; i < count; ++i) {
        uint32_t head[3];
        if (!file.read(reinterpret_cast<char*>(head), 12) || head[0] < 1 || head[0] > 2 || head[2] > 40'000'000) return false;
        Synth::Sound sound{int(head[0]), std::vector<int16_t>(head[2]), head[1] != 0};
        if (!file.read(reinterpret_cast<char*>(sound.samples.data()), std::streamsize(head[2]) * 2)) return false;
        takes.push_back(std::move(sound));
    }
    return true;
}

void WriteCache(const std::filesystem::path& path, const Takes& takes) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    const std::filesystem::path fresh = path.string() + ".new";
    {
        std::ofstream file(fresh, std::ios::binary);
        const uint32_t count = uint32_t(takes.size());
        file.write(reinterpret_cast<const char*>(&count), 4);
        for (const Synth::Sound& sound : takes) {
            const uint32_t head[] = {uint32_t(sound.channels), uint32_t(sound.loops), uint32_t(sound.samples.size())};
            file.write(reinterpret_cast<const char*>(head), 12);
            file.write(reinterpret_cast<const char*>(sound.samples.data()), std::streamsize(sound.samples.size() * 2));
        }
        if (!file) return;
    }
    std::filesystem::rename(fresh, path, error);
}

Takes Make(const Recipe& recipe, const std::string& path, size_t part) {
    Takes takes;
    const auto file = CacheFile(path, part);
    if (ReadCache(file, takes)) return takes;
    takes.clear();
    if (recipe.score) takes = Synth::RenderScore(recipe);
    else
        for (int take = 0; take < recipe.takes; ++take) takes.push_back(Synth::Render(recipe, uint32_t(Hash(path)) + uint32_t(take) * 97));
    WriteCache(file, takes);
    return takes;
}

SoundBus BusOf(std::string_view path) {
    path.remove_prefix(std::min<size_t>(7, path.size())); // "event:/"
    return ParseEnum<SoundBus>(path.substr(0, path.find('/'))).value_or(SoundBus::SFX);
}
}

SoundBank::SoundBank() {
    for (const auto& [path, recipes] : Recipes::Get().All()) _events[path] = {.path = path, .bus = BusOf(path), .recipes = &recipes};
}

SoundEvent* SoundBank::Find(std::string_view path) {
    const auto found = _events.find(path);
    return found == _events.end() ? nullptr : &found->second;
}

void SoundBank::Ask(SoundEvent& event) {
    if (std::exchange(event.isAsked, true)) return;
    const auto made = std::make_shared<std::vector<Takes>>();
    Workers::Run(
        [&event, made] {
            for (size_t part = 0; part < event.recipes->size(); ++part) made->push_back(Make((*event.recipes)[part], event.path, part));
        },
        [this, &event, made, round = _round] {
            if (round != _round) return;
            for (const Takes& takes : *made) {
                SoundEvent::Part& part = event.parts.emplace_back();
                for (const Synth::Sound& sound : takes) {
                    alGenBuffers(1, &part.buffers.emplace_back());
                    alBufferData(part.buffers.back(), sound.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, sound.samples.data(),
                                 ALsizei(sound.samples.size() * 2), Synth::Rate);
                }
            }
        });
}

void SoundBank::AskBelow(std::string_view folder) {
    for (auto event = _events.lower_bound(folder); event != _events.end() && event->first.starts_with(folder); ++event) Ask(event->second);
}

void SoundBank::Release(SoundEvent& event) {
    if (!event.IsReady()) return; // it may be on its way
    for (const SoundEvent::Part& part : event.parts) alDeleteBuffers(ALsizei(part.buffers.size()), part.buffers.data());
    event.parts.clear();
    event.isAsked = false;
}

void SoundBank::Clear() {
    ++_round;
    for (auto& [path, event] : _events) {
        Release(event);
        event.isAsked = false;
    }
}

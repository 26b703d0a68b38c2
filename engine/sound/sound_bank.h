#pragma once

#include "engine/scene/routine.h"
#include "engine/sound/recipe.h"
#include "engine/sound/synth.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A sound by its path, and the device's buffers once it was rendered.
struct SoundEvent {
    struct Part {
        std::vector<unsigned> buffers; ///< takes, or the tiers of music
        int lastTake = -1;
    };

    std::string path;
    SoundBus bus = SoundBus::SFX;
    const std::vector<Recipe>* recipes = nullptr;
    bool isPlace = false;    ///< the ambience of one, heard everywhere in it
    bool isKept = false;     ///< never gives way to others
    std::vector<Part> parts; ///< empty until it is ready
    bool isAsked = false;
    double lastPlay = -1; ///< real time
    int row = 0;          ///< how many came one soon after the other

    bool Loops() const { return recipes->front().loop > 0; }
    bool IsReady() const { return !parts.empty(); }
};

/// Rendered takes as they lie in the user's cache.
namespace SoundCache {
std::string Pack(const std::vector<Synth::Sound>& takes);
/// None when a single byte is damaged: it would be heard as noise.
std::optional<std::vector<Synth::Sound>> Unpack(std::string_view bytes);
/// Deletes what was rendered from other recipes than those of today: a hundred megabytes each time.
void DropOldEditions();
}

/// All sounds of the game. They are rendered on the worker threads when somebody asks, and kept in the user's cache.
class SoundBank {
public:
    static constexpr std::string_view Places = "event:/Ambience/"; ///< where the ambience of each place lies, by its name

    SoundBank();
    /// Null when there is none of that path.
    SoundEvent* Find(std::string_view path);
    /// Makes it ready on a later frame.
    void Ask(SoundEvent& event);
    void AskBelow(std::string_view folder);
    /// Gives its buffers back; no source may hold them. It can be asked for again.
    void Release(SoundEvent& event);
    /// Gives the buffers back to the device.
    void Clear();

private:
    /// Hands what was rendered to the device.
    Routine Send(SoundEvent& event, std::shared_ptr<const std::vector<std::vector<Synth::Sound>>> made);

    std::map<std::string, SoundEvent, std::less<>> _events;
    int _round = 0; // what was asked for before the last Clear comes too late
};

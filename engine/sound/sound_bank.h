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

/// A sound and, once it's rendered, its OpenAL buffers.
struct SoundEvent {
    struct Part {
        std::vector<unsigned> buffers; ///< one for each take, or tier of music
        int lastTake = -1;
    };

    std::string path;
    SoundBus bus = SoundBus::SFX;
    const std::vector<Recipe>* recipes = nullptr;
    bool isAmbience = false; ///< ambience of an environment, heard everywhere in it
    bool keepsVoice = false; ///< never loses its voice to other sounds
    std::vector<Part> parts; ///< empty until rendered and uploaded
    bool isRequested = false;
    double lastPlay = -1; ///< real time
    int row = 0;          ///< number of earlier plays, each less than 8 s apart

    bool Loops() const { return recipes->front().loop > 0; }
    bool IsReady() const { return !parts.empty(); }
};

/// Rendered sounds, as stored in the user's cache folder.
namespace SoundCache {
std::string Pack(const std::vector<Synth::Sound>& takes);
/// Returns nothing if even a single byte is corrupt, which would be heard as noise.
std::optional<std::vector<Synth::Sound>> Unpack(std::string_view bytes);
/// Deletes sounds rendered from other versions of the recipes, about a hundred megabytes for each version.
void DropOldVersions();
}

/// All sounds of the game. They are rendered on worker threads on demand, and cached in the user's folder.
class SoundBank {
public:
    static constexpr std::string_view AmbiencePrefix = "event:/Ambience/"; ///< followed by the environment's name

    SoundBank();
    /// Returns null if there is no sound with that path.
    SoundEvent* Find(std::string_view path);
    /// Renders a sound in the background; it is ready in a later frame.
    void Request(SoundEvent& event);
    void RequestFolder(std::string_view folder);
    /// Frees a sound's buffers, which no source may be using. It can be requested again.
    void Release(SoundEvent& event);
    /// Frees the buffers of all sounds.
    void Clear();

private:
    /// Uploads the rendered samples to the sound device, a large sound over several frames.
    Routine Send(SoundEvent& event, std::shared_ptr<const std::vector<std::vector<Synth::Sound>>> made);

    std::map<std::string, SoundEvent, std::less<>> _events;
    int _generation = 0; // number of calls to `Clear`; requests from before the last one are dropped
};

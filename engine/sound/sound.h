#pragma once

#include "engine/core/math.h"
#include "engine/scene/scene_object.h"

#include <string>
#include <string_view>
#include <vector>

/// Sounds by the path of their event ("event:/UI/ui_press"). Without a device everything goes on, only nothing is heard.
namespace Sound {
/// Opens the device and starts to render what is needed first. False when there is none.
bool Start();
/// Looks for a device again if there was none.
void Reopen();
void Stop();

/// Once, everywhere or at a point. `name` and `value` set a parameter for this play.
void PlayOnce(std::string_view path, std::string_view name = {}, float value = 0);
void PlayOnce(std::string_view path, Vec3 position, std::string_view name = {}, float value = 0);
bool Exists(std::string_view path);
/// Lets it be made, so that its first play isn't late: the first time a piece of music takes a second.
void Prepare(std::string_view path);

/// "bus:/Music", "bus:/Music_Overlay", "bus:/SFX", "bus:/UI"; 0 to 1.
void SetBusVolume(std::string_view bus, float volume);
float BusVolume(std::string_view bus);
void StopAll();
/// Halts everything while the program is put aside, or something else fills the screen.
void Suspend(bool suspended);

/// What was asked to play since the last call, for tests; loops with a `~` behind them.
std::vector<std::string> TakePlayed();
}

/// A sound on an object: loops while it plays, or sounds once a call.
class SoundEmitter : public Component {
public:
    void SetEvent(std::string path);
    const std::string& Event() const { return _event; }
    void Play();
    /// Ends a loop; single sounds ring out.
    void Stop();
    /// A loop runs from now on, or doesn't; one that does so already goes on as it is.
    void SetPlaying(bool plays) {
        if (plays != _isPlaying) plays ? Play() : Stop();
    }
    /// Ends everything that it plays, single sounds as well.
    void Cut();
    /// What it plays stands still, and goes on from there.
    void SetHalted(bool halted) { _isHalted = halted; }
    bool IsHalted() const { return _isHalted; }
    /// Whether its loop runs.
    bool IsPlaying() const { return _isPlaying; }
    /// Whether anything that it plays isn't over yet, be it halted, out of reach or still on its way. Without a device single
    /// sounds are over at once.
    bool IsSounding() const;
    /// Glides there in 0.05 s.
    void SetParameter(std::string_view name, float value);
    float Parameter(std::string_view name) const;
    void SetVolume(float volume) { _volume = volume; }
    float Volume() const { return _volume; }

    FIELDS_OF(Component, _event, _playsOnEnable, _volume)
    METHODS_OF(Component, Play, Stop, Cut)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string _event;
    bool _playsOnEnable = true;
    float _volume = 1;
    bool _isPlaying = false, _isHalted = false;
    std::vector<std::pair<std::string, float>> _parameters;
};

/// The ears. The newest active one hears; it looks where the camera looks.
class SoundListener : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

#pragma once

#include "engine/core/math.h"
#include "engine/scene/scene_object.h"

#include <string>
#include <string_view>
#include <vector>

/// Plays sounds by the path of their event ("event:/UI/ui_press"). Without a sound device everything works the same, in silence.
namespace Sound {
/// Opens the sound device, and starts to render the sounds that are needed first. False when there is no device.
bool Start();
/// Opens the sound device again if it was lost, or missing at the start.
void Reopen();
void Stop();

/// Plays a sound once, everywhere or at a point. `name` and `value` set a parameter for this play.
void PlayOnce(std::string_view path, std::string_view name = {}, float value = 0);
void PlayOnce(std::string_view path, Vec3 position, std::string_view name = {}, float value = 0);
bool Exists(std::string_view path);
/// Renders a sound in the background, so that it can play without delay the first time. Rendering a piece of music takes a second.
void Prepare(std::string_view path);

/// The buses are "bus:/Music", "bus:/Music_Overlay", "bus:/SFX" and "bus:/UI"; volumes go from 0 to 1.
void SetBusVolume(std::string_view bus, float volume);
float BusVolume(std::string_view bus);
void StopAll();
/// Pauses all sound while the game is in the background, or something else covers the screen.
void Suspend(bool suspended);

/// Returns the paths of the sounds played since the last call, for tests. A `~` after the path marks a loop.
std::vector<std::string> TakePlayed();
}

/// A sound on an object: either a loop that plays until it is stopped, or a one-shot that plays once per call of `Play`.
class SoundEmitter : public Component {
public:
    void SetEvent(std::string path);
    const std::string& Event() const { return _event; }
    void Play();
    /// Ends a loop; one-shots play to their end.
    void Stop();
    /// Starts or ends a loop. Changes nothing if it is in that state already.
    void SetPlaying(bool plays) {
        if (plays != _isPlaying) plays ? Play() : Stop();
    }
    /// Ends all sounds of this emitter, one-shots included.
    void Cut();
    /// Pauses all sounds of this emitter, or resumes them where they were paused.
    void SetHalted(bool halted) { _isHalted = halted; }
    bool IsHalted() const { return _isHalted; }
    /// Whether its loop is playing.
    bool IsPlaying() const { return _isPlaying; }
    /// Whether any of its sounds hasn't ended yet, even if it is paused, out of earshot or still being rendered. Without a sound
    /// device, one-shots end immediately.
    bool IsSounding() const;
    /// Sets a parameter of this emitter's sounds. Volume and pitch follow within about 0.1 s, tiers of music more slowly.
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

/// The point from which the player hears the scene, facing where the camera does. If several are active, the newest one is used.
class SoundListener : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

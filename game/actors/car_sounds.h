#pragma once

#include "engine/sound/sound.h"

#include <string>
#include <vector>

class Car;

namespace Contracts::CarSoundEvents {
ENUM(PlayerEvents, Win, Lose, Startup)
ENUM(EnemyEvents, Idle, Dead, Attack, TurboBite)
ENUM(CivilEvents, Idle, Dead)
}

/// The sounds of a player's car: its voice, its engine and its eating.
class CarSound : public Component {
public:
    using PlayerEvents = Contracts::CarSoundEvents::PlayerEvents;
    struct EventAndSound {
        PlayerEvents event = PlayerEvents::Lose;
        std::string sound;
        FIELDS(event, sound)
    };
    void PlayOneShotByEvent(PlayerEvents event, Vec3 position) const;
    /// Sets the fraction of the victim that has been eaten, from 0 to 1. At 1 the car swallows.
    void Eat(float fraction);
    std::vector<EventAndSound> sounds;
    FIELDS_OF(Component, sounds, Engine)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    void Drive();
    void MoveJaws();

    Ref<SoundEmitter> Engine;
    Ref<Car> _car;
    float _speed = 0, _load = 0;                               // smoothed parameters of the engine's sound
    float _eaten = 0, _eatenBefore = 0;                        // eaten fraction of the victim, and its value at the last chewing sound
    float _sinceEating = 1, _untilChewing = 0, _untilGulp = 0; // seconds
};

/// A sound that can play again only after a random pause.
struct RareSound {
    explicit RareSound(float minimum = 3) : minTime(minimum) {}

    std::string sound;
    float minTime, maxTime = 20; // range of the pause, in seconds
    FIELDS(sound, minTime, maxTime)

    bool IsAllowed() const { return _wait <= 0; }
    void Play(Vec3 position);
    void Pass(float time) { _wait -= time; }

private:
    float _wait = 0;
};

class CarEnemySound : public Component {
public:
    using EnemyEvents = Contracts::CarSoundEvents::EnemyEvents;
    bool IsCanPlayIdle() const { return idle.IsAllowed(); }
    bool IsCanPlayAttack() const { return attack.IsAllowed(); }
    void PlayOneShotByEvent(EnemyEvents event);

    RareSound idle, attack{5};
    std::string refSound_Dead, refSound_TurboBite;
    FIELDS_OF(Component, idle, attack, refSound_Dead, refSound_TurboBite)

protected:
    void OnFrame() override;
};

class CarCivilSound : public Component {
public:
    using CivilEvents = Contracts::CarSoundEvents::CivilEvents;
    bool IsCanPlayIdle() const { return idle.IsAllowed(); }
    void PlayOneShotByEvent(CivilEvents event);

    RareSound idle;
    std::string refSound_Dead;
    FIELDS_OF(Component, idle, refSound_Dead)

protected:
    void OnFrame() override;
};

#pragma once

#include "engine/scene/time.h"
#include "game/bots/driver.h"
#include "game/bots/hand.h"
#include "game/bots/phone.h"

#include <map>
#include <random>
#include <string>
#include <vector>

/// Simulates a player who does anything that can be done, at random: presses, drags, taps, types, fights for a while, puts the phone
/// aside for a day, loses the connection, changes the language. The same seed repeats the same actions. Logs all actions, and an error
/// for what must never happen: a screen that the player can't leave, or a negative amount in the wallet.
class Roamer {
public:
    explicit Roamer(unsigned seed, DateTime date = DateTime::UtcNow()) : _rng(seed), _phone(date) {}
    Roamer(const Roamer&) = delete;
    ~Roamer();

    /// Call once per frame.
    void Play();
    /// Seconds by the player's own clock, which runs on while the game's clocks are stopped.
    static double Now() { return Time::FrameCount() / 60.0; }

private:
    struct Habit {
        int weight;
        void (Roamer::*act)();
    };
    static const std::vector<Habit> InMenus, InFights;
    struct SwipePath {
        Vec2 from, to;
        int frame = 0, frames = 0; // current frame, and number of frames; 0 frames: no swipe is in progress
    };

    // Actions
    void PressSomething();
    void HoldSomething();
    void Drag();
    void Tap();
    void TapLevel();
    void PressKey();
    void LeadRing();
    void Type();
    void DriveForAWhile();
    void DriveAnyhow();
    void PutPhoneAside();
    void LoseConnection();
    void ChangeLanguage();

    void Act(const std::vector<Habit>& habits);
    void Swipe(const SwipePath& swipe);
    void MoveFinger();
    void Hold(std::string key, float seconds);
    void LetGo();

    // Finding faults
    void CheckForDeadEnd();
    void CheckWallet() const;

    int Below(int count) { return int(_rng() % unsigned(count)); }
    float Between(float least, float most) { return least + (most - least) * float(Below(1001)) / 1000; }
    Vec2 AnyPlace();
    template<class... Arguments> void WriteLog(std::string_view pattern, const Arguments&... arguments) const;

    std::mt19937 _rng;
    Phone _phone;
    Driver _driver{{}};
    Hand _hand;                                              // a simulated hand, which turns the globe on the map
    double _nextAct = 0, _drivesUntil = 0, _connectedAt = 0; // points in time, as returned by `Now`

    SwipePath _swipe;
    struct HeldKey {
        std::string name;
        double until;
    };
    std::vector<HeldKey> _keys;
    int _ringKeys = 0; // keys that `LeadRing` still has to press

    std::map<std::string, int, std::less<>> _presses; // number of presses, by button name
    std::string _screen;                              // the open screen
    double _arrival = 0;                              // time at which the screen opened
    int _pressesHere = 0;
};

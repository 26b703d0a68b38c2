#pragma once

#include "engine/scene/time.h"
#include "game/players/driver.h"
#include "game/players/hand.h"
#include "game/players/phone.h"

#include <map>
#include <random>
#include <string>
#include <vector>

/// Somebody who does whatever can be done, in no order and without sense: presses, drags, taps, keys, a fight for a while. He puts the
/// phone aside for a day, loses his connection, changes the language. The same seed does the same. What he does stands in the log, and
/// so does as an error what nobody should live through: a screen without a way on, a purse below nothing.
class Roamer {
public:
    explicit Roamer(unsigned seed, DateTime date = DateTime::UtcNow()) : _chance(seed), _phone(date) {}
    Roamer(const Roamer&) = delete;
    ~Roamer();

    /// One frame of play.
    void Play();
    /// His own seconds: he also presses what he can while the game's clocks stand still.
    static double Now() { return Time::FrameCount() / 60.0; }

private:
    struct Habit {
        int weight;
        void (Roamer::*act)();
    };
    static const std::vector<Habit> InMenus, InFights;
    struct FingerWay {
        Vec2 from, to;
        int frame = 0, frames = 0; // 0: no finger is down
    };

    // What he does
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
    void Swipe(const FingerWay& way);
    void MoveFinger();
    void Hold(std::string key, float seconds);
    void LetGo();

    // What he sees
    void CheckWayOn();
    void CheckPurse() const;

    int Below(int count) { return int(_chance() % unsigned(count)); }
    float Between(float least, float most) { return least + (most - least) * float(Below(1001)) / 1000; }
    Vec2 AnyPlace();
    template<class... Arguments> void Tell(std::string_view pattern, const Arguments&... arguments) const;

    std::mt19937 _chance;
    Phone _phone;
    Driver _driver{{}};
    Hand _hand;                                              // for the globe
    double _nextAct = 0, _drivesUntil = 0, _connectedAt = 0; // by `Now`

    FingerWay _swipe;
    struct HeldKey {
        std::string name;
        double until;
    };
    std::vector<HeldKey> _keys;
    int _ringKeys = 0; // that he still wants to press

    std::map<std::string, int, std::less<>> _presses; // by the names of buttons
    std::string _place;                               // the screen that is open
    double _arrival = 0;                              // there
    int _pressesHere = 0;
};

#pragma once

#include "game/contracts/kinds.h"
#include "game/data/progress/equipments.h"
#include "game/players/driver.h"
#include "game/players/hand.h"

#include <functional>
#include <set>
#include <string>

/// How somebody plays. `Fan::Known` lists them.
struct FanHabits {
    std::string name;
    std::vector<float> sittings; ///< the hour of day at which each begins
    float minutes = 15;          ///< of a sitting
    float look = 0.8f;           ///< seconds from one press to the next
    int videos = 3;              ///< that he watches in a sitting
    int matches = 3;             ///< in the arena
    bool watchesFilms = true;    ///< or skips them
};

/// Somebody who lives with the game: he sees what is on the screen, presses real buttons and keys, and wants to get on. What he
/// knows of his things he could read there as well.
class Fan {
public:
    /// One press, or whatever else is worth a line: the kind, and what it was.
    using Notebook = std::function<void(const std::string& kind, const std::string& what)>;

    static const FanHabits* Known(std::string_view name);
    /// Rubies, the four resources, golden and silver keys, revives.
    static std::vector<int> Wallet();

    Fan(const FanHabits& habits, Notebook notebook);
    /// What stands in his notebook from an earlier run.
    void Remember(const std::string& kind, const std::string& what);

    /// One frame.
    void Act();
    /// He comes back: there are videos and tickets again, and he looks at everything once.
    void BeginSitting();
    /// Whether he could leave now without losing anything.
    bool IsResting() const;

private:
    using State = Contracts::Game::GameState;

    /// The first of these that can be pressed.
    bool PressAny(std::initializer_list<const char*> buttons, double pause = 0);
    bool PressForFilm(std::initializer_list<const char*> buttons, double pause = 20);
    /// One of these that he has never pressed, now and then.
    bool Explore(std::initializer_list<const char*> buttons);
    bool Answer();
    bool FollowLesson();
    bool DoHere(State state);
    bool OnMap();
    bool OnBriefing();
    bool OnResults();
    bool InGarage();
    bool AtBoxes();
    bool AtCars();
    bool AtEquipment();
    bool TryOutSomethingNew();
    bool ShowItem(const Progress::Equipments::Item& item);
    bool AtMerge();
    bool InShop();
    bool BuyWhatLacks();
    bool InArena();
    void Leave();
    void NoteState(State state);
    void NoteFight();
    /// What came or went since the last look, and by which button.
    void NoteWallet();
    /// What the bar above shows has to be what he owns, and what the results show what he was paid.
    void CheckCounters();
    void TellStuck();
    void CheckResults();

    /// Where he wants to drive next.
    bool ChooseLevel();
    /// Of his car with all that it carries.
    float Power() const;
    int BestCar() const;
    int CarToUpgrade() const;
    bool ShowCar(int id);
    /// Something better than what his car carries, or nothing.
    Progress::Equipments::Item BetterItem() const;

    const FanHabits& _habits;
    const Notebook _notebook;
    Hand _hand;
    Driver _driver{{}};
    float _untilLook = 0;  // seconds
    float _idle = 0;       // seconds since something could be done
    float _untilLeave = 3; // the screen, seconds
    int _rounds = 0;       // presses since anything changed
    int _steps = 0;        // of all cars
    bool _hasSeenMissions = false, _isToldStuck = false, _isToldWrong = false, _isPaying = false;
    State _state{};
    std::vector<int> _wallet, _walletBefore, _walletThen; ///< now, when the fight began, when its results came
    double _exploredAt = 0, _walletSince = 0, _resultsSince = 0;
    std::string _lastButton;
    std::set<std::string> _tried; ///< kinds of items: "Drone 3"
    int _videos = 0, _matches = 0;
    int _losses = 0; ///< one after the other, in the level that he has yet to win
    std::string _beatenIn;
    float _beatenWith = 0;
    bool _isShutOut = false;
    int _pack = 1, _level = 1;
};

#pragma once

#include "game/bots/driver.h"
#include "game/bots/hand.h"
#include "game/contracts/enum_forwards.h"
#include "game/data/progress/equipments.h"

#include <functional>
#include <set>
#include <string>

/// How a simulated player plays. `Fan::Known` has the presets.
struct FanHabits {
    std::string name;
    std::vector<float> sessions;  ///< hours of the day at which the player starts a session
    float minutes = 15;           ///< length of a session
    float look = 0.8f;            ///< seconds between presses
    int videos = 3;               ///< rewarded ads watched per session
    int matches = 3;              ///< arena matches per session
    bool watchesCutscenes = true; ///< false: skips cut scenes
};

/// Simulates a player over days: looks at the screen, presses real buttons and keys, and wants to make progress. Uses only information
/// that the player could see as well.
class Fan {
public:
    /// Receives everything worth logging: its kind, such as "press", and the details.
    using Notebook = std::function<void(const std::string& kind, const std::string& what)>;

    static const FanHabits* Known(std::string_view name);
    /// Returns the amounts of rubies, the four resources, golden and silver keys, and revives.
    static std::vector<int> Wallet();

    Fan(const FanHabits& habits, Notebook notebook);
    /// Restores the player's memory from a log entry of an earlier run.
    void Remember(const std::string& kind, const std::string& what);

    /// Call once per frame.
    void Act();
    /// Starts a session: ads, arena matches and the weekly missions are available again, and earlier defeats are forgotten.
    void BeginSession();
    /// Whether the player could stop now without losing anything.
    bool IsResting() const;

private:
    using State = Contracts::Game::GameState;

    /// Presses the first of these buttons that can be pressed.
    bool PressAny(std::initializer_list<const char*> buttons, double pause = 0);
    bool PressForAd(std::initializer_list<const char*> buttons, double pause = 20);
    /// Occasionally presses one of these buttons that hasn't been pressed yet.
    bool Explore(std::initializer_list<const char*> buttons);
    // The functions below each do one thing on a screen, such as pressing a button. They return false if there was nothing to do.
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
    /// Logs what was gained or spent since the last look, and the last button pressed.
    void NoteWallet();
    /// Logs a fault if the top bar doesn't match what the player owns.
    void CheckCounters();
    void ReportStuck();
    void CheckResults();

    /// Sets `_pack` and `_level` to the level to play next. Returns false if there is none.
    bool ChooseLevel();
    /// Strength of the player's car with its equipment.
    float Power() const;
    int BestCar() const;
    int CarToUpgrade() const;
    bool ShowCar(int id);
    /// Returns an item that is better than one on the player's car, or null.
    Progress::Equipments::Item BetterItem() const;

    const FanHabits& _habits;
    const Notebook _notebook;
    Hand _hand;
    Driver _driver{{}};
    float _untilLook = 0;  // seconds until the next look at the screen
    float _idle = 0;       // seconds without anything to do
    float _untilLeave = 3; // seconds until the player leaves the screen
    int _rounds = 0;       // presses since anything changed
    int _steps = 0;        // sum of the upgrade levels of all cars
    bool _hasSeenMissions = false, _isToldStuck = false, _isToldWrong = false, _isPaying = false;
    State _state{};
    std::vector<int> _wallet, _walletBefore, _walletThen; ///< the player's wallet: now, before the fight, and when the fight's results appeared
    double _exploredAt = 0, _walletSince = 0, _resultsSince = 0;
    std::string _lastButton;
    std::set<std::string> _tried; ///< items tried out, such as "Drone 3"
    int _videos = 0, _matches = 0;
    int _losses = 0; ///< defeats in a level that the player hasn't won yet
    std::string _beatenIn;
    float _beatenWith = 0;
    bool _isShutOut = false;
    int _pack = 1, _level = 1;
};

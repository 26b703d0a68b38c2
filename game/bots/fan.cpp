#include "game/bots/fan.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/ui/text_widget.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"

#include <algorithm>
#include <ranges>

const FanHabits* Fan::Known(std::string_view name) {
    static const FanHabits All[] = {
        {.name = "child", .sessions = {16}, .minutes = 10, .look = 1.2f, .videos = 2, .matches = 1},
        {.name = "regular", .sessions = {8, 19}, .minutes = 15, .look = 0.9f, .videos = 3, .matches = 3},
        {.name = "keen", .sessions = {8, 13, 18, 21}, .minutes = 30, .look = 0.6f, .videos = 4, .matches = 6, .watchesCutscenes = false},
    };
    const auto found = std::ranges::find(All, name, &FanHabits::name);
    return found == std::end(All) ? nullptr : &*found;
}

Fan::Fan(const FanHabits& habits, Notebook notebook) : _habits(habits), _notebook(std::move(notebook)) {
    _hand.onPress = [this](const std::string& button) {
        _notebook("press", EnumName(_state) + " " + button);
        _lastButton = button;
        if (++_rounds == 60) ReportStuck();
    };
    _hand.onMeet = [this](const std::string& button) { _notebook("met", button); };
    BeginSession();
}

void Fan::Remember(const std::string& kind, const std::string& what) {
    if (kind == "tried") _tried.insert(what);
    else if (kind == "met") _hand.Remember(what, false);
    else if (kind == "press") _hand.Remember(what.substr(what.find(' ') + 1), true);
}

void Fan::BeginSession() {
    _videos = _habits.videos;
    _matches = _habits.matches;
    _hasSeenMissions = false;
    _idle = _losses = 0;
}

bool Fan::IsResting() const { return !Fight::IsGamePlay() && !IsActiveTutorial() && (_state == State::Map || _state == State::Garage); }

void Fan::Act() {
    if (_hand.Move()) return;
    if (Car* car = Fight::IsGamePlay() ? Driver::FindCar() : nullptr; car && !car->IsDeath()) {
        if (_resultsSince >= 0) _walletBefore = Wallet();
        _resultsSince = -1;
        _driver.Drive(*car);
        _idle = 0;
        _rounds = 0;
        return;
    }
    _driver.LetGo();
    _untilLook -= Time::RealDelta();
    if (_untilLook > 0) return;
    _untilLook = _habits.look;
    _hand.Look();
    if (Game::isInited) NoteWallet();
    NoteState(Game::CurrentState());
    if (Answer() || (IsActiveTutorial() ? FollowLesson() : DoHere(_state))) {
        _idle = 0;
        _untilLeave = 1.5f;
        _isToldStuck = false;
        return;
    }
    _idle += _habits.look;
    if (_idle > 60 && !std::exchange(_isToldStuck, true)) ReportStuck();
    _untilLeave -= _habits.look;
    const bool waits = _hand.Pressable().empty() || _hand.CanPress("CinematicSkip_But") || _hand.CanPress("PauseButton"); // in cut scenes and fights
    if (_untilLeave <= 0 && !IsActiveTutorial() && !waits) Leave();
}

void Fan::ReportStuck() { _notebook("stuck", Format("{} {} {}: {}", Scenes::Active().Name(), EnumName(_state), _lastButton, _hand.Describe())); }

std::vector<int> Fan::Wallet() {
    const auto& game = Progress::game();
    return {game.Currency, game.Alloy, game.Chems, game.Electronics, game.Energycell, game.GoldenKeys, game.SilverKeys, game.ReviveCount};
}
void Fan::NoteWallet() {
    int steps = 0;
    for (const auto& car : Progress::cars().List) steps += car->ActiveLevel_Upgrade;
    if (std::exchange(_steps, steps) != steps) _rounds = 0; // upgrades count as progress, even if paid for with cards

    const auto before = std::exchange(_wallet, Wallet());
    if (before == _wallet || before.empty()) return CheckCounters();
    _walletSince = Time::RealNow();
    _rounds = 0;
    _isToldWrong = false;
    _isPaying = std::ranges::any_of(std::views::iota(size_t(0), before.size()), [&](size_t i) { return _wallet[i] < before[i]; }) || _isPaying;
    std::string changes;
    for (size_t i = 0; i < _wallet.size(); ++i) changes += Format("{} ", _wallet[i] - before[i]);
    _notebook("wallet", changes + EnumName(_state) + " " + _lastButton);
}

void Fan::CheckCounters() {
    static constexpr const char* Names[] = {"Currensy_Anim",   "Alloy_Anim",      "Chems_Anim",     "Electronics_Anim",
                                            "Energycell_Anim", "KeysGolden_Anim", "KeysSilver_Anim"};
    constexpr double Moving = 4;                                   // seconds that the top bar's numbers take to reach a new amount
    if (_state == State::Unboxing) _walletSince = Time::RealNow(); // postpones the check: the top bar changes only after all rewards
    if (_isToldWrong || Time::RealNow() < _walletSince + Moving) return;
    for (size_t i = 0; i < std::size(Names); ++i) {
        const SceneObject* counter = Scenes::FindObject(Names[i]);
        const auto* text = counter ? counter->GetInChildren<Text>() : nullptr;
        if (!text || text->ShownOpacity() < 1 || text->GetText() == std::to_string(_wallet[i])) continue;
        _isToldWrong = true;
        _notebook("wrong", Format("{} {} shows {}, but there are {}", EnumName(_state), Names[i], text->GetText(), _wallet[i]));
    }
}
void Fan::CheckResults() {
    const SceneObject* shown = Scenes::FindObject("Rewards");
    if (!shown || _walletBefore.empty() || _isPaying) return; // after a purchase, the wallet doesn't match the results on screen
    std::vector<int> amounts;
    for (const Text* text : shown->GetAllInChildren<Text>())
        if (const auto amount = ParseInt(text->GetText()); amount && text->Object().IsActive()) amounts.push_back(*amount);
    for (size_t i = 0; i < 5; ++i) {
        // The car may collect more loot while the results are shown.
        const int paid = _walletThen[i] - _walletBefore[i], later = _wallet[i] - _walletBefore[i];
        if (paid == 0 || std::ranges::any_of(amounts, [&](int amount) { return amount >= paid && amount <= later; })) continue;
        std::string all;
        for (const int amount : amounts) all += Format(" {}", amount);
        _notebook("wrong",
                  Format("results of {}_{} show{}, but he got {}", Progress::levels().LastLoad_Pack, Progress::levels().LastLoad_Level, all, paid));
        return;
    }
}

void Fan::NoteState(State state) {
    if (std::exchange(_state, state) != state) _notebook("screen", Format("{} {}", Scenes::Active().Name(), EnumName(state)));
}

bool Fan::PressAny(std::initializer_list<const char*> buttons, double pause) {
    return std::ranges::any_of(buttons, [&](const char* button) { return _hand.Press(button, pause); });
}
bool Fan::PressForAd(std::initializer_list<const char*> buttons, double pause) {
    // These buttons skip the ad.
    if (PressAny({"TakeReward_VIP_Btn", "But_VIP", "SkipVIP_Btn", "ByVIP", "BtnVip", "TakeMore", "Wrecked/Free"}, pause)) return true;
    if (_videos <= 0 || !PressAny(buttons, pause)) return false;
    --_videos;
    return true;
}

bool Fan::Explore(std::initializer_list<const char*> buttons) {
    constexpr double Pause = 45; // seconds until the player tries another unknown button
    if (Time::RealNow() < _exploredAt + Pause) return false;
    if (!std::ranges::any_of(buttons, [&](const char* button) { return _hand.PressNew(button); })) return false;
    _exploredAt = Time::RealNow();
    return true;
}

/// Responds to popups and cut scenes, which can appear on any screen.
bool Fan::Answer() {
    if (_hand.CanPress("CinematicSkip_But")) return !_habits.watchesCutscenes && _hand.Press("CinematicSkip_But", 5);
    return PressAny({"LearnLeft", "LearnBomb", "LearnTurbo", "Next", "BtnTake", "TapZone_Btn", "Notice/Yes", "NewContent/Yes", "NewContent/No",
                     "RateUs/Yes", "btnDownloadAll", "btnYesCurrentProgress", "btnContinue", "ChosenControls", "PanelExit/No", "pnlNewSpecOffer/Buy",
                     "TryEquipment/Buy", "pnlNewSpecOffer/BtnReject", "pnlNewSpecOffer/BtnClose"});
}

bool Fan::FollowLesson() {
    for (SceneObject* button : _hand.Pressable())
        if (button->Name() != "SkipTutorial" && _hand.Press(*button)) return true;
    return Map_Controller::Instance() && _state == State::Map && _hand.TapLevel(1, 1);
}

void Fan::Leave() {
    _untilLeave = 1.5f;
    _notebook("leave", EnumName(_state) + ": " + _hand.Describe());
    if (PressAny({"Close", "BtnBack", "BtnExit", "BtnLevels"}, 2)) return;
    Input::PressKey("Escape");
    Input::ReleaseKey("Escape");
}

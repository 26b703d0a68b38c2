#include "game/bots/roamer.h"

#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointers.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/shell/game.h"

#include <numeric>
#include <set>

namespace {
constexpr int Finger = 50;        // a touch id that `Pointers::Press` doesn't use
constexpr double Patience = 120;  // seconds on one screen before it's reported as a dead end
constexpr int EnoughPresses = 60; // presses on one screen before it's reported as a dead end
constexpr float LongAbsence = 36; // longest time for which the game is suspended, in hours
// Buttons that quit the game or start a new one
const std::set<std::string, std::less<>> Seldom = {"Yes", "LeaveGame", "ResetYes", "btnYes"};

std::string PathOf(const Widget* widget) {
    std::string path;
    for (const SceneObject* object = widget ? &widget->Object() : nullptr; object; object = object->Parent()) path = "/" + object->Name() + path;
    return path;
}

Car* CarToDrive() { return Fight::IsGamePlay() ? Driver::FindCar() : nullptr; }
}

const std::vector<Roamer::Habit> Roamer::InMenus = {
    {100, &Roamer::PressSomething}, {4, &Roamer::HoldSomething},  {12, &Roamer::Drag},         {8, &Roamer::Tap},
    {8, &Roamer::TapLevel},         {8, &Roamer::PressKey},       {8, &Roamer::LeadRing},      {3, &Roamer::Type},
    {1, &Roamer::PutPhoneAside},    {1, &Roamer::LoseConnection}, {1, &Roamer::ChangeLanguage}};
const std::vector<Roamer::Habit> Roamer::InFights = {
    {30, &Roamer::DriveForAWhile}, {20, &Roamer::DriveAnyhow},  {6, &Roamer::PressSomething}, {4, &Roamer::Drag}, {4, &Roamer::Tap},
    {3, &Roamer::PressKey},        {1, &Roamer::PutPhoneAside}, {1, &Roamer::LoseConnection}};

Roamer::~Roamer() { LetGo(); }

void Roamer::Play() {
    _phone.Tick();
    MoveFinger();
    const double now = Now();
    std::erase_if(_keys, [&](const HeldKey& key) {
        if (now >= key.until) Input::ReleaseKey(key.name);
        return now >= key.until;
    });
    Car* car = CarToDrive();
    if (car && now < _drivesUntil) return _driver.Drive(*car);
    _driver.LetGo();
    if (_hand.Move() || now < _nextAct || _swipe.frames > 0) return;
    CheckWallet();
    CheckForDeadEnd();
    Act(car ? InFights : InMenus);
}

void Roamer::Act(const std::vector<Habit>& habits) {
    if (!_phone.IsConnected() && Now() > _connectedAt) _phone.SetConnected(true);
    if (Game::CurrentState() == Game::GameState::Exit && Below(50) > 0 && Pointers::Press("No")) return; // nearly always decides not to quit
    _nextAct = Now() + double(Below(4) > 0 ? Between(0.05f, 0.6f) : Between(0.6f, 3));
    if (_ringKeys > 0 && &habits == &InMenus) return LeadRing();
    int draw = Below(std::accumulate(habits.begin(), habits.end(), 0, [](int sum, const Habit& habit) { return sum + habit.weight; }));
    for (const Habit& habit : habits)
        if ((draw -= habit.weight) < 0) return (this->*habit.act)();
}

// Actions

/// Presses whichever of three random buttons was pressed least, in order to reach all parts of the game.
void Roamer::PressSomething() {
    const std::vector<SceneObject*> buttons = Pointers::Pressable();
    SceneObject* chosen = nullptr;
    for (int i = 0; i < 3 && !buttons.empty(); ++i) {
        SceneObject* button = buttons[size_t(Below(int(buttons.size())))];
        if (!chosen || _presses[button->Name()] < _presses[chosen->Name()]) chosen = button;
    }
    if (!chosen || (Seldom.contains(chosen->Name()) && Below(200) > 0)) return;
    ++_presses[chosen->Name()];
    ++_pressesHere;
    WriteLog("presses {}", chosen->Name());
    Pointers::Press(*chosen);
}

void Roamer::HoldSomething() {
    const std::vector<SceneObject*> buttons = Pointers::Pressable();
    if (buttons.empty()) return;
    const SceneObject& button = *buttons[size_t(Below(int(buttons.size())))];
    if (Seldom.contains(button.Name())) return;
    WriteLog("holds {}", button.Name());
    const Vec2 point = button.GetInParents<Widget>()->Center() * Canvas::Scale();
    Swipe({point, point, 0, 30 + Below(120)});
}

void Roamer::Drag() {
    const Vec2 from = AnyPlace(), to = AnyPlace();
    WriteLog("drags from {},{} to {},{}", int(from.x), int(from.y), int(to.x), int(to.y));
    Swipe({from, to, 0, 3 + Below(30)});
}

void Roamer::Swipe(const SwipePath& swipe) {
    _swipe = swipe;
    Input::TouchDown(swipe.from, Finger);
}

void Roamer::MoveFinger() {
    if (_swipe.frames == 0) return;
    Input::TouchMove(_swipe.from + (_swipe.to - _swipe.from) * (float(++_swipe.frame) / float(_swipe.frames)), Finger);
    if (_swipe.frame < _swipe.frames) return;
    Input::TouchUp(Finger);
    _swipe.frames = 0;
}

void Roamer::Tap() {
    const Vec2 point = AnyPlace();
    WriteLog("taps {},{}", int(point.x), int(point.y));
    Input::TouchDown(point, Finger);
    Input::TouchUp(Finger);
}

void Roamer::TapLevel() {
    const int pack = 1 + Below(3), level = 1 + Below(8);
    if (_hand.TapLevel(pack, level)) WriteLog("wants to play {}_{}", pack, level);
}

void Roamer::PressKey() { Hold(Below(2) > 0 ? "Escape" : "Return", 0.1f); }

/// Moves the focus highlight with the arrow keys, and presses the highlighted button with the return key. Takes several keys in a row.
void Roamer::LeadRing() {
    static constexpr const char* Keys[] = {"Left", "Right", "Up", "Down", "Return"};
    _ringKeys = _ringKeys > 0 ? _ringKeys - 1 : Below(12);
    const std::string key = Keys[Below(std::size(Keys))];
    const SceneObject* surrounded = key == "Return" ? Focus::Get() : nullptr;
    if (surrounded && Seldom.contains(surrounded->Name()) && Below(200) > 0) return;
    if (surrounded) WriteLog("has the ring around {}", surrounded->Name());
    Hold(key, 0.1f);
}

void Roamer::Type() {
    if (!TextInput::HasKeyboard()) return PressSomething();
    static constexpr const char* Texts[] = {
        "Bo", "\b\b\b", " ", "Ünsal Ölçer", "<b>&amp;</b>", "100%", "-1", "一二三", "a rather long name that goes on and on"};
    const char* text = Texts[Below(std::size(Texts))];
    WriteLog("types \"{}\"", text);
    Input::Type(text);
}

void Roamer::DriveForAWhile() {
    const float seconds = Between(5, 40);
    WriteLog("drives for {} s", int(seconds));
    _drivesUntil = Now() + double(seconds);
}

void Roamer::DriveAnyhow() {
    static constexpr const char* Keys[] = {"Left", "Right", "Down", "Space", "X", "Up"};
    Hold(Keys[Below(std::size(Keys))], Between(0.1f, 3));
}

void Roamer::PutPhoneAside() {
    const float hours = Below(3) == 0 ? Between(0, 0.1f) : Below(2) == 0 ? 1 : Between(1, LongAbsence);
    WriteLog("puts the phone aside for {} hours", hours);
    _phone.Suspend(TimeSpan::FromHours(double(hours)));
}

void Roamer::LoseConnection() {
    const float seconds = Between(1, 60);
    WriteLog("has no connection for {} s", int(seconds));
    _connectedAt = Now() + double(seconds);
    _phone.SetConnected(false);
}

void Roamer::ChangeLanguage() {
    const auto& languages = StringTable::Languages();
    const std::string& code = languages[size_t(Below(int(languages.size())))].code;
    WriteLog("speaks {}", code);
    LocalizationManager::instance().SaveLanguageCode(code);
    StringTable::Load(code);
}

void Roamer::Hold(std::string key, float seconds) {
    if (std::ranges::count(_keys, key, &HeldKey::name) > 0) return;
    WriteLog("holds {} for {} s", key, seconds);
    Input::PressKey(key);
    _keys.push_back({std::move(key), Now() + double(seconds)});
}

void Roamer::LetGo() {
    _driver.LetGo();
    for (const HeldKey& key : _keys) Input::ReleaseKey(key.name);
    if (_swipe.frames > 0) Input::TouchUp(Finger);
}

Vec2 Roamer::AnyPlace() { return {Between(0, float(Renderer::Width())), Between(0, float(Renderer::Height()))}; }

// Finding faults

void Roamer::CheckForDeadEnd() {
    const std::string screen = Scenes::Active().Name() + ", " + EnumName(Game::CurrentState()) + (Fight::IsGamePlay() ? ", in play" : "");
    const double now = Now();
    if (screen != _screen) {
        WriteLog("is at {}", screen);
        _screen = screen;
        _arrival = now;
        _pressesHere = 0;
    }
    if (Fight::IsGamePlay() || now < _arrival + Patience || (_pressesHere < EnoughPresses && !Pointers::Pressable().empty())) return;
    std::set<std::string> buttons;
    for (const SceneObject* button : Pointers::Pressable()) buttons.insert(button->Name());
    std::string names;
    for (const std::string& name : buttons) names += " " + name;
    if (names.empty())
        names = " nothing can be pressed below " +
                PathOf(Canvas::WidgetAt(Canvas::FromPixels({float(Renderer::Width()) / 2, float(Renderer::Height()) / 2})));
    Log::Error("There is no way on from {}:{}", screen, names);
    _screen.clear();
    Scenes::Load("PreSplash"); // as if the game had been restarted
}

void Roamer::CheckWallet() const {
    for (const auto type : Prices::ResourcesTypes)
        if (const int count = Progress::game().GetResourceByType(type); count < 0) Log::Error("The player has {} {}", count, EnumName(type));
    for (const auto type : {Keys::Golden, Keys::Silver})
        if (const int count = Progress::game().GetKeysCountByType(type); count < 0) Log::Error("The player has {} keys: {}", count, EnumName(type));
}

template<class... Arguments> void Roamer::WriteLog(std::string_view pattern, const Arguments&... arguments) const {
    Log::Info("{}: the player {}", DateTime::UtcNow().ToIso().substr(0, 19), Format(pattern, arguments...));
}

#include "game/shell/screens.h"

#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/ui/canvas.h"
#include "game/contracts/game_states.h"
#include "game/contracts/shop.h"
#include "game/data/progress/shop.h"
#include "game/shell/game.h"
#include "game/ui/panel.h"

#include <algorithm>
#include <map>

INTERFACE(Screen)

namespace {
struct Stack {
    std::vector<Game::GameState> open;    // states of open screens, bottom first
    std::vector<Ref<Screen>> screens;     // the screen of each state; null until it opens itself
    std::vector<Game::GameState> raising; // screens being notified that they are on top
    std::map<Game::GameState, Ref<Screen>> found;

    void Push(Game::GameState state, Ref<Screen> screen) {
        const bool isThere = !open.empty() && open.back() == state && (!screen || !screens.back() || screens.back() == screen);
        if (!isThere) {
            open.push_back(state);
            screens.emplace_back();
        }
        if (screen) screens.back() = screen;
    }
    void Erase(std::ptrdiff_t index) {
        open.erase(open.begin() + index);
        screens.erase(screens.begin() + index);
    }
    void Clear() {
        open.clear();
        screens.clear();
    }
};
Stack& TheStack() {
    static Stack stack;
    return stack;
}
void Reset() {
    TheStack().Clear();
    Game::isInited = Game::isTimeKnown = Game::isTryConnectedToGameCenter = false;
}
const bool resets = Frame::AddCallback(Frame::Stage::Reset, Reset);
}

Event<Game::GameState>& Game::onChangedState() {
    static Event<GameState> event;
    return event;
}

const std::vector<Game::GameState>& Game::States() { return TheStack().open; }
Game::GameState Game::CurrentState() { return TheStack().open.empty() ? GameState::None : TheStack().open.back(); }

namespace {
/// Notifies the top screen that the player now sees it.
void Raise() {
    const Game::GameState state = Game::CurrentState();
    // `OnTop` may close other screens, which leads back here. Each screen is notified only once.
    auto& raising = TheStack().raising;
    const Ref<Screen> top = Screens::Top();
    if (!top || std::ranges::find(raising, state) != raising.end()) return;
    raising.push_back(state);
    try {
        top->OnTop();
    } catch (const std::exception& error) {
        Log::Error("{} on top: {}", EnumName(state), error.what());
    }
    std::erase(raising, state);
}
void NotifyListeners() {
    Game::onChangedState()(Game::CurrentState());
    Raise();
    if (Game::IsNeedReloadPremShop()) Progress::premShop().NeedMarkerNewCard = Progress::premShop().NeedMarkerNewRuby = true;
}
}

void Game::OnStateChange(GameState gs) {
    TheStack().Clear();
    if (gs != GameState::Level) return;
    TheStack().Push(gs, {}); // no screen yet: the HUD is loaded later
    NotifyListeners();
}

void Screens::Open(Screen& screen) {
    TheStack().Push(screen.GameState(), &screen);
    NotifyListeners();
    if (screen.Covers() == Screen::Cover::Nothing) return;
    const auto below = TheStack().screens; // a copy, since some screens close during the loop
    for (const auto& each : below)
        if (each && each != &screen) each->OnCovered(screen.Covers());
}

void Screens::Close(Screen& screen) {
    const auto& screens = TheStack().screens;
    const auto found = std::ranges::find(screens, Ref<Screen>(&screen));
    if (found != screens.end()) TheStack().Erase(found - screens.begin());
    NotifyListeners();
}

void Screens::Back() {
    if (PanelNewSpecOffer() && PanelNewSpecOffer()->IsShowed()) return PanelNewSpecOffer()->Hide(); // offers are above all screens
    if (Screen* top = Top()) top->Back();
}

Screen* Screens::Top() {
    const auto& screens = TheStack().screens;
    return !screens.empty() && screens.back() ? screens.back().Get() : Of(Game::CurrentState());
}

bool Screens::IsSceneCovered() {
    const Screen* top = Top();
    constexpr Vec2 Corner{1, 1}; // scenes have no widget in this corner of the window, but everything that covers them does
    return (top && top->Covers() != Screen::Cover::Nothing) || Canvas::WidgetAt(Corner);
}

Screen* Screens::Of(Game::GameState state) {
    auto& found = TheStack().found[state];
    if (found || state == Game::GameState::None) return found.Get();
    for (Screen* screen : Scenes::FindAll<Screen>(Scenes::Which::All))
        if (screen->GameState() == state) found = screen;
    return found.Get();
}

IPanel* PanelOf(Game::GameState state) { return dynamic_cast<IPanel*>(Screens::Of(state)); }

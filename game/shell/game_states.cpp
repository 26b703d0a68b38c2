#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "game/contracts/owners.h"
#include "game/data/progress/shop.h"
#include "game/shell/game.h"

#include <algorithm>

namespace {
struct Stack {
    std::vector<Game::GameState> current, previous;
    std::vector<Game::GameState> raising; // main views being told
};
Stack& TheStack() {
    static Stack stack;
    return stack;
}
void Reset() {
    Game::ClearStates();
    Game::IsPause = false; // whoever left while he paused
}
const bool resets = (Frame::On(Frame::Stage::Reset, Reset), true);
}

Event<Game::GameState>& Game::onChangedState() {
    static Event<GameState> event;
    return event;
}

const std::vector<Game::GameState>& Game::States() { return TheStack().current; }
Game::GameState Game::CurrentState() { return TheStack().current.empty() ? GameState::None : TheStack().current.back(); }
Game::GameState Game::PreviousState() { return TheStack().previous.empty() ? GameState::None : TheStack().previous.back(); }

void Game::AddNextState(GameState newGameState) {
    Stack& stack = TheStack();
    if (stack.current.empty() || newGameState != CurrentState()) {
        stack.previous.push_back(CurrentState());
        stack.current.push_back(newGameState);
    }
    onChangedState()(CurrentState());
    CheckState();
}

void Game::RemoveState(GameState state) {
    Stack& stack = TheStack();
    const auto found = std::ranges::find(stack.current, state);
    if (found != stack.current.end()) {
        stack.previous.erase(stack.previous.begin() + (found - stack.current.begin()));
        stack.current.erase(found);
    }
    onChangedState()(CurrentState());
    CheckState();
}

void Game::RemoveLastState() {
    Stack& stack = TheStack();
    if (stack.current.size() > 1) {
        stack.current.pop_back();
        stack.previous.pop_back();
    }
    CheckState();
}

void Game::ClearStates() {
    TheStack().current.clear();
    TheStack().previous.clear();
}

void Game::OnStateChange(GameState gs, bool) {
    ClearStates();
    if (gs == GameState::Level) AddNextState(GameState::Level);
}

void Game::CheckState() {
    const GameState state = CurrentState();
    const Ref<IMainView> view = state == GameState::Map          ? MapView()
                                : state == GameState::Garage     ? GarageView()
                                : state == GameState::LaunchPad  ? LaunchPadView()
                                : state == GameState::ArenaLobby ? ArenaLobbyView()
                                                                 : Ref<IMainView>();
    // A main view closes what lies above it, which ends here again: it is told once.
    auto& raising = TheStack().raising;
    if (view && std::ranges::find(raising, state) == raising.end()) {
        raising.push_back(state);
        try {
            view->OnMainView();
        } catch (const std::exception& error) {
            Log::Error("The main view of {}: {}", EnumName(state), error.what());
        }
        std::erase(raising, state);
    }
    if (IsNeedReloadPremShop()) Progress::premShop().NeedMarkerNewCard = Progress::premShop().NeedMarkerNewRuby = true;
}

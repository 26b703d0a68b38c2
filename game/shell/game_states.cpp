#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "game/contracts/owners.h"
#include "game/data/progress/shop.h"
#include "game/shell/game.h"

#include <algorithm>

namespace {
struct Stack {
    std::vector<Game::GameState> open;    // the lowest first
    std::vector<Game::GameState> raising; // main views being told
};
Stack& TheStack() {
    static Stack stack;
    return stack;
}
void Reset() {
    Game::ClearStates();
    Game::IsPause = Game::isInited = Game::isTimeKnown = Game::isTryConnectedToGameCenter = false;
}
const bool resets = (Frame::On(Frame::Stage::Reset, Reset), true);
}

Event<Game::GameState>& Game::onChangedState() {
    static Event<GameState> event;
    return event;
}

const std::vector<Game::GameState>& Game::States() { return TheStack().open; }
Game::GameState Game::CurrentState() { return TheStack().open.empty() ? GameState::None : TheStack().open.back(); }

void Game::AddNextState(GameState newGameState) {
    auto& open = TheStack().open;
    if (open.empty() || newGameState != open.back()) open.push_back(newGameState);
    onChangedState()(CurrentState());
    CheckState();
}

void Game::RemoveState(GameState state) {
    auto& open = TheStack().open;
    if (const auto found = std::ranges::find(open, state); found != open.end()) open.erase(found);
    onChangedState()(CurrentState());
    CheckState();
}

void Game::RemoveLastState() {
    if (auto& open = TheStack().open; open.size() > 1) open.pop_back();
    CheckState();
}

void Game::ClearStates() { TheStack().open.clear(); }

void Game::OnStateChange(GameState gs) {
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

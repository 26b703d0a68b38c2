#pragma once

#include "engine/core/tracked.h"
#include "game/contracts/game_states.h"
#include "game/ui/screen.h"

/// A screen that only has a game state.
class TestScreen : public Tracked, public Screen {
public:
    explicit TestScreen(Contracts::Game::GameState state) : _state(state) {}
    Contracts::Game::GameState GameState() const override { return _state; }
    void Back() override {}

private:
    Contracts::Game::GameState _state;
};

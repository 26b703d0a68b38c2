#include "game/ui/screen.h"

#include "game/contracts/game_states.h"

Contracts::Game::GameState Screen::GameState() const { return Contracts::Game::GameState::Panel; }

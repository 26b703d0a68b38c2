#pragma once

#include "engine/ui/pointers.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

/// A game right after its start: tables, saved game and services are ready, no screen is open.
class StartedGame : public Play {
public:
    StartedGame() {
        Game::Init("test");
        Game::OnStateChange(Game::GameState::None);
    }

    /// Runs until the scene has replaced another one and the loading screen is gone. Returns false if that takes too long.
    bool ComesTo(std::string_view scene) {
        return RunUntil([&] { return Scenes::Active().Name() == scene && !Scenes::Find("Preloader"); }, 20);
    }
    /// Takes all rewards that are presented, and returns their number.
    int TakeAll() {
        int taken = 0;
        while (Game::CurrentState() == Game::GameState::Unboxing) {
            if (Scenes::FindObject("BtnTake", Scenes::Which::All)->IsActive()) {
                Press("BtnTake");
                ++taken;
            }
            Frames(5);
        }
        return taken;
    }
};

#pragma once

#include "engine/ui/pointers.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

/// A game that has just started: tables, saved game and services are there, and no screen is open.
class StartedGame : public Play {
public:
    StartedGame() {
        Game::Init("test");
        Game::OnStateChange(Game::GameState::None);
    }

    /// Until that scene has taken the place of another and the loading screen is gone.
    bool ComesTo(std::string_view scene) {
        return RunUntil([&] { return Scenes::Active().Name() == scene && !Scenes::Find("Preloader"); }, 20);
    }
    /// Takes what is presented until nothing is left, and gives the count.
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

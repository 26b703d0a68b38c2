#pragma once

#include "game/contracts/background_handlers.h"
#include "game/contracts/game_clock.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/profile.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

/// The arena on May 4, with a clock that tests can advance.
struct ArenaCalendar : testing::Test {
    Play play;

    void SetUp() override {
        GameClock::Value() = DateTime(2026, 5, 4, 12);
        Progress::arena().ModifyByConfig();
        Progress::user().ModifyByConfig();
    }
    void TearDown() override { StopHandlers(); }
    static void StopHandlers() {
        for (const auto& handler : BackgroundHandlers())
            if (handler.isRunned()) handler.stop();
    }
    static Progress::Arena::League& League() { return *Progress::arena().CurrentLeague(); }
    /// Starts league 1, as if the player had visited the lobby.
    void BeginLeague() {
        Progress::arena().isAlreadyOpenArena = true;
        RestartBackgroundHandlers();
        play.Frames(10);
    }
};

#pragma once

#include "engine/device/servers.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/game_constants.h"
#include "tests/network.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <memory>

/// A scene of the arena with a running server, since the arena needs a connection.
struct ArenaPlay : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(Servers::Start(LocalAddress()));
        GameClock::Value() = DateTime(2026, 5, 4, 12); // no league ends during the test
    }
    void TearDown() override {
        play.reset();
        for (const auto& handler : BackgroundHandlers())
            if (handler.isRunned()) handler.stop();
        Servers::Stop();
        GameConstants::Instance().delayEndGame = 120;
    }
    void Open(const std::string& scene) { play = std::make_unique<Play>(scene); }

    std::unique_ptr<Play> play;
};

#pragma once

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "game/contracts/outside.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <optional>

/// The game's clock in the hands of a test. Who comes back from a film, or starts the game, would ask for the true time.
class TestClock {
public:
    TestClock() : _loadTime(std::exchange(Outside::Get().loadTime, [](auto, auto) {})) {}
    ~TestClock() { Outside::Get().loadTime = _loadTime; }
    static void Set(DateTime now) { GameClock::Value() = now; }
    static void Pass(double hours) { *GameClock::Value() += TimeSpan::FromHours(hours); }

private:
    decltype(Outside::Get().loadTime) _loadTime;
};

/// The map of a player who has won so many levels of the first pack with three stars each, and to whom nothing there is new.
class WorldMap : public testing::Test {
protected:
    using State = Game::GameState;

    void Open(int wonLevels = 0) {
        Begin(wonLevels);
        _play->Open("map_v3");
        _play->Run(1);
    }
    /// The player's saved game, before he sees the map.
    void Begin(int wonLevels) {
        _play.emplace("flat");
        Game::Init("test");
        Game::ClearStates();
        for (int level = 1; level <= wonLevels; ++level) Win(1, level, 3);
        if (wonLevels > 0) {
            Progress::levels().LastLoad_Pack = 1;
            Progress::levels().LastLoad_Level = wonLevels;
        }
        for (const int ship : {1, 2}) Progress::levels().GetUFOInMapByID(ship)->isAnimaited = true;
        TakeStoryAsSeen();
        auto& settings = Progress::settings();
        settings.libraryNewContentShowed = settings.cinemaNewContentShowed = settings.arenaNewContentShowed = settings.launchpadNewContentShowed =
            true;
    }
    static void Win(int pack, int level, int stars) {
        bool all = false, added = false;
        const auto saved = Progress::levels().GetLevel(pack, level);
        saved->SetCompleteCurrentStage(stars, all, added);
        for (const auto& stage : saved->stages)
            for (const auto& mission : stage->missions) mission->countWin = 1;
    }
    Play& Screen() { return *_play; }
    Map_Controller& Map() { return *Map_Controller::Instance(); }
    BrieffingUI_v3& Briefing() { return *Map().UI->Brieffing; }
    void Tap(Vec3 point) {
        const Vec3 picture = Camera::Main()->WorldToScreen(point);
        Input::TouchDown({picture.x, picture.y});
        Screen().Frames(2);
        Input::TouchUp();
        Screen().Frames(2);
    }

private:
    std::optional<Play> _play;
};

#pragma once

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "game/map/map_controller.h"
#include "tests/game/started_game.h"
#include "tests/game/test_clock.h"

#include <gtest/gtest.h>

#include <optional>

/// The map of a player who has won the first levels with three stars each and has already seen all introductions.
class WorldMap : public testing::Test {
protected:
    using State = Game::GameState;

    void Open(int wonLevels = 0) {
        Begin(wonLevels);
        _play->Open("map_v3");
        _play->Run(1);
    }
    /// Creates the player's saved game without opening the map.
    void Begin(int wonLevels) {
        _play.emplace();
        for (int level = 1; level <= wonLevels; ++level) Win(1, level, 3);
        if (wonLevels > 0) {
            Progress::levels().LastLoad_Pack = 1;
            Progress::levels().LastLoad_Level = wonLevels;
        }
        MarkMapAsSeen();
    }
    static void Win(int pack, int level, int stars) {
        ::Win(pack, level, stars);
        for (const auto& stage : Progress::levels().GetLevel(pack, level)->stages)
            for (const auto& mission : stage->missions) mission->countWin = 1;
    }
    StartedGame& Screen() { return *_play; }
    Map_Controller& Map() { return *Map_Controller::Instance(); }
    BrieffingUI_v3& Briefing() { return *Map().UI->Brieffing; }
    void Tap(Vec3 point) {
        const Vec3 picture = Camera::Main()->WorldToScreen(point);
        Input::TouchDown({picture.x, picture.y});
        Screen().Frames(2);
        Input::TouchUp();
        Screen().Frames(2);
    }

    /// Taps the player's car, which is parked beside its level.
    void TapCar(int times) {
        for (int i = 0; i < times; ++i)
            Tap(Screen().Find("PC_Car_01_beetle_3_DONT_RENAME").GetTransform().Position() + Camera::Main()->GetTransform().Up() * 0.3f);
    }

private:
    std::optional<StartedGame> _play;
};

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/reconcile.h"
#include "game/map/briefing_locked.h"
#include "game/map/map_camera.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
using State = Game::GameState;

/// The map of a player who has won so many levels of the first pack with three stars each.
class WorldMap : public testing::Test {
protected:
    void Open(int wonLevels = 0) {
        _play.emplace("flat");
        Game::Init("test");
        Game::ClearStates();
        for (int level = 1; level <= wonLevels; ++level) Win(1, level, 3);
        if (wonLevels > 0) {
            Progress::levels().LastLoad_Pack = 1;
            Progress::levels().LastLoad_Level = wonLevels;
        }
        _play->Open("map_v3");
        _play->Run(1);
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
}

TEST_F(WorldMap, EveryLevelIsPressedWhereItIsSeen) {
    Open(3);
    const auto& planet = Map().GetCurrentPlanet();
    ASSERT_EQ(planet.Levels().size(), 28u);
    for (const auto& item : planet.Levels()) {
        SCOPED_TRACE(item->Caption());
        planet.FastRotateTo(item->Pack, item->Level);
        Screen().Frames();
        int presses = 0;
        const Subscription pressed = item->onClick.Add(*item, [&] { ++presses; });
        Tap(item->Top());
        EXPECT_EQ(presses, 1);
        Subscription(pressed).End();
        Briefing().Hide();
        EXPECT_EQ(Game::CurrentState(), State::Map);
    }
}

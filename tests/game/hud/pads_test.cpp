#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/level/level_controller.h"
#include "tests/play/play.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace {
class Pads : public testing::Test {
protected:
    Pads() {
        _play.CountDown();
        _play.Run(0.5f); // until it stands on its wheels
    }
    void Click(uint8_t button, bool isDown) {
        SDL_Event event{};
        event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
        event.button.button = button;
        Input::Feed(event);
        _play.Frames(2);
    }
    float Seen(const char* widget) { return _play.Find<Widget>(widget).ShownOpacity(); }
    static Car_Player& Player() { return *Level_Controller::Instance()->Player(); }
    Play _play{"1_1"};
};
}

TEST_F(Pads, MakeRoomWhileOneDrivesWithKeysAndAnswerWhereTheyWere) {
    _play.Key("Left", 0.5f);
    EXPECT_LT(Seen("Pads"), 0.01f);
    EXPECT_EQ(Seen("Keys"), 1);
    const int bombs = Player().CurrentBombCount();
    _play.Press("Bomb", 0.5f);
    EXPECT_EQ(Player().CurrentBombCount(), bombs - 1);
    EXPECT_EQ(Seen("Pads"), 1);
    EXPECT_EQ(Seen("Keys"), 0);
}

TEST_F(Pads, OneMouseIsEnoughForAll) {
    const float turbo = Player().CurrentTurbo();
    const int bombs = Player().CurrentBombCount();
    Click(SDL_BUTTON_RIGHT, true);
    Click(SDL_BUTTON_MIDDLE, true);
    _play.Run(0.3f);
    EXPECT_LT(Player().CurrentTurbo(), turbo);
    EXPECT_EQ(Player().CurrentBombCount(), bombs - 1);
    EXPECT_EQ(Seen("Pads"), 1) << "that was no key";
    Click(SDL_BUTTON_RIGHT, false);
    Click(SDL_BUTTON_MIDDLE, false);

    _play.Run(2);
    Input::TouchDown(_play.Find<Widget>("Back").Center() * Canvas::Scale());
    _play.Run(1.5f);
    EXPECT_LT(Dot(Player().Rigidbody()->Velocity(), Player().Forward()), 0);
    Input::TouchUp();
}

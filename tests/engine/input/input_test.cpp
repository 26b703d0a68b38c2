#include "engine/input/input.h"
#include "engine/scene/frame.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace {
struct InputTest : testing::Test {
    /// Advances one frame and returns its touches, like "0:Began 7:Moved".
    static std::string NextFrame() {
        Frame::Advance(1.0f / 60);
        std::string all;
        for (const Touch& touch : Input::Touches()) all += (all.empty() ? "" : " ") + std::to_string(touch.finger) + ":" + EnumName(touch.phase);
        return all;
    }
    static SDL_Event Mouse(uint32_t type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        return event;
    }
};
}

TEST_F(InputTest, EventsOfOneFrameAreDeliveredOneByOne) {
    Input::TouchDown({10, 10});
    Input::TouchMove({50, 10});
    Input::TouchUp();
    Input::TouchDown({90, 10});
    Input::TouchUp();
    EXPECT_EQ(NextFrame(), "0:Began");
    EXPECT_EQ(Input::Touches().at(0).position, Vec2(10, 10));
    EXPECT_EQ(NextFrame(), "0:Moved");
    EXPECT_EQ(Input::Touches().at(0).delta, Vec2(40, 0));
    EXPECT_EQ(NextFrame(), "0:Ended");
    EXPECT_EQ(NextFrame(), "0:Began");
    EXPECT_EQ(Input::Touches().at(0).position, Vec2(90, 10));
    EXPECT_EQ(NextFrame(), "0:Ended");
    EXPECT_EQ(NextFrame(), "");

    Input::PressKey("Space");
    Input::ReleaseKey("Space");
    Input::PressKey("Space");
    std::string keys;
    for (int i = 0; i < 4; ++i) {
        NextFrame();
        keys += Input::KeyDown("Space") ? "down " : Input::KeyUp("Space") ? "up " : Input::KeyHeld("Space") ? "held " : "- ";
    }
    EXPECT_EQ(keys, "down up down held ");
}

TEST_F(InputTest, SingleTouchModeReportsOneFingerAtATime) {
    Input::SetMultiTouch(false);
    Input::TouchDown({10, 10}, 1);
    Input::TouchDown({20, 10}, 2);
    EXPECT_EQ(NextFrame(), "1:Began");
    Input::TouchUp(1);
    for (const int finger : {3, 4}) { // two more taps before the next frame
        Input::TouchDown({30, 10}, finger);
        Input::TouchUp(finger);
    }
    for (const char* expected : {"1:Ended", "3:Began", "3:Ended", "4:Began", "4:Ended", ""}) EXPECT_EQ(NextFrame(), expected);
}

TEST_F(InputTest, TheMouseActsAsOneFingerWhateverKeysAreHeld) {
    Input::Feed(Mouse(SDL_MOUSEMOTION, 600, 80)); // SDL measures y from the top
    EXPECT_EQ(NextFrame(), "");
    EXPECT_EQ(Input::Pointer(), Vec2(600, 1000));

    SDL_SetModState(KMOD_LCTRL);
    Input::Feed(Mouse(SDL_MOUSEBUTTONDOWN, 600, 80));
    SDL_SetModState(KMOD_NONE);
    EXPECT_EQ(NextFrame(), "0:Began");
    Input::Feed(Mouse(SDL_MOUSEMOTION, 600, 480));
    EXPECT_EQ(NextFrame(), "0:Moved");
    EXPECT_EQ(Input::Touches().at(0).delta.y, -400);
    Input::Feed(Mouse(SDL_MOUSEBUTTONUP, 600, 480));
    EXPECT_EQ(NextFrame(), "0:Ended");
}

TEST_F(InputTest, LosingFocusReleasesFingersAndKeys) {
    Input::TouchDown({10, 10});
    Input::PressKey("Left");
    NextFrame();
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Input::Feed(event);
    EXPECT_EQ(NextFrame(), "0:Canceled");
    EXPECT_TRUE(Input::KeyUp("Left"));
    EXPECT_EQ(NextFrame(), "");
}

TEST_F(InputTest, KeysGoByPositionNotByKeyboardLayout) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.scancode = SDL_SCANCODE_A;
    event.key.keysym.sym = SDLK_q; // as on a French keyboard
    Input::Feed(event);
    NextFrame();
    EXPECT_TRUE(Input::KeyDown("A"));
    EXPECT_FALSE(Input::KeyDown("Q"));
}

#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/actors/car_player.h"
#include "game/contracts/layers.h"
#include "game/data/progress/profile.h"
#include "game/level/level_controller.h"
#include "tests/play/play.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace {
class Pads : public testing::Test {
protected:
    Pads() {
        _play.CountDown();
        _play.Run(0.5f); // until the car stands on its wheels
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

TEST_F(Pads, AreReplacedByKeyHintsUntilTheFirstTouch) {
    EXPECT_EQ(Seen("Pads"), 0);
    EXPECT_EQ(Seen("Keys"), 1);
    const int bombs = Player().CurrentBombCount();
    _play.Key("Space");
    _play.Run(0.5f);
    EXPECT_EQ(Player().CurrentBombCount(), bombs - 1);

    const Vec2 pad = _play.Find<Widget>("Left").Center() * Canvas::Scale();
    Input::TouchDown(pad, Input::FirstFinger);
    _play.Run(0.5f);
    EXPECT_EQ(Seen("Pads"), 1);
    EXPECT_EQ(Seen("Keys"), 0);
    EXPECT_EQ(_play.Find<Text>("BombCount").GetText(), "×" + std::to_string(bombs - 1));
    EXPECT_TRUE(Player().IsPressedTurnLeft) << "the first touch already steers";
    Input::TouchUp(Input::FirstFinger);
    _play.Frames(3);
    EXPECT_FALSE(Player().IsPressedTurnLeft);
}

TEST_F(Pads, EverythingCanBeControlledByMouse) {
    const float turbo = Player().CurrentTurbo();
    const int bombs = Player().CurrentBombCount();
    Click(SDL_BUTTON_RIGHT, true);
    Click(SDL_BUTTON_MIDDLE, true);
    _play.Run(0.3f);
    EXPECT_LT(Player().CurrentTurbo(), turbo);
    EXPECT_EQ(Player().CurrentBombCount(), bombs - 1);
    EXPECT_LT(_play.Find<Image>("KeyBombPicture").fill, 1) << "the next bomb isn't ready";
    Click(SDL_BUTTON_RIGHT, false);
    Click(SDL_BUTTON_MIDDLE, false);

    _play.Run(2);
    EXPECT_EQ(_play.Find<Image>("KeyBombPicture").fill, 1);
    Input::TouchDown(_play.Find<Widget>("KeyDown").Center() * Canvas::Scale());
    _play.Run(1.5f);
    EXPECT_LT(Dot(Player().Rigidbody()->Velocity(), Player().Forward()), 0);
    Input::TouchUp();
}

TEST_F(Pads, TheCarTurnsTowardsTheHeldMouse) {
    for (const float angle : {120.0f, -90.0f, 0.0f}) {
        const Vec3 direction = Quat::Euler(0, angle, 0) * Player().Forward().Flat().Normalized();
        const auto target = [&] {
            const Vec3 pixel = Camera::Main()->WorldToScreen(Player().Position() + direction * 4);
            return Vec2{pixel.x, pixel.y};
        };
        Input::TouchDown(target());
        for (int frame = 0; frame < 90; ++frame) {
            Input::TouchMove(target());
            _play.Frames();
        }
        EXPECT_LT(Angle(Player().Forward().Flat(), direction), 8) << angle;
        Input::TouchMove(_play.Find<Widget>("KeyLeft").Center() * Canvas::Scale());
        _play.Frames(3);
        EXPECT_FALSE(_play.Find<HoldButton>("KeyLeft").IsPressed()) << "the mouse only moves across the button";
        Input::TouchUp();
        _play.Frames(3);
        EXPECT_FALSE(Player().IsPressedTurnLeft || Player().IsPressedTurnRight);
    }
}

TEST_F(Pads, TheMouseSteersAcrossKeyHints) {
    const int bombs = Player().CurrentBombCount();
    const float turbo = Player().CurrentTurbo();
    for (const char* hint : {"KeyLeft", "KeyRight", "KeyBomb", "KeyTurbo"}) {
        const Vec2 pixel = _play.Find<Widget>(hint).Center() * Canvas::Scale();
        Input::TouchDown(pixel);
        _play.Frames(5);
        const ScreenRay ray = Camera::Main()->ScreenToRay(pixel);
        const Vec3 aim = ray.from + ray.direction * ((Player().Position().y - ray.from.y) / ray.direction.y);
        const bool isRight = Dot(aim - Player().Position(), Player().GetTransform().Right()) > 0;
        EXPECT_EQ(Player().IsPressedTurnRight, isRight) << hint;
        EXPECT_EQ(Player().IsPressedTurnLeft, !isRight) << hint;
        Input::TouchUp();
        _play.Frames(5);
    }
    EXPECT_EQ(Player().CurrentBombCount(), bombs);
    EXPECT_EQ(Player().CurrentTurbo(), turbo);
}

TEST_F(Pads, AKeySteersAloneWhileTheMouseIsHeld) {
    struct Case {
        const char* key;
        bool isLeft, isRight; // what the key presses
    };
    for (const auto& [key, isLeft, isRight] : {Case{"Down", true, true}, {"Left", true, false}, {"Right", false, true}})
        for (const bool aimsRight : {true, false}) {
            SCOPED_TRACE(testing::Message() << key << " " << aimsRight);
            const Vec3 aside = Player().GetTransform().Right() * (aimsRight ? 1.0f : -1.0f);
            const Vec3 pixel = Camera::Main()->WorldToScreen(Player().Position() - Player().Forward() * 4 + aside);
            Input::TouchDown({pixel.x, pixel.y});
            _play.Frames(5);
            EXPECT_EQ(Player().IsPressedTurnRight, aimsRight);
            EXPECT_EQ(Player().IsPressedTurnLeft, !aimsRight);
            Input::PressKey(key);
            _play.Frames(3);
            for (int frame = 0; frame < 8; ++frame, _play.Frames()) {
                EXPECT_EQ(Player().IsPressedTurnLeft, isLeft) << frame;
                EXPECT_EQ(Player().IsPressedTurnRight, isRight) << frame;
            }
            Input::ReleaseKey(key);
            _play.Frames(5);
            EXPECT_TRUE(Player().IsPressedTurnRight != Player().IsPressedTurnLeft) << "the mouse steers again";
            Input::TouchUp();
            _play.Frames(5);
            EXPECT_FALSE(Player().IsPressedTurnRight || Player().IsPressedTurnLeft);
        }
}

TEST_F(Pads, TheHeldMouseLeadsTheCarAroundAWallButNotAwayFromACar) {
    const Vec3 start = Player().Position(), ahead = Player().Forward().Flat().Normalized();
    const Quat rotation = Quat::Look(ahead);
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Object);
    wall.GetTransform().SetPose({start + ahead * 5, rotation});
    wall.Add<BoxCollider>().SetSize({5, 4, 1});
    for (const bool isCar : {false, true}) {
        wall.SetActive(false);
        if (isCar) wall.Add<Body>().SetKinematic(true); // like everything that moves
        wall.SetActive(true);
        Player().GetTransform().SetPose({start, rotation});
        Player().Rigidbody()->SetVelocity({});
        Player().Rigidbody()->SetAngularVelocity({});
        _play.Run(0.5f); // until the camera is there
        const Vec3 pixel = Camera::Main()->WorldToScreen(Player().Position() + ahead * 5);
        Input::TouchDown({pixel.x, pixel.y});
        EXPECT_EQ(_play.RunUntil([&] { return Angle(Player().Forward().Flat(), ahead) > 45; }, 1), !isCar);
        EXPECT_TRUE(isCar || _play.RunUntil([&] { return Dot(Player().Position() - start, ahead) > 8; }, 3));
        Input::TouchUp();
        _play.Frames(3);
    }
}

TEST_F(Pads, ReleasingTheMouseDuringAPauseEndsTheTurn) {
    const Vec3 pixel = Camera::Main()->WorldToScreen(Player().Position() + Player().GetTransform().Right() * 4);
    Input::TouchDown({pixel.x, pixel.y});
    _play.Frames(5);
    ASSERT_TRUE(Player().IsPressedTurnRight);
    _play.Key("Escape");
    _play.Run(1);
    Input::TouchUp();
    _play.Press("Resume", 0.5f);
    EXPECT_FALSE(Player().IsPressedTurnRight);
}

TEST_F(Pads, AFingerThatIsDownWhenPlayResumesSteers) {
    const auto toScreen = [](Vec3 point) {
        const Vec3 picture = Camera::Main()->WorldToScreen(point);
        return Vec2{picture.x, picture.y};
    };
    enum class Thumb { Stays, IsLifted, ComesBack };
    for (const int pads : {0, 1, 2})
        for (const Thumb thumb : {Thumb::Stays, Thumb::IsLifted, Thumb::ComesBack}) {
            SCOPED_TRACE(testing::Message() << pads << " " << int(thumb));
            Progress::settings().TypeControll = pads;
            _play.Key("Escape");
            _play.Run(0.1f);
            _play.Key("Escape"); // closing the pause applies the new controls
            _play.Run(0.5f);
            const Vec2 offset = toScreen(Player().Position() + Player().GetTransform().Right() - Player().Forward()) - toScreen(Player().Position());
            const Vec2 aside = pads == 2 ? offset * (30 / offset.Length()) : Vec2{};
            const Vec2 position = _play.Find<Widget>(pads == 2 ? "Joystick" : "Right").Center() * Canvas::Scale() + aside;
            Input::TouchDown(position, Input::FirstFinger);
            _play.Run(0.1f);
            EXPECT_TRUE(Player().IsPressedTurnRight);
            _play.Press("PauseButton", 0.5f);
            if (thumb != Thumb::Stays) Input::TouchUp(Input::FirstFinger);
            _play.Frames(2);
            if (thumb == Thumb::ComesBack) Input::TouchDown(position, Input::FirstFinger);
            _play.Press("Resume", thumb == Thumb::ComesBack ? 0.4f : 0.05f); // the closing window still covers the touch buttons for a moment
            EXPECT_EQ(Player().IsPressedTurnRight, thumb != Thumb::IsLifted);
            Input::TouchUp(Input::FirstFinger);
            _play.Run(0.1f);
            EXPECT_FALSE(Player().IsPressedTurnRight);
        }
}

TEST_F(Pads, ALateTapDoesntPressAButtonOfTheResults) {
    const Vec2 pad = _play.Find<Widget>("Bomb").Center() * Canvas::Scale();
    Level_Controller::Instance()->FailLevel();
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("Again"); }));
    const auto tap = [&] {
        Input::TouchDown(pad, Input::FirstFinger);
        _play.Frames(2);
        Input::TouchUp(Input::FirstFinger);
        _play.Run(0.5f);
    };
    tap();
    EXPECT_FALSE(Scenes::Find("Preloader"));
    tap();
    EXPECT_TRUE(Scenes::Find("Preloader")) << "the button has been visible long enough";
}

TEST(FirstPicture, OfALevelShowsTheActiveControlsAndTheTime) {
    for (const bool hasFingers : {false, true}) {
        SCOPED_TRACE(hasFingers);
        Play play("1_1");
        if (hasFingers) Input::TouchDown({500, 500}, Input::FirstFinger);
        play.CountDown();
        EXPECT_NE(play.Find<Text>("Clock").GetText(), "");
        EXPECT_NE(play.Find<Text>("KeyBombsLeft").GetText(), "");
        for (int frame = 0; frame < 20; ++frame, play.Frames()) EXPECT_EQ(play.Find<Widget>(hasFingers ? "Keys" : "Pads").ShownOpacity(), 0) << frame;
        EXPECT_EQ(play.Find<Widget>(hasFingers ? "Pads" : "Keys").ShownOpacity(), 1);
    }
}

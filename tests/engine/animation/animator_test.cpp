#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "tests/play/allocations.h"

#include <gtest/gtest.h>

namespace {
class Listener : public Component {
public:
    std::string heard;
    void Bite(int strength) { heard += "bite" + std::to_string(strength) + " "; }
    METHODS_OF(Component, Bite)
    FIELDS_OF(Component)
};
COMPONENT(Listener)

class Lamp : public Component {
    void OnEnabled() override { GetInParents<Animator>()->SetBool("is_OPEN", true); }
    FIELDS_OF(Component)
};

struct AnimatorTest : testing::Test {
    void SetUp() override {
        Animator::PutLook("test_jaw", R"({
            "rules": [{"when": "is_ATTACK", "time": 0.2, "ease": "linear", "set": {"Jaw.position": [0, 1, 0], "Jaw.scale": 2}}],
            "states": {
                "bite": {"trigger": "trigger_BITE", "time": 0.3, "tracks": {".rotation": [[0, [0, 0, 0]], [0.1, [10, 0, 0]], [0.3, [0, 0, 0]]]}, "calls": [[0.1, "Bite", "3"]]},
                "open": {"marker": "opened", "tracks": {"Jaw.position": [[0, [0, 0, 5]]]}}
            }})");
    }
    static void Run(float seconds) {
        for (int i = 0; i < int(seconds * 100 + 0.5f); ++i) Frame::Advance(0.01f);
    }
};
}

TEST_F(AnimatorTest, BoolsBlendTriggersPlayAndStatesHold) {
    SceneObject& car = SceneObject::Create("car");
    auto& listener = car.Add<Listener>();
    Transform& jaw = SceneObject::Create("Jaw", &car.GetTransform()).GetTransform();
    jaw.SetLocalPosition({1, 0, 0});
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_jaw");
    constexpr uint32_t Attack = NameId("is_ATTACK");

    animator.SetBool(Attack, true);
    animator.SetBool("nobody knows this", true);
    Run(0.1f);
    EXPECT_NEAR(jaw.LocalPosition().y, 0.5f, 0.06f);
    Run(0.2f);
    EXPECT_EQ(jaw.LocalPosition(), Vec3(1, 1, 0));
    EXPECT_EQ(jaw.LocalScale(), Vec3(2, 2, 2));

    animator.SetBool(Attack, false); // off and on within one frame: no transition plays
    animator.SetBool(Attack, true);
    Run(0.01f);
    EXPECT_EQ(jaw.LocalPosition().y, 1);

    animator.SetTrigger("trigger_BITE");
    Run(0.1f);
    EXPECT_NEAR(WrapAngle(car.GetTransform().LocalEulerAngles().x), 10, 1.1f);
    EXPECT_EQ(animator.CurrentState(), "bite");
    Run(0.3f);
    EXPECT_NEAR(WrapAngle(car.GetTransform().LocalEulerAngles().x), 0, 0.01f);
    EXPECT_EQ(listener.heard, "bite3 ");

    int entered = 0, left = 0;
    animator.Marker("opened").onEnter.Add(listener, [&] { ++entered; });
    animator.Marker("opened").onExit.Add(listener, [&] { ++left; });
    animator.Play("open");
    Run(1);
    EXPECT_EQ(jaw.LocalPosition(), Vec3(1, 1, 5));
    animator.SetBool(Attack, false);
    Run(0.3f);
    EXPECT_EQ(jaw.LocalPosition(), Vec3(1, 0, 0));
    EXPECT_EQ(entered + left, 2);
}

TEST_F(AnimatorTest, AnOvershootingEaseNeverMakesTheScaleNegative) {
    Animator::PutLook("test_pop", R"({"rules": [{"when": "!is_ON", "time": 0.1, "back": 0.3, "ease": "back", "set": {".scale": 0}}]})");
    SceneObject& prize = SceneObject::Create("prize");
    auto& animator = prize.Add<Animator>();
    animator.SetLook("test_pop");
    Run(0.3f);
    animator.SetBool("is_ON", true);
    for (int i = 0; i < 35; ++i) {
        Run(0.01f);
        ASSERT_GE(prize.GetTransform().LocalScale().x, 0) << i;
    }
    EXPECT_EQ(prize.GetTransform().LocalScale().x, 1);
}

TEST_F(AnimatorTest, KeepsItsPaceWhenParametersChangeDuringAnUpdate) {
    Animator::PutLook("test_door", R"({"rules": [
        {"when": "is_ON", "time": 0, "set": {"Light.active": true}},
        {"when": "is_OPEN", "time": 1, "ease": "linear", "set": {"Door.position": [0, 1, 0]}}]})");
    SceneObject& house = SceneObject::Create("house");
    const Transform& door = SceneObject::Create("Door", &house.GetTransform()).GetTransform();
    SceneObject& light = SceneObject::Create("Light", &house.GetTransform());
    light.SetActive(false);
    light.Add<Lamp>();
    auto& animator = house.Add<Animator>();
    animator.SetLook("test_door");
    animator.SetBool("is_ON", true);
    Run(0.5f);
    EXPECT_NEAR(door.LocalPosition().y, 0.5f, 0.03f);
}

TEST_F(AnimatorTest, UiAnimatorsRunWhilePausedAndKeepParametersSetWhileInactive) {
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.Add<Canvas>();
    SceneObject& panel = SceneObject::Create("panel", &canvas.GetTransform());
    auto& widget = panel.Add<Widget>();
    auto& animator = panel.Add<Animator>();
    Run(0.02f);
    EXPECT_EQ(widget.opacity, 0);
    Time::SetScale(0);
    panel.SetActive(false);
    animator.SetBool("is_ON", true);
    panel.SetActive(true);
    Run(0.3f);
    EXPECT_EQ(widget.opacity, 1);
    panel.SetActive(false); // resets the parameters to their defaults
    EXPECT_FALSE(animator.GetBool("is_ON"));
}

TEST_F(AnimatorTest, LoopsMakeTheirCallsInEveryCycle) {
    Animator::PutLook("test_wheel", R"({"states": {"turns": {"loop": true, "time": 0.1, "calls": [[0, "Bite", "0"], [0.05, "Bite", "5"]]}}})");
    SceneObject& car = SceneObject::Create("car");
    auto& listener = car.Add<Listener>();
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_wheel");
    animator.Play("turns");
    Run(0.26f);
    EXPECT_EQ(listener.heard, "bite0 bite5 bite0 bite5 bite0 bite5 ");
    animator.Play("turns"); // restarts the loop
    Run(0.01f);
    EXPECT_EQ(listener.heard, "bite0 bite5 bite0 bite5 bite0 bite5 bite0 ");
}

TEST_F(AnimatorTest, PlaysACutSceneWithCameraCuts) {
    Animator::PutLook("test_film", R"({"states": {"play": {"end": "over", "time": 4,
        "tracks": {"Eye.position": [[0, [0, 0, 0]], [1, [1, 0, 0], "smooth"], [2, [2, 0, 0], "smooth"], [2, [9, 0, 0]], [3, [9, 0, 0]]],
                   "Eye.fieldOfView": [[0, 40], [2, 40], [2, 26]], "Lamp.active": [[0, 0], [1, 1], [3, 0]]},
        "calls": [[1.5, "Bite", "1"], [3.6, "Bite", "3"]]}}})");
    SceneObject& film = SceneObject::Create("film");
    auto& listener = film.Add<Listener>();
    Transform& eye = SceneObject::Create("Eye", &film.GetTransform()).GetTransform();
    auto& lens = eye.Object().Add<Camera>();
    const SceneObject& lamp = SceneObject::Create("Lamp", &film.GetTransform());
    Transform& hero = SceneObject::Create("Hero", &film.GetTransform()).GetTransform();
    hero.SetPosition({5, 0, 0});
    eye.Object().Add<CameraAim>().SetFocus(&hero);
    auto& animator = film.Add<Animator>();
    animator.SetLook("test_film");
    int ends = 0;
    animator.Marker("over").onEnter.Add(listener, [&] { ++ends; });

    animator.Play("play");
    Run(0.9f);
    const float before = eye.LocalPosition().x;
    EXPECT_FALSE(lamp.ActiveSelf());
    EXPECT_GT(eye.Forward().x, 0.99f);
    Run(0.2f);
    EXPECT_GT(eye.LocalPosition().x - before, 0.15f) << "the camera doesn't stop at the key in between";
    EXPECT_TRUE(lamp.ActiveSelf());
    Run(0.8f);
    EXPECT_EQ(lens.FieldOfView(), 40);
    Run(0.2f);
    EXPECT_EQ(eye.LocalPosition().x, 9);
    EXPECT_LT(eye.Forward().x, -0.99f);
    EXPECT_EQ(lens.FieldOfView(), 26);
    Run(0.7f);
    EXPECT_TRUE(lamp.ActiveSelf()) << "the lamp stays active until its next key";
    Run(0.4f);
    EXPECT_FALSE(lamp.ActiveSelf());
    EXPECT_EQ(ends, 0);
    Run(2);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(listener.heard, "bite1 bite3 ");

    animator.SetNormalizedTime(0.9f); // jumps ahead: only the remaining calls are made
    Run(1);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(listener.heard, "bite1 bite3 bite3 ");
    animator.SetSilent(true);
    animator.Play("play");
    Run(5);
    EXPECT_EQ(ends, 3);
    EXPECT_EQ(listener.heard, "bite1 bite3 bite3 ");
}

TEST_F(AnimatorTest, ChangingTheLookRestoresTheOriginalPose) {
    SceneObject& car = SceneObject::Create("car");
    Transform& jaw = SceneObject::Create("Jaw", &car.GetTransform()).GetTransform();
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_jaw");
    animator.Play("open");
    Run(0.1f);
    EXPECT_EQ(jaw.LocalPosition().z, 5);
    animator.SetLook("panel");
    EXPECT_EQ(jaw.LocalPosition().z, 0);
    EXPECT_EQ(animator.CurrentState(), "");
}

TEST_F(AnimatorTest, DisablingOnlyTheComponentFreezesIt) {
    SceneObject& car = SceneObject::Create("car");
    Transform& jaw = SceneObject::Create("Jaw", &car.GetTransform()).GetTransform();
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_jaw");
    animator.SetBool("is_ATTACK", true);
    Run(0.1f);
    animator.SetEnabled(false);
    Run(0.5f);
    EXPECT_NEAR(jaw.LocalPosition().y, 0.5f, 0.06f);
    animator.SetEnabled(true);
    EXPECT_TRUE(animator.GetBool("is_ATTACK"));
    Run(0.15f);
    EXPECT_EQ(jaw.LocalPosition().y, 1);
    car.SetActive(false);
    EXPECT_FALSE(animator.GetBool("is_ATTACK"));
}

TEST_F(AnimatorTest, ErrorsInALookDisableOnlyTheirPart) {
    Log::Clear();
    Log::SetPrintLevel(Log::Level(99));
    Animator::PutLook("test_torn", R"({
        "rules": [{"when": "is_ON", "set": {"Jaw.colour": "#FF0000"}}, {"when": "is_ON", "time": 0, "set": {"Jaw.scale": 3}}],
        "states": {"a": {"tracks": {"Jaw.scale": [[0.2, 1], [0.1, 2]]}}}})");
    Log::SetPrintLevel(Log::Level::Info);
    EXPECT_EQ(Log::Entries().size(), 2u);
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "looks/test_torn.json, rule 1: there is no property \"Jaw.colour\""));
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "state \"a\": the keys of \"Jaw.scale\" are out of order"));
    SceneObject& car = SceneObject::Create("car");
    Transform& jaw = SceneObject::Create("Jaw", &car.GetTransform()).GetTransform();
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_torn");
    animator.SetBool("is_ON", true);
    Run(0.01f);
    EXPECT_EQ(jaw.LocalScale().x, 3);
}

TEST_F(AnimatorTest, AllocatesNoMemoryWhilePlaying) {
    SceneObject& car = SceneObject::Create("car");
    SceneObject::Create("Jaw", &car.GetTransform());
    car.Add<Listener>().heard.reserve(1000);
    auto& animator = car.Add<Animator>();
    animator.SetLook("test_jaw");
    const auto fight = [&] {
        for (const bool attacks : {true, false}) {
            animator.SetBool("is_ATTACK", attacks);
            animator.SetTrigger("trigger_BITE");
            Run(0.5f);
            animator.Play("open");
            Run(0.1f);
        }
    };
    fight();
    const size_t before = Allocations();
    fight();
    EXPECT_EQ(Allocations() - before, 0u);
}

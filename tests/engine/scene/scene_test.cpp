#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"

#include <gtest/gtest.h>

namespace {
class IProbe {
public:
    virtual ~IProbe() = default;
    std::string heard;
};

class Probe : public Component, public IProbe {
public:
    std::function<void()> onFrame;
    Routine Count() {
        for (;;) {
            heard += 'r';
            co_await Seconds(0.05f);
        }
    }

protected:
    void OnCreated() override { heard += 'c'; }
    void OnEnabled() override { heard += 'e'; }
    void OnFirstFrame() override { heard += '1'; }
    void OnStep() override { heard += 's'; }
    void OnFrame() override {
        heard += 'f';
        if (onFrame) onFrame();
    }
    void OnDisabled() override { heard += 'd'; }
    void OnDestroyed() override { heard += 'x'; }
    FIELDS_OF(Component)
};

struct SceneTest : testing::Test {
    void SetUp() override { Frame::Reset(); }
    void TearDown() override { Frame::Reset(); }
};
}

TEST_F(SceneTest, HooksComeInTheOrderOfALife) {
    SceneObject& object = SceneObject::Create("thing");
    object.SetActive(false);
    auto& probe = object.Add<Probe>();
    EXPECT_EQ(probe.heard, "");
    object.SetActive(true);
    Frame::Advance(0.02f);
    EXPECT_EQ(probe.heard, "ce1sf");
    probe.SetEnabled(false);
    Frame::Advance(0.02f);
    probe.SetEnabled(true);
    Frame::Advance(0.001f);
    EXPECT_EQ(probe.heard, "ce1sfdef");
    object.Destroy();
    EXPECT_EQ(probe.heard, "ce1sfdefdx");
}

TEST_F(SceneTest, AnObjectDestroyedInItsOwnHookFinishesTheCall) {
    SceneObject& object = SceneObject::Create("thing");
    auto& probe = object.Add<Probe>();
    const Ref<IProbe> ref = &probe;
    probe.onFrame = [&] {
        object.Destroy();
        EXPECT_FALSE(ref);
        EXPECT_EQ(object.Get<IProbe>(), nullptr);
        EXPECT_EQ(Scenes::FindObject("thing"), nullptr);
        probe.heard = "still here";
    };
    Frame::Advance(0.001f);
    EXPECT_FALSE(ref);
}

TEST_F(SceneTest, RoutinesEndWithTheObjectButNotWithTheSwitchOfTheComponent) {
    SceneObject& parent = SceneObject::Create("parent");
    auto& probe = SceneObject::Create("child", &parent.GetTransform()).Add<Probe>();
    probe.Start(probe.Count());
    probe.heard.clear();
    probe.SetEnabled(false);
    for (int i = 0; i < 10; ++i) Frame::Advance(0.02f);
    EXPECT_EQ(std::count(probe.heard.begin(), probe.heard.end(), 'r'), 3);
    parent.SetActive(false);
    EXPECT_EQ(Routines::Count(), 0);
}

TEST_F(SceneTest, SlowMotionKeepsFiftyStepsARealSecondAndScaleZeroNone) {
    auto& probe = SceneObject::Create("thing").Add<Probe>();
    const auto stepsInASecond = [&] {
        probe.heard.clear();
        for (int i = 0; i < 60; ++i) Frame::Advance(1.0f / 60);
        return std::count(probe.heard.begin(), probe.heard.end(), 's');
    };
    EXPECT_EQ(stepsInASecond(), 50);
    Time::SetScale(0.5f);
    Time::SetStep(0.01f);
    EXPECT_EQ(stepsInASecond(), 50);
    Time::SetScale(0);
    EXPECT_EQ(stepsInASecond(), 0);
}

TEST_F(SceneTest, APoseFollowsItsFamily) {
    Transform& parent = SceneObject::Create("parent").GetTransform();
    Transform& child = SceneObject::Create("child").GetTransform();
    parent.SetPose({{1, 0, 0}, Quat::Euler(0, 90, 0)});
    child.SetPosition({1, 0, -2});
    child.SetParent(&parent);
    EXPECT_NEAR(Distance(child.LocalPosition(), {2, 0, 0}), 0, 1e-5f);
    parent.SetPosition({5, 0, 0});
    EXPECT_NEAR(Distance(child.Position(), {5, 0, -2}), 0, 1e-5f);
    child.SetParent(nullptr, false);
    EXPECT_NEAR(Distance(child.Position(), {2, 0, 0}), 0, 1e-5f);
}

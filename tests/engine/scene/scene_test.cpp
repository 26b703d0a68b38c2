#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/scene/repeating_task.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "tests/play/allocations.h"

#include <gtest/gtest.h>

namespace {
class IProbe {
public:
    virtual ~IProbe() = default;
    std::string heard;
};

class Probe : public Component, public IProbe {
public:
    std::function<void()> onFrame, onDisabled;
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
    void OnDisabled() override {
        heard += 'd';
        if (onDisabled) std::exchange(onDisabled, {})();
    }
    void OnDestroyed() override { heard += 'x'; }
    FIELDS_OF(Component)
};
}

TEST(SceneTest, HooksAreCalledInOrder) {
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

TEST(SceneTest, AnObjectDestroyedInItsOwnHookFinishesTheCall) {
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

TEST(SceneTest, AHookMayReactivateOrDestroyTheBranchBeingDeactivated) {
    SceneObject& object = SceneObject::Create("thing");
    auto& first = object.Add<Probe>();
    auto& second = SceneObject::Create("below", &object.GetTransform()).Add<Probe>();
    Frame::Advance(0.001f);
    first.onDisabled = [&] { object.SetActive(true); }; // so that `second` is never disabled
    object.SetActive(false);
    EXPECT_EQ(first.heard, "ce1fde");
    EXPECT_EQ(second.heard, "ce1f");

    first.onDisabled = [&] { object.Destroy(); };
    object.SetActive(false);
    EXPECT_EQ(first.heard, "ce1fdedx");
    EXPECT_EQ(second.heard, "ce1fdx");
    object.SetActive(true); // has no effect on a destroyed object
    Frame::Advance(0.001f);
    Frame::Advance(0.001f); // must not call components that are freed
}

TEST(SceneTest, ScenesLoadInOrderAndSparePersistentObjects) {
    Scenes::AddProvider([](const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots, bool checkOnly) {
        if (!name.starts_with("provided")) return false;
        if (!checkOnly) roots.push_back(Scenes::MakeRoot("root of " + name));
        return true;
    });
    struct Listener : Tracked {
        std::string heard;
    } listener;
    Scenes::onLoaded.Add(listener, [&](const Scene& scene, LoadMode) { listener.heard += scene.Name() + " "; });
    auto& kept = SceneObject::Create("kept").Add<Probe>();
    auto& lost = SceneObject::Create("lost").Add<Probe>();
    const Ref<Probe> ref = &lost;
    Scenes::MakePersistent(kept.Object());
    lost.onFrame = [&] { // `Load` destroys this component, but only in the next frame
        Scenes::Load("provided 1");
        Scenes::Load("provided 2", LoadMode::Additive);
    };
    Frame::Advance(0.001f);
    EXPECT_TRUE(ref);
    const auto load = Scenes::LoadAsync("provided 3", LoadMode::Additive);
    EXPECT_FALSE(load->IsDone());
    Frame::Advance(0.001f);
    EXPECT_FALSE(ref);
    EXPECT_TRUE(load->IsDone());
    EXPECT_EQ(listener.heard, "provided 1 provided 2 provided 3 ");
    EXPECT_EQ(Scenes::Active().Name(), "provided 1");
    EXPECT_TRUE(Scenes::Exists("provided 4"));
    EXPECT_FALSE(Scenes::Exists("unheard of"));

    Scenes::MoveTo(kept.Object(), *Scenes::Find("provided 2"));
    EXPECT_EQ(kept.heard, "ce1ff"); // neither loading nor moving calls a hook
    Scenes::Unload("provided 2");
    Frame::Advance(0.001f);
    EXPECT_EQ(Scenes::FindObject("kept"), nullptr);
    EXPECT_NE(Scenes::FindObject("root of provided 3"), nullptr);
}

TEST(SceneTest, AListenerThatThrowsDoesntStopALoad) {
    Log::SetPrintLevel(Log::Level(3));
    struct Listener : Tracked {
    } listener;
    Scenes::onUnloaded.Add(listener, [](const std::string&) { throw std::runtime_error("at the end"); });
    Scenes::onLoaded.Add(listener, [](const Scene&, LoadMode) { throw std::runtime_error("at the start"); });
    for (int i = 0; i < 2; ++i) {
        Scenes::Load("flat");
        auto& probe = SceneObject::Create("old").Add<Probe>();
        Scenes::MakePersistent(probe.Object());
        EXPECT_NO_THROW(Frame::Advance(0.001f));
        EXPECT_EQ(Scenes::Active().Name(), "flat");
        EXPECT_EQ(probe.heard, "ce1f") << "the rest of the frame runs";
    }
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "at the start"));
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "at the end"));
}

TEST(SceneTest, RoutinesWaitForFramesTimeAndConditions) {
    auto& probe = SceneObject::Create("thing").Add<Probe>();
    int frame = 0;
    const auto frames = [&](Wait wait, float scale = 1) {
        Time::SetScale(scale);
        int woken = -1;
        const int start = frame;
        const RoutineHandle handle = probe.Start([](Wait wait, int& frame, int& woken) -> Routine {
            co_await wait;
            woken = frame;
        }(std::move(wait), frame, woken));
        for (int i = 0; i < 20; ++i) {
            ++frame;
            Frame::Advance(0.01f);
        }
        RoutineHandle(handle).Stop();
        return woken < 0 ? woken : woken - start;
    };
    EXPECT_EQ(frames(NextFrame()), 1);
    EXPECT_EQ(frames(Frames(3), 0), 3);
    EXPECT_EQ(frames(Seconds(0)), 1);
    EXPECT_EQ(frames(Seconds(0.05f)), 5);
    EXPECT_EQ(frames(Seconds(0.05f), 0.5f), 10);
    EXPECT_EQ(frames(Seconds(0.05f), 0), -1);
    EXPECT_EQ(frames(RealSeconds(0.05f), 0), 5);
    EXPECT_EQ(frames(Until([&] { return frame >= 7; })), 1);
    const RoutineHandle other = probe.Start(probe.Count());
    EXPECT_EQ(frames(other.operator co_await()), -1);
    RoutineHandle(other).Stop();
    EXPECT_EQ(frames(other.operator co_await()), 1);
}

TEST(SceneTest, ARunningSceneAllocatesNoMemory) {
    auto& probe = SceneObject::Create("thing").Add<Probe>();
    probe.heard.reserve(1000);
    SceneObject& blinker = SceneObject::Create("blinker", &probe.GetTransform());
    blinker.Add<Probe>().heard.reserve(1000);
    Event<int> event;
    int total = 0;
    event.Add(probe, [&](int count) { total += count; });
    probe.Start([](Probe& probe, Event<int>& event) -> Routine {
        for (;;) {
            co_await Seconds(0.03f);
            event(1);
            co_await Until([&] { return probe.IsRunning(); });
        }
    }(probe, event));
    probe.onFrame = [&] {
        blinker.SetActive(!blinker.ActiveSelf());
        blinker.GetTransform().SetPosition({float(total), 0, 0});
        EXPECT_EQ(Scenes::FindFirst<Probe>(), &probe);
    };
    for (int i = 0; i < 50; ++i) Frame::Advance(0.02f);
    const size_t before = Allocations();
    for (int i = 0; i < 50; ++i) Frame::Advance(0.02f);
    EXPECT_EQ(Allocations(), before);
    EXPECT_GT(total, 30);
}

TEST(SceneTest, ARoutineMayBeStoppedByItsOwnCondition) {
    auto& probe = SceneObject::Create("thing").Add<Probe>();
    probe.Start([](Probe& probe) -> Routine {
        struct Witness {
            Probe& probe;
            ~Witness() { probe.heard += "gone "; }
        } const witness{probe};
        co_await Until([&] {
            witness.probe.StopRoutines();
            witness.probe.heard += "still here ";
            return true;
        });
        witness.probe.heard += "and on ";
    }(probe));
    probe.heard.clear();
    for (int i = 0; i < 3; ++i) Frame::Advance(0.001f);
    std::erase(probe.heard, 'f');
    EXPECT_EQ(probe.heard, "1still here gone ");
}

TEST(SceneTest, AttachingToADestroyedObjectHasNoEffect) {
    SceneObject& dead = SceneObject::Create("dead");
    auto& living = SceneObject::Create("living").Add<Probe>();
    dead.Destroy();
    Scenes::MakePersistent(dead);
    living.GetTransform().SetParent(&dead.GetTransform());
    Frame::Advance(0.001f);
    Frame::Advance(0.001f);
    EXPECT_EQ(Scenes::FindObject("living"), &living.Object());
    EXPECT_EQ(Scenes::FindObject("dead", Scenes::Which::All), nullptr);
}

TEST(SceneTest, ALoopContinuesAfterSceneLoadsAndExceptions) {
    RepeatingTask loop;
    int passes = 0;
    Log::SetPrintLevel(Log::Level(3));
    loop.Start(0.1f, [&] {
        EXPECT_TRUE(loop.IsRunning());
        if (++passes == 2) throw std::runtime_error("no answer");
        if (passes == 4) loop.Stop();
    });
    EXPECT_EQ(passes, 1);
    EXPECT_THROW(loop.Start(1, [] {}), std::logic_error);
    Time::SetScale(0);
    Scenes::Load("flat");
    for (int i = 0; i < 25; ++i) Frame::Advance(0.01f);
    EXPECT_EQ(passes, 3);
    for (int i = 0; i < 50; ++i) Frame::Advance(0.01f);
    EXPECT_EQ(passes, 4);
    EXPECT_FALSE(loop.IsRunning());
    loop.Start(0.1f, [&] { ++passes; });
    loop.Stop();
    Frame::Advance(0.1f);
    EXPECT_EQ(passes, 5);
}

TEST(SceneTest, RoutinesEndWithAnInactiveObjectButNotWithADisabledComponent) {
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

TEST(SceneTest, SlowComputersRunAsManyFramesAsFastOnes) {
    static int drawn;
    Frame::AddCallback(Frame::Stage::Draw, [] { ++drawn; });
    for (const int rate : {60, 59, 45, 30, 20, 15}) {
        SCOPED_TRACE(rate);
        Frame::Reset();
        drawn = 0;
        for (int i = 0; i < 4 * rate; ++i) Frame::AdvanceAndDraw(1 / float(rate));
        EXPECT_EQ(drawn, 4 * rate);
        EXPECT_NEAR(Time::FrameCount(), 240, 4);
        EXPECT_NEAR(Time::RealNow(), 4, 0.001);
    }
    Frame::Reset();
    for (int i = 0; i < 120; ++i) {
        Frame::AdvanceAndDraw(0.025f);
        Frame::AdvanceAndDraw(1 / 30.0f - 0.025f);
    }
    EXPECT_NEAR(Time::FrameCount(), 240, 4) << "a late picture is followed by an early one";
    Frame::Reset();
    Frame::AdvanceAndDraw(0.4f);
    EXPECT_EQ(Time::FrameCount(), 6) << "the game doesn't catch up on more than 0.1 s";
}

TEST(SceneTest, SlowMotionKeepsTheStepRateAndPausingStopsIt) {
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

    // No burst of steps follows after extreme slow motion or a step of 0.
    Time::SetScale(1);
    Time::SetStep(0.02f);
    Frame::Advance(0.019f);
    probe.heard.clear();
    Time::SetScale(1e-8f);
    Time::SetStep(2e-10f);
    Frame::Advance(0.019f);
    Time::SetScale(1);
    Time::SetStep(0);
    for (int i = 0; i < 60; ++i) Frame::Advance(1.0f / 60);
    Time::SetStep(0.02f);
    Frame::Advance(0.019f);
    EXPECT_LE(std::count(probe.heard.begin(), probe.heard.end(), 's'), 2);
}

TEST(SceneTest, AChildMovesWithItsParent) {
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

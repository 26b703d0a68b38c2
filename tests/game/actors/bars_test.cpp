#include "game/actors/bar_system.h"

#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/world_text.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
class HealthBars : public testing::Test {
protected:
    HealthBars() {
        Camera::Main()->SetSubject(&player.GetTransform());
        name.text = "Tarmac";
        name.givesWay = true;
        name.color = Color::Hex(0x040506); // to tell it from the bars
    }

    BarSystem& Add(Vec3 position, float width = BarSystem().width, float lift = BarSystem().lift) {
        auto& bar = play.Add<BarSystem>("bar", position);
        bar.width = width;
        bar.lift = lift;
        bar.hidesWhenFull = false;
        return bar;
    }
    /// Returns the part of the screen that a bar covers, in pixels.
    static Rect Drawn(BarSystem& bar) {
        const Color before = std::exchange(bar.color, Color::Hex(0x010203)); // to tell it from the others
        const Camera& camera = *Camera::Main();
        Renderer::Prepare(camera);
        Rect found;
        for (const MarkInstance& mark : RenderList::Get().Marks()) {
            if (mark.color[2] != bar.color.b) continue;
            const Vec3 center{mark.center[0], mark.center[1], mark.center[2]};
            const Vec3 half = Vec3{mark.right[0], mark.right[1], mark.right[2]} + Vec3{mark.up[0], mark.up[1], mark.up[2]};
            const Vec3 from = camera.WorldToScreen(center - half), to = camera.WorldToScreen(center + half);
            found = {from.x, from.y, to.x - from.x, to.y - from.y};
        }
        bar.color = before;
        return found;
    }
    /// Returns whether a driver's name would be visible at this position.
    bool ShowsName(Vec3 position) {
        name.GetTransform().SetPosition(position);
        Renderer::Prepare(*Camera::Main());
        return std::ranges::any_of(RenderList::Get().Marks(), [&](const MarkInstance& mark) { return mark.color[2] == name.color.b; });
    }
    static bool Overlap(const Rect& a, const Rect& b) {
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    }

    Play play;
    BarSystem& player = Add({});
    WorldText& name = play.Add<WorldText>("Name", {0, 0, -100});
};
}

TEST_F(HealthBars, MoveApartButLeaveThePlayersInItsPlace) {
    play.Frames();
    const Rect before = Drawn(player);
    std::vector<BarSystem*> all = {&player};
    for (const Vec3 position : {Vec3{0.5f, 0, 0.3f}, {-0.4f, 0, -0.3f}, {0.1f, 0, 1.2f}, {8, 0, 3}, {8.5f, 0, 3.1f}}) all.push_back(&Add(position));
    play.Run(2);
    EXPECT_EQ(Drawn(player), before);
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t k = 0; k < i; ++k) EXPECT_FALSE(Overlap(Drawn(*all[i]), Drawn(*all[k]))) << k << " and " << i;
}

TEST_F(HealthBars, StayApartBelowTheHud) {
    const float hud = float(Renderer::Height()) * 0.9f;
    BarSystem &one = Add({-0.4f, 0, 20}), &other = Add({0.4f, 0, 20.3f});
    ASSERT_GT(Camera::Main()->WorldToScreen(one.GetTransform().Position() + Camera::Main()->GetTransform().Up() * one.lift).y, hud);
    play.Run(2);
    for (BarSystem* bar : {&one, &other}) EXPECT_LT(Drawn(*bar).y + Drawn(*bar).height, hud);
    EXPECT_FALSE(Overlap(Drawn(one), Drawn(other)));
}

TEST_F(HealthBars, DontJumpWhileCarsShake) {
    BarSystem& bar = Add({});
    for (float z = -1.5f; z < 1.5f; z += 0.1f) {
        float lowest = 1e9f, highest = 0;
        for (int i = 0; i < 180; ++i) {
            bar.GetTransform().SetPosition({0.5f, 0, i % 8 < 4 ? z - 0.1f : z + 0.1f});
            play.Frames();
            if (i < 120) continue;
            lowest = std::min(lowest, Drawn(bar).y);
            highest = std::max(highest, Drawn(bar).y);
        }
        EXPECT_LT(highest - lowest, Drawn(bar).height) << z;
    }
}

TEST_F(HealthBars, OfBossesCoverNeitherTheirBodiesNorThePlayersCar) {
    const Camera& camera = *Camera::Main();
    const auto around = [&](Vec3 position, Vec2 half) { // in units on the screen
        const Vec3 reach = camera.GetTransform().Right() * half.x + camera.GetTransform().Up() * half.y;
        const Vec3 from = camera.WorldToScreen(position - reach), to = camera.WorldToScreen(position + reach);
        return Rect{from.x, from.y, to.x - from.x, to.y - from.y};
    };
    BarSystem& boss = Add({}, 4.4f, 3.3f);
    boss.changesSides = true;
    for (const Vec3 position : {Vec3{0, 0, -4}, {0, 0, 3}, {3.4f, 0, 0}, {-2, 0, -3}, {6, 0, 6}, {-5, 0, -5}}) {
        SCOPED_TRACE(testing::Message() << position.x << ", " << position.z);
        boss.GetTransform().SetPosition(position);
        play.Run(1);
        const Rect bar = Drawn(boss);
        ASSERT_GT(bar.width, 0);
        EXPECT_FALSE(Overlap(bar, around({}, {0.8f, 1})));
        EXPECT_FALSE(Overlap(bar, around(position, {1.5f, 1.5f})));
    }
}

TEST_F(HealthBars, WarnThePlayerWhenLittleIsLeft) {
    BarSystem& enemy = Add({8, 0, 0});
    const auto countHidden = [&](BarSystem& bar) { // frames in which the bar doesn't have its usual color
        int count = 0;
        for (int frame = 0; frame < 60; ++frame, play.Frames()) count += Drawn(bar).width <= 0;
        return count;
    };
    for (BarSystem* bar : {&player, &enemy}) {
        bar->SetValue(0.5f);
        EXPECT_EQ(countHidden(*bar), 0);
        bar->SetValue(0.2f);
        EXPECT_EQ(countHidden(*bar) > 20, bar == &player);
    }
}

TEST_F(HealthBars, DontCoverTheirTextsWhileEnlarged) {
    BarSystem& bar = Add({3, 0, 0});
    bar.tellsLosses = true;
    bar.texts = &SceneObject::Create("Name");
    bar.textLeft = &SceneObject::Create("Bombs");
    bar.textRight = &SceneObject::Create("Kills");
    const auto on = [](const Ref<SceneObject>& text) { return Camera::Main()->WorldToScreen(text->GetTransform().Position()); };
    struct Gaps {
        float width, left, right, above;
    };
    const auto measure = [&](float value) {
        const Rect filled = Drawn(bar);
        const float width = filled.width / value;
        return Gaps{width, filled.x - on(bar.textLeft).x, on(bar.textRight).x - filled.x - width, on(bar.texts).y - filled.y - filled.height};
    };
    play.Frames();
    const Gaps before = measure(1);
    bar.SetValue(0.5f);
    play.Run(0.1f);
    const Gaps after = measure(0.5f);
    EXPECT_GT(after.width, 2 * before.width);
    EXPECT_NEAR(after.left, before.left, 1);
    EXPECT_NEAR(after.right, before.right, 1);
    EXPECT_NEAR(after.above, before.above, 1);
}

TEST_F(HealthBars, DontDisappearBehindTextsOfOtherCars) {
    const auto addName = [&](BarSystem& bar, Vec2 shift) -> WorldText& {
        bar.texts = &SceneObject::Create("Name");
        auto& text = bar.texts->Add<WorldText>();
        text.text = "A long name";
        text.shift = shift;
        return text;
    };
    BarSystem& farther = Add({8, 0, 0});
    const WorldText &players = addName(player, {0, 2.95f}), &nearerName = addName(Add({5, 0, 0}), {0, 2.95f});
    const WorldText &fartherName = addName(farther, {0, 2.95f}), &overPlayersBar = addName(Add({-4, 0, 0}), {4, 2.1f});
    play.Run(1);
    EXPECT_EQ(players.opacity, 1);
    EXPECT_EQ(nearerName.opacity, 1);
    EXPECT_EQ(fartherName.opacity, 0);
    EXPECT_EQ(overPlayersBar.opacity, 0);
    farther.GetTransform().SetPosition({12, 0, 0});
    play.Run(1);
    EXPECT_EQ(fartherName.opacity, 1);
}

TEST_F(HealthBars, AndTheirTextsFadeOutBehindPanels) {
    BarSystem& bar = Add({6, 0, 0});
    SceneObject& panel = SceneObject::Create("Panel");
    panel.GetTransform().SetParent(&play.Add<Canvas>("Canvas").GetTransform());
    auto& widget = panel.Add<Widget>();
    panel.Add<HidesWorldTexts>();
    play.Frames();
    const Vec3 above = bar.GetTransform().Position() + Camera::Main()->GetTransform().Up() * bar.lift;
    EXPECT_TRUE(ShowsName(above));
    const Rect place = Drawn(bar);
    ASSERT_GT(place.width, 0);
    widget.MoveTo(Canvas::FromPixels(place.Center()));
    widget.size = {300, 100};
    play.Frames();
    EXPECT_EQ(Drawn(bar).width, 0);
    EXPECT_FALSE(ShowsName(above));
    EXPECT_TRUE(ShowsName({-6, 0, 0}));
}

TEST_F(HealthBars, LeaveNamesOutOverThePlayersCar) {
    EXPECT_FALSE(ShowsName({}));
    EXPECT_TRUE(ShowsName({0, 0, 4}));
    EXPECT_TRUE(ShowsName({4, 0, 0}));
}

#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/frame_snapshot.h"
#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/render/render_list.h"
#include "engine/render/renderer.h"
#include "engine/render/shape.h"
#include "engine/scene/frame.h"
#include "tests/play/allocations.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
Mesh MakeBox(Vec3 size = Vec3::One()) {
    auto mesh = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = size}, {}, *mesh);
    mesh->bounds = {size * -0.5f, size * 0.5f};
    return mesh;
}
}

TEST(Pictures, CullUnseenObjectsButKeepTheirShadows) {
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{0, 10, 0}, Quat::Euler(90, 0, 0)}); // sees an area of 16.6 x 9.3 units
    auto& box = play.Add<MeshRenderer>("box");
    box.SetMesh(MakeBox());
    const auto counts = [&](Vec3 position, bool castsShadow, int layer = 0) {
        box.GetTransform().SetPosition(position);
        box.castsShadow = castsShadow;
        box.Object().SetLayer(layer);
        Renderer::Prepare(camera);
        return std::pair(Renderer::LastCounts().shapes, Renderer::LastCounts().drawCalls);
    };
    EXPECT_EQ(counts({0, 0, 0}, true), std::pair(1, 2));
    EXPECT_EQ(counts({0, 0, 0}, false), std::pair(1, 1));
    EXPECT_EQ(counts({0, 0, 4.9f}, false), std::pair(1, 1)) << "half in view";
    EXPECT_EQ(counts({0, 0, 6}, false), std::pair(0, 0)) << "out of view";
    EXPECT_EQ(counts({0, 0, 6}, true), std::pair(0, 1)) << "only its shadow is in view";
    EXPECT_EQ(counts({0, 0, 60}, true), std::pair(0, 0)) << "far away";
    EXPECT_EQ(counts({0, 12, 0}, false), std::pair(0, 0)) << "behind the camera";
    camera.SetLayerMask(~(1u << 5));
    EXPECT_EQ(counts({0, 0, 0}, true, 5), std::pair(0, 0)) << "on a layer that the camera doesn't see";
}

TEST(Pictures, AreRedrawnOnlyAfterVisibleMovement) {
    Play play("flat");
    auto& camera = *Camera::Main();
    auto& box = play.Add<MeshRenderer>("box");
    box.SetMesh(MakeBox());
    FrameSnapshot snapshot;
    const auto isSameAfter = [&](float distance) {
        box.GetTransform().Translate({distance, 0, 0});
        Renderer::Prepare(camera);
        return snapshot.IsSame(camera, true, true);
    };
    EXPECT_FALSE(isSameAfter(0)) << "the first frame is always drawn";
    EXPECT_TRUE(isSameAfter(0));
    EXPECT_FALSE(isSameAfter(0.01f));
    int creeping = 0;
    while (creeping < 100 && isSameAfter(1e-6f)) ++creeping;
    EXPECT_GT(creeping, 3) << "tiny movements don't redraw";
    EXPECT_LT(creeping, 100) << "tiny movements add up";
}

TEST(Pictures, AreRedrawnForCloudsOnlyWhileTheSkyIsInView) {
    Play play("flat");
    auto& camera = *Camera::Main();
    play.Add<Atmosphere>("sky").GetPlace().heavens = Heavens{.clouds = Color{1, 1, 1, 1}};
    FrameSnapshot snapshot;
    for (const bool isSkyInView : {false, true}) {
        camera.GetTransform().SetPose({{0, 10, 0}, Quat::Euler(isSkyInView ? 10 : 60, 0, 0)});
        Renderer::Prepare(camera);
        snapshot.IsSame(camera, true, true);
        EXPECT_EQ(snapshot.IsSame(camera, true, true), !isSkyInView);
    }
}

TEST(Pictures, KeepTheirTriangleCountAfterAMeshIsRemoved) {
    Play play("flat");
    auto& box = play.Add<MeshRenderer>("box");
    box.SetMesh(MakeBox());
    Renderer::Prepare(*Camera::Main());
    const int triangles = Renderer::LastCounts().triangles;
    EXPECT_GT(triangles, 0);
    box.SetMesh(nullptr);
    EXPECT_EQ(Renderer::LastCounts().triangles, triangles);
}

TEST(Pictures, DrawAllInstancesOfAMeshAtOnce) {
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{0, 30, 0}, Quat::Euler(90, 0, 0)});
    const Mesh meshes[] = {MakeBox(), MakeBox({1, 2, 1})};
    std::vector<MeshRenderer*> boxes;
    for (int i = 0; i < 20; ++i) {
        boxes.push_back(&play.Add<MeshRenderer>("box", {float(i) - 10, 0, 0}));
        boxes.back()->SetMesh(meshes[i % 2]);
        boxes.back()->castsShadow = false;
        boxes.back()->material.tint = {float(i) / 20, 0, 0, 1};
    }
    boxes[3]->Object().Destroy();
    Renderer::Prepare(camera);
    EXPECT_EQ(Renderer::LastCounts().shapes, 19);
    EXPECT_EQ(Renderer::LastCounts().drawCalls, 2);
    for (const Batch& batch : RenderList::Get().Batches())
        for (int i = 0; i < batch.visibleCount; ++i) { // each instance has its own color and position
            const Instance& copy = RenderList::Get().Instances()[size_t(batch.first + i)];
            EXPECT_NEAR(copy.tint[0] * 20 - 10, copy.rows[3], 1e-3f);
            EXPECT_EQ(int(std::lround(copy.tint[0] * 20)) % 2, batch.mesh == meshes[1].get());
        }
}

TEST(Pictures, AllocateNoMemoryWhileEffectsPlay) {
    Play play("effects");
    auto& camera = *Camera::Main();
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            play.Frames();
            Renderer::Prepare(camera);
        }
    };
    const auto effects = Scenes::FindAll<ParticleEffect>();
    const auto restartEffects = [&effects] { // restarts all effects, as pools do
        for (ParticleEffect* effect : effects) {
            effect->Object().SetActive(false);
            effect->Object().SetActive(true);
        }
    };
    for (int i = 0; i < 3; ++i) {
        restartEffects();
        run(90);
    }
    Workers::Finish(); // new models still write their ambient occlusion to the disk
    restartEffects();
    const size_t before = Allocations();
    run(90);
    EXPECT_EQ(Allocations() - before, 0u);
}

TEST(Effects, PlayBurstsWithoutUsingTheGamesRandomNumbers) {
    Play play("flat");
    auto& effect = play.Add<ParticleEffect>("effect", {0, 1, 0});
    effect.bursts = {{.count = 5, .life = {0.3f, 0.3f}, .speed = {2, 2}}, {.count = 3, .delay = 0.5f, .life = {0.2f, 0.2f}}};
    Random::Seed(7);
    const float expected = Random::Value();
    Random::Seed(7);
    effect.Play();
    play.Frames(2);
    EXPECT_EQ(Random::Value(), expected);
    EXPECT_EQ(effect.ParticleCount(), 5);
    play.Run(0.35f);
    EXPECT_EQ(effect.ParticleCount(), 0);
    EXPECT_TRUE(effect.IsPlaying()) << "the second burst is still to come";
    play.Run(0.2f);
    EXPECT_EQ(effect.ParticleCount(), 3);
    play.Run(0.3f);
    EXPECT_FALSE(effect.IsPlaying());

    effect.every = 0.1f;
    effect.Play();
    play.Run(2);
    EXPECT_GT(effect.ParticleCount(), 10);
    effect.Stop();
    EXPECT_TRUE(effect.IsPlaying()) << "particles in flight live on";
    play.Run(0.4f);
    EXPECT_FALSE(effect.IsPlaying());
}

TEST(Effects, EmitDustByDistanceAlternatelyLeftAndRight) {
    Play play("flat");
    auto& effect = play.Add<ParticleEffect>("dust");
    effect.bursts = {{.count = 1, .step = 0.5f, .life = {9, 9}, .at = {0.6f, 0, 0}, .takesTurns = true, .speed = {0, 0}}};
    effect.Play();
    play.Run(1);
    EXPECT_EQ(effect.ParticleCount(), 0) << "no dust without movement";
    for (int i = 0; i < 60; ++i) {
        effect.GetTransform().Translate({0, 0, 0.1f});
        play.Frames();
    }
    EXPECT_NEAR(effect.ParticleCount(), 12, 1);
    auto& camera = *Camera::Main();
    Renderer::Prepare(camera);
    float sides = 0;
    for (const Instance& ball : RenderList::Get().Instances()) sides += ball.rows[3];
    EXPECT_LT(std::abs(sides), 0.7f);
}

TEST(Effects, TrailsWorkAtAnyFrameRateButNotAcrossJumps) {
    for (const float frame : {1 / 60.0f, 0.1f}) {
        Play play("flat");
        auto& trail = play.Add<Trail>("bullet");
        trail.length = 2.4f;
        const auto lengthAfter = [&](float distance) {
            trail.GetTransform().Translate({0, 0, distance});
            Frame::Advance(frame);
            Renderer::Prepare(*Camera::Main());
            const auto depth = [](const RibbonVertex& vertex) { return vertex.position.z; };
            const auto ribbons = RenderList::Get().Ribbons();
            return ribbons.empty() ? 0 : depth(std::ranges::max(ribbons, {}, depth)) - depth(std::ranges::min(ribbons, {}, depth));
        };
        lengthAfter(0);
        EXPECT_NEAR(lengthAfter(45 * frame), 45 * frame, 0.01f);
        trail.Clear();
        lengthAfter(0);
        EXPECT_EQ(lengthAfter(20), 0) << frame;
    }
}

TEST(Cameras, ConvertPointsToPixelsAndBack) {
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{3, 12, -5}, Quat::Euler(55, 20, 0)});
    for (const Vec2 pixel : {Vec2{960, 540}, {10, 20}, {1900, 1000}}) {
        const ScreenRay ray = camera.ScreenToRay(pixel);
        const Vec3 back = camera.WorldToScreen(ray.from + ray.direction * 17);
        EXPECT_NEAR(back.x, pixel.x, 0.1f);
        EXPECT_NEAR(back.y, pixel.y, 0.1f);
        EXPECT_GT(back.z, 0);
    }
    EXPECT_LT(camera.WorldToScreen(camera.GetTransform().Position() - camera.GetTransform().Forward()).z, 0);

    auto& better = play.Add<Camera>("better");
    EXPECT_EQ(Camera::Main(), &better) << "of several cameras with the same order, the newest is used";
    better.SetTarget(std::make_shared<RenderTarget>(64, 32));
    EXPECT_EQ(Camera::Main(), &camera) << "cameras with a render target don't count";
    EXPECT_FLOAT_EQ(better.WorldToScreen({0, 0, 5}).x, 32);
}

TEST(Stains, OutliveTheirBlastAndFadeAway) {
    Play play("flat");
    const auto count = [] {
        Renderer::Prepare(*Camera::Main());
        return RenderList::Get().Marks().size();
    };
    play.Add<Stains>("ground");
    const size_t before = count();
    SceneObject& blast = play.Add<Splash>("blast").Object();
    play.Run(1);
    const size_t stained = count();
    EXPECT_GT(stained, before);
    blast.SetActive(false);
    blast.GetTransform().SetPosition({0, 9, 0});
    blast.SetActive(true); // in the air, from where it also stains the ground
    play.Run(20);
    EXPECT_EQ(count(), stained) << "a stain replaces the one that it covers";
    play.Run(6);
    EXPECT_EQ(count(), before);
}

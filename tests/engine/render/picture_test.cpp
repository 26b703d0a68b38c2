#include "engine/core/workers.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/frame_snapshot.h"
#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/ui/effects.h"
#include "tests/engine/ui/page.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

namespace {
int Light(uint32_t color) { return int(color >> 16 & 255) + int(color >> 8 & 255) + int(color & 255); }

/// Ground of two colors that meet at x = 0, with vertices 4 units apart.
Mesh MakeGround() {
    auto mesh = std::make_shared<MeshData>();
    for (int z = -12; z <= 12; z += 4)
        for (int x = -14; x <= 14; x += 4) {
            GroundVertex corner;
            corner.position = {float(x), 0, float(z)};
            corner.edge = float(x);
            corner.light = corner.dark = -1;
            corner.inside[0] = 200, corner.inside[1] = 40, corner.inside[2] = 40;
            corner.outside[0] = 40, corner.outside[1] = 40, corner.outside[2] = 200;
            mesh->ground.push_back(corner);
        }
    for (uint32_t row = 0; row < 6; ++row)
        for (uint32_t column = 0; column < 7; ++column) {
            const uint32_t a = row * 8 + column, b = a + 1, c = a + 8, d = c + 1;
            mesh->indices.insert(mesh->indices.end(), {a, c, b, b, c, d});
        }
    mesh->bounds = {{-14, 0, -12}, {14, 0, 12}};
    return mesh;
}

/// Overwrites every texture that can be rendered to, like a driver that loses video memory while the computer sleeps.
void OverwriteTextures() {
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glClearColor(1, 0, 1, 1);
    glClearDepthf(0);
    for (GLuint texture = 1; texture < 1000; ++texture)
        for (const GLenum kind : {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT}) {
            if (!glIsTexture(texture)) continue;
            glFramebufferTexture2D(GL_FRAMEBUFFER, kind, GL_TEXTURE_2D, texture, 0);
            if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
            glFramebufferTexture2D(GL_FRAMEBUFFER, kind, GL_TEXTURE_2D, 0, 0);
            glBindTexture(GL_TEXTURE_2D, texture);
            glGenerateMipmap(GL_TEXTURE_2D);
        }
    glClearDepthf(1);
    glDeleteFramebuffers(1, &frame);
    while (glGetError() != GL_NO_ERROR) {} // expected: not every texture can be rendered to
}
}

/// Seen from straight above: 40 pixels per unit, x to the right, z up.
TEST(Pictures, ShowLightShadowsOutlinesAndCrispEdges) {
    const Offscreen window(640, 400);
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{0, 10, 0}, Quat::Euler(90, 0, 0)});
    camera.SetFieldOfView(2 * std::atan(0.5f) * RadToDeg);
    auto& atmosphere = play.Find<Atmosphere>("Light");
    atmosphere.GetPlace() = Place();
    atmosphere.GetPlace().yaw = 90; // the light travels to the right
    atmosphere.GetPlace().pitch = 45;
    atmosphere.GetPlace().inkWidth = 0.01f; // 4 pixels
    play.Add<MeshRenderer>("ground").SetMesh(MakeGround());

    auto box = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = {1, 1, 1}, .bevel = 0.02f, .color = {0, 1, 0, 1}}, {}, *box);
    box->bounds = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    auto& plain = play.Add<MeshRenderer>("plain", {2, 0.5f, 2});
    auto& inked = play.Add<MeshRenderer>("inked", {2, 0.5f, -2});
    plain.SetMesh(box);
    inked.SetMesh(box);
    inked.hasInk = true;
    auto& disc = play.Add<GroundMark>("disc", {-4, 0, 2});
    disc.color = {1, 1, 1, 1};
    disc.radius = 1;
    play.Frames();

    const Pixels picture;
    const auto at = [&](float x, float z) { return picture.At(int(320 + x * 40), int(200 + z * 40)); };
    EXPECT_GT(at(1, 0) >> 16, 2 * (at(1, 0) & 255)) << "red inside the edge";
    EXPECT_GT(at(-1, 0) & 255, 2 * (at(-1, 0) >> 16)) << "blue outside the edge";
    EXPECT_GT(at(0.1f, 3) >> 16, 2 * (at(0.1f, 3) & 255)) << "the edge is crisp between distant vertices";
    EXPECT_GT(at(-0.1f, 3) & 255, 2 * (at(-0.1f, 3) >> 16));

    EXPECT_GT(at(2, 2) >> 8 & 255, 150u) << "the green box";
    EXPECT_LT(Light(at(3, 2)), Light(at(1, 2)) * 0.8f) << "the box's shadow falls to the right";
    EXPECT_GT(Light(at(-4, 2)), 740) << "a disc that covers the ground";
    EXPECT_LT(Light(at(-5.2f, 2)), 500) << "the disc ends";

    const auto darkest = [&](float z) { // left of the boxes, where no shadow falls
        int least = 765;
        for (int x = int(320 + 1.3f * 40); x < 320 + 2 * 40; ++x) least = std::min(least, Light(picture.At(x, int(200 + z * 40))));
        return least;
    };
    EXPECT_LT(darkest(-2), darkest(2) * 0.6f) << "only one box has an outline";

    plain.material.flash = 1;
    inked.material.ink = Color::Hex(0x20FFFF);
    const Pixels flashed;
    int cyan = 0;
    for (int x = 320 + 50; x < 320 + 62; ++x) cyan = std::max(cyan, int(flashed.At(x, 200 - 80) & 255) - int(flashed.At(x, 200 - 80) >> 16));
    EXPECT_GT(cyan, 150) << "the outline has its own color";
    EXPECT_GT(Light(flashed.At(320 + 80, 200 + 80)), 740) << "a hit flashes white";

    atmosphere.GetPlace().shadowStrength = 0.5f;
    const Pixels soft;
    const int lit = Light(at(1, 2)), dark = Light(at(3, 2)), half = Light(soft.At(320 + 3 * 40, 200 + 2 * 40));
    EXPECT_GT(half, dark + (lit - dark) / 4);
    EXPECT_LT(half, lit - (lit - dark) / 8);
}

TEST(Pictures, ChangeOnlyWhereObjectsHaveMoved) {
    const Offscreen window(640, 400);
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{0, 12, -8}, Quat::Euler(55, 0, 0)});
    play.Add<MeshRenderer>("ground").SetMesh(MakeGround());
    auto box = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = {1, 1, 1}, .color = {0, 1, 0, 1}}, {}, *box);
    box->bounds = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    auto& flying = play.Add<MeshRenderer>("flying", {1, 2, 0});
    flying.SetMesh(box);
    flying.hasInk = true;
    play.Frames();

    FrameSnapshot snapshot;
    const auto changedPart = [&] {
        Renderer::Prepare(camera);
        EXPECT_FALSE(snapshot.IsSame(camera, true, true));
        return snapshot.ChangedPart(camera);
    };
    const Pixels before;
    EXPECT_FALSE(changedPart()) << "everything is new";
    flying.GetTransform().Translate({-1, 0.5f, 0.5f});
    const auto part = changedPart();
    ASSERT_TRUE(part);
    EXPECT_LT(part->width * part->height, 0.25f * 640 * 400);
    const Pixels after;
    int inside = 0, outside = 0;
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 640; ++x)
            if (before.At(x, y) != after.At(x, y)) ++(part->Contains({float(x), float(y)}) ? inside : outside);
    EXPECT_GT(inside, 500);
    EXPECT_EQ(outside, 0) << "the box, its outline or its shadow";
    camera.GetTransform().Translate({0.1f, 0, 0});
    EXPECT_FALSE(changedPart()) << "the camera has moved";
}

/// Shadows of static objects are cached from frame to frame. Seen from above, 36 pixels per unit.
TEST(Pictures, ShowNoShadowsOfObjectsThatAreGone) {
    const Offscreen window(640, 400);
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.SetFieldOfView(2 * std::atan(0.5f) * RadToDeg);
    Place& place = play.Find<Atmosphere>("Light").GetPlace() = Place();
    place.yaw = 90; // the light travels to the right
    place.pitch = 45;
    play.Add<MeshRenderer>("ground").SetMesh(MakeGround());
    auto box = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = {1, 1, 1}}, {}, *box);
    box->bounds = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    auto& house = play.Add<MeshRenderer>("house", {5, 0.5f, 2});
    auto& car = play.Add<MeshRenderer>("car", {2, 0.5f, -2});
    for (MeshRenderer* each : {&house, &car, &play.Add<MeshRenderer>("neighbor", {5, 0.5f, 4.5f})}) each->SetMesh(box);
    car.isMover = true;
    constexpr int Settled = 40; // frames, until the shadow of the house is cached
    float seenFrom = 0;
    const auto look = [&](float x, int pictures) {
        seenFrom = x;
        camera.GetTransform().SetPose({{x, 10, 0}, Quat::Euler(90, 0, 0)});
        play.Frames(pictures);
    };
    const auto isShaded = [&](float x, float z) { // right of a box at that position
        const Pixels picture;
        const auto light = [&](float beside) { return Light(picture.At(int(320 + (x + 1.3f - seenFrom) * 36), int(200 + (z + beside) * 36))); };
        return light(0) < light(1.2f) * 0.8f;
    };

    look(0, Settled);
    EXPECT_TRUE(isShaded(5, 2) && isShaded(2, -2));
    car.GetTransform().SetPosition({5, 0.5f, -2});
    look(8, 1); // far enough for the shadow map to cover another area
    EXPECT_TRUE(isShaded(5, 2)) << "the house's shadow stays";
    EXPECT_TRUE(isShaded(5, -2)) << "the car's shadow moves along";
    EXPECT_FALSE(isShaded(2, -2));
    car.GetTransform().SetPosition({8, 0.5f, -2});
    look(8, 1);
    EXPECT_TRUE(isShaded(8, -2));
    EXPECT_FALSE(isShaded(5, -2)) << "the car leaves no shadow behind";

    house.GetTransform().SetPosition({9, 0.5f, 2});
    look(8, 1);
    EXPECT_FALSE(isShaded(5, 2)) << "the house leaves no shadow behind";
    EXPECT_TRUE(isShaded(9, 2));
    look(8, Settled);
    EXPECT_TRUE(isShaded(9, 2));
    house.Object().Destroy();
    look(8, 1);
    EXPECT_FALSE(isShaded(9, 2)) << "a destroyed house leaves no shadow behind";
}

/// A red car below a green roof, 40 pixels per unit.
TEST(Pictures, ShowTheSubjectUnderARoof) {
    const Offscreen window(640, 400);
    Play play("flat");
    auto& camera = *Camera::Main();
    camera.GetTransform().SetPose({{0, 10, 0}, Quat::Euler(90, 0, 0)});
    camera.SetFieldOfView(2 * std::atan(0.5f) * RadToDeg);
    const auto add = [&](const char* name, Vec3 position, Vec3 size, const Color& color, uint8_t staysWhole = 0) -> MeshRenderer& {
        auto mesh = std::make_shared<MeshData>();
        BuildShape({.kind = Shape::Kind::Box, .position = position, .size = size, .color = color}, {}, *mesh);
        mesh->bounds = {position - size * 0.5f, position + size * 0.5f};
        mesh->isCutAway = color.g > 0;
        for (MeshVertex& vertex : mesh->vertices) vertex.staysWhole = staysWhole;
        auto& renderer = play.Add<MeshRenderer>(name);
        renderer.SetMesh(mesh);
        renderer.isMover = true;
        renderer.castsShadow = false;
        return renderer;
    };
    auto& car = add("car", {0, 0.5f, 0}, {1, 1, 1}, {1, 0, 0, 1});
    auto& roof = add("roof", {0, 3, 0}, {6, 0.5f, 6}, {0, 1, 0, 1});
    const auto count = [](const auto& isSo) {
        const Pixels picture;
        int found = 0;
        for (int x = 240; x < 400; ++x) found += isSo(picture.At(x, 200) >> 16 & 255, picture.At(x, 200) >> 8 & 255);
        return found;
    };
    const auto isRed = [](uint32_t red, uint32_t green) { return red > 100 && green < red / 2; };
    const auto isPale = [](uint32_t red, uint32_t green) { return red > 180 && green > 180; };
    play.Frames();
    EXPECT_EQ(count(isPale), 0) << "only the subject is outlined";

    camera.SetSubject(&car.GetTransform());
    EXPECT_EQ(count(isRed), 0);
    EXPECT_GE(count(isPale), 2) << "the outline's left and right side";
    roof.GetTransform().SetPosition({20, 0, 0});
    EXPECT_EQ(count(isPale), 0) << "only outlined while it's covered";

    roof.GetTransform().SetPosition({});
    camera.cutawayRadius = 1;
    EXPECT_GT(count(isRed), 35);
    const Pixels opened;
    EXPECT_GT(opened.At(320 + 80, 200) >> 8 & 255, 100u) << "the rest of the roof stays";

    camera.cutawayRadius = 0.2f;
    const int outlineAndEdge = count(isPale);
    roof.isMover = false;
    EXPECT_LE(count(isPale), outlineAndEdge - 2) << "no outline on scenery: its opening shows the car";
    camera.cutawayRadius = 0;
    auto& ruby = add("ruby", {0, 5, 0}, {0.5f, 0.5f, 0.5f}, {1, 0, 0, 1});
    EXPECT_EQ(count(isPale), 0) << "nor because of something too small to hide the car";
    ruby.GetTransform().SetPosition({20, 0, 0});

    roof.GetTransform().SetPosition({20, 0, 0});
    add("low", {0, 3, 0}, {6, 0.5f, 6}, {0, 1, 0, 1}, 255);
    camera.cutawayRadius = 1;
    EXPECT_EQ(count(isRed), 0) << "stays whole";
}

TEST(Pictures, HaveSmoothEdgesWithoutAGpu) {
    const Offscreen window(320, 200, false);
    const std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (driver.find("llvmpipe") == driver.npos) GTEST_SKIP() << "the tests draw with a GPU";
    Play play("flat");
    Camera::Main()->GetTransform().SetPose({{0, 10, 0}, Quat::Euler(90, 0, 0)});
    play.Find<Atmosphere>("Light").GetPlace() = Place();
    auto box = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = {4, 1, 4}}, {}, *box);
    box->bounds = {{-2, -0.5f, -2}, {2, 0.5f, 2}};
    play.Add<MeshRenderer>("box").SetMesh(box);
    play.Find<Transform>("box").SetRotation(Quat::Euler(0, 30, 0));
    play.Frames();
    const Pixels picture;
    int contrast = 0, step = 0; // in all rows together: between the box and the background, and between two neighboring pixels at most
    for (int y = 80; y < 120; ++y) {
        int hardest = 0;
        for (int x = 1; x < 160; ++x) hardest = std::max(hardest, std::abs(Light(picture.At(x, y)) - Light(picture.At(x - 1, y))));
        step += hardest;
        contrast += std::abs(Light(picture.At(160, y)) - Light(picture.At(0, y)));
    }
    EXPECT_GT(contrast, 40 * 100);
    EXPECT_LT(step, 0.6f * float(contrast));
}

TEST(Pictures, CanBeCapturedWhileTheSceneGoesOn) {
    for (const char* time : {"in the first window", "in the next one"}) {
        SCOPED_TRACE(time);
        const Offscreen window(320, 200);
        Page screen("<ModelView id='Kept' anchor='BL' size='960,1080'/>"); // the left half
        auto& camera = *Camera::Main();
        camera.GetTransform().SetPose({{0, 20, 0}, Quat::Euler(90, 0, 0)});
        screen.Find<Atmosphere>("Light").GetPlace() = Place();
        auto& disc = screen.Add<GroundMark>("disc");
        disc.radius = 100;
        disc.color = Color::Hex(0xFF0000);
        screen.Find<ModelView>("Kept").SetTarget(Renderer::RenderToTarget(camera));
        disc.color = Color::Hex(0x0000FF);
        screen.Frames();
        const Pixels picture;
        EXPECT_GT(picture.At(80, 100) >> 16, 200u) << "the captured image";
        EXPECT_GT(picture.At(240, 100) & 255, 200u) << "the current scene";
        EXPECT_EQ(Camera::Main(), &camera);
    }
}

TEST(Pictures, ArePaintedOnlyInFramesThatAreDrawn) {
    static int painted;
    struct Probe : Widget {
        void Paint(Painter&) const override { ++painted; }
    };
    const Offscreen window(320, 200);
    Page screen("");
    SceneObject::Create("probe", &screen.Find<Canvas>("Canvas").GetTransform()).Add<Probe>();
    painted = 0;
    const int before = Time::FrameCount();
    Frame::AdvanceAndDraw(1 / 20.0f);
    EXPECT_EQ(Time::FrameCount(), before + 3);
    EXPECT_EQ(painted, 1);
}

TEST(Pictures, AreRedrawnAfterVideoMemoryIsLost) {
    const Offscreen window(640, 400);
    Page screen("<Image id='Model' anchor='BL' size='400,400' picture='front:beetle'/>");
    Camera::Main()->GetTransform().SetPose({{0, 15, 0}, Quat::Euler(90, 0, 0)});
    screen.Find<Atmosphere>("Light").GetPlace() = Place();
    screen.Add<MeshRenderer>("ground").SetMesh(MakeGround());
    auto box = std::make_shared<MeshData>();
    BuildShape({.kind = Shape::Kind::Box, .size = {2, 2, 2}}, {}, *box);
    box->bounds = {{-1, -1, -1}, {1, 1, 1}};
    screen.Add<MeshRenderer>("house", {3, 1, 2}).SetMesh(box);
    Workers::Finish();
    screen.Frames(40); // until the shadow of the house is cached
    const auto see = [] {
        const Pixels picture;
        std::vector<uint32_t> seen;
        for (int y = 0; y < 400; y += 4)
            for (int x = 0; x < 640; x += 4) seen.push_back(picture.At(x, y));
        return seen;
    };
    const auto whole = see();
    OverwriteTextures();
    EXPECT_TRUE(see() != whole);
    Renderer::CheckForLostContents();
    screen.Frames();
    EXPECT_TRUE(see() == whole);
}

TEST(Pictures, FreezeBehindADarkBackdrop) {
    const Offscreen window(320, 200);
    Page screen("<Shade id='Shade'/>");
    Camera::Main()->GetTransform().SetPose({{0, 20, 0}, Quat::Euler(90, 0, 0)});
    auto& disc = screen.Add<GroundMark>("disc");
    disc.radius = 100;
    disc.color = {1, 1, 1, 1};
    const auto light = [] { return Light(Pixels().At(160, 100)); };
    screen.Run(0.5f);
    const int before = light();
    disc.color = {0, 0, 0, 1};
    screen.Frames();
    const int dark = light();
    EXPECT_LT(dark, before / 2) << "the picture doesn't freeze at once";
    screen.Run(1);
    disc.color = {1, 1, 1, 1};
    screen.Run(0.5f);
    EXPECT_EQ(light(), dark);
    Renderer::SetInk(true); // a changed setting redraws the scene, so that the player sees its effect
    screen.Frames();
    EXPECT_EQ(light(), before);
    disc.color = {0, 0, 0, 1};
    screen.Find<Shade>("Shade").color = {0, 0, 0, 0.1f};
    screen.Frames();
    EXPECT_LT(light(), before);
}

TEST(Pictures, FogHidesWhatIsFarFromTheFocus) {
    const Offscreen window(320, 200);
    Play play("flat");
    Camera::Main()->GetTransform().SetPose({{0, 40, 0}, Quat::Euler(90, 0, 0)});
    Place& place = play.Find<Atmosphere>("Light").GetPlace();
    place.fog = Color::Hex(0x4060C0);
    place.fogFrom = 4;
    place.fogTo = 8;
    auto& focus = play.Add<GroundMark>("focus", {-10, 0, 0});
    play.Find<Atmosphere>("Light").SetFocus(&focus.GetTransform());
    play.Add<MeshRenderer>("ground").SetMesh(MakeGround());
    auto& far = play.Add<GroundMark>("far", {10, 0, 0});
    far.color = {1, 1, 1, 1};
    far.radius = 3;
    play.Frames();
    const Pixels picture;
    const uint32_t color = picture.At(160 + 54, 100); // 10 units to the right
    EXPECT_NEAR(int(color >> 16), 0x40, 8);
    EXPECT_NEAR(int(color >> 8 & 255), 0x60, 10);
    EXPECT_NEAR(int(color & 255), 0xC0, 16) << "fog covers discs, too";
}

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/render/model.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(ShapeFiles, DefineShapesPartsAndPlacedObjects) {
    const ShapeFile file = ShapeFile::Parse("test", R"(
        color skin #102030
        sphere 0 1 0   .5 .5 .5  skin  m g .7 e .2        | in the middle, so twice in one place
        box    1 0 0   1 1 1     #FFFFFF  r 0,0,30 m b .1 n 3 0,.5,-1
        part jaw 1 2 3 mirror jaw_left
        cone   .5 0 0  1 1 1     paint  r 90,20,0
        wheels wheel 1 0 2  1 0 -2 x1.5
        wheels wheel 1 0 4  1 0 -4
        put ruby 0 3 0 2)",
                                            Color::Hex(0xFF0000));
    ASSERT_EQ(file.parts.size(), 3u);
    const auto& body = file.parts[0].shapes;
    ASSERT_EQ(body.size(), 8u);
    EXPECT_EQ(body[0].color, Color::Hex(0x102030));
    EXPECT_EQ(body[0].glow, 0.2f);
    EXPECT_EQ(body[7].position, Vec3(-1, 1, -2)); // the last repetition of the box, mirrored
    EXPECT_NEAR((body[7].rotation * Vec3::Right()).y, -0.5f, 1e-5f);
    EXPECT_EQ(file.parts[2].name, "jaw_left");
    EXPECT_EQ(file.parts[2].hinge, Vec3(-1, 2, 3));
    EXPECT_EQ(file.parts[2].shapes[0].position, Vec3(-0.5f, 0, 0));
    EXPECT_EQ(file.parts[2].shapes[0].color, Color::Hex(0xFF0000));
    EXPECT_NEAR((file.parts[2].shapes[0].rotation * Vec3::Up()).x, -(file.parts[1].shapes[0].rotation * Vec3::Up()).x, 1e-5f);
    ASSERT_EQ(file.placed.size(), 9u);
    EXPECT_EQ(file.placed[2].name, "wheel_back_r");
    EXPECT_EQ(file.placed[2].scale, 1.5f);
    EXPECT_TRUE(file.placed[7].isTurned);
    EXPECT_EQ(file.placed[7].name, "wheel_fourth_l");
    EXPECT_EQ(file.placed[8].scale, 2);
}

TEST(ShapeFiles, AnErrorSkipsOnlyItsLine) {
    const struct {
        const char *line, *complaint;
    } cases[] = {{"sphere 0 0 0 1 1 red", "\"red\" is no number"},
                 {"ball 0 0 0 1 1 1 red", "there is no shape \"ball\""},
                 {"box 0 0 0 1 1 1 reddish", "no color \"reddish\""},
                 {"box 0 0 0 1 1 1 red r 3,4", "isn't three numbers"},
                 {"box 0 0 0 1 1 1 red shiny", "\"shiny\" means nothing here"},
                 {"box 0 0 0 1 0 1 red", "a size of 0"},
                 {"box 0 0 0 1 1999 1 red", "a size of 1999"},
                 {"box nan 0 0 1 1 1 red", "\"nan\" is no number"},
                 {"box 0 1e30 0 1 1 1 red", "\"1e30\" is no number"},
                 {"part jaw 1 2", "the line ends too early"},
                 {"like nothing_is_called_so", "There is no shape file"}};
    Log::SetPrintLevel(Log::Level(99));
    for (const auto& each : cases) {
        SCOPED_TRACE(each.line);
        Log::Clear();
        const ShapeFile file = ShapeFile::Parse("torn", "box 0 0 0 1 1 1 red\n" + std::string(each.line) + "\nbox 0 2 0 1 1 1 red");
        EXPECT_EQ(file.Shapes().size(), 2u);
        EXPECT_EQ(Log::Entries().size(), 1u);
        EXPECT_TRUE(Log::Contains(Log::Level::Error, each.complaint));
        if (each.line[0] != 'l') EXPECT_TRUE(Log::Contains(Log::Level::Error, "shapes/torn.txt:2: "));
    }
}

TEST(ShapeFiles, TooManyIncludedFilesAreLoggedOnce) {
    std::string text;
    for (int i = 0; i < 500; ++i) text += "like chest_arena\n";
    Log::SetPrintLevel(Log::Level(99));
    Log::Clear();
    ShapeFile::Parse("copied", text);
    EXPECT_EQ(Log::Entries().size(), 1u);
    EXPECT_TRUE(Log::Contains(Log::Level::Error, "too many"));
}

TEST(Models, CacheAmbientOcclusionAndReplaceDamagedFiles) {
    Play play;
    const ModelKey key{"beetle", 0.5f, {}};
    const auto shade = [&] {
        Models::Forget();
        std::string bytes;
        for (const ModelPart& part : Models::Get(key)->parts)
            if (part.mesh)
                for (const MeshVertex& vertex : part.mesh->vertices) bytes += char(vertex.occlusion);
        Workers::Finish();
        return bytes;
    };
    const auto folder = Files::Cache() / "shade";
    std::filesystem::remove_all(folder);
    const std::string first = shade();
    const auto files = [&] { return std::distance(std::filesystem::directory_iterator(folder), {}); };
    ASSERT_EQ(files(), 2); // car and wheel
    const auto corrupt = [&](auto change) {
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            std::string bytes = *Files::Read(entry.path());
            change(bytes);
            std::ofstream(entry.path(), std::ios::binary) << bytes;
        }
    };
    EXPECT_EQ(shade(), first);
    corrupt([](std::string& bytes) { bytes[bytes.size() / 2] ^= 0x55; });
    EXPECT_EQ(shade(), first);
    corrupt([](std::string& bytes) { bytes.resize(bytes.size() / 2); });
    EXPECT_EQ(shade(), first);
    EXPECT_EQ(files(), 2);
    Models::Forget();
}

TEST(Models, ShowTheirPartsAsChildren) {
    Play play;
    auto& model = play.Add<Model>("Car");
    model.SetFile("beetle");
    for (const char* part : {"body", "jaw_up", "jaw_low", "pupil_l", "pupil_r", "wheel_front_l", "wheel_back_r"}) {
        SCOPED_TRACE(part);
        Transform* const place = model.Part(part);
        ASSERT_TRUE(place);
        EXPECT_TRUE(place->Get<MeshRenderer>()->GetMesh());
    }
    EXPECT_EQ(model.Part("jaw_low")->LocalPosition(), Vec3(0, 0.28f, 0.4f));
    const auto corners = [&] { return model.Part("body")->Get<MeshRenderer>()->GetMesh()->vertices.size(); };
    const size_t coarse = corners();
    const int parts = model.GetTransform().ChildCount();
    model.SetDetail(1.4f); // as in the garage
    EXPECT_GT(corners(), coarse * 2);
    EXPECT_EQ(model.GetTransform().ChildCount(), parts);
    model.SetFile("gator");
    play.Frames();
    EXPECT_EQ(model.Part("jaw_low")->LocalPosition(), Vec3(0, 0.36f, 0.2f));
}

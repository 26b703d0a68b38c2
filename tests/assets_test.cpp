#include "engine/animation/animator.h"
#include "engine/core/files.h"
#include "engine/render/model.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_reader.h"
#include "engine/sound/recipe.h"
#include "engine/store/json_document.h"
#include "engine/ui/controls.h"
#include "game/contracts/layers.h"
#include "tests/play/play.h"
#include "tests/unused.h"

#include <gtest/gtest.h>

#include <fstream>

// Reads everything in assets/ once, as the game does. Mistakes in the files are logged, and any logged error fails the test.

namespace {
/// Finds the method that a button or the like calls, as written in its file: "Method" or "Method(argument)".
struct CallFinder : FieldVisitor {
    std::string call;
    void Field(const char* name, void* value, const Type& type) override {
        if (std::string_view(name) == "_call" && type.kind == Type::Kind::Text) call = *static_cast<std::string*>(value);
    }
};

void ExpectReceiver(SceneObject& object, Component& component) {
    CallFinder finder;
    component.VisitAllFields(finder);
    if (finder.call.empty()) return;
    const auto open = finder.call.find('(');
    const std::string method = finder.call.substr(0, open);
    std::string argument = open == std::string::npos ? "" : finder.call.substr(open + 1, finder.call.rfind(')') - open - 1);
    if (dynamic_cast<HoldButton*>(&component)) argument = "true"; // the button passes whether it's held
    for (SceneObject* each = &object; each; each = each->Parent())
        for (const auto& receiver : each->Components())
            if (receiver->CanCall(method, argument)) return;
    ADD_FAILURE() << "\"" << object.Name() << "\" calls " << method << ", which no object above it provides";
}
}

TEST(Assets, LayerNamesMatchTheCode) {
    Play play;
    for (const auto& layer : EnumTableOf(Layers::Layer{}).Members()) EXPECT_EQ(LayerTable::Find(layer.name), layer.value) << layer.name;
}

TEST(Assets, EveryTemplateLoads) {
    Play play;
    Templates::Clear();
    SceneReader::TakeUnsetReferences();
    for (const std::string& path : SceneReader::FilesBelow("templates")) EXPECT_TRUE(Templates::Find(path)) << path;
    // Empty references may be intended, so they're only listed, for anyone who edits the files.
    std::ofstream list(Files::Assets().parent_path() / "build" / "unset_references.txt");
    for (const std::string& reference : SceneReader::TakeUnsetReferences()) list << reference << "\n";
    ListUnused(Files::Assets().parent_path(), Files::Assets().parent_path() / "build" / "unused.txt");
}

/// Some texts appear only in windows that few players ever open.
TEST(Assets, EveryTextKeyInTheCodeExists) {
    const auto root = Files::Assets().parent_path();
    const JsonDocument texts = Json::Parse(*Files::Read(root / "assets/text/en.json"));
    std::vector<std::filesystem::path> files = {root / "main.cpp"};
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root / "game"))
        if (entry.path().extension() == ".cpp") files.push_back(entry.path());
    for (const auto& file : files) {
        const std::string code = *Files::Read(file), call = "ByKey(\"";
        for (size_t start = code.find(call); start != std::string::npos; start = code.find(call, start)) {
            start += call.size();
            const size_t end = code.find('"', start);
            if (code[end + 1] == ')')
                EXPECT_TRUE(texts.contains(code.substr(start, end - start))) << code.substr(start, end - start) << " in " << file;
        }
    }
}

TEST(Assets, EverySceneRunsForASecond) {
    for (const std::string& name : SceneReader::FilesBelow("scenes")) {
        SCOPED_TRACE(name);
        Play play(name);
        if (name == "Level_System") play.ExpectError("Need ADD PlayerStartPoint"); // made to be loaded on top of a level
        Scenes::Walk(
            [](SceneObject& object) {
                for (size_t i = 0; i < object.Components().size(); ++i) ExpectReceiver(object, *object.Components()[i]);
                return true;
            },
            Scenes::Which::All);
        play.Run(1);
    }
}

TEST(Assets, EveryLookModelAndSoundLoads) {
    Play play;
    for (const std::string& name : SceneReader::FilesBelow("looks", ".json")) {
        play.Add<Animator>("wears " + name).SetLook(name);
        play.Frames();
    }
    for (const std::string& name : SceneReader::FilesBelow("shapes", ".txt"))
        if (name != "palette") Models::ReadShapes(name, Color::Hex(0xFF6A13));
    EXPECT_FALSE(Recipes::Get().All().empty());
}

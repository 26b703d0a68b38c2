#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/scenes.h"

#include <gtest/gtest.h>

namespace {
ENUM(Mood, Calm, Angry)

struct Stage {
    int target = 0, id = 0;
    std::string name;
    Ref<Transform> place;
    FIELDS(target, id, name, place)
};

class Turret : public Component {
public:
    float _range = 1;
    Mood mood = Mood::Calm;
    Vec3 aim;
    std::vector<int> _levels;
    std::vector<Stage> stages;
    Ref<Transform> _barrel;
    Ref<SceneObject> target;
    std::vector<Ref<Turret>> others;

    FIELDS_OF(Component, _range, mood, aim, _levels, stages, _barrel, target, others)
};
COMPONENT(Turret)

class Cannon : public Turret {
public:
    int balls = 0;
    FIELDS_OF(Turret, balls)
};
COMPONENT(Cannon)

struct FilesTest : testing::Test {
    void SetUp() override {
        SceneReader::TakeErrors();
        SceneReader::TakeUnsetReferences();
        Log::SetPrintLevel(Log::Level::Error);
    }
    void TearDown() override { Templates::Clear(); }
    static constexpr const char* Tower = R"(
        <object id="Tower" tag="Enemy" layer="Enemy" at="1,0,2" turn="0,90,0">
            <Turret range="7.5" mood="Angry" aim="1,2,3" levels="4; 5" target="Top" others="*">
                <stages><Stage target="3" name="first" place="Barrel"/><Stage target="4" place="Barrel"/></stages>
            </Turret>
            <object id="Base"><object id="Barrel" at="0,1,0"/></object>
            <Turret id="Top" active="false"><stages id="7"/></Turret>
        </object>)";
};
}

TEST_F(FilesTest, ATemplateFileCreatesObjectsWithFieldsAndReferences) {
    auto& tower = Templates::Put("tower", SceneReader::ReadTemplateText(Tower, "tower"));
    EXPECT_TRUE(SceneReader::TakeErrors().empty());
    const auto& turret = *tower.Get<Turret>();
    EXPECT_EQ(turret._range, 7.5f);
    EXPECT_EQ(turret.mood, Mood::Angry);
    EXPECT_EQ(turret._levels, (std::vector{4, 5}));
    EXPECT_EQ(turret.stages.at(0).name, "first");
    for (const Stage& stage : turret.stages) EXPECT_EQ(stage.place->Name(), "Barrel");
    EXPECT_EQ(turret._barrel->Name(), "Barrel");
    EXPECT_EQ(turret.others.size(), 2u);
    EXPECT_EQ(tower.Find("Top")->Get<Turret>()->stages.at(0).id, 7); // this `id` is a field, not the name of an object
    EXPECT_EQ(SceneReader::TakeUnsetReferences().size(), 2u);        // barrel and target of the small turret
}

TEST_F(FilesTest, CopiesAreIndependentOfTheirOriginal) {
    Templates::Put("tower", SceneReader::ReadTemplateText(Tower, "tower"));
    SceneObject& first = Templates::Copy(*Templates::Find("tower"), Pose{{5, 0, 0}, {}});
    SceneObject& copy = Templates::Copy(first); // copies a copy that is in the scene
    first.Destroy();
    auto& turret = *copy.Get<Turret>();
    EXPECT_TRUE(turret._barrel->IsChildOf(copy.GetTransform()));
    EXPECT_EQ(turret.target->GetInParents<Turret>()->Name(), "Top");
    EXPECT_EQ(copy.GetTransform().Position(), Vec3(5, 0, 0));
    EXPECT_EQ(copy.Tag(), "Enemy");
    EXPECT_TRUE(copy.IsActive());
    EXPECT_FALSE(turret.target->IsActive());
}

TEST_F(FilesTest, AFileOverridesPartsOfTheTemplateItUses) {
    Templates::Put("tower", SceneReader::ReadTemplateText(Tower, "tower"));
    const auto strong = SceneReader::ReadTemplateText(R"(
        <object id="Strong" use="tower">
            <Turret range="20"/>
            <object id="Base" at="0,3,0"><object id="Flag"/></object>
            <object id="Barrel" at="0,2,0"/>
        </object>)",
                                                      "strong");
    EXPECT_TRUE(SceneReader::TakeErrors().empty());
    EXPECT_EQ(strong->GetTransform().ChildCount(), 2); // the existing barrel below the base was changed, none was added
    EXPECT_EQ(strong->Find("Base")->Find("Barrel")->GetTransform().LocalPosition().y, 2);
    EXPECT_EQ(strong->GetAll<Turret>().size(), 1u);
    EXPECT_EQ(strong->Get<Turret>()->_range, 20);
    EXPECT_EQ(strong->Get<Turret>()->mood, Mood::Angry);
    EXPECT_NE(strong->Find("Base")->Find("Flag"), nullptr);
    EXPECT_NE(strong->Find("Base")->Find("Barrel"), nullptr);
}

TEST_F(FilesTest, ADerivedComponentReplacesTheTemplatesComponent) {
    Templates::Put("tower", SceneReader::ReadTemplateText(Tower, "tower"));
    auto& fort =
        Templates::Put("fort", SceneReader::ReadTemplateText(R"(<object id="Fort" use="tower"><Cannon balls="3" mood="Calm"/></object>)", "fort"));
    EXPECT_TRUE(SceneReader::TakeErrors().empty());
    EXPECT_EQ(fort.GetAll<Turret>().size(), 1u);
    const auto& cannon = *fort.Get<Cannon>();
    EXPECT_EQ(cannon.balls, 3);
    EXPECT_EQ(cannon._range, 7.5f);
    EXPECT_EQ(cannon.mood, Mood::Calm);
    EXPECT_EQ(cannon._barrel.Get(), &fort.Find("Barrel")->GetTransform());
}

TEST_F(FilesTest, ErrorsNameTheirFileAndLine) {
    Log::SetPrintLevel(Log::Level(3));
    const auto object =
        SceneReader::ReadTemplateText("<object id='a'>\n<Turet/>\n<Turret rang='1' mood='Sad' target='Nobody'/>\n</object>", "bad.xml");
    ASSERT_TRUE(object);
    std::string all;
    for (const auto& error : SceneReader::TakeErrors()) all += error + "\n";
    EXPECT_EQ(all, "bad.xml:2: there is no component \"Turet\"\n"
                   "bad.xml:3: Turret has no field \"rang\"\n"
                   "bad.xml:3: mood: \"Sad\" is no Mood\n"
                   "bad.xml:3: target: there is no SceneObject called \"Nobody\"\n");
    EXPECT_FALSE(SceneReader::ReadTemplateText("<object><a>", "cut.xml"));
}

TEST_F(FilesTest, ATemplateThatUsesItselfOnlyCausesAnError) {
    Templates::AddProvider([](std::string_view path) {
        return path == "ring" ? SceneReader::ReadTemplateText(R"(<object id="Ring"><object id="Next" use="ring"/></object>)", "ring") : nullptr;
    });
    const SceneObject* ring = Templates::Find("ring");
    ASSERT_NE(ring, nullptr);
    EXPECT_NE(ring->Find("Next"), nullptr);
    EXPECT_EQ(SceneReader::TakeErrors(), std::vector<std::string>{"ring:1: there is no template \"ring\""});
}

TEST_F(FilesTest, ATemplateNameTooLongForAFileOnlyCausesAnError) {
    const std::string name = "art/" + std::string(300, 'x');
    ASSERT_TRUE(SceneReader::ReadTemplateText("<object id=\"Ring\"><object use=\"" + name + "\"/></object>", "ring"));
    EXPECT_EQ(SceneReader::TakeErrors(), std::vector<std::string>{"ring:1: there is no template \"" + name + "\""});
}

TEST_F(FilesTest, ACopyGetsItsWorldPoseUnderAnyParent) {
    const SceneObject& tower = Templates::Put("tower", SceneReader::ReadTemplateText(Tower, "tower"));
    Transform& parent = SceneObject::Create("parent").GetTransform();
    parent.SetPose({{5, 0, 0}, Quat::Euler(0, 90, 0)});
    parent.SetLocalScale({2, 2, 2});
    const Transform& copy = Templates::Copy(tower, Pose{{1, 2, 3}, Quat::Euler(0, 30, 0)}, &parent).GetTransform();
    EXPECT_NEAR(Distance(copy.Position(), {1, 2, 3}), 0, 1e-4f);
    EXPECT_NEAR(copy.EulerAngles().y, 30, 1e-3f);
}

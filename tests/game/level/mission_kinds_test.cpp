#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/actors/car_player.h"
#include "game/contracts/missions.h"
#include "game/data/progress/levels.h"
#include "game/hud/hud_missions.h"
#include "game/level/arrow_to_target.h"
#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// A mission to press buttons all over the level. Only this file knows about it.
class DoorbellsMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.Put("things/finish_button", int(TargetCount)); }
    void Begin(Level_Controller&) override {
        for (auto* button : Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>()) button->onPress.Add(*this, [this] { Count(); });
    }
    Objects Targets() override {
        Objects waiting;
        for (auto* button : Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>())
            if (!button->IsOn()) waiting.push_back(&button->Object());
        return waiting;
    }
};
const Mission::Registration<DoorbellsMission> registration("Doorbells");

/// Opens the first level with another kind of mission, whose target count is 1.
class MissionKinds : public testing::Test {
protected:
    ~MissionKinds() override { Configs::Reload(); }

    Level_Controller& Open(const char* mission) {
        auto& wanted = LevelsConfig::Instance().GetLevelInfo(1, 1)->LevelMission;
        wanted.MissionType = ParseEnum<Mission::Type>(mission).value();
        wanted.TargetCount = 1;
        _play.Open("1_1");
        _play.CountDown();
        auto& level = *Level_Controller::Instance();
        level.Player()->isCanTakeDmg = false; // also keeps the car from driving
        _play.Run(0.5f);
        return level;
    }
    /// Puts the map's gift box into level 1_1.
    static void PutGiftBox() {
        auto& levels = Progress::levels();
        levels.BoxOnLevel_Active = true;
        levels.BoxOnLevel_Pack = levels.BoxOnLevel_Level = 1;
    }
    void Visit(const SceneObject& object) {
        Level_Controller::Instance()->Player()->GetTransform().SetPosition(object.GetTransform().Position());
        _play.Run(0.5f);
    }
    Play _play;
};
}

TEST_F(MissionKinds, CanBeDefinedInASingleFile) {
    auto& level = Open("Doorbells");
    const SceneObject* button = ArrowToTarget::Instance()->Target();
    ASSERT_TRUE(button && button->Get<ButtonForMissionGoToFinishAfterButton>());
    Visit(*button);
    EXPECT_TRUE(level.Missions->MainMission().IsCompleted);
    EXPECT_TRUE(Fight::IsOver());
}

TEST_F(MissionKinds, MissingTheHelicopterResetsTheButton) {
    LevelsConfig::Instance().GetLevelInfo(1, 1)->LevelMission.TimerForMissionButtonToFinish = 4;
    auto& level = Open("ButtonToFinish");
    const auto& button = *Scenes::FindFirst<ButtonForMissionGoToFinishAfterButton>();
    const SceneObject& heliport = LevelFinishAfterMission::Find()->Object();
    Visit(button.Object());
    EXPECT_EQ(level.Missions->MainMission().Targets().at(0), &heliport);
    EXPECT_EQ(level.Missions->MainMission().HintIcon(), "location-arrow");
    EXPECT_EQ(_play.Find<Text>("ToFinish").GetText(), "REACH THE FINISH <color=#FFFFFF>4</color>");
    const auto& row = *Scenes::FindFirst<HUD_Mission_Item>()->Object().Find("Count")->Get<Text>();
    EXPECT_EQ(row.GetText(), "<icon=check>");
    const auto countDone = [] { return std::ranges::count(Sound::TakePlayed(), "event:/UI/mission_done"); };
    EXPECT_EQ(countDone(), 0) << "pressing the button doesn't complete the mission";
    _play.Run(4);
    EXPECT_FALSE(button.IsOn());
    EXPECT_EQ(row.GetText(), "<color=#FFD21F>0</color><size=32>/1</size>");
    Visit(heliport);
    EXPECT_FALSE(Fight::IsOver());
    _play.Run(10);
    EXPECT_FALSE(Scenes::FindObject("Helicopter")) << "the helicopter has left";
    Visit(button.Object());
    Visit(heliport);
    _play.Run(3);
    EXPECT_TRUE(Fight::IsOver());
    EXPECT_EQ(countDone(), 1);
}

TEST_F(MissionKinds, TheHelicopterWaitsForAPlayerWhoIsNear) {
    LevelsConfig::Instance().GetLevelInfo(1, 1)->LevelMission.TimerForMissionButtonToFinish = 4;
    auto& level = Open("ButtonToFinish");
    Visit(Scenes::FindFirst<ButtonForMissionGoToFinishAfterButton>()->Object());
    const Vec3 heliport = LevelFinishAfterMission::Find()->GetTransform().Position();
    level.Player()->GetTransform().SetPose({heliport + Vec3{8, 0.1f, 0}, Quat()});
    level.Player()->SetCanGo(false);
    _play.Run(6);
    EXPECT_EQ(_play.Find<Text>("ToFinish").GetText(), "REACH THE FINISH <color=#FFFFFF>1</color>");
    level.Player()->KillCompletely();
    level.Player()->GetTransform().SetPose({heliport + Vec3{30, 0.1f, 0}, Quat()});
    _play.Run(1);
    EXPECT_EQ(level.Missions->MainMission().Counter, 1) << "it doesn't leave a wreck behind";
    level.Player()->Revive();
    _play.Frames(2);
    EXPECT_EQ(level.Missions->MainMission().Counter, 0);
}

TEST_F(MissionKinds, AGiftBoxIsASideMissionThatDoesntWinTheLevel) {
    PutGiftBox();
    auto& level = Open("EnemyKilled");
    Mission& search = *level.Missions->GetMission(Mission::Type::FindBox_onLevel);
    const auto rows = Scenes::FindAll<HUD_Mission_Item>();
    EXPECT_EQ(std::ranges::count(rows, search.MissionType, &HUD_Mission_Item::MissionType), 1);
    level.onGiftBox(); // a gift box from a wagon doesn't count
    EXPECT_FALSE(search.IsCompleted);
    Visit(*search.Targets().at(0));
    EXPECT_TRUE(search.IsCompleted);
    EXPECT_FALSE(Fight::IsOver());
}

TEST_F(MissionKinds, AGiftBoxHasToBeFoundWithoutTheArrow) {
    PutGiftBox();
    auto& level = Open("FindBox_onLevel");
    EXPECT_FALSE(ArrowToTarget::Instance()->Target());
    ArrowToTarget::Instance()->EnableArrow(); // as after a revival
    EXPECT_EQ(Scenes::FindFirst<ArrowSmoothShowHide>()->CurState, ArrowSmoothShowHide::State::Hided) << "not even for a moment";
    Visit(*level.Missions->MainMission().Targets().at(0));
    EXPECT_TRUE(Fight::IsOver());
}

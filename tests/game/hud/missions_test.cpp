#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/fight.h"
#include "game/foundation/localization.h"
#include "game/hud/hud_missions.h"
#include "game/hud/hud_results.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Missions, OfABossShowItsNameAndRemainingHealth) {
    Play play("2_12");
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("CinematicSkip_But"); }, 5));
    play.CountDown();
    play.Frames();
    const auto firstActor = [](ActorType type) -> IActor& {
        const auto actors = Fight::GetActors();
        return **std::ranges::find(actors, type, &IActor::CurrentActorType);
    };
    const SceneObject& plate = Scenes::FindFirst<HUD_Mission_Item>()->Object();
    const auto textOf = [&](const char* text) { return plate.Find(text)->Get<Text>()->GetText(); };
    EXPECT_EQ(textOf("Say"), Localizator::ByKey("ENEMY_Car_Enemy_Boss_03"));
    ASSERT_TRUE(play.RunUntil([&] { return !textOf("Count").empty(); })) << "the boss appears";
    const int all = std::stoi(textOf("Count"));
    EXPECT_GT(all, int(firstActor(ActorType::Boss).MaxHP())) << "the wagons' health is included";
    firstActor(ActorType::AlienWagon).TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 10);
    play.Frames(2);
    EXPECT_LT(std::stoi(textOf("Count")), all);
    dynamic_cast<Car&>(firstActor(ActorType::Boss)).KillCompletely();
    play.Frames(2);
    EXPECT_EQ(textOf("Count"), "<icon=check>");
}

TEST(Missions, ADefeatShowsTheRemainingHealthOfTheBoss) {
    Play play("1_8");
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("CinematicSkip_But"); }, 5));
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Ref<Car_Enemy> boss;
    ASSERT_TRUE(play.RunUntil([&] { return (boss = AbstractLevelController::AliensFactory->GetBoss()) && boss->IsActive(); })) << "the boss appears";
    boss->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, boss->MaxHP() * 0.75f);
    play.Frames(2);
    level.FailLevel();
    play.Run(2);
    const SceneObject& reached = play.Find("Reached");
    EXPECT_EQ(reached.Find("Count")->Get<Text>()->GetText(), std::to_string(int(std::ceil(boss->CurrentHP()))));
    EXPECT_NEAR(reached.Find("Done")->Get<Bar>()->value, 0.25f, 0.01f);
}

TEST(Missions, StayCheckedOffUntilTheResultAppears) {
    Play play("1_2");
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.AddMissionCounter(level.Missions->MainMission().MissionType, 1000);
    const SceneObject& plate = Scenes::FindFirst<HUD_Mission_Item>()->Object();
    const HUD_Results& result = *Scenes::FindFirst<HUD_Results>();
    play.Run(1);
    ASSERT_FALSE(result.IsShown());
    EXPECT_EQ(plate.Get<Widget>()->opacity, 1);
    EXPECT_EQ(plate.Find("Count")->Get<Text>()->GetText(), "<icon=check>");
    ASSERT_TRUE(play.RunUntil([&] { return result.IsShown(); }, 5));
    play.Run(0.5f);
    EXPECT_EQ(plate.Get<Widget>()->opacity, 0);
}

TEST(Missions, AreNotHiddenByTheBarsAtTheTop) {
    Play play("1_3"); // a level with gates
    play.CountDown();
    Car_Player& player = *Level_Controller::Instance()->Player();
    player.isCanTakeDmg = false; // also keeps the car from driving
    const auto& clock = play.Find<Widget>("Stars");
    const auto putGates = [&](Vec2 onCanvas) {
        const ScreenRay ray = Camera::Main()->ScreenToRay(onCanvas * Canvas::Scale());
        const Vec3 place = ray.from - ray.direction * (ray.from.y / ray.direction.y); // on the ground
        for (SceneObject* gate : Level_Controller::Instance()->Missions->MainMission().Targets()) gate->GetTransform().SetPosition(place);
        play.Run(0.7f);
    };
    const auto& missions = play.Find<Widget>("Missions");
    putGates(clock.Center());
    EXPECT_LT(clock.opacity, 0.7f);
    EXPECT_EQ(missions.opacity, 1);
    putGates(missions.Center());
    EXPECT_EQ(clock.opacity, 1);
    EXPECT_LT(missions.opacity, 0.7f);
    putGates(clock.Center() - Vec2{0, 400});
    EXPECT_EQ(clock.opacity, 1);
    EXPECT_EQ(missions.opacity, 1);
}

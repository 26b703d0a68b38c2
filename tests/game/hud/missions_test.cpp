#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/fight.h"
#include "game/foundation/localization.h"
#include "game/hud/hud_missions.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(Missions, OfABossTellWhoHeIsAndWhatIsLeftOfHim) {
    Play play("2_12");
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("CinematicSkip_But"); }, 5));
    play.CountDown();
    play.Frames();
    const auto first = [](ActorType type) -> IActor& {
        const auto actors = Fight::GetActors();
        return **std::ranges::find(actors, type, &IActor::CurrentActorType);
    };
    const SceneObject& plate = Scenes::FindFirst<HUD_Mission_Item>()->Object();
    const auto said = [&](const char* text) { return plate.Find(text)->Get<Text>()->GetText(); };
    EXPECT_EQ(said("Say"), Localizator::ByKey("ENEMY_Car_Enemy_Boss_03"));
    ASSERT_TRUE(play.RunUntil([&] { return !said("Count").empty(); })) << "it doesn't come";
    const int all = std::stoi(said("Count"));
    EXPECT_GT(all, int(first(ActorType::Boss).MaxHP())) << "its wagons count";
    first(ActorType::AlienWagon).TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 10);
    play.Frames(2);
    EXPECT_LT(std::stoi(said("Count")), all);
    dynamic_cast<Car&>(first(ActorType::Boss)).KillCompletely();
    play.Frames(2);
    EXPECT_EQ(said("Count"), "<icon=check>");
}

TEST(Missions, ADefeatTellsWhatIsLeftOfTheBoss) {
    Play play("1_8");
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("CinematicSkip_But"); }, 5));
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    Ref<Car_Enemy> boss;
    ASSERT_TRUE(play.RunUntil([&] { return (boss = AbstractLevelController::AliensFactory->GetBoss()) && boss->IsActive(); })) << "he doesn't come";
    boss->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, boss->MaxHP() * 0.75f);
    play.Frames(2);
    level.FailLevel();
    play.Run(2);
    const SceneObject& reached = play.Find("Reached");
    EXPECT_EQ(reached.Find("Count")->Get<Text>()->GetText(), std::to_string(int(std::ceil(boss->CurrentHP()))));
    EXPECT_NEAR(reached.Find("Done")->Get<Bar>()->value, 0.25f, 0.01f);
}

#include "engine/core/random.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/actors/car_player.h"
#include "game/arena/player_loot.h"
#include "game/arena/users.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
struct LootTest : testing::Test {
    /// Loads the loot scene on top of a scene with a winner and a loser.
    void Open(std::vector<PlayerLootController::Model::Reward> rewards, int won) {
        const auto team = [&](const char* car, Vec3 place, Teams id) {
            auto model = std::make_shared<GamePlayPlayerModel>(id, GameBase::usersRepository().GetCurrent(), nullptr, id == Teams::Team_1);
            model->Player = &play.Make<Car_Player>(car, place);
            return model;
        };
        PlayerLootController::SetModel(
            {team("cars/beetle", {0, 1, 0}, Teams::Team_1), team("cars/gator", {0, 1, 9}, Teams::Team_2), std::move(rewards), won});
        Scenes::Load("arena_playerLoot", LoadMode::Additive);
        play.Frames(3);
    }
    Play play{"flat"};
};
}

TEST_F(LootTest, WhicheverBoxIsChosenHoldsTheDrawnPrize) {
    using Kind = EquipmentType;
    Open({{SerializedEnum::GenerateBy(ResourcesType::Alloy), 0, 40},
          {SerializedEnum::GenerateBy(Kind::Turret), 2, 1},
          {SerializedEnum::GenerateBy(ResourcesType::Ruby), 0, 7}},
         0);
    const auto boxes = Scenes::FindAll<LootBox>();
    ASSERT_EQ(boxes.size(), 3u);
    auto& screen = *Scenes::FindFirst<PlayerLootUI>();
    const auto contentOf = [&](size_t box) { return boxes[box]->Content(); };
    screen.onClickTake(1);
    EXPECT_EQ(contentOf(1).type, Reward::Type::Equipment) << "a tap before the shuffle has no effect";

    ASSERT_TRUE(play.RunUntil([&] { return screen.texts[0]->IsShowed(); }, 12));
    play.Run(0.3f);
    EXPECT_FALSE(screen.texts[1]->IsShowed()) << "a single item shows no amount";
    ASSERT_TRUE(play.RunUntil([&] { return Pointers::Reachable(play.Find("Take2")); }, 12));
    const Vec3 chest = Camera::Main()->WorldToScreen(boxes[1]->GetTransform().Position() + Vec3::Up());
    Pointers::Tap(Canvas::FromPixels({chest.x, chest.y})); // players tap the boxes as well as the buttons
    play.Frames(2);
    screen.onClickTake(2);
    EXPECT_EQ(contentOf(1), (Reward{.type = Reward::Type::Alloy, .count = 40}));
    EXPECT_EQ(contentOf(2).type, Reward::Type::Ruby) << "only one box can be taken";
    EXPECT_FALSE(screen.texts[1]->IsShowed());
    play.Run(1);
    EXPECT_TRUE(screen.texts[1]->IsShowed());
    EXPECT_TRUE(play.RunUntil([] { return Game::currentGameScene != Game::Scenes::none; }, 3));
}

TEST_F(LootTest, ButtonsAreBelowTheirBoxesInAnyWindow) {
    const SerializedEnum alloy = SerializedEnum::GenerateBy(ResourcesType::Alloy);
    Open({{alloy, 0, 1}, {alloy, 0, 1}, {alloy, 0, 1}}, 0);
    play.Run(2); // until the boxes have landed
    for (const auto& [width, height] : {std::pair{1440, 1080}, {1920, 1080}, {2520, 1080}}) {
        const Offscreen window(width, height);
        play.Frames(2);
        for (const char* number : {"1", "2", "3"}) {
            const Vec3 box = Camera::Main()->WorldToScreen(play.Find(std::string("Place") + number).GetTransform().Position());
            const Widget& panel = play.Find<Widget>(std::string("Panel") + number);
            const Vec2 button = panel.CanvasTransform() * Vec2{panel.Width() / 2, panel.Height()}, seen = Canvas::FromPixels({box.x, box.y});
            EXPECT_NEAR(button.x, seen.x, 40) << width << " " << number;
            EXPECT_NEAR(button.y, seen.y, 60) << width << " " << number;
        }
    }
}

TEST_F(LootTest, TheLoserIsKnockedOverWithoutJumpingBack) {
    const SerializedEnum alloy = SerializedEnum::GenerateBy(ResourcesType::Alloy);
    Open({{alloy, 0, 1}, {alloy, 0, 1}, {alloy, 0, 1}}, 0);
    const Transform& loser = play.Find("Looser").GetTransform();
    const Vec3 start = loser.Position();
    float farthest = 0; // longest distance in one frame
    for (int frame = 0; frame < 300; ++frame) {
        const Vec3 before = loser.Position();
        play.Frames();
        farthest = std::max(farthest, Distance(loser.Position(), before));
    }
    EXPECT_GT(Distance(loser.Position(), start), 1);
    EXPECT_LT(farthest, 0.5f) << "the loser doesn't jump";
}

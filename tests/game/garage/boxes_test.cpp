#include "game/contracts/owners.h"
#include "game/data/progress/game_section.h"
#include "game/garage/boxes/boxes_section.h"
#include "game/shell/every_frame_checker.h"
#include "game/shell/game.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
using State = Game::GameState;
using Gift = IRewardUnboxing::BoxType;
using Slot = Progress::SlotBoxUnlocking;

/// The garage of a player who has boxes.
class GarageBoxesTest : public testing::Test {
protected:
    GarageBoxesTest() : play("flat") {
        Game::Init("test");
        Game::ClearStates();
        EveryFrameChecker::Instance().Run();
    }
    void Open(std::vector<Gift> boxes) {
        for (const Gift box : boxes) Progress::identifiedGiftBoxesManager().Add(box);
        play.Open("garage_v6");
        play.Run(1);
        if (Game::CurrentState() != State::SlotsBoxUnlocking) play.Press("BtnBoxes");
        play.Run(0.5f);
    }
    /// Of all slots, from the left.
    static std::vector<Slot::State> States() {
        std::vector<Slot::State> states;
        for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) states.push_back(slot->CurrentState());
        return states;
    }
    static Slot& First() { return *Progress::slotsBoxUnlockingManager().slots.at(0); }
    void TakeAll() {
        while (Game::CurrentState() == State::Unboxing) {
            if (Scenes::FindObject("BtnTake", Scenes::Which::All)->IsActive()) play.Press("BtnTake");
            play.Frames(5);
        }
    }
    Play play;
};
}

TEST_F(GarageBoxesTest, ABoxGoesItsWayByTapsAlone) {
    Open({Gift::Silver, Gift::Golden, Gift::Silver});
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking);
    play.Press("Add");
    EXPECT_EQ(Game::CurrentState(), State::PickingBoxModal);
    play.Key("Escape");
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking);
    play.Run(0.5f);

    play.Press("BoxItem"); // the silver ones: the first kind
    EXPECT_EQ(First().containsBoxId, Progress::identifiedGiftBoxesManager().giftBoxes.at(2)->progressId) << "the last one of its kind";
    play.Run(0.5f);
    play.Press("Running");
    EXPECT_EQ(Game::CurrentState(), State::UnlockingBoxModal);
    EXPECT_TRUE(play.RunUntil([] { return First().isUnlockedBox; }, 3600));
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "the window goes when the time is up";

    play.Run(0.5f);
    play.Press("Open");
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
    EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 2u);
    TakeAll();
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "back where he was";
    EXPECT_EQ(Game::States(), (std::vector{State::Garage, State::SlotsBoxUnlocking}));
    play.Press("Add");
    EXPECT_EQ(Game::CurrentState(), State::PickingBoxModal);
}

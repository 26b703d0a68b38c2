#include "engine/device/notifications.h"
#include "engine/device/stand_ins.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/rewards.h"
#include "game/data/box_transactions.h"
#include "game/data/progress/cars.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/garage/boxes/boxes_section.h"
#include "game/garage/boxes/waiting_boxes.h"
#include "game/garage/cars_list.h"
#include "game/shell/every_frame_checker.h"
#include "tests/game/data/saved_game.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

namespace {
using State = Game::GameState;
using Gift = IRewardUnboxing::BoxType;
using Slot = Progress::SlotBoxUnlocking;

/// The garage of a player who owns gift boxes.
class GarageBoxesTest : public testing::Test {
protected:
    GarageBoxesTest() { EveryFrameChecker::Instance().Run(); }
    void Open(std::vector<Gift> boxes) {
        for (const Gift box : boxes) Progress::identifiedGiftBoxesManager().Add(box);
        play.Open("garage_v6");
        play.Run(1);
        if (Game::CurrentState() != State::SlotsBoxUnlocking) play.Press("BtnBoxes");
        play.Run(0.5f);
    }
    /// Returns the states of all slots, from left to right.
    static std::vector<Slot::State> States() {
        std::vector<Slot::State> states;
        for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) states.push_back(slot->CurrentState());
        return states;
    }
    static Slot& First() { return *Progress::slotsBoxUnlockingManager().slots.at(0); }
    StartedGame play;
};
}

TEST_F(GarageBoxesTest, ABoxCanBeUnlockedAndOpenedByTapping) {
    Open({Gift::Silver, Gift::Golden, Gift::Silver});
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking);
    play.Press("Add");
    EXPECT_EQ(Game::CurrentState(), State::PickingBoxModal);
    play.Key("Escape");
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking);
    play.Run(0.5f);

    play.Press("BoxItem"); // silver boxes come first
    EXPECT_EQ(First().containsBoxId, Progress::identifiedGiftBoxesManager().giftBoxes.at(2)->progressId) << "the newest box of its kind";
    play.Run(0.5f);
    play.Press("Running");
    EXPECT_EQ(Game::CurrentState(), State::UnlockingBoxModal);
    EXPECT_TRUE(play.RunUntil([] { return First().isUnlockedBox; }, 3600));
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "the window closes when the time is up";

    play.Run(0.5f);
    Notifications::Schedule({.channel = "channel10", .text = Localizator::ByKey("BoxReadyNotification"), .time = DateTime::UtcNow()});
    play.Frames();
    EXPECT_TRUE(Scenes::FindObject("Message"));
    Input::TouchDown(play.Find<ItemSlotUI>("BoxSlot").ArrowPlaceHolder().Center() * Canvas::Scale()); // the box itself can be tapped, too
    play.Frames();
    Input::TouchUp();
    play.Frames(2);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
    EXPECT_FALSE(Scenes::FindObject("Message")) << "out of date once the box is open";
    EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 2u);
    const std::string saved = SavedGame::All();
    play.TakeAll();
    EXPECT_EQ(SavedGame::All(), saved) << "leaving early loses nothing";
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "back in the previous section";
    EXPECT_EQ(Game::States(), (std::vector{State::Garage, State::SlotsBoxUnlocking}));
    play.Press("Add");
    EXPECT_EQ(Game::CurrentState(), State::PickingBoxModal);
}

TEST_F(GarageBoxesTest, AFlyingBoxIsHiddenWhenAnotherTabOpens) {
    Open({Gift::Silver});
    play.Press("BoxItem", 0.05f);
    const auto& box = play.Find<Widget>("Flying");
    EXPECT_GT(box.ShownOpacity(), 0);
    play.Press("BtnCars", 0.15f);
    EXPECT_TRUE(box.IsRunning());
    EXPECT_EQ(box.ShownOpacity(), 0);
}

TEST_F(GarageBoxesTest, WaitingBoxesShowTheirActualUnlockTime) {
    Progress::game().LevelTimePickLockingGiftBox = -1; // the first boxes open faster
    Open(std::vector(5, Gift::Silver));
    for (int box = 0; box < 4; ++box) {
        const std::string displayed = play.Find<BoxItemUI>("BoxItem").Object().Find("Time")->Get<Text>()->GetText();
        play.Press("BoxItem", 0.5f);
        EXPECT_EQ(displayed, GetStrTimeLeft(First().endTimeToUnlocked - First().startTimeToUnlocking)) << box;
        First().ExtractBox();
    }
}

TEST_F(GarageBoxesTest, ANotificationIsScheduledForWhenABoxIsReady) {
    const auto isOnTime = [] {
        const auto waiting = Notifications::Scheduled();
        return waiting.size() == 1 && std::abs((waiting[0].time - First().EndTimeToUnlockedWithSubtract()).TotalSeconds()) < 2;
    };
    for (const int step : {-1, 1000}) { // the first boxes open faster than later ones
        Progress::game().LevelTimePickLockingGiftBox = step;
        Progress::identifiedGiftBoxesManager().Add(Gift::Golden);
        First().ExtractBox();
        ASSERT_TRUE(First().InsertBox(Progress::GetNotUnlockingBoxes().back()->progressId));
        EXPECT_TRUE(isOnTime()) << step;
    }
    EXPECT_EQ(BoxTransactions::SpeedUpByVideo(First().progressId, First().containsBoxId), Transaction::Result::Done);
    EXPECT_TRUE(isOnTime()) << "after an ad";
    Game::Init("test");
    EXPECT_TRUE(isOnTime()) << "after a restart";
}

TEST_F(GarageBoxesTest, TheWindowOffersEveryWayToOpenABoxSooner) {
    auto& game = Progress::game();
    game.LevelTimePickLockingGiftBox = 1000; // otherwise the first boxes would open faster
    Open({Gift::Silver, Gift::Silver, Gift::Silver});
    const auto openWindow = [&] {
        if (!First().IsExistBox()) play.Press("BoxItem");
        play.Run(0.8f);
        if (Game::CurrentState() != State::UnlockingBoxModal) play.Press("Running");
        play.Run(0.5f);
    };
    const auto text = [&](const char* name) { return play.Find<Text>(name).GetText(); };
    const auto takeOut = [&] {
        EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "an open box closes the window";
        play.Run(0.5f);
        play.Press("Open");
        play.TakeAll();
    };

    game.SilverKeys = 0;
    game.GoldenKeys = 1;
    openWindow();
    play.Press("ByKey");
    EXPECT_FALSE(First().isUnlockedBox) << "not with the wrong key";
    EXPECT_EQ(Game::CurrentState(), State::PremiumShop) << "the shop sells keys";
    play.Run(0.5f);
    play.Key("Escape");
    game.SilverKeys = 1;
    openWindow();
    EXPECT_EQ(Notifications::Scheduled().size(), 1u);
    play.Key("Return"); // the Return key confirms, but never spends anything
    play.Run(0.5f);
    EXPECT_EQ(game.SilverKeys, 1);
    play.Press("ByKey");
    EXPECT_EQ(game.SilverKeys, 0);
    EXPECT_TRUE(Notifications::Scheduled().empty()) << "no notification for an open box";
    takeOut();

    openWindow();
    EXPECT_EQ(text("ByVideo"), "<icon=play-circle> −30 m");
    StandIns::Get().adOutcome = AdOutcome::Skipped;
    play.Press("ByVideo", 10);
    EXPECT_EQ(First().substractSecondToUnlocked, 0);
    StandIns::Get().adOutcome = AdOutcome::Watched;
    play.Press("ByVideo");
    EXPECT_TRUE(play.RunUntil([] { return First().substractSecondToUnlocked == 1800; }, 20));
    EXPECT_TRUE(play.RunUntil([&] { return text("ByVideo") == "<icon=play-circle> OPEN"; }, 10)) << "the next ad unlocks the box";
    play.Press("ByVideo");
    EXPECT_TRUE(play.RunUntil([] { return First().isUnlockedBox; }, 20));
    takeOut();

    game.VIP_Active = true;
    game.SilverKeys = 1;
    openWindow();
    EXPECT_EQ(play.Find<Box>("ByKey").style, "plain") << "the free way is highlighted instead";
    play.Press("ByVIP");
    EXPECT_EQ(game.SilverKeys, 1);
    takeOut();
}

TEST_F(GarageBoxesTest, SlotsAreUnlockedWithRubiesOrStars) {
    Progress::game().Currency = 399;
    Open({});
    const auto statesWith = [](Slot::State second, Slot::State third) {
        return std::vector{Slot::State::WaitForBox, second, third, Slot::State::LockedSlot};
    };
    play.Press("Buy");
    EXPECT_EQ(States(), statesWith(Slot::State::LockedSlot, Slot::State::LockedSlot));
    EXPECT_EQ(Game::CurrentState(), State::PremiumShop) << "the shop sells rubies";
    play.Run(0.5f);
    play.Key("Escape");
    play.Run(0.5f);
    Progress::game().Currency = 401;
    play.Press("Buy");
    EXPECT_EQ(States(), statesWith(Slot::State::LockedSlot, Slot::State::WaitForBox));
    EXPECT_EQ(Progress::game().Currency, 1);

    for (int level = 1; level <= 3; ++level) Win(1, level, 3);
    Open({});
    EXPECT_EQ(States(), statesWith(Slot::State::WaitForBox, Slot::State::WaitForBox)) << "nine stars unlock the second slot";
}

TEST_F(GarageBoxesTest, TheMapShowsTheStateOfABox) {
    Progress::identifiedGiftBoxesManager().Add(Gift::Golden);
    play.Open("map_v3");
    play.Run(1);
    const auto shown = [&](int frame = 2) {
        play.Frames(frame);
        const SceneObject& tile = *play.Find("BoxesReminders").Find("BoxReminder");
        std::string parts;
        for (const char* part : {"Plus", "Lock", "Picture", "Progress", "Ready"})
            if (tile.Find(part)->IsActive()) parts += std::string(part) + " ";
        return parts;
    };
    EXPECT_EQ(shown(), "Plus ");
    play.Press("BtnSetting", 0.5f);
    play.Key("Escape");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::FindObject("BoxReminder") != nullptr; }, 1));
    EXPECT_EQ(shown(0), "Plus ") << "from the first frame on";
    First().InsertBox(1);
    EXPECT_EQ(shown(), "Picture Progress ");
    EXPECT_TRUE(play.RunUntil([] { return First().isUnlockedBox; }, 20));
    EXPECT_EQ(shown(), "Picture Ready ");
    play.Press("BoxesReminders");
    EXPECT_TRUE(play.RunUntil([] { return Game::CurrentState() == State::SlotsBoxUnlocking; }, 10)) << "leads to the boxes";
    play.Run(0.5f);
    play.Press("Open");
    play.TakeAll();
    play.Open("map_v3");
    EXPECT_EQ(shown(), "Plus ");
}

TEST_F(GarageBoxesTest, ContentOfANewerVersionIsHidden) {
    auto& boxes = Progress::identifiedGiftBoxesManager();
    boxes.Add(Gift::Silver);
    boxes.Add(Gift(*EnumTableOf(Gift{}).FindUnknown("Diamond")));
    First().containsBoxId = boxes.maxId;
    auto& cars = Progress::cars().List;
    cars.push_back(std::make_shared<Progress::Cars::Car>());
    cars.back()->ID = Progress::game().CurrentCarId = 77;
    cars.back()->Buyed = true;
    Progress::Save();
    Game::Init("test"); // restarts as an older version that doesn't know this content
    MarkMapAsSeen();
    Open({});
    EXPECT_EQ(First().CurrentState(), Slot::State::WaitForBox);
    play.Press("Add", 0.5f);
    play.Press("BoxItem", 0.5f);
    for (const char* tab : {"BtnCars", "BtnEquipment", "BtnBoxes"}) play.Press(tab, 1);
    EXPECT_EQ(Scenes::FindAll<UIGarageCarItem>(Scenes::Which::All).size(), CarsData::Instance().Cars.size());
    play.Open("map_v3");
    play.Run(1);
    Progress::Save();
    for (const auto& [place, record] : {std::pair{"newer boxes 0", "<type>Diamond</type>"}, std::pair{"newer cars 0", "<ID>77</ID>"}})
        EXPECT_NE(Preferences::GetText(place).find(record), std::string::npos) << place;
}

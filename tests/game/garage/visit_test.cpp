#include "engine/input/input.h"
#include "engine/ui/pointers.h"
#include "game/data/progress/game_section.h"
#include "game/garage/equipment_inventory.h"
#include "game/garage/equipment_slots.h"
#include "game/garage/garage_controller.h"
#include "game/shell/game.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

/// What a new player does in the garage, by its buttons alone.
TEST(GarageVisit, ADroneGoesFromCarToCar) {
    constexpr int Beetle = 0, Gator = 1;
    using Kind = AbstractEquipment::EquipmentType;
    Play play("flat");
    Game::Init("test");
    TakeStoryAsSeen();
    Game::ClearStates();
    Progress::game().Alloy = Progress::game().Chems = 20; // for one step
    const auto drone = Progress::equipments().Add(Kind::Drone, 1), other = Progress::equipments().Add(Kind::Drone, 3);
    const auto gator = Progress::cars().ReturnCar(Gator);
    gator->Buyed = true;
    gator->Upgrade();
    Progress::Cars::FindFreeSlot(gator->GetSlotsBy(other->type))->Equip(other->progressElemID);

    const auto press = [&](const std::string& button) {
        play.Press(button);
        play.Run(1);
    };
    const auto pressItem = [&](const auto& item) { press("Item" + std::to_string(item->progressElemID)); };
    const auto carried = [](int car) { return Progress::cars().ReturnCar(car)->GetSlotBy(Kind::Drone, 0)->progressElemID; };
    const auto slot = [&] { return play.Find<ItemEquipmentSlot>("SlotDrone0").Current(); };
    const auto isMarked = [&](const char* button) { return play.Find<CustomButton>(button).IsShowedMarker(); };
    const auto circling = [&] { return play.Find("CircleFlyingDrones").Find("PlaceHolder")->GetTransform().ChildCount(); };

    play.Open("garage_v6");
    play.Run(1.5f);
    press("BtnCars"); // in case it opened elsewhere
    EXPECT_TRUE(isMarked("BtnCars"));
    press("BtnUpgradeCar");
    press("BtnUpgrade");
    EXPECT_EQ(Progress::game().Alloy, 0);
    EXPECT_FALSE(isMarked("BtnCars"));
    play.Key("Escape");
    play.Run(0.5f);

    play.Press("BtnEquipment");
    play.Run(0.5f);
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::Unlocked) << "the upgrade has opened it";
    play.Run(1);
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::UnlockedActive);
    EXPECT_TRUE(isMarked("BtnDrones") || play.Find("BtnDrones").Find("Flag")->IsActive());
    press("SlotDrone0");
    pressItem(drone);
    press("Equip");
    EXPECT_EQ(carried(Beetle), drone->progressElemID);
    EXPECT_EQ(circling(), 1);
    EXPECT_FALSE(isMarked("BtnEquipment"));

    press("BtnCars");
    press("BtnRight");
    press("BtnSelect");
    EXPECT_EQ(Progress::game().CurrentCarId, Gator);
    press("BtnEquipment");
    EXPECT_EQ(Garage_Controller::Instance()->CarPlatform->VisibleCarId(), Gator);
    press("BtnDrones");
    pressItem(drone);
    EXPECT_EQ(play.Find<Text>("EquipText").GetText(), "<icon=exchange> SWAP");
    press("Equip");
    EXPECT_EQ(carried(Gator), drone->progressElemID) << "its only place gives way at once";
    EXPECT_EQ(carried(Beetle), -1);

    play.Press("BtnLevels");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Active().Name() == "map_v3" && !Scenes::Find("Preloader"); }, 20));
    play.Run(2);
    play.Press("BtnGarage");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Active().Name() == "garage_v6" && !Scenes::Find("Preloader"); }, 20));
    play.Run(2);
    press("BtnEquipment");
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::Equipped);
    EXPECT_EQ(circling(), 1);
}

TEST(GarageVisit, ATapBesideAWindowClosesAllOfIt) {
    Play play("flat");
    Game::Init("test");
    TakeStoryAsSeen();
    Game::ClearStates();
    play.Open("garage_v6");
    play.Run(1.5f);
    play.Press("BtnCars");
    play.Run(0.5f);
    play.Press("BtnUpgradeCar");
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), Game::GameState::UpgradeCarModal);
    Input::TouchDown({20, 500});
    Input::TouchUp();
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), Game::GameState::Cars);
}

TEST(GarageVisit, TheCreditsLeadBackByWayOfTheSettings) {
    Play play("flat");
    Game::Init("test");
    TakeStoryAsSeen();
    Game::ClearStates();
    play.Open("garage_v6");
    play.Run(1.5f);
    play.Press("BtnCars"); // in case it opened elsewhere
    play.Run(0.5f);
    using State = Game::GameState;
    for (const auto& [button, state] :
         {std::pair{"BtnSetting", State::Settings}, {"Makers", State::Credits}, {"BtnBack", State::Settings}, {"BtnBack", State::Cars}}) {
        play.Press(button);
        play.Run(0.5f);
        EXPECT_EQ(Game::CurrentState(), state) << button;
    }
}

TEST(GarageVisit, WhoComesForBombsFindsThem) {
    Play play("flat");
    Game::Init("test");
    Game::ClearStates();
    auto& game = Game::Instance();
    game.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Equipments;
    game.selectFilerAfterLoadSceneGarage = UIEquipmentsInventory::FilterType::Bombs;
    play.Open("garage_v6");
    play.Run(1);
    const auto& inventory = play.Find<UIEquipmentsInventory>("EquipmentsInventory");
    EXPECT_EQ(inventory.Elements().size(), 1u) << "the one that everybody begins with";
    EXPECT_EQ(inventory.CurrentSelectedFilterType(), UIEquipmentsInventory::FilterType::Bombs);
    EXPECT_EQ(game.selectFilerAfterLoadSceneGarage, UIEquipmentsInventory::FilterType::None) << "once";
}

TEST(GarageVisit, ACarThatWasWonIsPresentedAndStandsThereAfterwards) {
    constexpr int Gator = 1;
    Play play("flat");
    Game::Init("test");
    Game::ClearStates();
    Progress::cars().ReturnCar(Gator)->Buyed = true; // the level has given it
    Game& game = Game::Instance();
    game.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
    game.selectCarAfterLoadGarage = Gator;
    game.isPresentsCar = true;
    play.Open("garage_v6");
    ASSERT_TRUE(play.RunUntil([] { return Game::CurrentState() == Game::GameState::Unboxing; }, 5));
    play.Run(3);
    play.Press("BtnTake");
    EXPECT_TRUE(play.RunUntil([] { return Game::CurrentState() != Game::GameState::Unboxing; }, 5));
    play.Run(2);
    EXPECT_EQ(play.Find<Garage_CarPlatform>("CarPlatform").VisibleCarId(), Gator);
    EXPECT_FALSE(game.isPresentsCar);
}

TEST(GarageVisit, OneFreeCarIsThereUntilNewGoodsCome) {
    Play play("flat");
    Game::Init("test");
    Game::ClearStates();
    play.Open("garage_v6");
    play.Run(1.5f);
    const auto findFreeCar = [&] {
        for (int i = 0; i < 15 && !Scenes::FindObject("BtnGetCar"); ++i) {
            play.Press("BtnRight");
            play.Run(0.8f);
        }
        return Pointers::Press("BtnGetCar");
    };
    ASSERT_TRUE(findFreeCar());
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("BtnTake"); }, 5));
    play.Run(2);
    EXPECT_EQ(Progress::cars().GetIdsBuyedCar().size(), 2u);
    EXPECT_FALSE(findFreeCar());
    EXPECT_TRUE(Scenes::FindObject("BtnGetCar")) << "it is shown, and rests";
}

TEST(GarageVisit, ADoubleTapTakesOneStepOfTheLadder) {
    Play play("flat");
    Game::Init("test");
    Game::ClearStates();
    Progress::game().Alloy = Progress::game().Chems = Progress::game().Electronics = Progress::game().Energycell = 1000;
    play.Open("garage_v6");
    play.Run(1.5f);
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) {
        play.Press(button);
        play.Run(1);
    }
    const auto level = [] { return Progress::cars().GetCurrentCar()->ActiveLevel_Upgrade; };
    const int before = level();
    play.Press("BtnUpgrade");
    EXPECT_EQ(level(), before + 1);
    EXPECT_FALSE(Pointers::Press("BtnUpgrade"));
    play.Run(0.6f);
    EXPECT_EQ(level(), before + 1);
    play.Press("BtnUpgrade");
    EXPECT_EQ(level(), before + 2);
}

TEST(GarageVisit, WhoCantPayForAnUpgradeSeesTheShop) {
    Play play("flat");
    Game::Init("test");
    Game::ClearStates();
    play.Open("garage_v6");
    play.Run(1.5f);
    for (const char* button : {"BtnCars", "BtnUpgradeCar", "BtnUpgrade", "TabRubies"}) { // no window lies over its bar
        play.Press(button);
        play.Run(1);
    }
    EXPECT_EQ(Game::CurrentState(), Game::GameState::PremiumShop);
    play.Key("Escape");
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), Game::GameState::Cars);
}

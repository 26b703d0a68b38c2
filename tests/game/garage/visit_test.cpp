#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/contracts/rewards.h"
#include "game/contracts/shop.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/data/rewards.h"
#include "game/garage/equipment_inventory.h"
#include "game/garage/equipment_slots.h"
#include "game/garage/garage_controller.h"
#include "game/map/recurring/gift_tile.h"
#include "game/shell/scene_parameters.h"
#include "game/shop/offers/offer_window.h"
#include "tests/game/started_game.h"
#include "tests/play/offscreen.h"

#include <gtest/gtest.h>

#include <map>

namespace {
using State = Game::GameState;

constexpr int Beetle = 0, Gator = 1;

/// Does what a new player does in the garage, using only its buttons.
class GarageVisit : public testing::Test {
protected:
    GarageVisit() { MarkStoryAsSeen(); }
    void Open() {
        play.Open("garage_v6");
        play.Run(1.5f);
    }
    void Press(const std::string& button, float seconds = 0.5f) { play.Press(button, seconds); }
    StartedGame play;
};
}

TEST_F(GarageVisit, ADroneCanBeMovedFromCarToCar) {
    using Kind = EquipmentType;
    Progress::game().Alloy = Progress::game().Chems = 20; // enough for one upgrade
    const auto drone = Progress::equipments().Add(Kind::Drone, 1), other = Progress::equipments().Add(Kind::Drone, 3);
    const auto gator = Progress::cars().ReturnCar(Gator);
    gator->Buyed = true;
    gator->Upgrade();
    Progress::Cars::FindFreeSlot(gator->GetSlotsBy(other->type))->Equip(other->progressElemID);

    const auto press = [&](const std::string& button) { Press(button, 1); };
    const auto pressItem = [&](const auto& item) { press("Item" + std::to_string(item->progressElemID)); };
    const auto equippedDrone = [](int car) { return Progress::cars().ReturnCar(car)->GetSlotBy(Kind::Drone, 0)->progressElemID; };
    const auto slot = [&] { return play.Find<ItemEquipmentSlot>("SlotDrone0").Current(); };
    const auto isMarked = [&](const char* button) { return play.Find<CustomButton>(button).IsShowedMarker(); };
    const auto countCircling = [&] { return play.Find("CircleFlyingDrones").Find("PlaceHolder")->GetTransform().ChildCount(); };

    Open();
    press("BtnCars"); // in case another section is open
    EXPECT_TRUE(isMarked("BtnCars"));
    press("BtnUpgradeCar");
    press("BtnUpgrade");
    EXPECT_EQ(Progress::game().Alloy, 0);
    EXPECT_FALSE(isMarked("BtnCars"));

    Press("BtnEquipment");
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::Unlocked) << "the upgrade has unlocked the slot";
    play.Run(1);
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::UnlockedActive);
    EXPECT_TRUE(isMarked("BtnDrones") || play.Find("BtnDrones").Find("Flag")->IsActive());
    press("SlotDrone0");
    pressItem(drone);
    press("Equip");
    EXPECT_EQ(equippedDrone(Beetle), drone->progressElemID);
    EXPECT_EQ(countCircling(), 1);
    EXPECT_FALSE(isMarked("BtnEquipment"));

    press("BtnCars");
    Sound::TakePlayed();
    press("BtnRight");
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/turntable"), 1);
    press("BtnSelect");
    EXPECT_EQ(Progress::game().CurrentCarId, Gator);
    press("BtnEquipment");
    EXPECT_EQ(Garage_Controller::Instance()->CarPlatform->VisibleCarId(), Gator);
    press("BtnDrones");
    pressItem(drone);
    EXPECT_EQ(play.Find<Text>("EquipText").GetText(), "<icon=exchange> SWAP");
    press("Equip");
    EXPECT_EQ(equippedDrone(Gator), drone->progressElemID) << "a single slot is swapped at once";
    EXPECT_EQ(equippedDrone(Beetle), -1);

    play.Press("BtnLevels");
    ASSERT_TRUE(play.ComesTo("map_v3"));
    play.Run(2);
    play.Press("BtnGarage");
    ASSERT_TRUE(play.ComesTo("garage_v6"));
    play.Run(2);
    press("BtnEquipment");
    EXPECT_EQ(slot(), ItemEquipmentSlot::State::Equipped);
    EXPECT_EQ(countCircling(), 1);
}

TEST_F(GarageVisit, QuickTapsEndInAConsistentState) {
    Open();
    for (const char* tab : {"BtnEquipment", "BtnBoxes", "BtnCars"}) Press(tab, 0.1f);
    play.Run(0.3f);
    EXPECT_EQ(Game::States(), (std::vector{State::Garage, State::Cars}));
    for (const int car : {Gator, 2}) {
        play.Find<GarageCarsManager>("CarsManager").SimulatePressCarItem(car);
        play.Run(0.1f);
    }
    play.Run(1);
    EXPECT_EQ(play.Find<Garage_CarPlatform>("CarPlatform").VisibleCarId(), 2);
    EXPECT_EQ(play.Find("CarPlace").GetTransform().ChildCount(), 1) << "only one car on the stand";
}

TEST_F(GarageVisit, ATappedCarTileScrollsFullyIntoView) {
    Open();
    auto& scroll = *play.Find<GarageCarsManager>("CarsManager").GetInChildren<ScrollView>();
    const auto& view = *scroll.Get<Widget>();
    const auto tiles = scroll.Object().GetAllInChildren<UIGarageCarItem>();
    const auto lowerEdge = [&](size_t i) { return (view.CanvasTransform().Inverse() * (tiles.at(i)->Get<Widget>()->CanvasTransform() * Vec2{})).y; };
    scroll.SetOffset(0);
    play.Frames(2);
    scroll.SetOffset(std::max(0.0f, -lowerEdge(4) - 50));
    play.Frames(2);
    ASSERT_LT(lowerEdge(4), 0);
    tiles[4]->onPress(*tiles[4]);
    play.Frames(2);
    EXPECT_GE(lowerEdge(4), 0);
    EXPECT_LE(lowerEdge(4) + tiles[4]->Get<Widget>()->Height(), view.Height());
}

TEST_F(GarageVisit, TheTileAboveTheChosenCarStaysPartlyVisible) {
    Open();
    auto& cars = play.Find<GarageCarsManager>("CarsManager");
    cars.SimulatePressNext(1);
    play.Run(1);
    const auto& view = *cars.GetInChildren<ScrollView>()->Get<Widget>();
    const auto& first = *cars.Object().GetAllInChildren<UIGarageCarItem>().at(0)->Get<Widget>();
    EXPECT_LT((view.CanvasTransform().Inverse() * (first.CanvasTransform() * Vec2{})).y, view.Height() - 50);
}

TEST_F(GarageVisit, ATapOutsideAWindowClosesItCompletely) {
    Open();
    Press("BtnCars");
    Press("BtnUpgradeCar");
    EXPECT_EQ(Game::CurrentState(), State::UpgradeCarModal);
    Input::TouchDown({20, 500});
    Input::TouchUp();
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::Cars);
}

TEST_F(GarageVisit, TheCreditsLeadBackToTheSettings) {
    Open();
    Press("BtnCars"); // in case another section is open
    for (const auto& [button, state] :
         {std::pair{"BtnSetting", State::Settings}, {"Makers", State::Credits}, {"BtnBack", State::Settings}, {"BtnBack", State::Cars}}) {
        Press(button);
        EXPECT_EQ(Game::CurrentState(), state) << button;
    }
    // After a car was presented on top of the credits, they still lead back to the settings.
    for (const char* button : {"BtnBoxes", "BtnSetting", "Makers"}) Press(button);
    const Reward car{.type = Reward::Type::Car, .id = Gator};
    Rewards::Give(car);
    PresentRewards({&car, 1}, Reward::BoxType::none, {});
    play.Run(1);
    EXPECT_EQ(play.TakeAll(), 1);
    play.Run(2);
    EXPECT_EQ(Game::CurrentState(), State::Credits);
    for (int i = 0; i < 2; ++i) Press("BtnBack");
    EXPECT_EQ(Game::States(), (std::vector{State::Garage, State::Cars}));
}

TEST_F(GarageVisit, OpensWithTheRequestedEquipmentFilter) {
    auto& parameters = SceneParameters::Instance();
    parameters.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Equipments;
    parameters.selectFilerAfterLoadSceneGarage = UIEquipmentsInventory::FilterType::Bomb;
    Open();
    const auto& inventory = play.Find<UIEquipmentsInventory>("EquipmentsInventory");
    EXPECT_EQ(inventory.Elements().size(), 1u) << "the bomb that every player starts with";
    EXPECT_EQ(inventory.CurrentSelectedFilterType(), UIEquipmentsInventory::FilterType::Bomb);
    EXPECT_EQ(parameters.selectFilerAfterLoadSceneGarage, UIEquipmentsInventory::FilterType::None) << "applies only once";
}

TEST_F(GarageVisit, CarsDemonstrateTheirWeaponsOnTheStand) {
    constexpr int Tankominator = 4, Compactor = 10;
    const auto show = [&](int car) -> Car_Player& {
        Progress::game().CurrentCarId = car;
        Open();
        return *play.Find<Garage_CarPlatform>("CarPlatform").CarPlayer();
    };
    const Car_Player& beetle = show(Beetle);
    EXPECT_TRUE(play.RunUntil([&] { return beetle.EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack); }, 6));
    const Car_Player& tank = show(Tankominator);
    EXPECT_TRUE(play.RunUntil([&] { return tank.Object().Find("MuzzleFlash") != nullptr; }, 6));
    const Transform& wheel = show(Compactor).Object().Find("wheel_press")->GetTransform();
    const Vec3 before = wheel.Up();
    play.Run(0.1f);
    EXPECT_LT(Dot(wheel.Up(), before), 0.9f);
}

TEST_F(GarageVisit, TheStandIsNeverEmpty) {
    using Open = Game::OpenAfterLoadGarage;
    for (const auto opens : {Open::None, Open::Cars, Open::Equipments}) {
        Game::OpenGarage(opens, Beetle);
        ASSERT_TRUE(play.RunUntil([] { return Scenes::Active().Name() == "garage_v6"; }));
        play.Frames();
        EXPECT_TRUE(play.Find<Garage_CarPlatform>("CarPlatform").CarPlayer()) << EnumName(opens);
        play.Open("flat");
    }
}

TEST_F(GarageVisit, AWonCarIsPresentedAndThenStaysOnTheStand) {
    Progress::cars().ReturnCar(Gator)->Buyed = true; // as if won in a level
    auto& parameters = SceneParameters::Instance();
    for (const bool goesElsewhere : {false, true}) {
        parameters.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
        parameters.selectCarAfterLoadGarage = Gator;
        parameters.isPresentsCar = true;
        play.Open("garage_v6");
        play.Run(0.3f);
        if (goesElsewhere) Press("BtnEquipment");
        ASSERT_TRUE(play.RunUntil([] { return Game::CurrentState() == State::Unboxing; }, 5));
        play.Run(3);
        play.Press("BtnTake");
        EXPECT_TRUE(play.RunUntil([] { return Game::CurrentState() != State::Unboxing; }, 5));
        play.Run(2);
        EXPECT_EQ(play.Find<Garage_CarPlatform>("CarPlatform").VisibleCarId(), goesElsewhere ? Beetle : Gator);
        EXPECT_EQ(play.Find<CarInfoRightPanelUI>("CarInfoRightPanelUI").IsShowed(), !goesElsewhere) << "the car's panel would cover the inventory";
        EXPECT_FALSE(parameters.isPresentsCar);
    }

    // The garage doesn't present a car again if the player comes from the map, where it was shown already.
    parameters.isPresentsCar = true;
    Game::OpenGarage(Game::OpenAfterLoadGarage::Cars, Gator);
    ASSERT_TRUE(play.ComesTo("garage_v6"));
    EXPECT_FALSE(play.RunUntil([] { return Game::CurrentState() == State::Unboxing; }, 4));
}

TEST_F(GarageVisit, TheCarInViewStaysThereAfterARewardIsTaken) {
    Progress::cars().ReturnCar(Gator)->Buyed = true;
    Open();
    Press("BtnCars");
    play.Find<GarageCarsManager>("CarsManager").SimulatePressCarItem(Gator);
    RewardUnboxing()->GiveAndShowRewardCar(Gator);
    EXPECT_EQ(play.TakeAll(), 1);
    play.Run(2);
    EXPECT_EQ(Progress::game().CurrentCarId, Beetle);
    EXPECT_EQ(play.Find<Garage_CarPlatform>("CarPlatform").VisibleCarId(), Gator);
}

TEST_F(GarageVisit, BuyingACarLeadsToTheCarSection) {
    for (const auto& saved : Progress::levels().LevelsEnurable()) saved->StarsCurrent = 3;
    Open();
    Press("BtnBoxes", 1);
    Press("BtnDailyBonus", 1);
    Press("BtnPremiumShop", 1.5f);
    Press("TabCars", 1);
    Press("Buy");
    EXPECT_EQ(play.TakeAll(), 2) << "the car's cards, then the car";
    play.Run(2);
    EXPECT_FALSE(Shop()->IsShowed()) << "the shop would have no way out below the garage's bar";
    EXPECT_EQ(Game::CurrentState(), State::Cars);

    Shop()->Show(IPremiumShop::Sections::ruby); // as when the player can't afford something
    play.Run(1);
    Press("BtnBack");
    EXPECT_EQ(Game::CurrentState(), State::Cars) << "doesn't go back to the daily bonus";
}

TEST_F(GarageVisit, AWonCarThenAnOfferAppearOnceOtherWindowsClose) {
    Progress::premShop().TryAddProgressSpecOffer(Contracts::Purchaser_v2::Type::Starter_Pack);
    Progress::cars().ReturnCar(Gator)->Buyed = true;
    auto& parameters = SceneParameters::Instance();
    parameters.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
    parameters.selectCarAfterLoadGarage = Gator;
    parameters.isPresentsCar = true;
    play.Open("garage_v6");
    play.Run(0.5f);
    Press("BtnSetting", 3);
    EXPECT_EQ(Game::CurrentState(), State::Settings) << "the car isn't presented over the settings";
    Press("BtnBack");
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("BtnTake"); }, 5));
    EXPECT_FALSE(PanelNewSpecOffer()->IsShowed());
    EXPECT_TRUE(play.RunUntil([] { return PanelNewSpecOffer()->IsShowed(); }, 5));
    EXPECT_EQ(Game::CurrentState(), State::Cars);
}

TEST_F(GarageVisit, AnUpgradeOfferWaitsUntilTheUpgradeWindowCloses) {
    for (int level = 1; level <= 5; ++level) Win(1, level, 3);
    Open();
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) Press(button);
    EXPECT_TRUE(Progress::premShop().TryAddProgressSpecOffer(Contracts::Purchaser_v2::Type::beetlee_Pack));
    play.Key("Escape");
    play.Run(0.6f);
    Press("BtnUpgradeCar", 1);
    EXPECT_FALSE(PanelNewSpecOffer()->IsShowed());
    play.Key("Escape");
    EXPECT_TRUE(play.RunUntil([] { return PanelNewSpecOffer()->IsShowed(); }, 2));

    play.Key("Escape");
    play.Run(0.5f);
    Press("BtnUpgradeCar");
    Progress::premShop().RemoveProgressSpecOfferByType(Contracts::Purchaser_v2::Type::beetlee_Pack);
    EXPECT_TRUE(Progress::premShop().TryAddProgressSpecOffer(Contracts::Purchaser_v2::Type::beetlee_Pack));
    play.Key("Escape");
    play.Run(0.5f);
    Press("BtnPremiumShop", 1.5f);
    Purchaser_v2::EnrollmentItemToProgress(Contracts::Purchaser_v2::Type::beetlee_Pack);
    play.Key("Escape");
    play.Run(3);
    EXPECT_EQ(Game::CurrentState(), State::Cars);
    EXPECT_FALSE(PanelNewSpecOffer()->IsShowed()) << "already bought in the shop";
}

TEST_F(GarageVisit, TheKeyOfferComesBeforeReminders) {
    using Sku = Contracts::Purchaser_v2::Type;
    for (int level = 1; level <= 5; ++level) Win(1, level, 3);
    Progress::premShop().TryAddProgressSpecOffer(Sku::beetlee_Pack);
    for (int i = 0; i < 8; ++i) Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic);
    Open();
    for (const Sku offer : {Sku::keys_pack, Sku::beetlee_Pack}) {
        EXPECT_TRUE(PanelNewSpecOffer()->IsShowed());
        EXPECT_EQ(Scenes::FindFirst<BaseLargeOffer>()->Type(), offer);
        play.Key("Escape");
        play.Run(0.5f);
    }
    EXPECT_FALSE(PanelNewSpecOffer()->IsShowed());
}

TEST_F(GarageVisit, AResetGameDoesntPresentAFormerlyWonCar) {
    auto& parameters = SceneParameters::Instance(); // as after the level in which the car was freed
    parameters.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
    parameters.selectCarAfterLoadGarage = Gator;
    parameters.isPresentsCar = true;
    Progress::ResetProgress();
    Game::Init("test");
    Open();
    play.Run(3);
    EXPECT_EQ(Game::CurrentState(), State::Cars);
    EXPECT_FALSE(Progress::cars().IsBuyedCarFromId(Gator));
}

TEST_F(GarageVisit, TheUpgradeTutorialComesBeforeGiftBoxes) {
    Progress::tutorial().FindBy(Progress::Tutorial::Pattern::Type::Garage_UpgradeCar)->isComplete = false;
    Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic);
    SetResources(100);
    Open();
    for (const auto& [button, state] : {std::pair("BtnUpgradeCar", State::UpgradeCarModal), std::pair("BtnUpgrade", State::Cars)}) {
        ASSERT_TRUE(play.RunUntil([button = button] { return Pointers::Press(button); }, 5)) << button;
        play.Run(1);
        EXPECT_EQ(Game::CurrentState(), state) << button;
    }
    play.Run(2);
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "then the player is led to the box";
}

TEST_F(GarageVisit, AShopCarNeedsEnoughStars) {
    const auto pressGetCar = [&] {
        Open();
        for (int i = 0; i < 15 && !Scenes::FindObject("BtnGetCar"); ++i) Press("BtnRight", 0.8f);
        return Pointers::Press("BtnGetCar");
    };
    EXPECT_FALSE(pressGetCar());
    EXPECT_TRUE(Scenes::FindObject("BtnGetCar")) << "the button shows how many stars are missing";
    for (const auto& level : Progress::levels().LevelsEnurable()) level->StarsCurrent = 1;
    ASSERT_TRUE(pressGetCar());
    ASSERT_TRUE(play.RunUntil([] { return Pointers::Press("BtnTake"); }, 5));
    play.Run(2);
    EXPECT_EQ(Progress::cars().GetIdsBuyedCar().size(), 2u);
}

TEST_F(GarageVisit, ADoubleTapBuysOnlyOneUpgrade) {
    SetResources(1000);
    Open();
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) Press(button, 1);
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

TEST_F(GarageVisit, AGiftBoxFromAnUpgradeIsAnnounced) {
    SetResources(100'000);
    const auto countBoxes = [] { return Progress::identifiedGiftBoxesManager().giftBoxes.size(); };
    const size_t before = countBoxes();
    Open();
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) Press(button, 1);
    for (int upgrade = 0; upgrade < 10 && countBoxes() == before; ++upgrade) {
        EXPECT_FALSE(Scenes::FindObject("Message"));
        Press("BtnUpgrade", 1);
    }
    EXPECT_EQ(play.Find("Message").GetInChildren<Text>()->GetText(), "New in your garage: SILVER BOX");
}

TEST_F(GarageVisit, OnePressTooManyForARewardDoesntLeaveTheGarage) {
    const std::pair<std::function<void(Vec2)>, std::function<void()>> presses[] = {
        {[](Vec2 point) { Input::TouchDown(point); }, [] { Input::TouchUp(); }},
        {[](Vec2 point) { Input::TouchDown(point, Input::FirstFinger); }, [] { Input::TouchUp(Input::FirstFinger); }},
        {[](Vec2) { Input::PressKey("Return"); }, [] { Input::ReleaseKey("Return"); }}};
    Open();
    const Vec2 levels = play.Find<Widget>("BtnLevels").Center();
    for (const auto& [press, release] : presses) {
        RewardUnboxing()->ShowReward(IRewardUnboxing::BoxType::Resources, {Reward::Type::Ruby, 5}, true);
        EXPECT_EQ(play.TakeAll(), 1);
        play.Run(0.3f);
        press(levels);
        play.Frames(3);
        release();
        play.Run(0.5f);
        EXPECT_EQ(Scenes::Active().Name(), "garage_v6");
        EXPECT_FALSE(Scenes::Find("Preloader"));
    }
    presses[2].first(levels);
    play.Frames(3);
    presses[2].second();
    EXPECT_TRUE(play.ComesTo("map_v3")) << "later presses count";
}

TEST_F(GarageVisit, UpgradesBringWhatTheWindowPromises) {
    SetResources(100'000);
    Open();
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) Press(button, 1);
    const auto shown = [this](const char* stat, const char* text) {
        const SceneObject& number = *play.Find("UpgradeCarModal").Find(stat)->Find(text);
        return number.ActiveSelf() ? std::stof(number.Get<Text>()->GetText()) : 0;
    };
    for (int upgrade = 0; upgrade < 4; ++upgrade) {
        std::map<const char*, float> promised;
        for (const char* stat : {"Health", "Turbo", "Handling", "Bite"}) promised[stat] = shown(stat, "Number") + shown(stat, "Gain");
        Press("BtnUpgrade", 1);
        for (const auto& [stat, number] : promised) EXPECT_EQ(shown(stat, "Number"), number) << stat;
    }
}

TEST_F(GarageVisit, TheUpgradeWindowClosesIfTheNextUpgradeIsTooExpensive) {
    SetResources(50);
    Open();
    for (const char* button : {"BtnCars", "BtnUpgradeCar"}) Press(button, 1);
    play.Press("BtnUpgrade");
    EXPECT_EQ(Progress::cars().GetCurrentCar()->ActiveLevel_Upgrade, 1);
    EXPECT_EQ(play.Find<CustomButton>("BtnUpgrade").StateManager().Current(), ButtonStateManager::States::Normal)
        << "the closing window must not look as if the upgrade had failed";
    play.Run(1);
    EXPECT_EQ(Game::CurrentState(), State::Cars);
    EXPECT_EQ(play.Find<CustomButton>("BtnUpgradeCar").StateManager().Current(), ButtonStateManager::States::UnActive);
}

TEST_F(GarageVisit, AnUpgradeThatIsTooExpensiveLeadsToTheShop) {
    Open();
    // The last press fails if the upgrade window still covers the shop.
    for (const char* button : {"BtnCars", "BtnUpgradeCar", "BtnUpgrade", "TabRubies"}) Press(button, 1);
    EXPECT_EQ(Game::CurrentState(), State::PremiumShop);
    play.Key("Escape");
    play.Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::Cars);
}

TEST_F(GarageVisit, LargeAmountsDontCoverTheMissionsButton) {
    auto& game = Progress::game();
    game.Alloy = game.Chems = game.Electronics = game.Energycell = game.Currency = 999999;
    game.VIP_Active = true;
    game.VIP_BuyTime = GameClock::Now();
    Open();
    for (const char* section : {"BtnBoxes", "BtnCars"}) {
        Press(section);
        if (SceneObject* stars = Scenes::FindObject("Stars_Anim")) stars->GetInChildren<Text>()->SetText("105");
        play.Frames(2);
        const auto& missions = play.Find<Widget>("BtnWeeklyMissions");
        EXPECT_TRUE(missions.IsRunning());
        EXPECT_GT((play.Find<Widget>("Alloy_Anim").CanvasTransform() * Vec2{}).x, (missions.CanvasTransform() * Vec2{missions.Width(), 0}).x + 10)
            << section;
    }
}

TEST_F(GarageVisit, LeavingLeadsToTheMap) {
    Open();
    play.Key("Escape", 0.5f);
    play.Run(0.5f);
    play.Key("Return");
    EXPECT_TRUE(play.RunUntil([] { return Scenes::Active().Name() == "map_v3"; }, 10));
}

TEST_F(GarageVisit, CarAndBombAreInTheMiddleOfPortraitWindows) {
    Open();
    const auto screenX = [&](const char* object) {
        const Vec3 seen = Camera::Main()->WorldToScreen(play.Find(object).GetTransform().Position());
        return Canvas::FromPixels({seen.x, seen.y}).x;
    };
    for (const auto& [category, state] : {std::pair{"BtnBoxes", Game::GameState::SlotsBoxUnlocking}, {"BtnEquipment", Game::GameState::CarsSlots}}) {
        play.Frames(2); // lays out the buttons for the usual window again
        Press(category, 1);
        EXPECT_EQ(Game::CurrentState(), state);
        float car = 0, bomb = 0;
        for (const auto& [width, height] : {std::pair{1600, 900}, {900, 900}, {900, 1800}}) {
            const Offscreen window(width, height);
            play.Frames(2);
            if (width > height) car = screenX("CarPlatform"), bomb = screenX("Bomb");
            const float shift = height > width ? 960 - car : 0;
            EXPECT_NEAR(screenX("CarPlatform"), car + shift, 25) << category << height;
            EXPECT_NEAR(screenX("Bomb"), bomb + shift, 25) << category << height;
        }
    }
}

TEST_F(GarageVisit, ABoxFromTheDailyBonusIsSeenFlying) {
    for (const auto& lesson : Progress::tutorial().patterns) lesson->isComplete = true;
    Progress::game().DaysCollected_DailyBonus = 3;
    Progress::game().TimeLastCollected_DailyBonus = GameClock::Now().AddDays(-1);
    Open();
    Press("BtnDailyBonus");
    Press("Day4", 0.4f);
    EXPECT_GT(play.Find<Widget>("Flying").ShownOpacity(), 0.9f);
    EXPECT_EQ(Game::CurrentState(), State::DailyBonus);
}

TEST_F(GarageVisit, SwitchingOffShadowsShowsAtOnce) {
    Open();
    Press("BtnSetting");
    const auto triangles = [] {
        Renderer::Prepare(*Camera::Main());
        return Renderer::LastCounts().triangles;
    };
    const int with = triangles();
    Press("ShadowOn");
    EXPECT_LT(triangles(), with);
    Press("ShadowOn");
    EXPECT_EQ(triangles(), with);
}

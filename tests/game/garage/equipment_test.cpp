#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/visuals.h"
#include "game/contracts/rewards.h"
#include "game/data/car_info_model.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/garage/equipment_section.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

namespace {
using Kind = EquipmentType;
using Item = Progress::Equipments::Item;
using Slot = ItemEquipmentSlot::State;

/// The garage's equipment screen, for a car with all slots unlocked: one for each kind, two for turrets.
class EquipmentScreen : public testing::Test {
protected:
    static constexpr int Tankominator = 4, Beetle = 0;

    EquipmentScreen() {
        const auto car = Progress::cars().ReturnCar(Tankominator);
        car->Buyed = true;
        while (!CarInfoModel(Tankominator).IsMaxUpgraded()) car->Upgrade();
        Progress::game().CurrentCarId = Tankominator;
    }
    void Open() {
        _play.Open("garage_v6");
        _play.Run(1);
        _play.Press("BtnEquipment", 1);
    }
    Play& Screen() { return _play; }
    void Press(const std::string& name) { _play.Press(name, 0.5f); }
    /// Drags from the center of one widget to that of another.
    void Pull(const std::string& from, const std::string& to) {
        const Vec2 start = Middle(from), offset = Middle(to) - start;
        Input::TouchDown(start);
        for (const float fraction : {0.02f, 0.1f, 0.5f, 1.0f}) {
            _play.Frames();
            Input::TouchMove(start + offset * fraction);
        }
        _play.Frames();
        _wasDragShown = Scenes::FindObject("Pulled") != nullptr;
        Input::TouchUp();
        _play.Run(0.5f);
    }
    static std::string Tile(const Item& item) { return "Item" + std::to_string(item->progressElemID); }
    bool WasDragShown() const { return _wasDragShown; }
    void Press(const Item& item) { Press("Item" + std::to_string(item->progressElemID)); }
    static Item Add(Kind kind, int id, int tier = 1) {
        const Item item = Progress::equipments().Add(kind, id, tier);
        item->isNew = false;
        return item;
    }
    static void PutOn(int carId, const Item& item) {
        Progress::Cars::FindFreeSlot(Progress::cars().ReturnCar(carId)->GetSlotsBy(item->type))->Equip(item->progressElemID);
    }
    Slot StateOf(const char* slot) { return _play.Find<ItemEquipmentSlot>(slot).Current(); }
    std::string Text(const char* name) { return _play.Find<::Text>(name).GetText(); }
    static int Holds(int carId, Kind kind, int slot) { return Progress::cars().ReturnCar(carId)->GetSlotBy(kind, slot)->progressElemID; }

private:
    Vec2 Middle(const std::string& name) { return _play.Find<Widget>(name).Center() * Canvas::Scale(); }

    StartedGame _play;
    bool _wasDragShown = false;
};
}

TEST_F(EquipmentScreen, AnItemCanBeDraggedToItsSlot) {
    Progress::cars().ReturnCar(Tankominator)->GetSlotBy(Kind::Turret, 1)->isUnlocked = false;
    const Item gun = Add(Kind::Turret, 1), other = Add(Kind::Turret, 2);
    Open();
    const auto inFirstSlot = [&] { return Holds(Tankominator, Kind::Turret, 0); };
    Pull(Tile(gun), "SlotTurret1");
    EXPECT_TRUE(WasDragShown());
    EXPECT_EQ(Holds(Tankominator, Kind::Turret, 1), -1);
    EXPECT_TRUE(Screen().Find("NoSlot").IsActive()) << "that slot is locked";
    Pull(Tile(gun), "SlotDrone0");
    EXPECT_EQ(inFirstSlot(), -1);
    Pull(Tile(gun), "SlotTurret0");
    EXPECT_EQ(inFirstSlot(), gun->progressElemID);
    Pull(Tile(other), "SlotTurret0");
    EXPECT_EQ(inFirstSlot(), other->progressElemID);
    Pull("SlotTurret0", "Caption");
    EXPECT_EQ(inFirstSlot(), -1) << "back into the inventory";
    EXPECT_FALSE(Scenes::FindObject("Pulled"));
}

TEST_F(EquipmentScreen, ADraggedGadgetHighlightsOnlyTheSlotOfItsTwin) {
    constexpr int Gator = 1;
    const auto car = Progress::cars().ReturnCar(Gator);
    car->Buyed = true;
    for (const auto& slot : car->GetSlotsBy(Kind::Gadget)) slot->isUnlocked = true;
    Progress::game().CurrentCarId = Gator;
    PutOn(Gator, Add(Kind::Gadget, 1));
    const Item better = Add(Kind::Gadget, 1, 2);
    Open();
    Screen().Find<CarsSlots>("CarsSlots").ShowWhereItFits(better);
    EXPECT_EQ(StateOf("SlotGadget0"), Slot::WaitForSwap);
    EXPECT_EQ(StateOf("SlotGadget1"), Slot::Unlocked);
}

TEST_F(EquipmentScreen, ThreeItemsCanBeDraggedIntoAMerge) {
    SetResources(1000);
    const Item guns[] = {Add(Kind::Turret, 1), Add(Kind::Turret, 1), Add(Kind::Turret, 1)};
    Open();
    Press("BtnMerge");
    for (const Item& gun : guns) Pull(Tile(gun), "Second"); // wherever an item is dropped, it goes to the next free slot
    Press("MergeNow");
    EXPECT_EQ(Progress::equipments().GetElemsBy(Kind::Turret).size(), 1u);
}

TEST_F(EquipmentScreen, AnItemGoesToTheSlotThatThePlayerChooses) {
    const Item guns[] = {Add(Kind::Turret, 1), Add(Kind::Turret, 1), Add(Kind::Turret, 1)};
    const Item drone = Add(Kind::Drone, 1);
    PutOn(Beetle, drone);
    Open();
    EXPECT_EQ(Game::States(), (std::vector{Game::GameState::Garage, Game::GameState::CarsSlots}));
    EXPECT_EQ(StateOf("SlotTurret0"), Slot::UnlockedActive) << "a turret could be equipped there";
    EXPECT_EQ(StateOf("SlotDrone0"), Slot::Unlocked) << "the drone is on another car";

    for (int slot : {0, 1}) {
        Press(guns[slot]);
        Press("Equip");
        EXPECT_EQ(Holds(Tankominator, Kind::Turret, slot), guns[slot]->progressElemID);
        EXPECT_TRUE(Screen().Find(Tile(guns[slot])).Find("Tick")->IsActive());
    }
    Press(guns[2]);
    StringTable::Load("de-DE");
    EXPECT_EQ(Text("EquipText"), "<icon=exchange> TAUSCHEN") << "in the newly chosen language";
    StringTable::Load("en-US");
    Press("Equip");
    Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic); // unrelated updates don't end the swap
    EXPECT_EQ(StateOf("SlotTurret0"), Slot::WaitForSwap);
    Press("SlotTurret1");
    EXPECT_EQ(Holds(Tankominator, Kind::Turret, 1), guns[2]->progressElemID);
    EXPECT_EQ(StateOf("SlotTurret0"), Slot::Equipped) << "the swap is over";
    Press("TakeOff");
    EXPECT_EQ(StateOf("SlotTurret1"), Slot::UnlockedActive);

    Press("SlotDrone0");
    Press(drone);
    Press("Equip");
    EXPECT_EQ(Holds(Tankominator, Kind::Drone, 0), drone->progressElemID);
    EXPECT_EQ(Holds(Beetle, Kind::Drone, 0), -1) << "an item is in only one slot";
    EXPECT_EQ(Screen().Find("CircleFlyingDrones").Find("PlaceHolder")->GetTransform().ChildCount(), 1);
}

TEST_F(EquipmentScreen, ALockedSlotDoesntCountAsFree) {
    Progress::cars().ReturnCar(Tankominator)->GetSlotBy(Kind::Turret, 1)->isUnlocked = false;
    const Item gun = Add(Kind::Turret, 1), next = Add(Kind::Turret, 2);
    PutOn(Tankominator, gun);
    Open();
    Press(next);
    EXPECT_EQ(Text("EquipText"), "<icon=exchange> SWAP");
    Press("Equip");
    EXPECT_EQ(Holds(Tankominator, Kind::Turret, 0), next->progressElemID);
}

TEST_F(EquipmentScreen, AnyOtherActionCancelsASwap) {
    const Item guns[] = {Add(Kind::Turret, 1), Add(Kind::Turret, 2), Add(Kind::Turret, 3)};
    PutOn(Tankominator, guns[0]);
    PutOn(Tankominator, guns[1]);
    Open();
    for (const char* elsewhere : {"BtnRams", "Item0", "BtnMerge", "BtnCars"}) {
        SCOPED_TRACE(elsewhere);
        Press(guns[2]);
        Press("Equip");
        EXPECT_EQ(StateOf("SlotTurret0"), Slot::WaitForSwap);
        // "Item0" stands for the selected item: pressing it again closes its panel.
        Press(elsewhere == std::string("Item0") ? "Item" + std::to_string(guns[2]->progressElemID) : elsewhere);
        if (elsewhere == std::string("BtnMerge")) Press("BtnInventory");
        if (elsewhere == std::string("BtnCars")) Press("BtnEquipment");
        EXPECT_EQ(StateOf("SlotTurret0"), Slot::Equipped);
        Press("SlotTurret0");
        EXPECT_EQ(Holds(Tankominator, Kind::Turret, 0), guns[0]->progressElemID);
    }
}

TEST_F(EquipmentScreen, LockedSlotsShowWhatUnlocksThem) {
    Progress::game().CurrentCarId = Beetle;
    const Item gun = Add(Kind::Turret, 1), drone = Add(Kind::Drone, 1);
    Open();
    EXPECT_EQ(Screen().Find("SlotDrone0").Find("Level")->Get<::Text>()->GetText(), "2");
    Press(gun);
    EXPECT_EQ(Screen().Find<Box>("Equip").style, "cannot");
    Press("Equip");
    EXPECT_TRUE(Scenes::FindObject("NoSlot"));
    EXPECT_EQ(Holds(Beetle, Kind::Turret, 0), -1);
    Screen().Run(2);
    EXPECT_FALSE(Scenes::FindObject("NoSlot"));

    Press("BtnCars");
    Progress::cars().GetCurrentCar()->Upgrade();
    Press("BtnEquipment");
    EXPECT_EQ(StateOf("SlotDrone0"), Slot::Unlocked) << "the unlocking is animated";
    Screen().Run(1);
    EXPECT_EQ(StateOf("SlotDrone0"), Slot::UnlockedActive);
    Press("BtnCars");
    Press("BtnEquipment");
    EXPECT_EQ(StateOf("SlotDrone0"), Slot::UnlockedActive) << "only once";
}

TEST_F(EquipmentScreen, OpensWithAKindThatThePlayerOwns) {
    Open();
    const auto& inventory = Screen().Find<UIEquipmentsInventory>("EquipmentsInventory");
    EXPECT_EQ(inventory.CurrentSelectedFilterType(), UIEquipmentsInventory::FilterType::Bomb) << "the player owns no turret, ram or gadget";
    EXPECT_FALSE(inventory.Elements().empty());
}

TEST_F(EquipmentScreen, TheBestItemsComeFirstAndSeenOnesAreNoLongerNew) {
    const Item items[] = {Add(Kind::Drone, 3), Add(Kind::Drone, 1, 2), Add(Kind::Drone, 1), Add(Kind::Drone, 5, 2)};
    for (const Item& item : items) item->isNew = true;
    const Item bomb = Add(Kind::Bomb, 2);
    bomb->isNew = true;
    Add(Kind::Turret, 1); // the screen opens with turrets
    Open();
    Press("BtnDrones");
    auto& inventory = Screen().Find<UIEquipmentsInventory>("EquipmentsInventory");
    std::vector<Item> shown;
    for (const auto* tile : inventory.Elements()) {
        shown.push_back(tile->EquipmentData());
        EXPECT_TRUE(tile->Get<Animator>()->GetBool("is_NEW")) << "the player sees what is new";
    }
    EXPECT_EQ(shown, (std::vector{items[1], items[3], items[2], items[0]}));
    EXPECT_FALSE(items[0]->isNew);
    EXPECT_TRUE(bomb->isNew);
    Press("BtnMerge");
    Press("BtnBombs");
    EXPECT_TRUE(bomb->isNew) << "the merge tab doesn't mark items as seen";

    Press("BtnInventory");
    Press("BtnDrones");
    Press("BtnBoxes");
    const Item won = Progress::equipments().Add(Kind::Drone, 2);
    Press("BtnEquipment");
    EXPECT_EQ(inventory.CurrentSelectedFilterType(), UIEquipmentsInventory::FilterType::Turret);
    EXPECT_TRUE(won->isNew) << "not seen yet";
}

TEST_F(EquipmentScreen, EscapeClosesAnItemsPanelBeforeItOffersToLeave) {
    const Item gun = Add(Kind::Turret, 1);
    Open();
    Press(gun);
    const auto& panel = Screen().Find<EquipmentInfoUI>("EquipmentInfoUI");
    ASSERT_TRUE(panel.IsShowed());
    Screen().Key("Escape");
    Screen().Run(0.5f);
    EXPECT_FALSE(panel.IsShowed());
    EXPECT_NE(Game::CurrentState(), Game::GameState::Exit);
    Screen().Key("Escape");
    Screen().Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), Game::GameState::Exit);
}

TEST_F(EquipmentScreen, ThreeItemsMergeIntoABetterOneAndMergingCanContinue) {
    SetResources(100);
    std::vector<Item> guns;
    for (int i = 0; i < 7; ++i) guns.push_back(Add(Kind::Turret, 1));
    const Item other = Add(Kind::Turret, 2), best = Add(Kind::Turret, 1, 5);
    PutOn(Tankominator, guns[1]);
    Open();
    Press("BtnMerge");
    EXPECT_EQ(Game::CurrentState(), Game::GameState::Merge);
    const auto countMerging = [&] {
        const auto& inventory = Screen().Find<UIEquipmentsInventory>("EquipmentsInventory");
        return std::ranges::count_if(inventory.Elements(), [](const auto* tile) { return tile->CurrentState() != UIItemEquipment::State::Passive; });
    };

    Press(best);
    EXPECT_EQ(countMerging(), 0) << "already at the top tier";
    Screen().Key("Escape");
    Screen().Run(0.5f);
    for (const int item : {0, 1, 1, 1, 2, 3}) Press(guns[size_t(item)]); // item 1 is added, removed and added again; item 3 is one too many
    EXPECT_EQ(countMerging(), 3);
    const auto equals = Screen().Find<UIEquipmentsInventory>("EquipmentsInventory").Elements();
    EXPECT_EQ(equals.size(), 7u) << "only identical items are listed";
    EXPECT_EQ(equals.back()->EquipmentData(), guns[1]) << "equipped items come last";
    Press("First");
    EXPECT_EQ(countMerging(), 2);
    Press(guns[0]);

    const int alloy = Progress::game().Alloy, price = EquipmentsManager::GetUpgradeBy(Kind::Turret, 1, 2).priceForMerge.alloy;
    Screen().Press("MergeNow");
    EXPECT_EQ(Progress::game().Alloy, alloy - price);
    const Item made = Progress::equipments().GetAllElems().back();
    EXPECT_EQ(made->tier, 2);
    EXPECT_TRUE(made->isNew);
    EXPECT_FALSE(Progress::equipments().IsExist(guns[1]->progressElemID));
    EXPECT_EQ(Holds(Tankominator, Kind::Turret, 0), -1) << "merged items are removed from the car";
    Screen().Run(1);
    Press(guns[4]);
    EXPECT_EQ(countMerging(), 0) << "the result has to be taken first";
    Screen().Key("Return"); // takes it, rather than pressing the button that leads to the levels
    Screen().Run(0.5f);
    Press(guns[4]);
    EXPECT_EQ(countMerging(), 1);
    Press("CantMerge");
    Press("BtnInventory");
    EXPECT_EQ(countMerging(), 0);
    EXPECT_EQ(Screen().Find<UIEquipmentsInventory>("EquipmentsInventory").Elements().front()->EquipmentData(), best) << "the best first again";
    EXPECT_EQ(Progress::equipments().GetElemsBy(Kind::Turret).size(), 7u);
}

TEST_F(EquipmentScreen, AnItemThatIsTakenOutOfAMergeStaysInView) {
    Item last;
    for (int i = 0; i < 40; ++i) last = Add(Kind::Turret, 1 + i / 5);
    Open();
    Press("BtnMerge");
    auto& inventory = Screen().Find<UIEquipmentsInventory>("EquipmentsInventory");
    inventory.ScrollTo(*inventory.GetUIItemEquipment(last->progressElemID));
    Screen().Frames(2);
    for (int tap = 0; tap < 4; ++tap) Press(last);
    EXPECT_EQ(inventory.Elements().size(), 40u);
}

TEST_F(EquipmentScreen, CanReopenWhileItsTabsAreChanging) {
    Open();
    Screen().Press("BtnMerge", 0.1f);
    RewardUnboxing()->onHideUnboxing()(); // makes the garage reopen its current section
    Screen().Run(1);
    EXPECT_EQ(Screen().Find<EquipmentsFunctionalCategories>("EquipmentsFunctionalCategories").Current(), EquipmentsTab::Inventory);
}

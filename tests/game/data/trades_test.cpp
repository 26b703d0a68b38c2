#include "game/contracts/service_hooks.h"
#include "game/data/box_transactions.h"
#include "game/data/car_info_model.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/config/tiers.h"
#include "game/data/equipment_slot.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/game_section.h"
#include "tests/game/data/saved_game.h"

namespace {
using Kind = EquipmentType;
using Box = Reward::BoxType;
using Result = Transaction::Result;
using Slot = Progress::SlotBoxUnlocking;

/// A player who owns two cars with all slots unlocked.
class Trades : public SavedGame {
protected:
    void SetUp() override {
        SavedGame::SetUp();
        Start();
        for (const int id : {0, 7}) {
            const auto car = Progress::cars().ReturnCar(id);
            car->Buyed = true;
            while (!CarInfoModel(id).IsMaxUpgraded()) car->Upgrade();
        }
    }
    static int Add(Kind kind, int id, int tier = 1) { return Progress::equipments().Add(kind, id, tier)->progressElemID; }
    /// Returns how many slots of all cars hold this item.
    static int PlacesOf(int itemId) {
        int places = 0;
        for (const auto& car : Progress::cars().List)
            for (const auto& [kind, slot] : car->GetAllSlots()) places += slot->progressElemID == itemId;
        return places;
    }
};

TEST_F(Trades, ThreeEqualItemsBecomeOneOfTheNextTier) {
    const int top = TiersConfig::Instance().MaxTier();
    int legendary = -1;
    for (const auto& gun : Gadgets_GunsConfig::Instance().Guns)
        if (gun.rarity == AbstractEquipment::Rarity::Legendary) legendary = gun.ID;
    ASSERT_GE(legendary, 0);
    struct Case {
        const char* what;
        std::array<EquipmentData, 3> items;
        int resources;
        bool twice, isMerged;
    };
    const EquipmentData gun{Kind::Turret, 1, 2}, best{Kind::Turret, 1, top}, rare{Kind::Turret, legendary, 1};
    for (const auto& [what, items, resources, twice, isMerged] :
         std::vector<Case>{{"equal", {gun, gun, gun}, 1000, false, true},
                           {"not enough resources", {gun, gun, gun}, 0, false, false},
                           {"the same item twice", {gun, gun, gun}, 1000, true, false},
                           {"another tier", {gun, gun, {Kind::Turret, 1, 1}}, 1000, false, false},
                           {"another gun", {gun, gun, {Kind::Turret, 2, 2}}, 1000, false, false},
                           {"another kind", {gun, gun, {Kind::Drone, 1, 2}}, 1000, false, false},
                           {"top tier", {best, best, best}, 1000, false, false},
                           {"legendary", {rare, rare, rare}, 1000, false, false}}) {
        SCOPED_TRACE(what);
        std::array<int, 3> ids;
        for (size_t i = 0; i < 3; ++i) ids[i] = Add(items[i].type, items[i].id, items[i].tier);
        if (twice) ids[2] = ids[0];
        if (isMerged) ASSERT_TRUE(GarageTransactions::Equip(7, 0, ids[1]));
        SetResources(resources);
        const std::string before = All();
        const size_t count = Progress::equipments().GetAllElems().size();

        const auto merged = GarageTransactions::Merge(ids);
        EXPECT_EQ(merged != nullptr, isMerged);
        if (!isMerged) {
            EXPECT_EQ(All(), before);
            continue;
        }
        EXPECT_EQ((EquipmentData{merged->type, merged->configElemID, merged->tier}), (EquipmentData{Kind::Turret, 1, 3}));
        EXPECT_EQ(Progress::equipments().GetAllElems().size(), count - 2);
        EXPECT_EQ(PlacesOf(ids[1]) + PlacesOf(merged->progressElemID), 0);
        const auto& price = EquipmentsManager::GetUpgradeBy(Kind::Turret, 1, 3).priceForMerge;
        for (const auto type : Prices::ResourcesTypes) EXPECT_EQ(Progress::game().GetResourceByType(type), resources - price.GetResourceByType(type));
        EXPECT_FALSE(GarageTransactions::Merge(ids)) << "a second press has no effect";
    }
}

TEST_F(Trades, AnUpgradeIsPaidOnceAndOnlyForTheStepShown) {
    const auto car = Progress::cars().ReturnCar(2);
    const CarInfoModel model(2);
    const Prices price = model.NeedResourcesToUpgrade();
    const auto pay = [&](int resources, int cards, int step) {
        SetResources(resources);
        car->UpgradeCards_Count = cards;
        return GarageTransactions::Upgrade(2, step);
    };
    EXPECT_EQ(pay(0, 0, 0), Result::CantPay);
    EXPECT_EQ(pay(1000, 0, 0), Result::Done);
    EXPECT_EQ(Progress::game().Alloy, 1000 - price.Alloy);
    EXPECT_EQ(pay(1000, 1, 0), Result::Refused) << "a double tap";
    EXPECT_EQ(Progress::game().Alloy, 1000);
    EXPECT_EQ(pay(1000, 1, 1), Result::Done) << "cards are spent first";
    EXPECT_EQ(Progress::game().Alloy, 1000);
    EXPECT_EQ(car->UpgradeCards_Count, 0);
    EXPECT_EQ(model.NeedCardsToUpgrade(), 2);
    EXPECT_EQ(car->ActiveLevel_Upgrade, 2);
    while (!model.IsMaxUpgraded()) car->Upgrade();
    EXPECT_EQ(pay(100000, 1000, model.MaxIndexLevelUpgrade()), Result::Refused);
    EXPECT_FALSE(model.IsCanUpgrade());
}

TEST_F(Trades, AHandlerThatThrowsDoesntInterruptATransaction) {
    Tracked owner;
    int upgrades = 0;
    ServiceHooks::Get().onStatistics.Add(owner, [&](auto&&...) { throw std::runtime_error("no statistics today"); });
    Progress::identifiedGiftBoxesManager().onAddedBox.Add(owner, [&](int) { throw std::runtime_error("no screen"); });
    const auto car = Progress::cars().ReturnCar(2);
    car->onUpgraded.Add(owner, [&](int) { ++upgrades; });
    const int items = int(Progress::equipments().GetAllElems().size()), boxes = int(Progress::identifiedGiftBoxesManager().giftBoxes.size());
    SetResources(100000);
    for (int step = 0; !CarInfoModel(2).IsMaxUpgraded(); ++step) ASSERT_EQ(GarageTransactions::Upgrade(2, step), Result::Done);
    EXPECT_EQ(upgrades, car->ActiveLevel_Upgrade);
    EXPECT_EQ(int(Progress::identifiedGiftBoxesManager().giftBoxes.size()) - boxes, 2);
    Rewards::Give({.type = Reward::Type::Equipment, .count = 3, .id = 1, .equipment = Kind::Drone});
    EXPECT_EQ(int(Progress::equipments().GetAllElems().size()), items + 3);
}

TEST_F(Trades, AnItemIsInOnlyOneSlot) {
    using Place = GarageTransactions::Placement::Kind;
    const auto car = Progress::cars().ReturnCar(7);
    const auto place = [&](int itemId) { return GarageTransactions::FindPlacement(*car, *Progress::equipments().GetElemBy(itemId)); };
    const int places = int(car->gadgetsSlots.size());
    ASSERT_GE(places, 2);
    std::vector<int> gadgets;
    for (int i = 0; i < places; ++i) {
        gadgets.push_back(Add(Kind::Gadget, i + 1));
        EXPECT_EQ(place(gadgets.back()).kind, Place::Free);
        EXPECT_TRUE(GarageTransactions::Equip(7, place(gadgets.back()).slotId, gadgets.back()));
    }
    const int twin = Add(Kind::Gadget, 2), other = Add(Kind::Gadget, places + 1);
    EXPECT_EQ(place(twin).slotId, 1) << "a car never carries two of one kind";
    EXPECT_FALSE(GarageTransactions::Equip(7, 0, twin));
    EXPECT_EQ(place(other).kind, Place::Choose);
    EXPECT_TRUE(GarageTransactions::Equip(7, 0, other));
    EXPECT_EQ(PlacesOf(gadgets[0]), 0);

    const int second = car->gadgetsSlots[1]->progressElemID;
    EXPECT_TRUE(GarageTransactions::Equip(7, 1, other));
    EXPECT_EQ(car->gadgetsSlots[0]->progressElemID, second) << "the two items swap slots";
    EXPECT_TRUE(GarageTransactions::Equip(7, 0, other));

    const int open = place(other).slotId;
    EXPECT_TRUE(GarageTransactions::Equip(0, 0, other)) << "taken over from the other car";
    EXPECT_EQ(PlacesOf(other), 1);
    EXPECT_FALSE(car->gadgetsSlots[0]->IsBusy()) << open;

    const int bomb = Add(Kind::Bomb, 2);
    EXPECT_TRUE(GarageTransactions::Equip(7, 0, bomb));
    EXPECT_EQ(place(Add(Kind::Bomb, 3)).kind, Place::Swap);
    car->bombsSlots[0]->isUnlocked = false;
    EXPECT_EQ(place(bomb).kind, Place::None);
    for (const auto& [carId, slotId, itemId] : {std::array{7, 0, bomb}, {0, 5, bomb}, {0, 0, 9999}}) {
        const std::string before = All();
        EXPECT_FALSE(GarageTransactions::Equip(carId, slotId, itemId));
        EXPECT_EQ(All(), before);
    }
}

TEST_F(Trades, ACarWithoutABombGetsTheOneOfTheLastCar) {
    const auto bombOf = [](int carId) { return Progress::cars().ReturnCar(carId)->bombsSlots.at(0)->progressElemID; };
    const int first = bombOf(0), second = Add(Kind::Bomb, 2);
    for (const int car : {7, 7, 0}) {
        GarageTransactions::SelectCar(car);
        EXPECT_EQ(bombOf(car), first) << car;
        EXPECT_EQ(PlacesOf(first), 1);
    }
    ASSERT_TRUE(GarageTransactions::Equip(7, 0, second));
    GarageTransactions::SelectCar(7);
    EXPECT_EQ(bombOf(7), second) << "a car keeps its own";
    EXPECT_EQ(bombOf(0), first);
}

/// Puts a new box into the first slot and returns its id.
int InsertBox(Box type) {
    Progress::identifiedGiftBoxesManager().Add(type);
    const int id = Progress::identifiedGiftBoxesManager().maxId;
    EXPECT_TRUE(Progress::slotsBoxUnlockingManager().FindById(0)->InsertBox(id));
    return id;
}

TEST_F(Trades, ABoxFitsOnlyIntoAnUnlockedEmptySlot) {
    auto& slots = Progress::slotsBoxUnlockingManager();
    const int first = InsertBox(Box::Silver);
    Progress::identifiedGiftBoxesManager().Add(Box::Golden);
    const int second = first + 1;
    slots.FindById(1)->isUnlocked = true;
    const std::string before = All();
    EXPECT_FALSE(slots.FindById(1)->InsertBox(first)) << "the box is in another slot";
    EXPECT_FALSE(slots.FindById(0)->InsertBox(second)) << "the slot is occupied";
    EXPECT_FALSE(slots.FindById(2)->InsertBox(second)) << "the slot is locked";
    EXPECT_EQ(All(), before);
    EXPECT_TRUE(slots.FindById(1)->InsertBox(second));
}

TEST_F(Trades, EachWayToUnlockABoxWorksOnlyOnce) {
    auto& game = Progress::game();
    const auto slot = Progress::slotsBoxUnlockingManager().FindById(0);
    game.LevelTimePickLockingGiftBox = 1000; // otherwise the first boxes would open faster
    const auto isReady = [&] { return slot->CurrentState() == Slot::State::UnlockedBox; };
    const auto empty = [&] { EXPECT_FALSE(BoxTransactions::OpenBox(0).empty()); };

    InsertBox(Box::Silver); // opened by waiting
    EXPECT_TRUE(BoxTransactions::OpenBox(0).empty()) << "too early";
    AdvanceHours(1);
    slot->CheckUnlocking(false);
    EXPECT_TRUE(isReady());
    EXPECT_EQ(BoxTransactions::UnlockByKey(0), Result::Refused);
    empty();
    EXPECT_TRUE(BoxTransactions::OpenBox(0).empty()) << "a second press has no effect";

    InsertBox(Box::Silver); // opened with a key
    game.SilverKeys = 0;
    game.GoldenKeys = 5;
    EXPECT_EQ(BoxTransactions::UnlockByKey(0), Result::CantPay);
    game.SilverKeys = 2;
    EXPECT_EQ(BoxTransactions::UnlockByKey(0), Result::Done);
    EXPECT_EQ(BoxTransactions::UnlockByKey(0), Result::Refused);
    EXPECT_EQ(game.SilverKeys, 1);
    EXPECT_TRUE(slot->isBoxUnlockedWithAKey);
    empty();

    const int boxId = InsertBox(Box::Silver); // opened with ads
    EXPECT_EQ(BoxTransactions::SpeedUpByVideo(0, boxId), Result::Done);
    EXPECT_FALSE(isReady());
    EXPECT_EQ(BoxTransactions::SpeedUpByVideo(0, boxId), Result::Done);
    EXPECT_TRUE(isReady());
    empty();
    InsertBox(Box::Silver);
    EXPECT_EQ(BoxTransactions::SpeedUpByVideo(0, boxId), Result::Refused) << "the ad ended after its box was gone";
    EXPECT_EQ(slot->substractSecondToUnlocked, 0);

    EXPECT_EQ(BoxTransactions::UnlockByVIP(0), Result::CantPay);
    game.VIP_Active = true;
    EXPECT_EQ(BoxTransactions::UnlockByVIP(0), Result::Done);
    EXPECT_EQ(BoxTransactions::UnlockByVIP(0), Result::Refused);
}

TEST_F(Trades, BoxSlotsArePaidOnce) {
    auto& game = Progress::game();
    game.Currency = 399;
    EXPECT_EQ(BoxTransactions::BuySlot(2), Result::CantPay);
    game.Currency = 1000;
    EXPECT_EQ(BoxTransactions::BuySlot(2), Result::Done);
    EXPECT_EQ(BoxTransactions::BuySlot(2), Result::Refused);
    EXPECT_EQ(game.Currency, 600);
    EXPECT_EQ(BoxTransactions::BuySlot(1), Result::Refused) << "only stars unlock this slot";
    EXPECT_EQ(game.Currency, 600);
    for (int level = 1; level <= 3; ++level) {
        EXPECT_FALSE(Progress::slotsBoxUnlockingManager().Offered().at(1)->isUnlocked);
        Win(1, level, 3);
    }
    EXPECT_TRUE(Progress::slotsBoxUnlockingManager().Offered().at(1)->isUnlocked);
}

/// Returns every amount in the saved game that a reward can increase.
std::map<std::string, int> Balances() {
    auto& game = Progress::game();
    std::map<std::string, int> balances = {{"rubies", game.Currency},
                                           {"alloy", game.Alloy},
                                           {"chems", game.Chems},
                                           {"electronics", game.Electronics},
                                           {"energycells", game.Energycell},
                                           {"golden keys", game.GoldenKeys},
                                           {"silver keys", game.SilverKeys},
                                           {"revives", game.ReviveCount}};
    for (const auto& car : Progress::cars().List) {
        balances[Format("cards {}", car->ID)] = car->UpgradeCards_Count;
        balances[Format("car {}", car->ID)] = car->Buyed;
    }
    for (const auto& item : Progress::equipments().GetAllElems())
        ++balances[Format("{} {} {}", EnumName(item->type), item->configElemID, item->tier)];
    for (const auto& box : Progress::identifiedGiftBoxesManager().giftBoxes) ++balances["box " + EnumName(box->type)];
    return balances;
}
std::string NameOf(const Reward& reward) {
    static const std::map<Reward::Type, std::string> names = {{Reward::Type::Ruby, "rubies"},
                                                              {Reward::Type::Alloy, "alloy"},
                                                              {Reward::Type::Chems, "chems"},
                                                              {Reward::Type::Electronics, "electronics"},
                                                              {Reward::Type::Energycell, "energycells"},
                                                              {Reward::Type::GoldenKeys, "golden keys"},
                                                              {Reward::Type::SilverKeys, "silver keys"},
                                                              {Reward::Type::Revive, "revives"}};
    if (reward.box != Box::none) return "box " + EnumName(reward.box);
    if (reward.type == Reward::Type::Card_UPG_Car) return Format("cards {}", reward.id);
    if (reward.type == Reward::Type::Car) return Format("car {}", reward.id);
    if (reward.type == Reward::Type::Equipment) return Format("{} {} {}", EnumName(reward.equipment), reward.id, reward.tier);
    return names.at(reward.type);
}

TEST_F(Trades, EveryRewardOfTheDailyBonusAndTheCinemaIsPaidAsListed) {
    std::vector<Reward> rewards = {{.type = Reward::Type::Revive, .count = 2}};
    for (const auto& day : DailyBonusConfig::Instance().DailyBonusesList)
        for (const auto& row : day.ListProgressiveDailyBonuses) rewards.push_back(Rewards::From(row));
    for (const auto& panel : CinemaConfig::Instance().Panels)
        for (const auto& row : panel.Rewards) rewards.push_back(Rewards::From(row.Type, row.RewardCount, row.RewardID));
    for (const Reward& reward : rewards) {
        if (reward.type == Reward::Type::Car) Progress::cars().ReturnCar(reward.id)->Buyed = false;
        auto expected = Balances();
        expected[NameOf(reward)] += reward.count;
        Rewards::Give(reward);
        EXPECT_EQ(Balances(), expected) << NameOf(reward);
    }
}

TEST_F(Trades, CardsOfTheDailyBonusAreForACarThatCanBeUpgraded) {
    const auto cardsFor = [](int car) { return Rewards::From(DailyBonusConfig::DailyBonusByDay::Type::TicketUpgrade_Car, 1, car).id; };
    EXPECT_EQ(cardsFor(0), 0) << "the player owns no other car";
    for (const int id : {3, 5}) Progress::cars().ReturnCar(id)->Buyed = true;
    EXPECT_EQ(cardsFor(0), 3);
    EXPECT_EQ(cardsFor(5), 5);
    Progress::game().CurrentCarId = 5;
    EXPECT_EQ(cardsFor(0), 5);
}

TEST_F(Trades, BoxesHoldNoCardsThatThePlayerCantUse) {
    const auto open = [] {
        std::map<Reward::Type, int> found;
        for (const Reward& reward : BoxTransactions::OpenBox(Box::Golden)) ++found[reward.type];
        return found;
    };
    const int count = GiftBoxesConfig::Instance().GetGiftBoxByType(Box::Golden)->MinCountReward;
    for (int round = 0; round < 20; ++round) {
        auto found = open();
        EXPECT_EQ(found[Reward::Type::Card_UPG_Car], 0);
        found.erase(Reward::Type::Car);
        found.erase(Reward::Type::Equipment);
        int things = 0;
        for (const auto& [type, times] : found) things += times;
        EXPECT_EQ(things, count) << "cards are replaced by something else";
    }
    Progress::cars().ReturnCar(3)->Buyed = true;
    EXPECT_EQ(open()[Reward::Type::Card_UPG_Car], 1);
}

TEST_F(Trades, ContentsOfABoxAreOwnedBeforeTheyAreShown) {
    for (const auto& row : GiftBoxesConfig::Instance().GiftBoxes)
        for (int round = 0; round < 40; ++round) {
            const int boxId = InsertBox(row.GiftBoxType);
            Progress::slotsBoxUnlockingManager().FindById(0)->UnlockBox(false);
            auto expected = Balances();
            const int opened = Progress::game().CountUnboxedGiftBoxes, golden = Progress::game().countOpened_GoldenBoxes;
            int pieces = 0, found = 0; // `found`: unopened boxes left when `onBoxOpened` is raised
            Tracked owner;
            ServiceHooks::Get().onBoxOpened.Add(owner, [&] { found = int(Progress::GetNotUnlockingBoxes().size()); });

            for (const Reward& reward : BoxTransactions::OpenBox(0)) {
                expected[NameOf(reward)] += reward.count;
                ++pieces;
            }
            if (--expected["box " + EnumName(row.GiftBoxType)] == 0) expected.erase("box " + EnumName(row.GiftBoxType));
            EXPECT_EQ(Balances(), expected);
            EXPECT_GT(pieces, 0);
            EXPECT_EQ(found, int(Progress::identifiedGiftBoxesManager().giftBoxes.size()));
            EXPECT_FALSE(Progress::identifiedGiftBoxesManager().FindById(boxId));
            EXPECT_EQ(Progress::slotsBoxUnlockingManager().FindById(0)->CurrentState(), Slot::State::WaitForBox);
            EXPECT_EQ(Progress::game().CountUnboxedGiftBoxes, opened + 1);
            EXPECT_EQ(Progress::game().countOpened_GoldenBoxes, golden + (row.GiftBoxType == Box::Golden));
        }
}
}

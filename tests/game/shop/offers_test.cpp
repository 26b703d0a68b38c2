#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/scene/frame.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/services/servers_configs.h"
#include "game/shop/offer_handlers.h"
#include "tests/game/data/saved_game.h"

#include <set>

namespace {
using Sku = Purchaser_v2::Type;

/// A player with 30 stars, at noon.
class ShopRules : public SavedGame {
protected:
    void SetUp() override {
        SavedGame::SetUp();
        Progress::Game::ModifyProgressByConfigs();
        for (int level = 1; level <= 5; ++level) Progress::levels().GetLevel(1, level)->StarsCurrent = 3;
        for (int level = 1; level <= 5; ++level) Progress::levels().GetLevel(2, level)->StarsCurrent = 3;
    }
    void TearDown() override {
        RepeatOffersHandler::Stop();
        SpecOfferEventUpgradeCarHandler::Stop();
        SavedGame::TearDown();
    }
    static void AdvanceMinutes(double minutes) {
        *GameClock::Value() += TimeSpan::FromMinutes(minutes);
        for (int i = 0; i < 30; ++i) Frame::Advance(1.0f / 60);
    }
    /// Returns everything that purchases change, as a single text.
    static std::string Possessions() {
        const Progress::Game& game = Progress::game();
        std::string cars, items;
        for (const auto& car : Progress::cars().List)
            if (car->Buyed || car->UpgradeCards_Count > 0) cars += Format(" {}{}{}", car->ID, car->Buyed ? "!" : "+", car->UpgradeCards_Count);
        for (const auto& item : Progress::equipments().GetAllElems()) items += Format(" {}{}", EnumName(item->type), item->configElemID);
        return Format("{} {} {} {} {} keys {} {} cars{} items{} tickets {}", game.Currency, game.Alloy, game.Chems, game.Electronics, game.Energycell,
                      game.GoldenKeys, game.SilverKeys, cars, items, Progress::arena().tickets.count);
    }
};
}

TEST_F(ShopRules, EachPurchaseGivesItsGoods) {
    for (const Sku type : Goods::ForSale()) {
        const std::string before = Possessions();
        const bool isMore = Purchaser_v2::IsNeedOffer(type) && type != Sku::VIP && !EnumName(type).starts_with("road_repair");
        Purchaser_v2::EnrollmentItemToProgress(type);
        if (isMore) EXPECT_NE(Possessions(), before) << EnumName(type);
        EXPECT_EQ(Progress::premShop().buyedSkus.back(), type);
    }
    EXPECT_TRUE(Progress::game().VIP_Active);
    for (const auto& block : Progress::levels().LockedBlocks) EXPECT_TRUE(block->IsUnlocked);
}

TEST_F(ShopRules, ADiscountedPackGivesTheSameGoods) {
    auto& config = PremiumShopConfig::Instance();
    auto* gadgets = config.GetSpecialOffer_TypeSKU(Sku::gadgets_pack);
    gadgets->typeSkuDiscount = Sku::gadgets_pack_discount;
    Progress::equipments().Add(EquipmentType::Bomb, 7, 3);
    const size_t items = Progress::equipments().GetAllElems().size();
    EXPECT_EQ(Goods::RewardsOf(Sku::gadgets_pack_discount).size(), 3u);
    Purchaser_v2::EnrollmentItemToProgress(Sku::gadgets_pack_discount);
    EXPECT_EQ(Progress::equipments().GetAllElems().size(), items + 3) << "items that the player owns aren't given again";
    EXPECT_TRUE(Progress::premShop().IsBuyedBySku(Sku::gadgets_pack));

    const auto hours = Progress::premShop().GetSpecOfferCached(Sku::VIP)->hourToHide;
    Purchaser_v2::EnrollmentItemToProgress(Sku::VIP);
    const DateTime bought = Progress::game().VIP_BuyTime;
    EXPECT_EQ(bought, GameClock::Now());
    AdvanceMinutes(60);
    Purchaser_v2::EnrollmentItemToProgress(Sku::VIP);
    EXPECT_EQ(Progress::game().VIP_BuyTime, bought.AddHours(hours)) << "the status is extended, not restarted";

    std::vector<std::string> reported;
    const Subscription owned = ServiceHooks::Get().onCarOwned.AddForever([&](const std::string& name) { reported.push_back(name); });
    EXPECT_TRUE(Purchaser_v2::IsNeedOffer(Sku::Starter_Pack));
    Purchaser_v2::EnrollmentItemToProgress(Sku::Car_Max);
    Purchaser_v2::EnrollmentItemToProgress(Sku::Car_Max);
    Purchaser_v2::EnrollmentItemToProgress(Sku::megalodon_carpack);
    EXPECT_EQ(reported, (std::vector<std::string>{"max", "megalodon"})) << "a car from a pack counts like any other";
    EXPECT_FALSE(Purchaser_v2::IsNeedOffer(Sku::Starter_Pack)) << "the player owns its car";
    EXPECT_TRUE(Purchaser_v2::IsNeedOffer(Sku::road_repair_1_9));
    Subscription(owned).End();

    EXPECT_EQ(Purchaser_v2::GetTypeSKU_byCarID(6), Sku::none);
    EXPECT_EQ(Purchaser_v2::GetCarIdByTypeSKU(Sku::megalodon_carpack), -1);
    EXPECT_EQ(Goods::CarOf(Sku::megalodon_carpack), int(Cars::MEGALODON));
    EXPECT_EQ(Goods::CarOf(Sku::Rubies1), -1);
    for (const Sku type : {Sku::gadgets_pack_discount, Sku::Car_Max, Sku::Starter_Pack, Sku::road_repair_2_6})
        EXPECT_TRUE(Purchaser_v2::IsSoldOnce(type));
    for (const Sku type : {Sku::Rubies1, Sku::VIP, Sku::Drone_Swarm, Sku::bus_pack, Sku::none}) EXPECT_FALSE(Purchaser_v2::IsSoldOnce(type));
}

TEST_F(ShopRules, ACarFromTheShopIncludesTheCardsOfItsPack) {
    const auto cards = [](Cars car) { return Progress::cars().ReturnCar(int(car))->UpgradeCards_Count; };
    Purchaser_v2::EnrollmentItemToProgress(Sku::Car_Harvester);
    Purchaser_v2::EnrollmentItemToProgress(Sku::megalodon_carpack);
    const int fromShelf = cards(Cars::HARVESTER), fromPack = cards(Cars::MEGALODON);
    EXPECT_GT(fromShelf, 0);
    Purchaser_v2::EnrollmentItemToProgress(Sku::harvester_carpack);
    Purchaser_v2::EnrollmentItemToProgress(Sku::Car_Megalodon);
    EXPECT_EQ(cards(Cars::HARVESTER), 2 * fromShelf);
    EXPECT_EQ(cards(Cars::MEGALODON), 2 * fromPack);
}

TEST_F(ShopRules, OffersForOldStarsComeOnePerDayAndForNewStarsAtOnce) {
    ServerConfigManager::UseLocalSpecOffersEventsConfig();
    std::vector<Sku> came;
    const Subscription adds = Progress::premShop().onAddedSpecOffer.AddForever([&](Sku type) { came.push_back(type); });
    const auto visitMap = [&] {
        PremiumShopGoods::CheckSpecialOffers();
        return std::exchange(came, {});
    };
    const auto buy = [](Sku type) { Purchaser_v2::EnrollmentItemToProgress(type); };
    const auto win = [](int from, int to) {
        for (int level = from; level <= to; ++level) Progress::levels().GetLevel(2, level)->StarsCurrent = 3;
    };
    win(6, 9);
    EXPECT_EQ(visitMap(), std::vector{Sku::Starter_Pack});
    buy(Sku::Starter_Pack);
    EXPECT_TRUE(visitMap().empty());
    AdvanceMinutes(24 * 60);
    EXPECT_EQ(visitMap(), std::vector{Sku::harvester_carpack});
    AdvanceMinutes(24 * 60);
    EXPECT_EQ(visitMap(), std::vector{Sku::megalodon_carpack});
    win(10, 12);
    EXPECT_EQ(visitMap(), std::vector{Sku::hubert_carpack}) << "just unlocked with 51 stars";
    EXPECT_TRUE(visitMap().empty());
    Subscription(adds).End();
}

TEST_F(ShopRules, RepeatedOffersComeInTheirOrder) {
    auto& data = Progress::cachedData().repeatOffersConfig;
    data.items = {{Sku::Mega_Pack, 10}, {Sku::harvester_carpack, 10}, {Sku::keys_pack, 20}};
    auto& shop = Progress::premShop();
    const auto shows = [&](Sku type) { return shop.GetItemVisual_SpecOfferByType(type) != nullptr; };
    shop.TryAddProgressSpecOffer(RepeatOffersConfig::Instance().activeAfterHide);
    RepeatOffersHandler::Run();
    EXPECT_THROW(RepeatOffersHandler::Run(), std::logic_error);
    AdvanceMinutes(1);
    EXPECT_FALSE(shows(Sku::Mega_Pack)) << "the first offer is still active";
    shop.RemoveProgressSpecOfferByType(RepeatOffersConfig::Instance().activeAfterHide);
    AdvanceMinutes(1);
    EXPECT_TRUE(shows(Sku::Mega_Pack));
    shop.RemoveProgressSpecOfferByType(Sku::Mega_Pack);
    Progress::cars().ReturnCar(int(Cars::HARVESTER))->Buyed = true;
    AdvanceMinutes(0);
    AdvanceMinutes(9);
    EXPECT_EQ(Progress::repeatOffers().index, 1);
    EXPECT_FALSE(shows(Sku::keys_pack));

    RepeatOffersHandler::Stop(); // restarts the game
    RepeatOffersHandler::Run();
    AdvanceMinutes(0.5);
    EXPECT_FALSE(shows(Sku::keys_pack));
    AdvanceMinutes(1);
    EXPECT_TRUE(shows(Sku::keys_pack)) << "a pack whose car is owned is left out";
    shop.RemoveProgressSpecOfferByType(Sku::keys_pack);
    AdvanceMinutes(1);
    data.items.resize(1); // as if the server had sent a shorter list
    AdvanceMinutes(30);
    EXPECT_TRUE(shows(Sku::Mega_Pack));
    data.items.clear();
    shop.RemoveProgressSpecOfferByType(Sku::Mega_Pack);
    AdvanceMinutes(1);
    EXPECT_FALSE(RepeatOffersHandler::IsRunned());
}

TEST_F(ShopRules, TheSeriesOfOffersContinuesHoweverEachOneEnds) {
    auto& items = Progress::cachedData().repeatOffersConfig.items;
    items = RepeatOffersConfig::Instance().data.items;
    // The list contains a product that isn't an offer, an offer whose content the player owns, and one that never ends.
    items.insert(items.begin(), {{Sku::Tickets, 10}, {Sku::gadgets_pack, 10}, {Sku::VIP, 10}});
    for (const auto& item : PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(Sku::gadgets_pack)->equipmentsRewards)
        Progress::equipments().Add(item.type, item.id);
    auto& shop = Progress::premShop();
    std::vector<Sku> came;
    const Subscription adds = shop.onAddedSpecOffer.AddForever([&](Sku type) { came.push_back(type); });
    RepeatOffersHandler::Run();
    for (size_t seen = 0, hour = 0; hour < 400; ++hour) {
        AdvanceMinutes(60);
        for (const auto& offer : shop.GetProgressSpecOffers()) // as if the player had opened the map, where it's shown for the last time
            if (offer->dateTimeTurnOff <= GameClock::Now()) offer->isShowedBeforeRemove = true;
        if (came.size() == seen) continue;
        seen = came.size();
        if (seen % 3 == 1) Purchaser_v2::EnrollmentItemToProgress(came.back());
        if (seen % 3 == 2) shop.EndProgressSpecOfferByType(came.back()); // every third offer runs out
    }
    EXPECT_GE(came.size(), items.size()) << "the whole series in a little more than two weeks";
    Subscription(adds).End();
}

TEST_F(ShopRules, TheSeriesOfOffersContinuesWhileTheGameIsClosed) {
    Progress::cachedData().repeatOffersConfig.items = {{Sku::Mega_Pack, 10}, {Sku::keys_pack, 10}, {Sku::harvester_carpack, 10}};
    auto& shop = Progress::premShop();
    const auto playBriefly = [&](double hoursSince, Sku refused = Sku::none) { // plays for a few minutes and returns the newest offer
        *GameClock::Value() += TimeSpan::FromHours(hoursSince);
        RepeatOffersHandler::Run();
        shop.EndProgressSpecOfferByType(refused);
        for (int i = 0; i < 5; ++i) AdvanceMinutes(1);
        RepeatOffersHandler::Stop();
        const auto& offers = shop.GetProgressSpecOffers();
        return offers.empty() ? Sku::none : offers.back()->type;
    };
    EXPECT_EQ(playBriefly(0), Sku::Mega_Pack);
    EXPECT_EQ(playBriefly(12), Sku::Mega_Pack) << "an offer lasts for a day";
    EXPECT_EQ(playBriefly(13), Sku::keys_pack) << "the first offer ended while the game was closed";
    playBriefly(1, Sku::keys_pack);
    EXPECT_EQ(playBriefly(1), Sku::harvester_carpack) << "a rejected offer doesn't delay the next one";
}

TEST_F(ShopRules, GiftsCanBeTakenOnceUntilTheShopRestocks) {
    PremiumShopGoods::TryReloadItems();
    using PremiumShopGoods::IsTaken;
    for (const Sku type : {Sku::Rubies1, Sku::Alloy, Sku::Key_Gold, Sku::Card_Bus, Sku::Bomb_Blackhole, Sku::Extra_Pack, Sku::Car_Max, Sku::VIP})
        Purchaser_v2::EnrollmentItemToProgress(type);
    struct Case {
        Sku type;
        bool isTaken;
    };
    for (const auto& [type, isTaken] : std::initializer_list<Case>{{Sku::Rubies1, true},
                                                                   {Sku::Rubies2, false},
                                                                   {Sku::Key_Gold, true},
                                                                   {Sku::Key_Silver, false},
                                                                   {Sku::Card_Gator, true}, // one taken card makes all unavailable
                                                                   {Sku::Bomb_Blackhole, true},
                                                                   {Sku::Drone_Swarm, false},
                                                                   {Sku::Car_Hubert, false},
                                                                   {Sku::VIP, true}})
        EXPECT_EQ(IsTaken(type), isTaken) << EnumName(type);
    EXPECT_FALSE(PremiumShopGoods::IsVisualized(Sku::Extra_Pack));
    Purchaser_v2::EnrollmentItemToProgress(Sku::road_repair_2_6);

    AdvanceMinutes(PremiumShopConfig::Instance().HoursToResetCommons * 60);
    PremiumShopGoods::TryReloadItems();
    for (const Sku type : {Sku::Rubies1, Sku::Card_Gator, Sku::Extra_Pack}) EXPECT_FALSE(IsTaken(type)) << EnumName(type);
    EXPECT_TRUE(IsTaken(Sku::Bomb_Blackhole)) << "the player owns it";
    EXPECT_TRUE(PremiumShopGoods::IsVisualized(Sku::Extra_Pack));
    EXPECT_TRUE(Progress::premShop().IsBuyedBySku(Sku::road_repair_2_6)) << "can be bought only once";

    auto& shop = Progress::premShop();
    ASSERT_TRUE(shop.TryAddProgressSpecOffer(Sku::gadgets_pack));
    for (const Sku type : {Sku::Drone_Swarm, Sku::Turret_Megablaster, Sku::Ram_Dragonbreathe}) {
        EXPECT_TRUE(PremiumShopGoods::IsVisualized(Sku::gadgets_pack));
        Purchaser_v2::EnrollmentItemToProgress(type);
    }
    EXPECT_FALSE(PremiumShopGoods::IsVisualized(Sku::gadgets_pack)) << "the player owns everything in it";
}

TEST_F(ShopRules, AnOfferThatEndedPausesForItsHours) {
    auto& shop = Progress::premShop();
    auto& config = PremiumShopConfig::Instance();
    std::vector<Sku> removed;
    const Subscription ends = shop.onRemoved.AddForever([&](Sku type) { removed.push_back(type); });
    const auto offer = [&](Sku type) { return shop.TryAddProgressSpecOffer(type); };
    const auto runs = [&](Sku type) { return shop.IsContainsItemVisual_SpecOffersByType(type); };

    // An offer that was bought, rejected or has run out doesn't return before its time.
    ASSERT_TRUE(offer(Sku::bus_pack) && offer(Sku::max_pack) && offer(Sku::gator_pack));
    Purchaser_v2::EnrollmentItemToProgress(Sku::bus_pack);
    shop.EndProgressSpecOfferByType(Sku::max_pack);
    EXPECT_EQ(removed, std::vector{Sku::max_pack});
    EXPECT_FALSE(runs(Sku::bus_pack) || runs(Sku::max_pack) || PremiumShopGoods::IsVisualized(Sku::max_pack));
    EXPECT_TRUE(runs(Sku::gator_pack));
    AdvanceMinutes(24 * 60);
    EXPECT_FALSE(runs(Sku::gator_pack)) << "ends on time without being looked at";
    for (const Sku type : {Sku::bus_pack, Sku::max_pack, Sku::gator_pack}) EXPECT_FALSE(offer(type)) << EnumName(type);
    AdvanceMinutes(144 * 60);
    for (const Sku type : {Sku::bus_pack, Sku::max_pack, Sku::gator_pack}) EXPECT_TRUE(offer(type)) << EnumName(type);

    // An offer with `isNeedShowBeforeRemove` stays until the player has seen it once more, then pauses like the others.
    config.GetSpecialOffer_TypeSKU(Sku::donut_pack)->isNeedShowBeforeRemove = true;
    ASSERT_TRUE(offer(Sku::donut_pack));
    AdvanceMinutes(24 * 60);
    EXPECT_TRUE(runs(Sku::donut_pack));
    shop.GetItemVisual_SpecOfferByType(Sku::donut_pack)->isShowedBeforeRemove = true;
    EXPECT_FALSE(runs(Sku::donut_pack) || offer(Sku::donut_pack));
    AdvanceMinutes(144 * 60);
    EXPECT_TRUE(offer(Sku::donut_pack));

    // After its purchase, VIP stays in the shop and shows the time left.
    Purchaser_v2::EnrollmentItemToProgress(Sku::VIP);
    EXPECT_TRUE(shop.GetItemVisual_SpecOfferByType(Sku::VIP));
    Subscription(ends).End();
}

TEST_F(ShopRules, AnUpgradeLeadsToAnOfferOfTheCarsCards) {
    Progress::cachedData().specOfferEventUpgradeCarConfig.cars = {{Cars::BEETLEE, 3}};
    SpecOfferEventUpgradeCarHandler::Run();
    const auto car = Progress::cars().ReturnCar(0);
    auto& shop = Progress::premShop();
    const auto upgradeTo = [&](int level) {
        car->ActiveLevel_Upgrade = level;
        car->onUpgraded(0);
        return shop.GetItemVisual_SpecOfferByType(Sku::beetlee_Pack) != nullptr;
    };
    EXPECT_FALSE(upgradeTo(2)) << "no upgrade with cards so far";
    car->UpgradeCards_Level = 1;
    EXPECT_FALSE(upgradeTo(1));
    EXPECT_TRUE(upgradeTo(2));
    SpecOfferEventUpgradeCarHandler::Stop();
    shop.RemoveProgressSpecOfferByType(Sku::beetlee_Pack);
    EXPECT_FALSE(upgradeTo(2));

    EXPECT_TRUE(shop.TryAddProgressSpecOffer(Sku::beetlee_Pack));
    car->ActiveLevel_Upgrade = CarsUpgrades::Instance().GetMaxLevelUpgrade(0);
    EXPECT_FALSE(shop.IsContainsItemVisual_SpecOffersByType(Sku::beetlee_Pack)) << "the car is fully upgraded";
    EXPECT_FALSE(shop.TryAddProgressSpecOffer(Sku::beetlee_Pack));

    Sku type;
    EXPECT_FALSE(PremiumShopGoods::TryGetOfferToRemind(type));
    shop.TryAddProgressSpecOffer(Sku::Mega_Pack);
    shop.TryAddProgressSpecOffer(Sku::gadgets_pack);
    EXPECT_TRUE(PremiumShopGoods::TryGetOfferToRemind(type));
    EXPECT_EQ(type, Sku::gadgets_pack);
}

TEST_F(ShopRules, TheShopRestocksOnTimeWithUsefulCards) {
    auto& config = PremiumShopConfig::Instance();
    auto& shop = Progress::premShop();
    shop.VideoRuby_Buyed = shop.FreeResources_Buyed = true;
    PremiumShopGoods::TryReloadItems();
    EXPECT_FALSE(shop.VideoRuby_Buyed || shop.FreeResources_Buyed);
    shop.VideoRuby_Buyed = shop.FreeResources_Buyed = true;
    AdvanceMinutes(config.HoursToResetFreeResourcesBox * 60);
    PremiumShopGoods::TryReloadItems();
    EXPECT_FALSE(std::exchange(shop.FreeResources_Buyed, true));
    AdvanceMinutes((config.HoursToResetCommons - config.HoursToResetFreeResourcesBox) * 60 - 1);
    PremiumShopGoods::TryReloadItems();
    EXPECT_TRUE(shop.VideoRuby_Buyed) << "the other goods are restocked later";
    AdvanceMinutes(1);
    PremiumShopGoods::TryReloadItems();
    EXPECT_FALSE(shop.VideoRuby_Buyed);
    EXPECT_TRUE(shop.FreeResources_Buyed);
    for (const int cars : {0, 1, 4, 9, 15}) {
        for (const auto& car : Progress::cars().List) car->Buyed = car->ID < cars;
        PremiumShopGoods::ReloadPremiumCardsItems_v2();
        const std::set<int> cards(shop.cardsPremiumItemsIndexes.begin(), shop.cardsPremiumItemsIndexes.end());
        EXPECT_EQ(int(cards.size()), std::min(cars, config.countCardsInShop)) << "only cards of cars that the player has";
        for (const int card : cards) EXPECT_NO_THROW(config.GetCard_Premium(card));
    }
    for (const auto& car : Progress::cars().List)
        if (car->ID != 3) car->ActiveLevel_Upgrade = CarsUpgrades::Instance().GetMaxLevelUpgrade(car->ID);
    PremiumShopGoods::ReloadPremiumCardsItems_v2();
    ASSERT_EQ(shop.cardsPremiumItemsIndexes.size(), 1u) << "no cards for fully upgraded cars";
    EXPECT_EQ(config.GetCard_Premium(shop.cardsPremiumItemsIndexes.front()).CarId, 3);
}

#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/level/level_controller.h"
#include "game/shop/offers/map_offers.h"
#include "game/shop/offers/special_offers_manager.h"
#include "game/weapons/drones/dron.h"
#include "tests/game/map/world_map.h"

namespace {
using Sku = Purchaser_v2::Type;
using Offers = Map_PremiumShop_SpecialOffers_Manager;

/// The window for special offers over an empty scene, for a player with some stars.
struct OfferWindows : WorldMap {
    void SetUp() override {
        Begin(3);
        auto& canvas = Screen().Add<Canvas>("Screens");
        window = Templates::Make("ui/offers/window", &canvas.GetTransform())->Get<SpecOfferWindow>();
        window->Init(Purchaser_v2::EnrollmentItemToProgress, {}, [](Sku type) { Progress::premShop().EndProgressSpecOfferByType(type); });
        GameClock::Value() = DateTime(2026, 5, 4, 12);
    }

    /// Returns the offer that appears when the player opens the map.
    Sku ShownOffer() {
        for (const auto rule : {Offers::TryShowNewSpecOffers, Offers::TryShowAgainSpecOffers, Offers::TryShowSpecOffersBeforeRemove})
            if (rule()) {
                Screen().Run(0.5f);
                return window->Object().GetInChildren<BaseLargeOffer>()->Type();
            }
        return Sku::none;
    }
    void Press(std::string_view button) {
        if (!button.empty()) return Screen().Press(button);
        Input::TouchDown({20, 20}); // outside the window
        Screen().Frames(2);
        Input::TouchUp();
        Screen().Frames(2);
    }
    Ref<SpecOfferWindow> window;
};
}

TEST_F(OfferWindows, AppearAsOftenAsTheirOfferRequires) {
    struct Visit {
        int hour;
        const char* press;
    };
    struct Case {
        Sku type;
        std::vector<Visit> visits; ///< when the offer appears, and what the player presses then
        bool isBought;
    };
    const Case cases[] = {{Sku::megalodon_carpack, {{0, "BtnClose"}, {20, "BtnClose"}, {24, "BtnReject"}}, false},
                          {Sku::hubert_carpack, {{0, ""}, {20, ""}, {24, "Buy"}}, true},
                          {Sku::harvester_carpack, {{0, "Buy"}}, true},
                          {Sku::bus_pack, {{0, "BtnClose"}}, false},
                          {Sku::Starter_Pack, {{0, "Buy"}}, true}};
    const DateTime noon = GameClock::Now();
    for (const auto& [type, visits, isBought] : cases) {
        GameClock::Value() = noon;
        ASSERT_TRUE(Progress::premShop().TryAddProgressSpecOffer(type)) << EnumName(type);
        for (int hour = 0; hour < 60; ++hour) {
            GameClock::Value() = noon.AddHours(hour);
            const auto visit = std::ranges::find(visits, hour, &Visit::hour);
            ASSERT_EQ(ShownOffer(), visit == visits.end() ? Sku::none : type) << EnumName(type) << " " << hour;
            if (visit == visits.end()) continue;
            Screen().Key("Return"); // the Return key confirms, but never spends money
            EXPECT_TRUE(window->IsShowed()) << EnumName(type);
            Press(visit->press);
            EXPECT_FALSE(window->IsShowed()) << EnumName(type) << " " << visit->press;
            Screen().Run(0.5f);
        }
        EXPECT_EQ(Progress::premShop().IsBuyedBySku(type), isBought) << EnumName(type);
        EXPECT_FALSE(Progress::premShop().IsContainsItemVisual_SpecOffersByType(type)) << EnumName(type);
    }
}

/// Offers appear unasked, maybe right under a finger that is about to tap something else.
TEST_F(OfferWindows, IgnoreClicksRightAfterTheyAppear) {
    Progress::premShop().TryAddProgressSpecOffer(Sku::harvester_carpack);
    ASSERT_TRUE(Offers::TryShowNewSpecOffers());
    Screen().Run(0.1f);
    EXPECT_FALSE(Pointers::Press("Buy"));
    Press("");
    EXPECT_TRUE(window->IsShowed());
    Screen().Run(0.4f);
    EXPECT_TRUE(Pointers::Press("Buy"));
}

TEST_F(OfferWindows, ALastChanceHasToBeAnswered) {
    Progress::premShop().TryAddProgressSpecOffer(Sku::max_carpack);
    ASSERT_EQ(ShownOffer(), Sku::max_carpack);
    Screen().Press("BtnClose");
    AdvanceHours(24);
    ASSERT_TRUE(Offers::TryShowSpecOffersBeforeRemove());
    Screen().Run(0.5f);
    Press("");
    EXPECT_TRUE(window->IsShowed());
    Screen().Press("BtnReject");
    EXPECT_FALSE(window->IsShowed());
}

TEST_F(OfferWindows, ListWhatAnOfferGives) {
    const auto& game = Progress::game();
    const auto held = [&](const Reward& reward) {
        if (reward.road >= 0) return int(Progress::levels().GetLockedBlockByID(reward.road)->IsUnlocked);
        switch (reward.type) {
        case Reward::Type::Ruby: return game.Currency;
        case Reward::Type::Alloy: return game.Alloy;
        case Reward::Type::Chems: return game.Chems;
        case Reward::Type::Electronics: return game.Electronics;
        case Reward::Type::Energycell: return game.Energycell;
        case Reward::Type::GoldenKeys: return game.GoldenKeys;
        case Reward::Type::SilverKeys: return game.SilverKeys;
        case Reward::Type::Card_UPG_Car: return Progress::cars().ReturnCar(reward.id)->UpgradeCards_Count;
        case Reward::Type::Car: return int(Progress::cars().IsBuyedCarFromId(reward.id));
        case Reward::Type::Equipment: return int(Progress::equipments().IsExist(reward.equipment, reward.id));
        case Reward::Type::PremiumAccount: return int(game.VIP_Active);
        default: return -1;
        }
    };
    for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers) {
        SCOPED_TRACE(EnumName(offer.TypeSku));
        window->ReInit(offer.TypeSku);
        const auto* list = window->Object().GetInChildren<ResourcesInfoSpecOffer>();
        const size_t listed = list ? list->Object().GetAllInChildren<ItemIcoValue>().size() : 0;
        const auto goods = Goods::RewardsOf(offer.TypeSku);
        std::vector<int> expected;
        for (const Reward& reward : goods) {
            const bool isCounted = reward.road < 0 && reward.type < Reward::Type::PremiumAccount;
            expected.push_back(isCounted ? held(reward) + reward.count : 1);
        }
        EXPECT_EQ(Purchaser_v2::EnrollmentItemToProgress(offer.TypeSku), goods);
        for (size_t i = 0; i < goods.size(); ++i) EXPECT_EQ(held(goods[i]), expected[i]) << i;
        const bool isThing = offer.TypeSku != Sku::VIP && offer.unlockBlockedId < 0; // VIP and road repairs are described in text
        EXPECT_EQ(listed, isThing ? goods.size() : 0);
    }
}

TEST_F(WorldMap, AnIconShowsTheActiveOffersInTurn) {
    Open(5);
    auto& shop = Progress::premShop();
    auto& icon = *dynamic_cast<Map_UI_SpecOffer_Small_Controller*>(MapOffers().Get());
    const auto& seen = *icon.GetInChildren<PremiumShopSpecialOffer>();
    EXPECT_FALSE(icon.IsShowed());
    shop.TryAddProgressSpecOffer(Sku::bus_pack); // appears at once
    shop.TryAddProgressSpecOffer(Sku::max_pack);
    EXPECT_FALSE(shop.GetItemVisual_SpecOfferByType(Sku::max_pack)->isShowedAsNewSpecOffer) << "the second offer has to wait";
    Screen().Run(0.5f);
    Screen().Press("BtnClose");
    ASSERT_TRUE(icon.IsShowed());
    std::vector<Sku> order;
    for (int i = 0; i < 4; ++i) {
        order.push_back(seen.Type());
        Screen().Run(5);
    }
    EXPECT_EQ(order, (std::vector{order[0], order[1], order[0], order[1]}));
    EXPECT_NE(order[0], order[1]);

    const Sku bought = seen.Type();
    Screen().Press("Offer", 0.5f);
    Screen().Press("Buy");
    Screen().TakeAll();
    Screen().Run(0.5f);
    EXPECT_TRUE(shop.IsBuyedBySku(bought));
    EXPECT_TRUE(icon.IsShowed());
    EXPECT_NE(seen.Type(), bought);
    shop.EndProgressSpecOfferByType(seen.Type());
    EXPECT_FALSE(icon.IsShowed());
}

TEST_F(WorldMap, AnOfferBlocksAllOtherButtonsUntilItIsClosed) {
    Begin(5);
    for (const char* scene : {"map_v3", "garage_v6"}) {
        Screen().Open(scene);
        Screen().Run(1);
        const auto state = Game::CurrentState();
        Map_PremiumShop_SpecialOffers_Manager::ShowSpecOffer(Sku::bus_pack);
        Screen().Run(0.5f);
        for (const char* button : {"BtnSetting", "BtnDailyBonus", "BtnPremiumShop"}) EXPECT_FALSE(Pointers::Press(button)) << scene << " " << button;
        Screen().Key("Escape");
        Screen().Run(0.5f);
        EXPECT_FALSE(PanelNewSpecOffer()->IsShowed()) << scene;
        EXPECT_EQ(Game::CurrentState(), state) << scene;
        EXPECT_TRUE(Pointers::Press("BtnPremiumShop")) << scene;
    }
}

TEST_F(WorldMap, AFreeRepairIsOfferedToPlayersWhoCantPayForIt) {
    Begin(8);
    for (int level = 1; level <= 5; ++level) Win(2, level, 3);
    Screen().Open("map_v3");
    Screen().Run(1);
    auto& game = Progress::game();
    game.Alloy = 100;
    Map().OnLevelPress(2, 6);
    Screen().Run(0.5f);
    EXPECT_FALSE(RoadOffer()->IsShowed()) << "the player can pay";

    Briefing().Hide();
    game.Alloy = 99;
    Map().OnLevelPress(2, 6);
    Screen().Run(0.5f);
    ASSERT_TRUE(RoadOffer()->IsShowed());
    Screen().Press("Buy", 0.5f);
    EXPECT_EQ(game.Alloy, 99);
    EXPECT_TRUE(Progress::levels().IsUnlockedLevel(2, 6));
    EXPECT_FALSE(RoadOffer()->IsShowed());
    Screen().Press("BtnStart"); // the briefing shows that the level is unlocked
}

TEST(TryOffer, GivesTheItemOnTheResultsScreen) {
    Play play("1_3");
    play.CountDown();
    Level_Controller::Instance()->FailLevel();
    play.Run(3);
    ServiceHooks::Get().onTrialOffer(Sku::Drone_Swarm);
    play.Run(0.5f);
    play.Press("Buy");
    EXPECT_TRUE(Progress::equipments().IsExist(EquipmentType::Drone, 7));
    EXPECT_TRUE(Scenes::FindObject("Message")) << "says where the item is";
    play.Run(0.5f);
    play.Press("Again"); // the results can be used again
}

TEST(TryOffer, LendsTheItemForOneLevel) {
    using Kind = EquipmentType;
    Play play("1_3");
    Progress::cars().GetCurrentCar()->GetSlotBy(Kind::Drone, 0)->isUnlocked = true;
    const auto carries = [] { return Scenes::FindFirst<Dron>() != nullptr; };
    play.CountDown();
    EXPECT_FALSE(carries());
    Level_Controller::Instance()->FailLevel();
    play.Run(3);
    ServiceHooks::Get().onTrialOffer(Sku::Drone_Swarm);
    play.Run(0.5f);
    play.Press("Try");
    ASSERT_TRUE(play.RunUntil(Fight::IsGamePlay, 30));
    EXPECT_TRUE(carries());
    EXPECT_FALSE(Progress::equipments().IsExist(Kind::Drone, 7));
}

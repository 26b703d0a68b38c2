#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/stand_ins.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/contracts/rewards.h"
#include "game/contracts/top_bar.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/shop.h"
#include "game/shell/screens.h"
#include "game/shop/premium_shop.h"
#include "tests/game/map/world_map.h"
#include "tests/game/test_screen.h"
#include "tests/play/offscreen.h"

#include <random>

namespace {
/// The shop on the map, with a clock that the test controls.
class Shelf : public WorldMap {
protected:
    void OpenShop(int wonLevels = 0) {
        GameClock::Value() = DateTime(2026, 5, 4, 12);
        Open(wonLevels);
        Screen().Run(1);
        Screen().Press("BtnPremiumShop", 1.5f);
        ASSERT_EQ(Game::CurrentState(), State::PremiumShop);
    }

    static int SumOfResources() {
        const auto& game = Progress::game();
        int cards = 0;
        for (const auto& car : Progress::cars().List) cards += car->UpgradeCards_Count;
        return game.Currency + game.Alloy + game.Chems + game.Electronics + game.Energycell + game.GoldenKeys + game.SilverKeys + cards;
    }
    static int CountCars() { return int(Progress::cars().GetIdsBuyedCar().size()); }
    static int CountItems() { return int(Progress::equipments().GetAllElems().size()); }

    /// Presses a tile's button as a player would, and takes what is presented. Returns false if the tile has no button.
    template<class Tile> bool Take(Tile& tile) {
        SceneObject* button = nullptr;
        for (const Button* each : tile.Object().template GetAllInChildren<Button>())
            if (each->Object().IsActive()) button = &each->Object();
        if (!button) return false;
        auto& shelf = Screen().Find<ScrollView>("Shelf");
        shelf.Show(*tile.template Get<Widget>());
        Screen().Frames(2);
        EXPECT_TRUE(Pointers::Press(*button)) << tile.Object().Name();
        Screen().Run(0.3f);
        Screen().TakeAll();
        Screen().Run(1.5f);
        return true;
    }
    template<class Tile> std::vector<Tile*> Tiles() {
        std::vector<Tile*> tiles = Screen().Find("PremiumShop").GetAllInChildren<Tile>();
        std::erase_if(tiles, [](const Tile* tile) { return !tile->Object().IsActive(); });
        return tiles;
    }

private:
    TestClock _clock;
};
}

TEST_F(Shelf, EachGiftGivesWhatItShowsOnceUntilTheShopRestocks) {
    OpenShop();
    const auto takeAll = [&] {
        int taken = 0;
        for (auto* tile : Tiles<Map_PremiumShop_Premium_Item>()) {
            if (dynamic_cast<Map_PremiumShop_Common_Item*>(tile)) continue;
            const int before = SumOfResources();
            std::string amount = tile->Object().Find("Quantity_Text")->Get<Text>()->GetText();
            if (const size_t sign = amount.find("×"); sign != amount.npos) amount.erase(0, sign + std::string("×").size());
            if (!Take(*tile)) continue;
            ++taken;
            EXPECT_EQ(SumOfResources() - before, ParseInt(amount)) << tile->Object().Name();
            EXPECT_EQ(Game::CurrentState(), State::PremiumShop) << "the player stays in the shop";
        }
        return taken;
    };
    const auto& table = PremiumShopConfig::Instance();
    const int gifts = int(table.ResourcesRubyPremium.size() + table.ResourcesPremium.size()) + 2 + 1; // two keys, and a single card
    EXPECT_EQ(takeAll(), gifts);
    EXPECT_TRUE(Screen().Find("GoldKey").Find("Next")->IsActive());
    const TimeSpan left = Progress::premShop().StartTime.AddHours(table.HoursToResetCommons) - GameClock::Now();
    EXPECT_EQ(Screen().Find("GoldKey").Find("Time")->Get<Text>()->GetText(), GetStrTimeLeft(left)) << "the time until the next key";
    const auto takeOffers = [&] {
        std::string taken;
        for (size_t i = 0; i < Tiles<PremiumShopSpecialOffer>().size(); ++i) { // each press recreates the tiles
            auto& tile = *Tiles<PremiumShopSpecialOffer>()[i];
            if (tile.GetInParents<SpecOfferWindow>()) continue;
            const std::string name = tile.Object().Find("TxtCaptionOfferName")->Get<Text>()->GetText();
            if (Take(tile)) taken += name;
            EXPECT_EQ(Game::CurrentState(), State::PremiumShop);
        }
        return taken;
    };
    Screen().Press("TabOffers", 1.5f);
    const int before = SumOfResources();
    EXPECT_EQ(takeOffers(), "EXTRA PACK") << "VIP needs more stars";
    EXPECT_EQ(SumOfResources(), before + 5);
    EXPECT_EQ(takeOffers(), "");
    const int sum = SumOfResources();
    EXPECT_EQ(takeAll(), 0);
    EXPECT_EQ(SumOfResources(), sum);

    EXPECT_TRUE(Take(Screen().Find<Map_PremiumShop_VideoAndFree_Item>("Free")));
    EXPECT_EQ(SumOfResources(), sum + 30);
    EXPECT_TRUE(Progress::premShop().FreeResources_Buyed);
    AdvanceHours(table.HoursToResetFreeResourcesBox);
    Screen().Run(4); // the shop closes, then opens again with another free box
    EXPECT_EQ(Game::CurrentState(), State::PremiumShop);
    EXPECT_FALSE(Progress::premShop().FreeResources_Buyed);
    EXPECT_EQ(takeAll(), 0);
    AdvanceHours(table.HoursToResetCommons - table.HoursToResetFreeResourcesBox);
    Screen().Run(1);
    PanelOf(State::Settings)->Show(); // while the shop is closed
    Screen().Run(3);
    EXPECT_EQ(Game::CurrentState(), State::Settings) << "the shop doesn't reopen over another screen";
    PanelOf(State::Settings)->Hide();
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_EQ(takeAll(), gifts);
}

TEST_F(Shelf, CarsAndItemsNeedEnoughStars) {
    OpenShop();
    const auto countOpen = [&] {
        return std::ranges::count_if(Tiles<Map_PremiumShop_Equipment>(), [](const auto* tile) { return tile->Object().Find("Buy")->IsActive(); });
    };
    const auto& table = PremiumShopConfig::Instance();
    const auto countForStars = [&](const auto& rows) {
        return std::ranges::count_if(rows, [](const auto& row) { return PremiumShopGoods::StarsToOpen(row.TypeSku) == 0; });
    };
    EXPECT_EQ(Tiles<Map_PremiumShop_Equipment>().size(), table.CarsPremium.size() + table.EquipmentsPremium.size());
    EXPECT_EQ(countOpen(), 0);
    Screen().Key("Escape");
    for (int level = 1; level <= 6; ++level) Progress::levels().GetLevel(1, level)->StarsCurrent = 3;
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_GT(countOpen(), 0) << "18 stars";
    EXPECT_EQ(countOpen(), countForStars(table.CarsPremium) + countForStars(table.EquipmentsPremium));
    EXPECT_TRUE(Take(*Tiles<Map_PremiumShop_Equipments_Car>().front()));
    EXPECT_EQ(CountCars(), 2);
}

TEST_F(Shelf, ACarIncludesItsPackWhileThatOfferRuns) {
    OpenShop(4);
    Progress::premShop().TryAddProgressSpecOffer(Map_PremiumShop::Sku::Starter_Pack);
    Screen().Run(0.5f);
    const int rubies = Progress::game().Currency;
    EXPECT_TRUE(Take(*Tiles<Map_PremiumShop_Equipments_Car>().front()));
    EXPECT_EQ(CountCars(), 2);
    EXPECT_GT(Progress::game().Currency, rubies);
}

TEST_F(Shelf, ItsButtonAnnouncesTheNextGiftWithoutAVisit) {
    OpenShop();
    EXPECT_TRUE(Take(Screen().Find<Map_PremiumShop_VideoAndFree_Item>("Free")));
    Screen().Key("Escape");
    const auto& flag = *Screen().Find("BtnPremiumShop").Find("animFreeNotifi")->Get<Animator>();
    for (const bool isThere : {false, true}) {
        Screen().Run(2);
        EXPECT_EQ(flag.GetBool(AnimatorParams::IsOn), isThere);
        AdvanceHours(12); // as if the phone hadn't been used for hours
    }
}

TEST_F(Shelf, GoodsWithAPriceCostRubies) {
    OpenShop();
    auto tiles = Tiles<Map_PremiumShop_Common_Item>();
    ASSERT_EQ(tiles.size(), 5u) << "four resources, and a card for the only car";
    for (auto* tile : tiles) {
        const int price = *ParseInt(tile->Object().Find("ButPrice_Text")->Get<Text>()->GetText());
        Progress::game().Currency = price - 1;
        const int before = SumOfResources();
        EXPECT_TRUE(Take(*tile));
        EXPECT_EQ(SumOfResources(), before);
        EXPECT_TRUE(Screen().Find("NoRubiesWindow").Get<Animator>()->GetBool(AnimatorParams::IsOn));
        Screen().Run(3);

        Progress::game().Currency = price;
        EXPECT_TRUE(Take(*tile));
        EXPECT_EQ(Progress::game().Currency, 0);
        EXPECT_GT(SumOfResources(), 0);
        EXPECT_EQ(Game::CurrentState(), State::PremiumShop);
        EXPECT_FALSE(Take(*tile)) << "already sold";
        if (tile == tiles.front()) // the card's tile
            EXPECT_EQ(Screen().Find<CustomButton>("TabCards").StateManager().Current(), ButtonStateManager::States::Selected)
                << "the scroll position stays";
    }
}

TEST_F(Shelf, CountersTickOnlyWhileTheyAreVisible) {
    OpenShop();
    Progress::game().Currency = 5000;
    TopBar()->ReInitResources(false);
    Screen().Press("TabCards", 2);
    const auto ticks = [] { return std::ranges::count(Sound::TakePlayed(), "event:/UI/count_tick"); };
    ticks();
    Screen().Press("Buy", 1);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
    EXPECT_EQ(ticks(), 0);
    Screen().TakeAll();
    Screen().Run(1);
    EXPECT_GT(ticks(), 0);

    Screen().Run(1);
    Sound::TakePlayed();
    for (int* each : {&Progress::game().Currency, &Progress::game().Alloy}) *each += 5;
    TopBar()->ReInitResources(false);
    Screen().Run(1.5f);
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/count_end"), 1) << "two counters have a single final sound";
    Screen().Key("Escape");
    Screen().Run(1);
    ticks();
    Progress::game().Currency += 5; // as by the daily bonus
    TopBar()->ReInitResources(false);
    Screen().Run(1);
    EXPECT_EQ(ticks(), 0) << "the map shows no counters";
}

TEST_F(Shelf, CardsOfNoUseCantBeBought) {
    OpenShop();
    Shop()->Hide();
    const auto car = Progress::cars().ReturnCar(0);
    car->ActiveLevel_Upgrade = CarsUpgrades::Instance().GetMaxLevelUpgrade(0);
    SetResources(5000);
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    const auto tiles = Tiles<Map_PremiumShop_Common_Item>();
    const auto isCard = [](auto* tile) { return tile->Object().Find("Ico_Name")->template Get<Text>()->GetText() == "Beetlee"; };
    const auto card = std::ranges::find_if(tiles, isCard);
    ASSERT_NE(card, tiles.end());
    EXPECT_FALSE(Take(**card));
}

TEST_F(Shelf, ATabForEquipmentReplacesTheOneForCarsOnceThePlayerHasAllCars) {
    OpenShop();
    EXPECT_TRUE(Scenes::FindObject("TabCars"));
    EXPECT_FALSE(Scenes::FindObject("TabEquipment"));
    Shop()->Hide();
    for (const auto& car : Progress::cars().List) car->Buyed = true;
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_FALSE(Scenes::FindObject("TabCars"));
    Screen().Press("TabEquipment", 1.5f);
    EXPECT_EQ(Screen().Find<CustomButton>("TabEquipment").StateManager().Current(), ButtonStateManager::States::Selected);
}

TEST_F(Shelf, NoCardsAreShownIfAllCarsAreFullyUpgraded) {
    OpenShop();
    Shop()->Hide();
    for (const auto& car : Progress::cars().List) car->ActiveLevel_Upgrade = CarsUpgrades::Instance().GetMaxLevelUpgrade(car->ID);
    AdvanceHours(PremiumShopConfig::Instance().HoursToResetCommons); // the shop has restocked
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_FALSE(Scenes::FindObject("TabCards"));
    EXPECT_FALSE(Scenes::FindObject("GroupCards"));
    EXPECT_FALSE(Progress::premShop().NeedMarkerNewCard) << "the badge could never be cleared";

    Shop()->Hide();
    Progress::cars().ReturnCar(0)->ActiveLevel_Upgrade = 0;
    AdvanceHours(PremiumShopConfig::Instance().HoursToResetCommons);
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    Screen().Press("TabCards", 1.5f);
    EXPECT_TRUE(Scenes::FindObject("GroupCards"));
}

TEST_F(Shelf, OnlyAnAdWatchedToItsEndPays) {
    struct Case {
        const char* name;
        AdOutcome outcome;
        bool hasAds, isVip, pays;
    };
    for (const auto& [name, outcome, hasAds, isVip, pays] : {Case{"watched", AdOutcome::Watched, true, false, true},
                                                             {"skipped", AdOutcome::Skipped, true, false, false},
                                                             {"failed", AdOutcome::ShowFailed, true, false, false},
                                                             {"none there", AdOutcome::Watched, false, false, false},
                                                             {"VIP", AdOutcome::Watched, false, true, true}}) {
        SCOPED_TRACE(name);
        RestartStandIns();
        StandIns::Get().adSeconds = 0.1f;
        StandIns::Get().adOutcome = outcome;
        StandIns::Get().hasAds = hasAds;
        OpenShop();
        Progress::premShop().FreeResources_Buyed = true;
        Progress::game().VIP_Active = isVip;
        Progress::game().VIP_BuyTime = GameClock::Now();
        Shop()->Hide();
        Shop()->Show(IPremiumShop::Sections::resourcesByRuby);
        Screen().Run(1.5f);
        const int rubies = Progress::game().Currency, all = SumOfResources();
        EXPECT_TRUE(Take(Screen().Find<Map_PremiumShop_Video_Item>("RubyFilm")));
        EXPECT_EQ(Progress::game().Currency > rubies, pays);
        EXPECT_EQ(Progress::premShop().VideoRuby_Buyed, pays);
        if (!hasAds && !isVip) continue; // the "no ads" panel covers everything
        EXPECT_TRUE(Take(Screen().Find<Map_PremiumShop_Video_Item>("Free")));
        EXPECT_EQ(Progress::premShop().VideoResources_Buyed, pays);
        EXPECT_EQ(SumOfResources() > all, pays);

        Shop()->Hide(); // rewards won elsewhere don't lead to the shop
        RewardUnboxing()->ShowReward(Reward::BoxType::Basic, {Reward::Type::Ruby, 1}, true);
        Screen().TakeAll();
        Screen().Run(1);
        EXPECT_EQ(Game::CurrentState(), State::Map);
    }
    RestartStandIns();
}

TEST_F(Shelf, TabsAndScrollPositionFollowEachOther) {
    OpenShop();
    const auto markedTabs = [&] {
        std::string found;
        for (const char* tab : {"TabOffers", "TabCars", "TabCards", "TabGoods", "TabRubies"})
            if (Screen().Find<CustomButton>(tab).StateManager().Current() == ButtonStateManager::States::Selected) found += tab;
        return found;
    };
    EXPECT_EQ(markedTabs(), "TabGoods") << "opens at the free gift";
    for (const char* tab : {"TabRubies", "TabCards", "TabCars", "TabGoods"}) {
        Screen().Press(tab, 1.5f);
        EXPECT_EQ(markedTabs(), tab);
    }
    EXPECT_FALSE(Progress::premShop().NeedMarkerNewCard) << "the new cards were seen";
    EXPECT_FALSE(Pointers::Press(*Screen().Find("GroupOffers").Find("Buy"))) << "outside the visible part";

    auto& shelf = Screen().Find<ScrollView>("Shelf");
    const Vec2 center = shelf.Get<Widget>()->Center();
    const auto drag = [&](float distance) {
        shelf.OnPointerDown(center);
        for (int i = 1; i <= 20; ++i) {
            shelf.OnPointerDrag(center + Vec2{distance * float(i) / 20, 0});
            Screen().Frames(1);
        }
        shelf.OnPointerUp(center, true);
        Screen().Run(1.5f);
    };
    drag(-9000);
    EXPECT_EQ(markedTabs(), "TabRubies");
    drag(20000);
    EXPECT_EQ(markedTabs(), "TabOffers");
    Screen().Press("TabRubies", 0.2f);
    drag(300); // interrupts the scrolling that the tab has started
    for (const char* tab : {"TabCars", "TabCards", "TabGoods", "TabRubies"}) {
        Screen().Press(tab, 1.2f);
    }

    Screen().Key("Escape");
    Screen().Run(1);
    EXPECT_EQ(Game::CurrentState(), State::Map);
    EXPECT_TRUE(Camera::Main());

    Progress::premShop().FreeResources_Buyed = true;
    Screen().Press("BtnPremiumShop", 0.1f);
    EXPECT_LT(shelf.Offset(), 1) << "the last scroll position isn't restored";
}

TEST_F(Shelf, ReopensWhereAGiftWasTaken) {
    OpenShop();
    Screen().Press("TabGoods", 1.5f);
    auto& shelf = Screen().Find<ScrollView>("Shelf");
    const float position = shelf.Offset() - 60;
    shelf.SetOffset(position);
    Screen().Press("But_Free", 1);
    EXPECT_EQ(Screen().TakeAll(), 1);
    EXPECT_EQ(shelf.Get<Widget>()->ShownOpacity(), 1) << "the map doesn't flash up behind it";
    Screen().Run(1.5f);
    EXPECT_NEAR(shelf.Offset(), position, 1);
}

TEST_F(Shelf, LeadsBackToTheDailyBonus) {
    Open(5);
    Screen().Press("BtnDailyBonus", 0.5f);
    ASSERT_EQ(Game::CurrentState(), State::DailyBonus);
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_FALSE(PanelOf(State::DailyBonus)->IsShowed());
    Progress::game().Currency = 5000;
    for (const char* button : {"But_Free", "TabCards", "Buy"}) { // rewards must not change where the shop leads back to
        Screen().Press(button, 1.5f);
        EXPECT_EQ(Screen().TakeAll(), std::string_view(button) != "TabCards");
        Screen().Run(1.5f);
    }
    AdvanceHours(PremiumShopConfig::Instance().HoursToResetCommons);
    Screen().Run(4); // the shop closes, then opens again with new goods
    EXPECT_EQ(Game::CurrentState(), State::PremiumShop);
    Screen().Key("Escape");
    Screen().Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::DailyBonus);
    EXPECT_TRUE(PanelOf(State::DailyBonus)->IsShowed());
}

TEST_F(Shelf, ANewOfferAppearsOnlyWhereItDoesntDisturb) {
    Open(5);
    Screen().Run(2);
    auto& shop = Progress::premShop();
    const auto offer = [&](Map_PremiumShop::Sku type) {
        PanelNewSpecOffer()->Hide();
        Screen().Run(0.5f);
        shop.EndProgressSpecOfferByType(type);
        shop.RemoveProgressSpecOfferByType(type);
        EXPECT_TRUE(shop.TryAddProgressSpecOffer(type)) << EnumName(type);
        Screen().Frames(2);
        EXPECT_EQ(shop.GetItemVisual_SpecOfferByType(type)->isShowedAsNewSpecOffer, PanelNewSpecOffer()->IsShowed());
        return PanelNewSpecOffer()->IsShowed();
    };
    using Sku = Map_PremiumShop::Sku;
    EXPECT_TRUE(offer(Sku::Mega_Pack));
    IsActiveTutorial() = true;
    EXPECT_FALSE(offer(Sku::Mega_Pack)) << "not during a tutorial";
    IsActiveTutorial() = false;
    for (const State busy : {State::Cinematics, State::TestRoom, State::SearchOpponent}) {
        TestScreen screen(busy);
        Screens::Open(screen);
        EXPECT_FALSE(offer(Sku::keys_pack)) << EnumName(busy);
        Screens::Close(screen);
    }
    const Reward rubies{.type = Reward::Type::Ruby, .count = 5};
    const std::pair<const char*, std::function<void()>> windows[] = {
        {"a new screen", [&] { Pane_NewContent::Load(Map().UI->GetTransform())->Show(Pane_NewContent::NewContent::Library); }},
        {"a save for another device", [&] { Screen().Press("BtnSave"); }},
        {"the settings", [&] { Screen().Press("BtnSetting"); }},
        {"a gift", [&] {
             PresentRewards({&rubies, 1}, Reward::BoxType::Resources, {});
         }}};
    for (const auto& [name, open] : windows) {
        open();
        EXPECT_FALSE(offer(Sku::Mega_Pack)) << name;
        if (Screen().TakeAll() == 0) Screen().Key("Escape");
        Screen().Run(0.5f);
    }
    Game::currentGameScene = Game::Scenes::LaunchPad;
    EXPECT_FALSE(offer(Sku::Mega_Pack));
    EXPECT_TRUE(offer(Sku::keys_pack)) << "keys are offered on any screen";
}

TEST_F(Shelf, DoesntMoveWhenOffersComeAndGo) {
    using Sku = Map_PremiumShop::Sku;
    OpenShop(5);
    Screen().Press("TabRubies", 1.5f);
    const Widget& film = *Screen().Find("RubyFilm").Get<Widget>();
    const float before = film.Center().x;
    const auto count = [&] { return Screen().Find("GroupOffers").GetTransform().ChildCount(); };
    const int offers = count();
    ASSERT_TRUE(Progress::premShop().TryAddProgressSpecOffer(Sku::bus_pack));
    for (const int more : {1, 0}) {
        Screen().Frames(2);
        EXPECT_EQ(count(), offers + more);
        EXPECT_NEAR(film.Center().x, before, 1);
        Progress::premShop().EndProgressSpecOfferByType(Sku::bus_pack);
    }
}

TEST_F(Shelf, AnOfferThatEndsClosesItsWindow) {
    using Sku = Map_PremiumShop::Sku;
    OpenShop(5);
    Screen().Key("Escape");
    for (const Sku type : {Sku::Starter_Pack, Sku::bus_pack}) {
        PanelNewSpecOffer()->Hide();
        Screen().Run(0.5f);
        Progress::premShop().RemoveProgressSpecOfferByType(type);
        ASSERT_TRUE(Progress::premShop().TryAddProgressSpecOffer(type));
        Screen().Run(1);
        ASSERT_TRUE(PanelNewSpecOffer()->IsShowed());
        GameClock::Value() = Progress::premShop().GetItemVisual_SpecOfferByType(type)->dateTimeTurnOff;
        Screen().Frames(2);
        EXPECT_FALSE(PanelNewSpecOffer()->IsShowed()) << EnumName(type);
        EXPECT_FALSE(Scenes::FindObject("TxtTimeLeftLastChange")) << "this offer has no last chance";
    }
}

TEST_F(Shelf, VipNeedsStarsAndCanBeBoughtAgainOnceItHasEnded) {
    OpenShop();
    const auto& table = *PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(Map_PremiumShop::Sku::VIP);
    const auto tile = [&]() -> SceneObject& { return Tiles<Map_PremiumShop_SpecialOffer_VIP>().at(0)->Object(); };
    EXPECT_FALSE(tile().Find("Buy")->IsActive());
    EXPECT_EQ(tile().Find("Stars_Text")->Get<Text>()->GetText(), Format("0/{}", table.NeedStarsToUnlock));
    Screen().Key("Escape");
    for (int level = 1; Progress::game().AllStars() < table.NeedStarsToUnlock; ++level) Progress::levels().GetLevel(1, level)->StarsCurrent = 3;
    Screen().Run(1);
    Screen().Press("BtnPremiumShop", 1.5f);
    const auto& stars = *Screen().Find("TopPanelUI").Find("Stars_Anim")->Get<Box>();
    const auto edge = stars.edgeColor;
    const auto runs = [&] {
        EXPECT_NE(tile().Find("Next")->IsActive(), tile().Find("Buy")->IsActive()) << "shows either the time left or the button";
        return tile().Find("Next")->IsActive();
    };
    Screen().Press("TabOffers", 1.5f);
    EXPECT_TRUE(Take(*Tiles<Map_PremiumShop_SpecialOffer_VIP>().at(0)));
    EXPECT_TRUE(runs());
    EXPECT_NE(stars.edgeColor, edge);
    Screen().Key("Escape");
    Screen().Run(1);
    Screen().Press("VIP_obj", 1);
    ASSERT_TRUE(PanelNewSpecOffer()->IsShowed());
    EXPECT_FALSE(Pointers::Press("Buy")) << "the window only shows the active status";
    Screen().Key("Escape");
    Screen().Run(1);

    auto& shop = Progress::premShop();
    auto& now = *GameClock::Value();
    now = Progress::game().VIP_BuyTime.AddHours(shop.GetSpecOfferCached(Map_PremiumShop::Sku::VIP)->hourToHide).AddSeconds(-2);
    shop.StartTime = shop.TakeFreeResourcesBox = now; // the shop doesn't restock during the test
    Screen().Run(0.5f);
    EXPECT_TRUE(runs());
    EXPECT_FALSE(Scenes::FindObject("KeysGolden_Anim")) << "VIP players don't need keys";
    Screen().Run(3);
    EXPECT_FALSE(Progress::game().VIP_Active);
    EXPECT_TRUE(Scenes::FindObject("KeysGolden_Anim"));
    EXPECT_FALSE(runs());
    EXPECT_EQ(stars.edgeColor, edge);
    EXPECT_TRUE(Take(*Tiles<Map_PremiumShop_SpecialOffer_VIP>().at(0)));
    EXPECT_TRUE(Progress::game().VIP_Active);
}

TEST_F(Shelf, ADiscountedPackIsPresentedLikeAnyOther) {
    using Sku = Map_PremiumShop::Sku;
    OpenShop(5);
    Screen().Key("Escape");
    Screen().Run(0.5f);
    Progress::premShop().GetSpecOfferCached(Sku::Starter_Pack)->salePercent = 20; // as the servers may set it
    Progress::premShop().EndProgressSpecOfferByType(Sku::Starter_Pack);
    Progress::premShop().RemoveProgressSpecOfferByType(Sku::Starter_Pack);
    Progress::premShop().TryAddProgressSpecOffer(Map_PremiumShop::Sku::Starter_Pack);
    Screen().Run(0.5f);
    ASSERT_TRUE(PanelNewSpecOffer()->IsShowed());
    Screen().Press("Buy", 0.5f);
    EXPECT_EQ(Progress::premShop().buyedSkus.back(), Sku::Starter_Pack);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
}

/// Presses random buttons, mostly in the shop.
class ShelfWalk : public Shelf, public testing::WithParamInterface<unsigned> {};

TEST_P(ShelfWalk, NoOrderOfPressesBreaksAnything) {
    OpenShop(5);
    std::mt19937 rng(GetParam());
    std::string pressed;
    for (int press = 0; press < 750 && !HasFailure(); ++press) {
        pressed += " " + Screen().PressAny(rng, {"BtnSetting", "BtnSave"});
        Screen().Frames(3 + int(rng() % 30));
        if (press % 100 == 0) AdvanceHours(1);
        if (Scenes::Active().Name() != "map_v3") { // a level, the garage, and so on
            ASSERT_TRUE(Screen().RunUntil([] { return !Scenes::Find("Preloader"); }, 20)) << pressed;
            Game::OnStateChange(State::None);
            Screen().Open("map_v3");
            Screen().Run(1);
        }
        if (Game::CurrentState() == State::Map && press % 5 == 0) Shop()->Show();
        EXPECT_EQ(Game::States().front(), State::Map);
        for (const auto type : Prices::ResourcesTypes) EXPECT_GE(Progress::game().GetResourceByType(type), 0) << EnumName(type);
        for (const auto& entry : Log::Entries()) EXPECT_NE(entry.level, Log::Level::Error) << entry.text;
    }
    if (HasFailure()) ADD_FAILURE() << "Pressed:" << pressed.substr(pressed.size() > 600 ? pressed.size() - 600 : 0);
}
INSTANTIATE_TEST_SUITE_P(Seeds, ShelfWalk, testing::Values(7u, 8u, 9u, 10u));

TEST_F(Shelf, KeepsItsGroupsClearOfANotch) {
    const Offscreen window(2340, 1080);
    const struct Notch {
        Notch() { Canvas::SetNotch(120, 0); }
        ~Notch() { Canvas::SetNotch(0, 0); }
    } notch;
    OpenShop();
    for (const auto& [tab, group] : {std::pair{"TabCars", "GroupCars"}, {"TabOffers", "GroupOffers"}}) {
        Screen().Press(tab, 1.5f);
        EXPECT_NEAR((Screen().Find<Widget>(group).CanvasTransform() * Vec2{}).x, 120 + 40, 2) << tab;
    }
}

TEST_F(Shelf, FillsPortraitWindowsAndCutsOffNoTile) {
    const Offscreen window(600, 1066);
    OpenShop(5);
    const auto& shelf = Screen().Find<Widget>("Shelf");
    const auto place = [](const Widget& widget) {
        return std::pair{widget.CanvasTransform() * Vec2{}, widget.CanvasTransform() * Vec2{widget.Width(), widget.Height()}};
    };
    const auto [low, high] = place(shelf);
    EXPECT_GT(high.y - low.y, 0.85f * 1920 * 1066 / 600);
    EXPECT_GT(low.y, place(Screen().Find<Widget>("TabCars")).second.y);
    for (const char* tab : {"TabOffers", "TabCars", "TabCards", "TabGoods", "TabRubies"}) {
        Screen().Press(tab, 1.5f);
        int seen = 0;
        for (const auto* button : Screen().Find("Shelf").GetAllInChildren<Button>()) {
            const auto [from, to] = place(*button->Object().Parent()->Get<Widget>());
            if (!button->Object().IsActive() || to.x < 1 || from.x > 1919) continue;
            ++seen;
            EXPECT_TRUE(from.x >= 0 && to.x <= 1920) << tab << ": " << button->Object().Parent()->Name();
            EXPECT_TRUE(Pointers::Reachable(button->Object())) << tab << ": " << button->Object().Parent()->Name();
        }
        EXPECT_GT(seen, 0) << tab;
    }
}

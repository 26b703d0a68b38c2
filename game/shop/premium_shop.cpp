#include "game/shop/premium_shop.h"

#include "engine/core/log.h"
#include "game/contracts/markers.h"
#include "game/contracts/purchases.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"
#include "game/garage/unboxing/reward_unboxing_controller.h"
#include "game/map/top_bar.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

COMPONENT(EventPremShop)
COMPONENT(Map_PremiumShop)

using State = Game::GameState;
using Sku = Map_PremiumShop::Sku;
using BoxType = Reward::BoxType;

void EventPremShop::Show() {
    if (!Shop()->IsShowed()) return;
    for (auto* camera : Scenes::FindAll<Camera>()) {
        if (camera->Target() || !camera->Object().IsActive()) continue; // cameras with a target render the shop's pictures
        _cameras.push_back(camera);
        camera->Object().SetActive(false);
    }
}
void EventPremShop::Hide() {
    for (const auto& camera : std::exchange(_cameras, {}))
        if (camera) camera->Object().SetActive(true);
}

void Map_PremiumShop::OnCreated() { Shop() = this; }

void Map_PremiumShop::OnFirstFrame() {
    const auto present = [this](Sku type, std::vector<Reward> given) { OnPremiumBuy(type, std::move(given)); };
    const auto refuse = [this] { NoRubiesWindow->ShowDelayer(); };
    for (PremiumShopSection* section : Object().GetAllInChildren<PremiumShopSection>()) {
        section->Init(present, refuse);
        section->onCommonBuy.Add(*this, [this] {
            TopBar()->ReInitResources(false);
            _onCommonBuy();
        });
    }
    sectionResources->InitVideoTiles([this] { Watch(Sections::resourcesByRuby); }, [this] { TakeFreeResources(); },
                                     [this] { Watch(Sections::ruby); });
    sectionCards->onBought = [this](const PremiumShopConfig::Card& card) {
        const Reward reward{.type = Reward::Type::Card_UPG_Car, .count = card.Quantity, .id = card.CarId};
        PresentRewards({&reward, 1}, BoxType::Cards, ReopenAt(Sections::cards));
    };
    scrollSystem->Init(*BotNavigation);
    BotNavigation->OnPress = [this](Sections section) {
        scrollSystem->ScrollToIndex(section);
        Log::Info("OnBotNavigation {}", EnumName(section));
    };
    specialOffersManager->Init(present);
    Progress::premShop().onAddedSpecOffer.Add(*this, &Map_PremiumShop::OnAddSpecialOffer);
    PremiumShopGoods::TryReloadItems();
}

// Opening and closing

void Map_PremiumShop::Show(Sections section) {
    if (IsShowed()) return;
    PremiumShopGoods::TryReloadItems();
    _localPreviousState = Game::CurrentState();
    MapScreen::Show();
    BotNavigation->ReInit();
    BotNavigation->Section_OnPress(section);
}

void Map_PremiumShop::Fill() {
    specialOffersManager->ReInit();
    for (PremiumShopSection* section :
         {static_cast<PremiumShopSection*>(sectionResources.Get()), static_cast<PremiumShopSection*>(sectionCards.Get()),
          static_cast<PremiumShopSection*>(sectionCars.Get()), static_cast<PremiumShopSection*>(sectionEquipments.Get())})
        section->ReInit();
}

void Map_PremiumShop::Hide() {
    if (!IsShowed()) return;
    PanelNewSpecOffer()->Hide();
    NoRubiesWindow->Press();
    UI_TopPane::Instance()->ShowNewGoodsIn("");
    GetInChildren<EventPremShop>()->Hide();
    MapScreen::Hide();
    const State previous = std::exchange(_localPreviousState, State::None);
    if (Game::CurrentState() == State::Unboxing) return;
    if (previous == State::DailyBonus || previous == State::WeeklyMissions) PanelOf(previous)->Show();
}

void Map_PremiumShop::Tick() {
    const auto& table = PremiumShopConfig::Instance();
    const auto& shop = Progress::premShop();
    const TimeSpan goods = shop.StartTime.AddHours(table.HoursToResetCommons) - Game::timeNow();
    const TimeSpan gift = shop.TakeFreeResourcesBox.AddHours(table.HoursToResetFreeResourcesBox) - Game::timeNow();
    UI_TopPane::Instance()->ShowNewGoodsIn(IsTimeUp(goods) ? "" : GetStrTimeLeft(goods));
    for (auto* timer : Object().GetAllInChildren<RefreshTimer>()) timer->Show(goods, gift);
    if (IsTimeUp(goods) || IsTimeUp(gift)) Start(ReloadGoods());
}

Routine Map_PremiumShop::ReloadGoods() {
    // Keeps `Hide` from returning to the previous screen, since the shop opens again in a moment.
    const State previous = std::exchange(_localPreviousState, State::None);
    Hide();
    PremiumShopGoods::TryReloadItems();
    const State below = Game::CurrentState();
    co_await Seconds(1.5f);
    if (Game::CurrentState() != below || Screens::IsSceneCovered()) co_return;
    Show(Sections::special_offers);
    _localPreviousState = previous;
}

// Presenting rewards

std::function<void()> Map_PremiumShop::ReopenAt(Sections section) {
    return [this, section, previous = _localPreviousState, position = scrollSystem->PositionIn(section)] {
        Show(section);
        scrollSystem->JumpTo(section, position);
        _animator->SkipBlends(); // while fading in, the shop would show the scene behind it
        _localPreviousState = previous;
    };
}

void Map_PremiumShop::OnPremiumBuy(Sku type, std::vector<Reward> given) {
    auto& table = PremiumShopConfig::Instance();
    const auto present = [&](BoxType from, Sections next) { PresentRewards(given, from, ReopenAt(next)); };
    if (table.GetCard_Premium_TypeSKU(type)) present(BoxType::Cards, Sections::cards);
    else if (table.GetEquip_Premium_TypeSKU(type)) present(BoxType::Golden, Sections::cars);
    else if (table.GetCar_Premium_TypeSKU(type)) present(BoxType::Cards, Sections::cars);
    else if (table.GetSpecialOfferByTypeSKUOrDiscount(type)) PresentOffer(std::move(given));
    if (type == Sku::VIP || type == Sku::VIP_discount) _onBuyVIP();
    TopBar()->ReInitResources(false);
    if (MapMarkerSystem()) MapMarkerSystem()->ReInit();
    if (IsShowed()) Fill();
    _onPremiumBuy(type);
}

void Map_PremiumShop::PresentOffer(std::vector<Reward> given) {
    auto* presentation = RewardUnboxingController::Instance();
    if (!presentation) return;
    const std::function<void()> goOn = IsShowed() ? ReopenAt(Sections::special_offers) : nullptr;
    std::vector<Reward> cars; // presented separately, since a car doesn't fit into the box with the other rewards
    std::erase_if(given, [&](const Reward& reward) {
        if (reward.type == Reward::Type::Car) cars.push_back(reward);
        return reward.type == Reward::Type::Car || Rewards::PictureOf(reward).empty();
    });
    if (!given.empty()) {
        if (cars.empty()) presentation->OnCloseFromColled = goOn;
        presentation->ShowOpened(BoxType::Resources, false, std::move(given));
    }
    if (!cars.empty()) PresentRewards(cars, BoxType::none, goOn);
}

void Map_PremiumShop::OnBuyCar(int) { Progress::premShop().TryRemoveProgressSpecOfferIfCanShow(); }

// Ads and the free gift

void Map_PremiumShop::GiveAndShow(const ResourceRow& row, BoxType from, Sections section) {
    const Reward reward = Rewards::From(row.Type, row.Quantity);
    Rewards::Give(reward);
    if (!PresentRewards({&reward, 1}, from, ReopenAt(section))) Fill();
}

void Map_PremiumShop::TakeFreeResources() {
    if (std::exchange(Progress::premShop().FreeResources_Buyed, true)) return;
    GiveAndShow(PremiumShopConfig::Instance().GetRandomResource_Video(), BoxType::Resources, Sections::resourcesByRuby);
}

void Map_PremiumShop::Watch(Sections section) {
    const bool isRuby = section == Sections::ruby;
    Log::Info("OnPremium Video {} Press!", isRuby ? "ruby" : "resources");
    LabCaveWrapper::Instance().ShowVideo(isRuby ? "premium ruby" : "premium resources", [self = Ref(this), section, isRuby](bool isWatched) {
        auto& shop = Progress::premShop();
        if (!self || !isWatched || std::exchange(isRuby ? shop.VideoRuby_Buyed : shop.VideoResources_Buyed, true)) return;
        AnalyticsManager::LogEvent("video", "ads_watched", isRuby ? "free_rubies" : "free_resources");
        AnalyticsManager::LogEventFA(isRuby ? "ad_watch_free_rubies" : "ad_watch_resources");
        const auto& table = PremiumShopConfig::Instance();
        self->GiveAndShow(isRuby ? table.GetRandomRuby_Video() : table.GetRandomResource_Video(), BoxType::Video, section);
    });
}

// Showing new special offers

void Map_PremiumShop::ShowInfoPopup(Sku type) { specialOffersManager->ShowSpecOffer(type); }

void Map_PremiumShop::OnAddSpecialOffer(Sku type) {
    if (type == Sku::none) return Log::Error("OnAddSpecialOffer NONE!");
    const State state = Game::CurrentState();
    const bool isMap = Game::currentGameScene == Game::Scenes::Map, isGarage = Game::currentGameScene == Game::Scenes::Garage;
    if (type == Sku::VIP || (type != Sku::keys_pack && !isMap && !isGarage)) return;
    const bool isBusy = state == State::Cinematics || state == State::TestRoom || state == State::SearchOpponent;
    if (IsActiveTutorial() || isBusy) return; // shown at the next visit to the map
    if (isGarage && state == State::UpgradeCarModal) Start(OfferAfterUpgrade(type));
    else if (!Screens::IsSceneCovered()) specialOffersManager->ShowNewSpecOffer(type);
}

Routine Map_PremiumShop::OfferAfterUpgrade(Sku type) {
    const auto isFree = [] { return Game::CurrentState() == State::Cars && !Screens::IsSceneCovered(); };
    do {
        co_await Until(isFree);
        co_await RealSeconds(1);
    } while (!isFree());
    if (Progress::premShop().IsContainsItemVisual_SpecOffersByType(type)) // the player may have bought it in the meantime
        specialOffersManager->ShowNewSpecOffer(type);
}

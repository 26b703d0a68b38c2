#include "game/shop/offers/special_offers_manager.h"

#include "engine/core/log.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"
#include "game/map/map_ui.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"
#include "game/shop/shop_navigation.h"

COMPONENT(Map_PremiumShop_SpecialOffers_Manager)

using Manager = Map_PremiumShop_SpecialOffers_Manager;

void Manager::OnCreated() {
    const auto follow = [this](Sku) { _isStale = true; };
    Purchaser_v2::onBought().Add(*this, follow);
    Progress::premShop().onAddedSpecOffer.Add(*this, follow);
    Progress::premShop().onRemoved.Add(*this, follow);
}

void Manager::Init(OnBuy onPremiumBuy) {
    _onPremiumBuy = std::move(onPremiumBuy);
    pnlNewSpecOffer->Init([this](Sku offer) { OnBuyPress(offer); }, [this](Sku offer) { OnSpecOfferTimeIsUp(offer); },
                          [this](Sku offer) { OnRejectPress(offer); });
    ReInit();
}

// Tiles in the shop

void Manager::OnFrame() {
    if (!_isStale || !placeHolderSpecOffers->Object().IsActive()) return;
    GetInChildren<PremiumShopScrollSystem>()->KeepScrollPosition([this] { ReInit(); });
}

void Manager::ReInit() {
    _isStale = false;
    placeHolderSpecOffers->DestroyChildren();
    for (const auto& shown : PremiumShopGoods::GetSpecOffersInPremShopVisualized()) {
        const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(shown.specOfferType);
        SceneObject* tile = offer ? Templates::Make(offer->TypeSku == Sku::VIP ? _tileVIP : _tile, placeHolderSpecOffers.Get()) : nullptr;
        if (!tile) continue;
        auto& view = *tile->Get<PremiumShopSpecialOffer>();
        view.Init([this](Sku type) { OnBuyPress(type); }, ShowSpecOffer, [this](Sku type) { OnSpecOfferTimeIsUp(type); });
        view.ReInit(offer->TypeSku);
    }
}

void Manager::OnBuyPress(Sku offer) {
    auto given = Purchaser_v2::EnrollmentItemToProgress(offer);
    Log::Info("Map_PremiumShop_SpecialOffers buy {}", EnumName(offer));
    if (_onPremiumBuy) _onPremiumBuy(offer, std::move(given));
}

void Manager::OnRejectPress(Sku offer) { Progress::premShop().EndProgressSpecOfferByType(offer); }

void Manager::OnSpecOfferTimeIsUp(Sku offer) {
    _isStale = true;
    const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(offer);
    if (config && !config->isNeedShowBeforeRemove) Progress::premShop().EndProgressSpecOfferByType(offer);
}

// The window that presents an offer

void Manager::ShowSpecOffer(Sku offer) {
    if (!PanelNewSpecOffer()) return;
    if (auto* briefing = PanelOf(Game::GameState::Briffing)) briefing->Hide();
    PanelNewSpecOffer()->Show();
    PanelNewSpecOffer()->ReInit(offer);
}

void Manager::ShowNewSpecOffer(Sku offer) {
    if (PanelNewSpecOffer() && PanelNewSpecOffer()->IsShowed()) return; // one window at a time; this offer opens at the next visit
    if (const auto running = Progress::premShop().GetItemVisual_SpecOfferByType(offer)) running->isShowedAsNewSpecOffer = true;
    ShowSpecOffer(offer);
}

namespace {
using Offer = Progress::PremiumShop::ItemVisual_SpecOffer;

/// Returns the first running offer that `fits`.
std::shared_ptr<Offer> FindRunning(const std::function<bool(const Offer&, const PremiumShopConfig::SpecOffer&)>& fits) {
    if (!PanelNewSpecOffer()) return nullptr;
    return FindRecord(Progress::premShop().GetProgressSpecOffers(), [&](const Offer& offer) {
        const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(offer.type);
        return config && offer.IsRunning() && fits(offer, *config);
    });
}
bool HasCome(DateTime time) { return IsTimeUp(time - GameClock::Now()); }
}

bool Manager::TryShowNewSpecOffers() {
    const auto offer = FindRunning([](const Offer& each, const auto&) { return !each.isShowedAsNewSpecOffer; });
    if (offer) ShowNewSpecOffer(offer->type);
    return offer != nullptr;
}

bool Manager::TryShowAgainSpecOffers() {
    const auto offer = FindRunning([](const Offer& each, const auto& config) {
        return !each.isShowedAgain && config.hourToShowAgain > 0 && HasCome(each.dateTimeToShowAgain) && !HasCome(each.dateTimeTurnOff);
    });
    if (!offer) return false;
    offer->isShowedAgain = true;
    ShowSpecOffer(offer->type);
    return true;
}

bool Manager::TryShowSpecOffersBeforeRemove() {
    const auto offer = FindRunning([](const Offer& each, const auto& config) {
        return !each.isShowedBeforeRemove && config.isNeedShowBeforeRemove && HasCome(each.dateTimeTurnOff);
    });
    if (!offer) return false;
    ShowSpecOffer(offer->type); // first, since the window offers a last chance only while the flag below isn't set
    offer->isShowedBeforeRemove = true;
    return true;
}

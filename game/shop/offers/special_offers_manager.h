#pragma once

#include "game/data/rewards.h"
#include "game/shop/offers/offer_window.h"

/// The special offers of a scene: their tiles in the shop, and the window that presents them.
class Map_PremiumShop_SpecialOffers_Manager : public Component {
public:
    using Sku = PremiumShopSpecialOffer::Sku;
    using OnBuy = std::function<void(Sku, std::vector<Reward> given)>;

    /// `onPremiumBuy` presents what was bought.
    void Init(OnBuy onPremiumBuy);
    /// Rebuilds the tiles. Happens automatically when an offer is bought, added or removed, but not for offers that ended while the
    /// shop was closed.
    void ReInit();

    // Opens the window, if the scene has one. The three `Try` functions do this once per offer, and return whether they did.
    static void ShowSpecOffer(Sku offer);
    static void ShowNewSpecOffer(Sku offer); ///< `TryShowNewSpecOffers` won't show this offer again
    static bool TryShowNewSpecOffers();
    static bool TryShowAgainSpecOffers();
    static bool TryShowSpecOffersBeforeRemove();

    FIELDS_OF(Component, placeHolderSpecOffers, pnlNewSpecOffer, _tile, _tileVIP)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void OnBuyPress(Sku offer);
    void OnRejectPress(Sku offer);
    void OnSpecOfferTimeIsUp(Sku offer);

    Ref<Transform> placeHolderSpecOffers;
    Ref<SpecOfferWindow> pnlNewSpecOffer;
    std::string _tile = "ui/offers/tile", _tileVIP = "ui/offers/tile_vip";
    OnBuy _onPremiumBuy;
    bool _isStale = false; // the tiles have to be rebuilt; not done immediately, since a tile's callback may still be running
};

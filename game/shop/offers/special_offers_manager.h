#pragma once

#include "game/data/rewards.h"
#include "game/shop/offers/offer_window.h"

/// The special offers of a scene: their tiles on the shop's shelf, and the window in which they come up.
class Map_PremiumShop_SpecialOffers_Manager : public Component {
public:
    using Sku = PremiumShopSpecialOffer::Sku;
    using OnBuy = std::function<void(Sku, std::vector<Reward> given)>;

    /// `onPremiumBuy` presents what was bought.
    void Init(OnBuy onPremiumBuy);
    /// Makes the tiles anew. They follow what is bought, added and over by themselves, but not what ended while the shelf was
    /// closed.
    void ReInit();

    // The window, for a scene with one. The three rules open it once at most and tell whether they did.
    static void ShowSpecOffer(Sku offer);
    static void ShowNewSpecOffer(Sku offer); ///< and it won't come up by itself again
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
    bool _isStale = false; // a tile may be what made it so, and has to live on for the moment
};

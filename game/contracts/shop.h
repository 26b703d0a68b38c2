#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"
#include "game/contracts/enum_forwards.h"
#include "game/contracts/panels.h"

// Interfaces of the shop and its offers. They are null in scenes without a shop, and callers have to check for that.

class IPremiumShop : public virtual IPanel {
public:
    CLASS_ENUM(Sections, none, special_offers, resourcesByRuby, cars, cards, ruby)

    using IPanel::Show;
    virtual void Show(Sections section) = 0;
    virtual void ShowInfoPopup(Contracts::Purchaser_v2::Type item) = 0;
    virtual void ReInitSpecialOffers() = 0;
    virtual void OnBuyCar(int carId) = 0;

    /// Raised when a gift or an offer was received and its presentation has started.
    virtual Event<Contracts::Purchaser_v2::Type>& onPremiumBuy() = 0;
    /// Raised when resources or cards were bought for rubies.
    virtual Event<>& onCommonBuy() = 0;
    virtual Event<>& onBuyVIP() = 0;
};
inline Ref<IPremiumShop>& Shop() {
    static Ref<IPremiumShop> owner;
    return owner;
}

/// The window that shows a special offer.
class INewOfferPanel : public virtual IPanel {
public:
    virtual void ReInit(Contracts::Purchaser_v2::Type offer) = 0;
};
inline Ref<INewOfferPanel>& PanelNewSpecOffer() {
    static Ref<INewOfferPanel> owner;
    return owner;
}
/// The icon of the special offers on the map, and the windows that open by themselves.
class IMapOffers : public virtual IPanel {
public:
    virtual void TryShow() = 0;
    // The functions below each open the window of an offer if one is due, and return whether they did.
    virtual bool TryShowNewSpecOffers() = 0;
    virtual bool TryShowAgainSpecOffers() = 0;
    virtual bool TryShowSpecOffersBeforeRemove() = 0;
};
inline Ref<IMapOffers>& MapOffers() {
    static Ref<IMapOffers> owner;
    return owner;
}
/// Sells the repair of a road that is blocked.
class IRoadOffer : public virtual IPanel {
public:
    virtual void ReInit(int lockedBlockId) = 0;
    virtual bool IsUnlocked() const = 0;
};
inline Ref<IRoadOffer>& RoadOffer() {
    static Ref<IRoadOffer> owner;
    return owner;
}

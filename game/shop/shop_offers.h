#pragma once

#include "game/contracts/purchases.h"

#include <functional>

/// The tiles of the shelf's first group: one for each offer.
class IShopOffers {
public:
    using Sku = Contracts::Purchaser_v2::Type;
    using Action = std::function<void(Sku)>;

    virtual ~IShopOffers() = default;
    /// `onPremiumBuy` presents what was given, `onInfo` tells more of an offer.
    virtual void Init(Action onPremiumBuy, Action onInfo) = 0;
    /// The offers have changed.
    virtual void ReInit() = 0;
    /// Opens the window of an offer that has just come.
    virtual void ShowNewSpecOffer(Sku type) = 0;
};

/// The window that tells more of an offer.
class IOfferInfo {
public:
    using Action = IShopOffers::Action;

    virtual ~IOfferInfo() = default;
    virtual void Show(Contracts::Purchaser_v2::Type type, Action onBuy) = 0;
    virtual void Hide() = 0;
    virtual bool IsShowed() const = 0;
};

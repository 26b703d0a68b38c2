#pragma once

#include "game/contracts/shop.h"
#include "game/shop/offers/offer_view.h"

/// The window of a single offer. Opens when the offer is new, about to end or has ended, or when the player selects it. Closes when
/// anything is bought or when the offer is removed.
class SpecOfferWindow : public AnimPanel, public INewOfferPanel {
public:
    using Action = PremiumShopSpecialOffer::Action;

    void Init(Action onBuy, Action onTimeIsUp, Action onClickReject);
    void Show() override;
    void Hide() override;
    void ReInit(PremiumShopSpecialOffer::Sku offer) override;
    /// Called when the dimmed backdrop is pressed. Closes the window, except for an offer on its last chance, which the player has to
    /// buy or reject.
    void HideShade();

    FIELDS_OF(AnimPanel, _window, _header, _unseen, _offer, _vip)
    METHODS_OF(AnimPanel, HideShade)

protected:
    void OnCreated() override;

private:
    Routine BeSeen();
    Routine Rest();

    Ref<SceneObject> _window; // only active while visible
    Ref<Box> _header;
    Ref<SceneObject> _unseen; // catches clicks meant for whatever was there before the window opened
    Ref<BaseLargeOffer> _offer, _vip;
    Ref<BaseLargeOffer> _shown;
    RoutineHandle _rest;
};

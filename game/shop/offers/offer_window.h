#pragma once

#include "game/contracts/shop.h"
#include "game/shop/offers/offer_view.h"

/// The window of one offer: a new one, one whose time is nearly over or has ended, or one that the player looks at. It closes
/// when anything was bought, and when the offer is over.
class SpecOfferWindow : public AnimPanel, public INewOfferPanel {
public:
    using Action = PremiumShopSpecialOffer::Action;

    void Init(Action onBuy, Action onTimeIsUp, Action onClickReject);
    void Show() override;
    void Hide() override;
    void ReInit(PremiumShopSpecialOffer::Sku offer) override;
    /// A last chance wants an answer: its shade doesn't close it.
    void HideShade();

    FIELDS_OF(AnimPanel, _window, _unseen, _offer, _vip)
    METHODS_OF(AnimPanel, HideShade)

protected:
    void OnCreated() override;

private:
    Routine BeSeen();
    Routine Rest();

    Ref<SceneObject> _window; // only there while it can be seen
    Ref<SceneObject> _unseen; // takes the clicks that were meant for what stood there before
    Ref<BaseLargeOffer> _offer, _vip;
    Ref<BaseLargeOffer> _shown;
    RoutineHandle _rest;
};

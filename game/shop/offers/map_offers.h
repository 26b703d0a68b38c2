#pragma once

#include "game/contracts/shop.h"
#include "game/shop/offers/offer_view.h"

/// The icon on the map that shows the running offers in turn. Pressing it opens the window of the current one.
class Map_UI_SpecOffer_Small_Controller : public AnimPanel, public IMapOffers {
public:
    void TryShow() override;
    void Show() override { TryShow(); }
    void Hide() override;

    bool TryShowNewSpecOffers() override;
    bool TryShowAgainSpecOffers() override;
    bool TryShowSpecOffersBeforeRemove() override;

    void OnPressBtn();
    void AnimEvent_ReInitOffer() { ChangeToNextOffer(); }

    FIELDS_OF(AnimPanel, animatorSwap, _offer, timeToNextOffer)
    METHODS_OF(AnimPanel, OnPressBtn, AnimEvent_ReInitOffer)

protected:
    void OnCreated() override;

private:
    static std::vector<PremiumShopSpecialOffer::Sku> Running();
    void ChangeToNextOffer();
    Routine Cycle();

    Ref<Animator> animatorSwap;
    Ref<PremiumShopSpecialOffer> _offer;
    float timeToNextOffer = 5; // seconds
    RoutineHandle _cycle;
};

/// Offers to repair a blocked road without using resources. Shown beside the briefing of the level behind that road.
class Map_UI_UnclockLevelOffer : public AnimPanel, public IRoadOffer {
public:
    void ReInit(int lockedBlockId) override;
    bool IsUnlocked() const override;

    FIELDS_OF(AnimPanel, _offer)

protected:
    void OnCreated() override;

private:
    Ref<PremiumShopSpecialOffer> _offer;
    int _lockedBlockId = -1;
};

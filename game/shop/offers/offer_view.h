#pragma once

#include "engine/animation/animator.h"
#include "game/data/progress/shop.h"
#include "game/shop/offers/offer_contents.h"
#include "game/ui/panel.h"

#include <functional>

/// Shows how much time an offer has left. After that, some offers get a last chance: they are shown once more, with a countdown of 30
/// seconds.
class SpecOfferTimer : public Component {
public:
    void Hide() { Object().SetActive(false); }
    void ShowTimeLeft(TimeSpan left);
    /// Counts down from 30 seconds, starting over at each call. Nothing happens at the end.
    void ShowLastChance();

    FIELDS_OF(Component, _pnlTimer, _pnlTimerLastChance, _txtTimeLeft, _txtTimeLeftLastChange)

protected:
    void OnFrame() override;

private:
    void Switch(bool isLastChance);

    Ref<SceneObject> _pnlTimer, _pnlTimerLastChance;
    Ref<Text> _txtTimeLeft, _txtTimeLeftLastChange;
    DateTime _endOfLastChance;
};

/// A special offer, wherever it is shown: its name, picture, contents, time left and badges. Its buttons call the methods below.
class PremiumShopSpecialOffer : public Component {
public:
    using Sku = Contracts::Purchaser_v2::Type;
    using SpecOffer = PremiumShopConfig::SpecOffer;
    using Action = std::function<void(Sku)>;

    /// Any of the callbacks may be empty, and any may destroy this view.
    void Init(Action onBuy, Action onInfo, Action onTimeIsUp);
    /// Does nothing if `type` isn't an offer.
    void ReInit(Sku type);

    Sku Type() const { return _type; }
    /// The product that is sold: the discounted one while there is a discount.
    Sku SKU() const { return _isDiscount ? _typeDiscount : _type; }

    void OnPress_Buy();
    void OnPress_Info();

    FIELDS_OF(Component, discountSaleGO, savedGO, _frame, markerPopularGO, offerPlaceHolder, txtCaptionOfferName, _resourcesInfo)
    METHODS_OF(Component, OnPress_Buy, OnPress_Info)

protected:
    virtual void Fill(const SpecOffer& offer);

    void OnEnabled() override;
    void OnDisabled() override { _language.End(); }
    void OnFrame() override;

    /// The saved record of the offer. Null for offers that are always available.
    const Progress::PremiumShop::ItemVisual_SpecOffer* Record() const { return _progressVisualSpecOffer.get(); }

private:
    Routine RunClock();
    void ReInit_Timer(const SpecOffer& offer);
    void ReInit_Prices(const Progress::PremiumShop::SpecOfferCached& cached);
    void ShowCaption();
    TimeSpan TimeLeft() const;

    Ref<SpecOfferTimer> _frame;
    Ref<SceneObject> discountSaleGO, savedGO, markerPopularGO;
    Ref<Text> txtCaptionOfferName;
    Ref<Transform> offerPlaceHolder;
    Ref<ResourcesInfoSpecOffer> _resourcesInfo;

    Action _onBuy, _onInfo, _onTimeIsUp;
    Sku _type{}, _typeDiscount{};
    bool _isDiscount = false, _isNeedUpdateTimer = false;
    std::shared_ptr<Progress::PremiumShop::ItemVisual_SpecOffer> _progressVisualSpecOffer;
    Subscription _language;
};

/// The VIP offer. Shows how long VIP status lasts, and the time left while the player has it.
class Map_PremiumShop_SpecialOffer_VIP : public PremiumShopSpecialOffer {
public:
    FIELDS_OF(PremiumShopSpecialOffer, _txtDurationVIP)

protected:
    void Fill(const SpecOffer& offer) override;

private:
    Ref<Text> _txtDurationVIP;
};

/// An offer in full size, as shown in a window.
class BaseLargeOffer : public PremiumShopSpecialOffer {
public:
    /// The button that closes the window. An offer on its last chance has to be rejected, others are just closed.
    enum class FunctionsButton { Close, Reject };

    Event<Sku> onClickReject;
    Event<> onClickClose;
    FunctionsButton CurrentFunctionsButton = FunctionsButton::Close;

    void OnClickClose();
    void OnClickReject() { onClickReject(Type()); }

    FIELDS_OF(PremiumShopSpecialOffer, _btnClose, _btnReject, _animatorText)
    METHODS_OF(PremiumShopSpecialOffer, OnClickClose, OnClickReject)

protected:
    void Fill(const SpecOffer& offer) override;

private:
    bool IsLastChance(const SpecOffer& offer) const;

    Ref<SceneObject> _btnClose, _btnReject;
    Ref<Animator> _animatorText; // makes the time pulse when little is left
};

/// The VIP offer in full size. Shows how long VIP status lasts.
class VIPLargeOffer : public BaseLargeOffer {
public:
    FIELDS_OF(BaseLargeOffer, _txtDurationVIP)

protected:
    void Fill(const SpecOffer& offer) override;

private:
    Ref<Text> _txtDurationVIP;
};

#include "game/shop/offers/offer_window.h"

#include "engine/ui/visuals.h"
#include "game/contracts/purchases.h"
#include "game/data/purchaser.h"

COMPONENT(SpecOfferWindow)

void SpecOfferWindow::OnCreated() {
    PanelNewSpecOffer() = this;
    Purchaser_v2::onBought().Add(*this, [this](Purchaser_v2::Type) { Hide(); });
    Progress::premShop().onRemoved.Add(*this, [this](Purchaser_v2::Type type) {
        if (_shown && _shown->Type() == type) Hide();
    });
}

void SpecOfferWindow::Init(Action onBuy, Action onTimeIsUp, Action onClickReject) {
    for (auto* offer : {_offer.Get(), _vip.Get()}) {
        offer->Init(onBuy, {}, onTimeIsUp);
        offer->onClickClose.Clear();
        offer->onClickClose.Add(*this, [this] { Hide(); });
        offer->onClickReject.Clear();
        offer->onClickReject.Add(*this, [this, onClickReject](Purchaser_v2::Type type) {
            Hide();
            if (onClickReject) onClickReject(type);
        });
    }
}

void SpecOfferWindow::Show() {
    if (IsShowed()) return;
    _rest.Stop();
    _window->SetActive(true);
    AnimPanel::Show();
    _rest = Start(BeSeen());
}

void SpecOfferWindow::Hide() {
    if (!IsShowed()) return;
    AnimPanel::Hide();
    _rest.Stop();
    if (IsRunning()) _rest = Start(Rest());
}

Routine SpecOfferWindow::BeSeen() {
    _unseen->SetActive(true);
    co_await RealSeconds(0.4f);
    _unseen->SetActive(false);
}

Routine SpecOfferWindow::Rest() {
    _unseen->SetActive(false);
    co_await RealSeconds(0.4f); // until the window has faded out
    _window->SetActive(false);
}

void SpecOfferWindow::ReInit(Purchaser_v2::Type offer) {
    _shown = offer == Purchaser_v2::Type::VIP ? _vip : _offer;
    _offer->Object().SetActive(_shown == _offer);
    _vip->Object().SetActive(_shown == _vip);
    _header->style = _shown == _vip ? "vip" : "pay";
    _shown->ReInit(offer);
}

void SpecOfferWindow::HideShade() {
    if (_shown && _shown->CurrentFunctionsButton == BaseLargeOffer::FunctionsButton::Close) Hide();
}

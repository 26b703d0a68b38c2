#include "game/shop/offers/offer_view.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"
#include "game/shop/shop_tiles.h"

COMPONENT(SpecOfferTimer)
COMPONENT(PremiumShopSpecialOffer)
COMPONENT(Map_PremiumShop_SpecialOffer_VIP)
COMPONENT(BaseLargeOffer)
COMPONENT(VIPLargeOffer)

void SpecOfferTimer::Switch(bool isLastChance) {
    Object().SetActive(true);
    _pnlTimer->SetActive(!isLastChance);
    _pnlTimerLastChance->SetActive(isLastChance);
}

void SpecOfferTimer::ShowTimeLeft(TimeSpan left) {
    Switch(false);
    _txtTimeLeft->SetText(GetStrTimeLeft(left));
}

void SpecOfferTimer::ShowLastChance() {
    Switch(true);
    _endOfLastChance = GameClock::Now().AddSeconds(30);
}

void SpecOfferTimer::OnFrame() {
    const TimeSpan left = _endOfLastChance - GameClock::Now();
    if (_pnlTimerLastChance->IsActive() && !IsTimeUp(left)) _txtTimeLeftLastChange->SetText(GetStrTimeLeft(left));
}

void PremiumShopSpecialOffer::Init(Action onBuy, Action onInfo, Action onTimeIsUp) {
    _onBuy = std::move(onBuy);
    _onInfo = std::move(onInfo);
    _onTimeIsUp = std::move(onTimeIsUp);
}

void PremiumShopSpecialOffer::OnEnabled() {
    Start(RunClock());
    _language = StringTable::onChanged().Add(*this, [this] { ShowCaption(); });
}

void PremiumShopSpecialOffer::ReInit(Sku type) {
    if (const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type)) Fill(*offer);
}

void PremiumShopSpecialOffer::Fill(const SpecOffer& offer) {
    auto& shop = Progress::premShop();
    _type = offer.TypeSku;
    _typeDiscount = offer.typeSkuDiscount;
    _progressVisualSpecOffer = shop.GetItemVisual_SpecOfferByType(_type);
    const auto cached = shop.GetSpecOfferCached(_type);
    if (!PremiumShopConfig::Instance().GetSpecialOfferAndVisualDataByType(_type))
        Log::Error("PremiumShopConfig not exist item SpecialOfferVisual: {}", EnumName(_type));
    if (markerPopularGO) markerPopularGO->SetActive(cached->isPopular);
    ReInit_Timer(offer);
    ReInit_Prices(*cached);
    ShowCaption();
    if (offerPlaceHolder) OfferPicture::Show(*offerPlaceHolder, offer.pathToMediumVisual, offer);
    if (_resourcesInfo) _resourcesInfo->ReInit(offer);
    if (auto* state = Get<ShopWareState>()) state->Show(_type);
}

void PremiumShopSpecialOffer::ShowCaption() {
    if (txtCaptionOfferName && _type != Sku::none) txtCaptionOfferName->SetText(PremiumShopGoods::GetLocalizedPackNameByType(_type));
}

void PremiumShopSpecialOffer::ReInit_Prices(const Progress::PremiumShop::SpecOfferCached& cached) {
    const auto show = [](SceneObject* badge, float percent) {
        if (!badge) return;
        badge->SetActive(percent > 0);
        badge->GetInChildren<Text>()->SetText("−" + StringTable::Number(percent) + "%");
    };
    _isDiscount = cached.salePercent > 0 && _typeDiscount != Sku::none;
    show(discountSaleGO.Get(), cached.salePercent);
    show(savedGO.Get(), cached.savedPercent);
}

TimeSpan PremiumShopSpecialOffer::TimeLeft() const { return Record()->dateTimeTurnOff - GameClock::Now(); }

void PremiumShopSpecialOffer::ReInit_Timer(const SpecOffer& offer) {
    _isNeedUpdateTimer = _frame && offer.hourToHide > 0 && Record() && !IsTimeUp(TimeLeft());
    if (_isNeedUpdateTimer) _frame->ShowTimeLeft(TimeLeft());
    else if (_frame && offer.hourToHide > 0 && Record()) _frame->ShowLastChance();
    else if (_frame) _frame->Hide();
}

Routine PremiumShopSpecialOffer::RunClock() {
    for (;;) {
        co_await Frames(50);
        if (_isNeedUpdateTimer) _frame->ShowTimeLeft(TimeLeft());
    }
}
void PremiumShopSpecialOffer::OnFrame() {
    if (!_isNeedUpdateTimer || !IsTimeUp(TimeLeft())) return;
    _isNeedUpdateTimer = false;
    if (Record()->IsRunning()) _frame->ShowLastChance();
    if (const Action onTimeIsUp = _onTimeIsUp) onTimeIsUp(_type);
}

void PremiumShopSpecialOffer::OnPress_Buy() {
    if (const Action onBuy = _onBuy) onBuy(SKU());
}
void PremiumShopSpecialOffer::OnPress_Info() {
    if (const Action onInfo = _onInfo) onInfo(_type);
}

namespace {
std::string DurationOfVip() {
    const int days = Progress::premShop().GetSpecOfferCached(Contracts::Purchaser_v2::Type::VIP)->hourToHide / 24;
    return Localizator::ByKey("VALID FOR * DAYS FROM THE DAY OF PURCHASE", std::to_string(days));
}
}

void Map_PremiumShop_SpecialOffer_VIP::Fill(const SpecOffer& offer) {
    Progress::game().VIP_Check();
    PremiumShopSpecialOffer::Fill(offer);
    _txtDurationVIP->SetText(DurationOfVip());
}

void BaseLargeOffer::Fill(const SpecOffer& offer) {
    PremiumShopSpecialOffer::Fill(offer);
    const bool isLastChance = IsLastChance(offer);
    CurrentFunctionsButton = isLastChance ? FunctionsButton::Reject : FunctionsButton::Close;
    _btnClose->SetActive(!isLastChance);
    _btnReject->SetActive(isLastChance);
    const bool isHurried = Record() && Progress::premShop().GetSpecOfferCached(Type())->minTimeLeftToAnimTimer > 0 &&
                           IsTimeUp(Record()->dateTimeToAnimTimer - GameClock::Now());
    if (_animatorText) _animatorText->SetBool(AnimatorParams::IsOn, isHurried);
}

bool BaseLargeOffer::IsLastChance(const SpecOffer& offer) const {
    using TypeVisual = PremiumShopConfig::SpecialOfferAndVisualData::TypeVisual;
    const auto* visual = PremiumShopConfig::Instance().GetSpecialOfferAndVisualDataByType(Type());
    return visual && visual->typeVisual == TypeVisual::ByEvent && offer.isNeedShowBeforeRemove && Record() && !Record()->isShowedBeforeRemove &&
           IsTimeUp(Record()->dateTimeTurnOff - GameClock::Now());
}

void BaseLargeOffer::OnClickClose() {
    AnalyticsManager::LogEventFA(std::string(EnumName(SKU())) + "_close", "location_click", Game::GetLocation());
    onClickClose();
}

void VIPLargeOffer::Fill(const SpecOffer& offer) {
    BaseLargeOffer::Fill(offer);
    _txtDurationVIP->SetText(DurationOfVip());
}

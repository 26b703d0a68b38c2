#include "game/data/progress/shop.h"

#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/car_info_model.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/transaction.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"

using Shop = Progress::PremiumShop;

bool Shop::TryAddProgressSpecOffer(Sku type, const std::function<void(Sku)>& onAddedSpecialOffer) {
    TryRemoveProgressSpecOfferIfTimeUp();
    const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
    const bool wasShown = std::ranges::find(showedSpecOffers, type) != showedSpecOffers.end();
    if (!config || !Purchaser_v2::IsNeedOffer(type) || (!config->isCanDropAgain && wasShown)) return false;
    if (type == Sku::Starter_Pack || type == Sku::VIP) {
        Add(type, type == Sku::VIP);
        return true;
    }
    if (!IsCanAddSpecOfferByType(type)) return false;
    Add(type, false);
    if (onAddedSpecialOffer) onAddedSpecialOffer(type);
    return true;
}

void Shop::Add(Sku type, bool isShowedAsNew) {
    std::erase(showedSpecOffers, type);
    showedSpecOffers.push_back(type);
    const auto cached = GetSpecOfferCached(type);
    const DateTime now = GameClock::Now();
    const DateTime begin = type == Sku::VIP && game().VIP_Active ? game().VIP_BuyTime : now;
    auto offer = std::make_shared<ItemVisual_SpecOffer>();
    offer->type = type;
    offer->dateTimeTurnOff = begin.AddHours(cached->hourToHide);
    offer->dateTimeToCanNextShow = offer->dateTimeTurnOff.AddHours(cached->hourToNextCanShow);
    offer->dateTimeToShowAgain = now.AddHours(cached->hourToShowAgain);
    offer->dateTimeToAnimTimer = offer->dateTimeTurnOff.AddMinutes(-cached->minTimeLeftToAnimTimer);
    offer->isShowedAsNewSpecOffer = isShowedAsNew;
    _itemVisual_SpecOffers.push_back(std::move(offer));
    Transaction::AfterCommit(*this, [this, type] { onAddedSpecOffer(type); });
}

bool Shop::IsCanAddSpecOfferByType(Sku type) {
    if (type == Sku::VIP || (Purchaser_v2::IsSoldOnce(type) && IsBuyedBySku(type))) return false;
    if (game().AllStars() < GameConstants::Instance().needStarsToCanShowSpecOffers || !IsCanShowSpecOfferByType(type)) return false;
    const auto active = GetItemVisual_SpecOfferByType(type);
    if (!active) return true;
    if (!IsTimeUp(active->dateTimeToCanNextShow - GameClock::Now())) return false;
    RemoveProgressSpecOfferByType(type);
    return true;
}

bool Shop::IsCanShowSpecOfferByType(Sku type) {
    const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
    if (!config || !Purchaser_v2::IsNeedOffer(type)) return false;
    if (config->specOfferType == PremiumShopConfig::SpecOffer::Type::CarPack) return !CarInfoModel(config->cardCarId).IsMaxUpgraded();
    const auto isOwned = [](const auto& item) { return equipments().IsExist(item.type, item.id); };
    return !config->GivesOnlyMissingItems() || !std::ranges::all_of(config->equipmentsRewards, isOwned);
}

bool Shop::ItemVisual_SpecOffer::IsRunning() const {
    const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
    if (isBuyed || !config) return false;
    if (config->isNeedShowBeforeRemove && !isShowedBeforeRemove) return true;
    return premShop().GetSpecOfferCached(type)->hourToHide <= 0 || !IsTimeUp(dateTimeTurnOff - GameClock::Now());
}
const Shop::Offers& Shop::GetProgressSpecOffers() {
    TryRemoveProgressSpecOfferIfTimeUp();
    TryRemoveProgressSpecOfferIfCanShow();
    return _itemVisual_SpecOffers;
}
bool Shop::IsContainsItemVisual_SpecOffersByType(Sku type) {
    GetProgressSpecOffers();
    const auto offer = GetItemVisual_SpecOfferByType(type);
    return offer && offer->IsRunning();
}

void Shop::EndProgressSpecOfferByType(Sku type) {
    if (const auto offer = GetItemVisual_SpecOfferByType(type)) offer->isBuyed = true; // set for every offer that is over, whether bought or not
    Transaction::AfterCommit(*this, [this, type] { onRemoved(type); });
}
void Shop::RemoveProgressSpecOfferByType(Sku type) {
    std::erase(_itemVisual_SpecOffers, GetItemVisual_SpecOfferByType(type));
    Transaction::AfterCommit(*this, [this, type] { onRemoved(type); });
}
void Shop::TryRemoveProgressSpecOfferIfTimeUp() {
    std::erase_if(_itemVisual_SpecOffers, [](const auto& offer) {
        const auto* config = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(offer->type);
        if (!config) return true;
        if (config->isNeedShowBeforeRemove && !offer->isShowedBeforeRemove && !offer->isBuyed) return false;
        return IsTimeUp(offer->dateTimeToCanNextShow - GameClock::Now());
    });
}
void Shop::TryRemoveProgressSpecOfferIfCanShow() {
    std::erase_if(_itemVisual_SpecOffers, [](const auto& offer) { return !IsCanShowSpecOfferByType(offer->type); });
}

std::shared_ptr<Shop::SpecOfferCached> Shop::GetSpecOfferCached(Sku type) {
    if (auto found = FindRecord(specOfferCacheds, [&](const SpecOfferCached& cached) { return cached.type == type; })) return found;
    auto made = std::make_shared<SpecOfferCached>();
    made->type = type;
    auto& config = PremiumShopConfig::Instance();
    if (const auto* offer = config.GetSpecialOffer_TypeSKU(type)) {
        made->hourToHide = offer->hourToHide;
        made->hourToShowAgain = offer->hourToShowAgain;
        made->minTimeLeftToAnimTimer = offer->minTimeLeftToAnimTimer;
        made->hourToNextCanShow = offer->hourToNextCanShow;
    }
    if (const auto* visual = config.GetSpecialOfferAndVisualDataByType(type)) {
        made->isPopular = visual->isPopular;
        made->salePercent = visual->salePercent;
        made->savedPercent = visual->savedPercent;
    }
    specOfferCacheds.push_back(made);
    return made;
}

Shop::CommonItems Shop::GenerateListCommonItemByListIds(const std::vector<int>& ids) {
    CommonItems items;
    for (const int id : ids) {
        items.push_back(std::make_shared<CommonItem>());
        items.back()->ID = id;
    }
    return items;
}

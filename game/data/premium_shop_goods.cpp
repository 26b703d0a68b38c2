#include "game/data/premium_shop_goods.h"

#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/foundation/custom_extensions.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"

#include <algorithm>

namespace PremiumShopGoods {
namespace {
bool IsPast(DateTime begin, int hours) { return GameClock::Now() >= begin.AddHours(hours); }

std::vector<int> Draw(std::vector<int> from, int count, const std::vector<int>& without = {}) {
    std::erase_if(from, [&](int each) { return std::ranges::find(without, each) != without.end(); });
    return CustomExtensions::RandomUnique(from, std::clamp(count, 0, int(from.size())));
}

/// Draws cards, and returns their positions in `cards`: first cards for the player's own cars, then any others that the player has a
/// use for.
template<class Card> std::vector<int> DrawCards(const std::vector<Card>& cards) {
    const int count = PremiumShopConfig::Instance().countCardsInShop;
    std::vector<int> own;
    for (const int carId : Progress::cars().GetIdsBuyedCar()) {
        const auto* car = CarsData::Instance().GetCarData(carId);
        if (!car || !CarsData::PredictCanDropCard(*car) || (car->isIncludedUpgradedByCards && !car->isIncludedUpgradedByResources)) continue;
        const auto card = std::ranges::find(cards, carId, &Card::CarId);
        if (card != cards.end()) own.push_back(int(card - cards.begin()));
    }
    std::vector<int> drawn = int(own.size()) > count ? Draw(own, count) : own;
    for (const int card : Draw(PremiumShopConfig::FilterCanDropCards(cards), count - int(drawn.size()), drawn)) drawn.push_back(card);
    return drawn;
}
}

void ReloadPremiumCardsItems_v2() { Progress::premShop().cardsPremiumItemsIndexes = DrawCards(PremiumShopConfig::Instance().CardsPremium); }

bool HasCards() {
    const auto& shop = Progress::premShop();
    return !shop.Cards_CommonItems.empty() || !shop.cardsPremiumItemsIndexes.empty();
}

void TryReloadItems() {
    const auto& config = PremiumShopConfig::Instance();
    auto& shop = Progress::premShop();
    if (IsPast(shop.StartTime, config.HoursToResetCommons)) {
        shop.NeedMarkerNewRuby = shop.NeedMarkerNewCard = true;
        shop.StartTime = GameClock::Now();
        shop.VideoResources_Buyed = shop.VideoRuby_Buyed = false;
        std::vector<int> resources;
        for (int i = 0; i < config.countResourcesInShop && !config.ResourcesCommon.empty(); ++i)
            resources.push_back(Random::Range(0, int(config.ResourcesCommon.size())));
        shop.Resources_CommonItems = Progress::PremiumShop::GenerateListCommonItemByListIds(resources);
        shop.Cards_CommonItems = Progress::PremiumShop::GenerateListCommonItemByListIds(DrawCards(config.CardsCommon));
        ReloadPremiumCardsItems_v2();
        std::erase_if(shop.buyedSkus, [](Sku type) { return !Purchaser_v2::IsSoldOnce(type); });
    }
    if (IsPast(shop.TakeFreeResourcesBox, config.HoursToResetFreeResourcesBox)) {
        shop.TakeFreeResourcesBox = GameClock::Now();
        shop.FreeResources_Buyed = false;
    }
}

bool IsTaken(Sku type) {
    auto& config = PremiumShopConfig::Instance();
    const auto isTaken = [](const auto& row) { return Progress::premShop().IsBuyedBySku(row.TypeSku); };
    if (config.GetCard_Premium_TypeSKU(type)) return std::ranges::any_of(config.CardsPremium, isTaken);
    // The shop doesn't sell items that the player already has.
    if (const auto* item = config.GetEquip_Premium_TypeSKU(type)) return Progress::equipments().IsExist(item->Type, item->ID);
    return type == Sku::VIP ? Progress::game().VIP_Active : Progress::premShop().IsBuyedBySku(type);
}

int StarsToOpen(Sku type) {
    const int car = Purchaser_v2::GetCarIdByTypeSKU(type);
    const auto* item = PremiumShopConfig::Instance().GetEquip_Premium_TypeSKU(type);
    const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
    const int stars = car >= 0 ? CarsData::Instance().GetCarData(car)->NeedStarsToUnlock
                      : item   ? EquipmentsManager::GetAbstractEquipmentBy(item->Type, item->ID)->NeedStarsToUnlock
                      : offer  ? offer->NeedStarsToUnlock
                               : 0;
    return Progress::game().AllStars() < stars ? stars : 0;
}

namespace {
using Visual = PremiumShopConfig::SpecialOfferAndVisualData;

/// Calls `visit` with each offer on display and its visuals, which can be null, until it returns true. Called very often, so it
/// allocates no memory.
template<class Visit> bool AnyShown(Visit&& visit) {
    auto& config = PremiumShopConfig::Instance();
    auto& shop = Progress::premShop();
    const auto starterPack = shop.GetItemVisual_SpecOfferByType(Sku::Starter_Pack);
    const bool hasStarterPack = starterPack && starterPack->IsRunning();
    const auto comesNow = [&](Sku type) {
        return (type == Sku::VIP && !Progress::game().VIP_Active) || (type == Sku::Extra_Pack && !hasStarterPack && !IsTaken(type)) ||
               (type == Sku::Starter_Pack && hasStarterPack);
    };
    for (const Visual& visual : config.specialOfferVisualInPremiumShop)
        if ((visual.typeVisual == Visual::TypeVisual::Always || comesNow(visual.specOfferType)) && visit(visual.specOfferType, &visual)) return true;
    for (const auto& running : shop.GetProgressSpecOffers()) {
        if (running->type == Sku::VIP || running->type == Sku::Starter_Pack || !running->IsRunning()) continue;
        if (visit(running->type, config.GetSpecialOfferAndVisualDataByType(running->type))) return true;
    }
    return false;
}
}

std::vector<Visual> GetSpecOffersInPremShopVisualized() {
    std::vector<Visual> offers;
    AnyShown([&](Sku type, const Visual* visual) {
        offers.push_back(visual ? *visual : Visual{.specOfferType = type});
        return false;
    });
    return offers;
}

bool IsVisualized(Sku type) {
    return AnyShown([type](Sku shown, const Visual*) { return shown == type; });
}

bool TryGetOfferToRemind(Sku& type) {
    static constexpr Sku excluded[] = {Sku::VIP,        Sku::VIP_discount,        Sku::Mega_Pack, Sku::Mega_Pack_discount,
                                       Sku::Extra_Pack, Sku::Extra_Pack_discount, Sku::keys_pack, Sku::keys_pack_discount};
    type = Sku::none;
    DateTime earliest = DateTime::MaxValue();
    for (const auto& offer : GetSpecOffersInPremShopVisualized()) {
        const auto running = Progress::premShop().GetItemVisual_SpecOfferByType(offer.specOfferType);
        if (!running || !running->IsRunning() || std::ranges::find(excluded, running->type) != std::end(excluded)) continue;
        if (IsTimeUp(running->dateTimeTurnOff - GameClock::Now()) || running->dateTimeTurnOff >= earliest) continue;
        earliest = running->dateTimeTurnOff;
        type = running->type;
    }
    return type != Sku::none;
}

void CheckSpecialOffers() {
    using Kind = Progress::PremiumShop::SpecOfferEventCached::TypeSpecOfferEvent;
    auto& shop = Progress::premShop();
    std::vector<Sku> reached;
    for (const auto& event : shop.specOfferEventsCacheds)
        if (event->type == Kind::Stars && event->targetVal <= Progress::game().AllStars())
            reached.insert(reached.end(), event->specOffers.begin(), event->specOffers.end());

    // Offers that were never shown come first, then those shown longest ago.
    const auto turnOf = [&shown = shop.showedSpecOffers](Sku type) {
        const auto found = std::ranges::find(shown, type);
        return found == shown.end() ? -1 : int(found - shown.begin());
    };
    std::ranges::stable_sort(reached, {}, turnOf);
    const auto isNew = [&](Sku type) { return turnOf(type) < 0 && Progress::PremiumShop::IsCanShowSpecOfferByType(type); };
    const bool isNews = std::ranges::count_if(reached, isNew) == 1;
    if (!isNews && !IsPast(shop.lastStarsOffer, 24)) return; // at most one offer a day, unless the player has just won enough stars for a new one
    for (const Sku type : reached)
        if (shop.TryAddProgressSpecOffer(type)) {
            shop.lastStarsOffer = GameClock::Now();
            return;
        }
}

bool CheckSpecialOffers_KeysPack() {
    const int boxes = int(Progress::identifiedGiftBoxesManager().giftBoxes.size());
    return boxes >= GameConstants::Instance().neetCountGiftBoxesInGarageToShowSpecOffer_KeysPack &&
           Progress::premShop().TryAddProgressSpecOffer(Sku::keys_pack);
}

void CheckCountPlayLevelsEventCurrentCar() {
    const auto& counts = SpecOffersEventsToShowConfig::Instance().countPlayLevels;
    const auto car = Progress::cars().GetCurrentCar();
    if (car && std::ranges::find(counts, car->countPlayLevels) != counts.end())
        if (const auto* offer = PremiumShopConfig::Instance().GetSpecOfferByReward_CardCarID(car->ID))
            Progress::premShop().TryAddProgressSpecOffer(offer->TypeSku);
    CheckSpecialOffers();
}

std::vector<Sku> OfferAfterFail() {
    using Kind = Progress::PremiumShop::SpecOfferEventCached::TypeSpecOfferEvent;
    auto& shop = Progress::premShop();
    const auto events = shop.specOfferEventsCacheds;
    int longest = 0;
    for (const auto& event : events)
        if (event->type == Kind::FailLevels) longest = std::max(longest, event->targetVal);
    if (longest < 1) return {};
    const int count = (Progress::game().countFailLevels - 1) % longest + 1;
    const auto car = Progress::cars().GetCurrentCar();
    std::vector<Sku> toTry;
    for (const auto& event : events) {
        if (event->type != Kind::FailLevels || event->targetVal != count) continue;
        if (event->needCurrentCarId != -1 && (!car || event->needCurrentCarId != car->ID)) continue;
        for (const Sku type : event->specOffers) {
            const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
            if (!offer || offer->specOfferType != PremiumShopConfig::SpecOffer::Type::EquipmentLevelTry) shop.TryAddProgressSpecOffer(type);
            else if (!IsTaken(type)) toTry.push_back(type);
        }
    }
    return toTry;
}

std::string GetLocalizedPackNameByType(Sku type) {
    using Kind = PremiumShopConfig::SpecOffer::Type;
    const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(type);
    if (!offer) return {};
    if (offer->specOfferType != Kind::PremiumCarPack && offer->specOfferType != Kind::CarPack) return Localizator::ByKey(offer->packCaptionNameKey);
    const bool isPremium = offer->specOfferType == Kind::PremiumCarPack;
    const auto* car = CarsData::Instance().GetCarData(isPremium ? offer->carId : offer->cardCarId);
    return Localizator::ByKey(isPremium ? "PREMIUM PACK *" : "PACK *", car ? Localizator::ByKey(car->Name) : "");
}
}

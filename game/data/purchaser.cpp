#include "game/data/purchaser.h"

#include "game/contracts/purchases.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/transaction.h"

using Sku = Purchaser_v2::Type;

Event<Sku>& Purchaser_v2::onBought() {
    static Event<Type> event;
    return event;
}

std::vector<Reward> Purchaser_v2::EnrollmentItemToProgress(Type type) {
    const Transaction transaction;
    type = Goods::RegularKind(type);
    const std::vector<Reward> goods = Goods::RewardsOf(type);
    auto& shop = Progress::premShop();
    shop.buyedSkus.push_back(type);
    for (const Reward& reward : goods) Rewards::Give(reward, Rewards::Source::Bought);
    if (type == Type::VIP) { // restarts the VIP countdown
        shop.RemoveProgressSpecOfferByType(type);
        shop.TryAddProgressSpecOffer(type);
    }
    if (const auto shown = shop.GetItemVisual_SpecOfferByType(type)) shown->isBuyed = true;
    Transaction::AfterCommit([type] { onBought()(type); });
    return goods;
}

bool Purchaser_v2::IsSoldOnce(Type type) {
    const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(Goods::RegularKind(type));
    return Goods::CarOf(type) >= 0 || (offer && (offer->unlockBlockedId >= 0 || offer->GivesOnlyMissingItems()));
}
bool Purchaser_v2::IsNeedOffer(Type type) {
    const int car = Goods::CarOf(type);
    return car < 0 || !Progress::cars().IsBuyedCarFromId(car);
}

Sku Purchaser_v2::GetTypeSKU_byCarID(int carId) {
    const auto* row = FindRow(PremiumShopConfig::Instance().CarsPremium, [&](const auto& car) { return car.ID == carId; });
    return row ? row->TypeSku : Type::none;
}
int Purchaser_v2::GetCarIdByTypeSKU(Type type) {
    const auto* row = PremiumShopConfig::Instance().GetCar_Premium_TypeSKU(type);
    return row ? row->ID : -1;
}

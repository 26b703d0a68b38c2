#include "game/data/goods.h"

#include "game/contracts/purchases.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/shop.h"
#include "game/data/progress/equipments.h"

namespace {
using Shop = PremiumShopConfig;
using Kind = Reward::Type;

/// A car bought on its own includes the cards of its premium pack, since that pack is no longer offered once the player owns the car.
int CardsWithCar(const Shop::Car& car) {
    int cards = 0;
    for (const auto& offer : Shop::Instance().SpecialOffers)
        if (offer.specOfferType == Shop::SpecOffer::Type::PremiumCarPack && offer.cardCarId == car.ID) cards += offer.CardCarQuantity();
    return cards;
}
}

Goods::Sku Goods::RegularKind(Sku type) {
    const auto* offer = type == Sku::none ? nullptr : Shop::Instance().GetSpecOfferByTypeSkuDiscount(type);
    return offer ? offer->TypeSku : type;
}

int Goods::CarOf(Sku type) {
    auto& shop = Shop::Instance();
    type = RegularKind(type);
    if (const auto* car = shop.GetCar_Premium_TypeSKU(type)) return car->ID;
    const auto* offer = shop.GetSpecialOffer_TypeSKU(type);
    return offer ? offer->carId : -1;
}

std::vector<Reward> Goods::RewardsWithOwned(Sku type) {
    auto& shop = Shop::Instance();
    type = RegularKind(type);
    const auto* offer = shop.GetSpecialOffer_TypeSKU(type);
    std::vector<Reward> goods;
    const auto add = [&](const Reward& reward) {
        if (reward.count > 0) goods.push_back(reward);
    };
    if (const int car = CarOf(type); car >= 0) add({.type = Kind::Car, .id = car});
    if (const auto* item = shop.GetEquip_Premium_TypeSKU(type)) add({.type = Kind::Equipment, .id = item->ID, .equipment = item->Type});
    if (offer)
        for (const auto& item : offer->equipmentsRewards) add({.type = Kind::Equipment, .id = item.id, .equipment = item.type, .tier = item.tier});

    for (const auto* row : {shop.GetResourceRuby_Premium_TypeSKU(type), shop.GetResource_Premium_TypeSKU(type)})
        if (row) add(Rewards::From(row->Type, row->Quantity));
    if (offer)
        for (const auto& row : offer->Resources) add(Rewards::From(row.Type, row.Quantity));
    add({.type = Kind::GoldenKeys, .count = (type == Sku::Key_Gold ? shop.GoldKey : 0) + (offer ? offer->GoldKeys : 0)});
    add({.type = Kind::SilverKeys, .count = (type == Sku::Key_Silver ? shop.SilverKey : 0) + (offer ? offer->SilverKeys : 0)});

    if (const auto* cards = shop.GetCard_Premium_TypeSKU(type)) add({.type = Kind::Card_UPG_Car, .count = cards->Quantity, .id = cards->CarId});
    if (const auto* car = shop.GetCar_Premium_TypeSKU(type)) add({.type = Kind::Card_UPG_Car, .count = CardsWithCar(*car), .id = car->ID});
    if (offer && offer->cardCarId >= 0) add({.type = Kind::Card_UPG_Car, .count = offer->CardCarQuantity(), .id = offer->cardCarId});

    if (type == Sku::Tickets) add({.type = Kind::Ticket, .count = GameConstants::Instance().countTicketsAddFromRealMoney});
    if (offer && offer->specOfferType == Shop::SpecOffer::Type::VIP) add({.type = Kind::PremiumAccount});
    if (offer && offer->unlockBlockedId >= 0) add({.road = offer->unlockBlockedId});
    return goods;
}

std::vector<Reward> Goods::RewardsOf(Sku type) {
    std::vector<Reward> goods = RewardsWithOwned(type);
    const auto* offer = Shop::Instance().GetSpecialOffer_TypeSKU(RegularKind(type));
    if (offer && offer->GivesOnlyMissingItems())
        std::erase_if(goods,
                      [](const Reward& each) { return each.type == Kind::Equipment && Progress::equipments().IsExist(each.equipment, each.id); });
    return goods;
}

std::vector<Goods::Sku> Goods::ForSale() {
    const auto& shop = Shop::Instance();
    std::vector<Sku> sold = {Sku::Key_Gold, Sku::Key_Silver, Sku::Tickets};
    const auto add = [&](const auto& rows) {
        for (const auto& row : rows) sold.push_back(row.TypeSku);
    };
    add(shop.SpecialOffers);
    add(shop.ResourcesRubyPremium);
    add(shop.ResourcesPremium);
    add(shop.CardsPremium);
    add(shop.CarsPremium);
    add(shop.EquipmentsPremium);
    return sold;
}

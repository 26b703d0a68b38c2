#include "game/data/config/shop.h"

#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"
#include "game/foundation/custom_extensions.h"

using Config = PremiumShopConfig;

int Config::SpecOffer::CardCarQuantity() const {
    const auto car = FindRecord(Progress::cars().List, [this](const Progress::Cars::Car& each) { return each.ID == cardCarId; });
    return cardsForCountUprades * ((car ? car->UpgradeCards_Level : 0) + 3);
}

Config::SpecialOfferAndVisualData* Config::GetSpecialOfferAndVisualDataByType(Sku type) {
    return FindRow(specialOfferVisualInPremiumShop, [&](const auto& row) { return row.specOfferType == type; });
}
Config::SpecOffer* Config::GetSpecialOffer_TypeSKU(Sku type) {
    return FindRow(SpecialOffers, [&](const auto& row) { return row.TypeSku == type; });
}
Config::SpecOffer* Config::GetSpecOfferByTypeSkuDiscount(Sku type) {
    return FindRow(SpecialOffers, [&](const auto& row) { return row.typeSkuDiscount == type; });
}
Config::SpecOffer* Config::GetSpecialOfferByTypeSKUOrDiscount(Sku type) {
    return FindRow(SpecialOffers, [&](const auto& row) { return row.TypeSku == type || row.typeSkuDiscount == type; });
}
Config::SpecOffer* Config::GetSpecialOfferByUnlockedBlockerId(int id) {
    return FindRow(SpecialOffers, [&](const auto& row) { return row.unlockBlockedId == id; });
}
Config::SpecOffer* Config::GetSpecOfferByReward_CardCarID(int carId) {
    return FindRow(SpecialOffers, [&](const auto& row) { return row.cardCarId == carId; });
}
Config::EquipmentTryAtLevel* Config::FindEquipmentTryAtLevelBySKU(Sku type) {
    return FindRow(equipmentTryAtLevels, [&](const auto& row) { return row.type == type; });
}
Config::CardPremium* Config::GetCard_Premium_TypeSKU(Sku type) {
    return FindRow(CardsPremium, [&](const auto& row) { return row.TypeSku == type; });
}
Config::Car* Config::GetCar_Premium_TypeSKU(Sku type) {
    return FindRow(CarsPremium, [&](const auto& row) { return row.TypeSku == type; });
}
Config::Equipment* Config::GetEquip_Premium_TypeSKU(Sku type) {
    return FindRow(EquipmentsPremium, [&](const auto& row) { return row.TypeSku == type; });
}
Config::ResourcePremium* Config::GetResource_Premium_TypeSKU(Sku type) {
    return FindRow(ResourcesPremium, [&](const auto& row) { return row.TypeSku == type; });
}
Config::ResourcePremium* Config::GetResourceRuby_Premium_TypeSKU(Sku type) {
    return FindRow(ResourcesRubyPremium, [&](const auto& row) { return row.TypeSku == type; });
}
const Config::ResourceLocal& Config::GetRandomResource_Video() const { return CustomExtensions::Random(ResourcesForVideo); }
const Config::ResourceLocal& Config::GetRandomRuby_Video() const { return CustomExtensions::Random(RubyForVideo); }

bool Config::PredictCanDropCard(const Card& card) {
    const auto* car = CarsData::Instance().GetCarData(card.CarId);
    return car && CarsData::PredictCanDropCard(*car);
}
